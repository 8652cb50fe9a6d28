/*
 * Walks the wizards that add breakers to a panel, settle shared positions and place breakers that
 * have none. The setup fixture moves through the steps of a wizard, while the cloud fixture
 * supplies the panels, holds or refuses replies and shows the stored result. The tests also leave
 * a wizard midway, by the history or a direct address, to see which progress is kept. At the end
 * the positions in the cloud are compared as a whole, so a breaker moved by mistake would show.
 */
import type { Route } from '@playwright/test';
import { expectAccessible } from './support/accessibility.ts';
import { expect, storeSignIn } from './support/app.ts';
import { CloudControls } from './support/cloud-controls.ts';
import { doubleTap } from './support/double-tap.ts';
import { arriveAt, navigate } from './support/pages.ts';
import { openInCabin } from './support/panel.ts';
import { test } from './support/panel-setup.ts';

const PANEL = 'ResidentialBreakerPanel';

/**
 * Maps names to positions, where 0 stands for none. Two breakers of one name would fall into one
 * entry, so the names in a panel have to differ.
 */
async function positionsIn(cloud: CloudControls, panelId: string): Promise<Record<string, number>> {
  const breakers = (await cloud.records('ResidentialBreaker')).filter(
    (each) => each.residentialBreakerPanelId === panelId,
  );
  return Object.fromEntries(breakers.map(({ name, position }) => [name, position]));
}

/**
 * Names the breakers whose light is blinking, in the order of the records; flatMap drops the
 * others by giving an empty list for them.
 */
const blinkingIn = async (cloud: CloudControls) =>
  (await cloud.records('ResidentialBreaker')).flatMap(({ blinkLED, name }) => (blinkLED ? [name] : []));

test.describe('on a large screen', () => {
  test.use({ viewport: { width: 1280, height: 800 }, expectedErrors: /status of 503/ });

  test('only new breakers are walked, and the panel shows them afterwards', async ({ page, setup, cloud }) => {
    const { id } = await cloud.named(PANEL, 'Cabin Panel');
    await cloud.change(PANEL, id, { residenceId: 1 });
    // Kept for the comparison at the end, where just the new breakers and Hallway may differ.
    const before = await positionsIn(cloud, id);
    await setup.openHome();
    await page.getByRole('button', { name: 'Manage' }).click();
    await setup.tap('panel-dashboard', 'Add Breakers');
    await expect(await setup.at('breaker-discovery')).not.toContainText('Skip');
    await setup.scanThroughCloud('Scan for Devices', 'We found 2 breakers and 1 metering accessory to');
    await setup.tap('breaker-discovery', 'Continue with Setup');

    const warning = (await setup.at('breaker-setup/0')).getByText('is already taken');
    await setup.select('Panel Position', '6');
    await expect(warning).toContainText('Position 6 is already taken by breaker "Bedrooms"');
    await setup.select('Panel Position', '17');
    // The warning has to go as soon as a free position is chosen.
    await expect(warning).toHaveCount(0);
    await setup.setUpBreaker(0, { name: 'Sauna' });
    await setup.at('breaker-setup/1');
    await page.goBack();
    await setup.at('breaker-setup/0');
    // Going back makes the breaker shown blink again and stops the one just left, so a person
    // always has one light to look for.
    await expect.poll(() => blinkingIn(cloud)).toEqual(['Sauna']);
    await page.goBack();
    await setup.at('breaker-discovery');
    await expect.poll(() => blinkingIn(cloud)).toEqual([]);
    await page.goForward();
    // No values are given this time: the name and position entered before going back must still be
    // there, as the final comparison expects Sauna at 17.
    await setup.setUpBreaker(0);
    await setup.setUpBreaker(1, { name: 'Dock' });
    await setup.setUpBreaker(2, { name: 'Meter', position: '4', button: 'Continue & Review' });
    await setup.at('breaker-setup-complete');
    await expectAccessible(page, 'breakers added');
    await setup.tap('breaker-setup-complete', 'Finish');
    // [^] also matches line breaks, so the pattern asks for Dock before Sauna however the grid's
    // text is split.
    await expect(await setup.at('panel-breakers')).toContainText(/Dock[^]*Sauna/);
    await page.goBack();
    await setup.at('panel-dashboard');
    // Meter was given position 4, which Hallway held, so Hallway ends at 0.
    expect(await positionsIn(cloud, id)).toEqual({ ...before, Sauna: 17, Dock: 6, Meter: 4, Hallway: 0 });

    // Whatever has no position would be walked again.
    await cloud.change('ResidentialBreaker', (await cloud.named('ResidentialBreaker', 'Hallway')).id, { position: 4 });
    await page.goto(`/load-center/add-breakers-wizard/breaker-discovery/${id}`);
    await setup.scanThroughCloud('Scan for Devices', 'No breakers found');
    await setup.tap('breaker-discovery', 'Scan Again');
    await expect(setup.shown).toContainText('%');
    await cloud.change(PANEL, id, { online: null, status: 'NOT_READY' });
    // Moves the page's clock 130 seconds on, so the search runs out without a real wait.
    await page.clock.fastForward(130_000);
    await setup.until('Load Center is Offline');
    await expect(setup.shown.getByRole('button', { name: 'Scan Again' })).toBeDisabled();
    // Once the panel is back the notice of being offline can go, but the failed search has to
    // remain explained.
    await cloud.change(PANEL, id, { online: new Date().toISOString(), status: 'READY' });
    await expect(setup.shown).toContainText('Failed to complete breaker discovery');
    await expect(setup.shown).toContainText('The panel is offline.');

    // A full page load drops the progress of the walk, so these later steps have nothing to show
    // and lead home.
    for (const step of ['breaker-setup/0', 'breaker-setup-complete']) {
      await page.goto(`/load-center/add-breakers-wizard/${step}`);
      await setup.atHome();
    }
  });

  test("Back to the walk from a breaker's settings knows its new place, and from another panel's search begins anew", async ({
    page,
    setup,
    cloud,
  }) => {
    await cloud.reset('two-panels');
    const [cabin, workshop] = await Promise.all(
      ['Cabin', 'Workshop'].map((name) => cloud.named(PANEL, `${name} Panel`)),
    );
    const search = '/load-center/add-breakers-wizard/breaker-discovery';
    // Taken over before the app opens, so that its timers run on this clock from the start.
    await page.clock.install();
    await openInCabin(page, cloud, `${search}/${cabin.id}`);
    await setup.scanThroughCloud('Scan for Devices', 'We found 2 breakers');
    await setup.tap('breaker-discovery', 'Continue with Setup');
    await setup.at('breaker-setup/0');
    const position = setup.shown.locator('ion-select', { hasText: 'Panel Position' });
    await expect(position).toHaveJSProperty('value', 17);
    const bedrooms = await cloud.named('ResidentialBreaker', 'Bedrooms');
    await navigate(page, `/load-center/panel-breakers/${cabin.id}/breaker-settings/${bedrooms.id}`);
    // Gives Bedrooms the very position the walk has just proposed for the new breaker.
    await setup.select('Position', /^17/);
    await setup.tap('breaker-settings/[^/]+', 'Save');
    await setup.at('panel-breakers');
    await page.goBack();
    await setup.at('breaker-settings/[^/]+');
    await page.goBack();
    await setup.at('breaker-setup/0');
    // Returning must work out the proposal afresh, since 17 is no longer free.
    await expect(position).not.toHaveJSProperty('value', 17);

    await navigate(page, `${search}/${workshop.id}`);
    await setup.until(workshop.id);
    await page.goBack();
    await arriveAt(page, `**${search}/${cabin.id}`);
    // The search for the workshop replaced the earlier result, so the cabin's page offers a new
    // scan and does not show what was found before.
    await expect(setup.shown).toContainText('Scan for Devices');
  });
});

test.describe('a panel with shared and missing positions', () => {
  test.use({ expectedErrors: /status of 422/ });

  test('is put right by the two wizards', async ({ page, setup, cloud }) => {
    await cloud.reset('two-panels');
    const { id } = await cloud.named(PANEL, 'Workshop Panel');
    const blinking = () => blinkingIn(cloud);
    const choose = (position: number, name: string) =>
      setup.shown
        .getByRole('radiogroup', { name: `Position ${position}` })
        .getByRole('radio', { name })
        .click();
    await openInCabin(page, cloud, `/load-center/panel-breakers/${id}`);
    await setup.tapCard('panel-breakers', 'Positioning Conflicts');
    setup.checkedSteps = new Set(['panel-breakers']);
    const rows = (await setup.at('position-conflict-wizard/preflight')).locator('ion-item');
    // Welder is listed at 2 and at 4 because its two poles cover both, so a choice for one place
    // bears on the other.
    await expect(rows).toHaveText([
      /Position 1\s*Bench, Saw/,
      /Position 2\s*Welder, Drill/,
      /Position 4\s*Welder, Lathe/,
    ]);
    // After a reload the conflicts have to be found anew from the cloud's data.
    await page.reload();
    await expect(rows).toHaveCount(3);
    await setup.tap('position-conflict-wizard/preflight', 'Resolve Conflicts');

    const resolver = 'position-conflict-wizard/resolver';
    await setup.tap(resolver, 'Identify, Bench');
    await expect.poll(blinking).toEqual(['Bench']);
    await setup.tap(resolver, 'Identify, Saw');
    await expect.poll(blinking).toEqual(['Saw']);
    // Another panel that was looked at meanwhile answers late.
    const cabin = await cloud.named(PANEL, 'Cabin Panel');
    const address = `**/api/ResidentialBreakerPanels/${cabin.id}*`;
    // Resolves with the route itself, so the request stays unanswered until continue() is called
    // below.
    const asked = new Promise<Route>((resolve) => void page.route(address, resolve, { times: 1 }));
    await navigate(page, `/load-center/panel-settings/${cabin.id}`);
    const late = await asked;
    await page.goBack();
    await setup.at(resolver);
    // Set up before the release, as the answer could come at once. The cabin's data must not
    // replace the workshop's conflicts.
    const answered = page.waitForResponse(address);
    await late.continue();
    await answered;
    await choose(1, 'Saw');
    await choose(2, 'Drill');
    const drill = await cloud.named('ResidentialBreaker', 'Drill');
    await cloud.fail({ method: 'PUT', path: `/api/ResidentialBreakers/${drill.id}`, status: 422 });
    await setup.tap(resolver, 'Save & Finish');
    await setup.answer('Failed to update some breakers', 'OKAY');
    // Position 1 was saved and leaves the list. The refused write keeps 2 and 4 open, with the
    // earlier choices still ticked.
    await expect(setup.shown.getByRole('heading', { level: 2 })).toHaveText(['Position 2', 'Position 4']);
    await expect(setup.shown.getByRole('radio', { checked: true })).toHaveText(['Drill', 'Clear Position']);
    // Welder now takes 4 and with it 2. Drill and Lathe lose their places, as Bench did when Saw
    // got position 1.
    await choose(4, 'Welder');
    await setup.tap(resolver, 'Save & Finish');

    await setup.tapCard('panel-breakers', 'Un-Positioned Breakers');
    const later = (await setup.at('position-assignment-wizard/preflight')).getByRole('button', {
      name: 'Do this later',
    });
    // Two quick taps must raise one question; Cancel then stays on this step.
    await doubleTap(later);
    await setup.answer('Some breakers are still un-positioned', 'Cancel');
    await setup.tap('position-assignment-wizard/preflight', 'View Un-Positioned Breakers');
    // The order of the keys counts too: it is the order in which the list is expected to show
    // them.
    const places = { Bench: 3, Drill: 6, Lathe: 8, Compressor: 9, 'Yard Light': 10 };
    const list = 'position-assignment-wizard/resolver';
    await expect((await setup.at(list)).locator('ion-item')).toHaveText(Object.keys(places));
    setup.checkedSteps = undefined;
    // Saving returns to the list each time, so the next breaker can be tapped from there.
    for (const [name, position] of Object.entries(places)) {
      await setup.tap(list, name);
      await setup.at('breaker-settings/[^/]+');
      await setup.select('Position', `${position}`);
      await setup.tap('breaker-settings/[^/]+', 'Save');
    }
    await setup.tap(list, 'Finish');

    await expect(await setup.at('panel-breakers')).toContainText('Yard Light');
    await expect(setup.shown.locator('app-conflict-resolution-card')).toHaveCount(0);
    // Kiln and Kiln A both have 5, yet the card for conflicts is gone: a pair and its first half
    // share a place rightly, with the second half at 7.
    expect(await positionsIn(cloud, id)).toEqual({ ...places, Saw: 1, Welder: 2, Kiln: 5, 'Kiln A': 5, 'Kiln B': 7 });
  });

  // Opened by its address with no panel chosen, the wizard has nothing to work on and gives way to
  // the list of devices.
  test('cannot be repaired from a home that has no panel', async ({ page }) => {
    await storeSignIn(page);
    await page.goto('/load-center/position-assignment-wizard/resolver');
    await page.waitForURL('**/landing-tabs/devices');
  });
});
