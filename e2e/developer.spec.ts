/*
 * Walks through the developer pages in a browser of phone size: dashboard, live diagnostics, panel
 * editor, mock switches, sample graphs, rosters and error handling. Small locators built on
 * `shown` and the panel helpers find titles, fields and values on the page in view. Changes are
 * made either in the page and looked up in `cloud`, or in `cloud` and awaited in the page. Some
 * results appear only in the browser's console, so those tests begin collecting with `consoleOf`
 * before they do anything else.
 */
import type { Page } from '@playwright/test';
import { expectAccessible } from './support/accessibility.ts';
import { expect, storeSignIn, test } from './support/app.ts';
import { answerAlert, choose, closeModal } from './support/dialogs.ts';
import { arriveAt, consoleOf, shown } from './support/pages.ts';
import { button, choice, field, openInCabin } from './support/panel.ts';

test.use({ viewport: { width: 390, height: 844 } });

const editor = '/development/load-center-panel-editor';
const diagnostics = (page: Page) => page.locator('app-developer-realtime-diagnostics-modal');
/**
 * Finds the row by its exact key and then takes the value beside it. Without `exact`, a key that
 * is part of a longer one would match both rows.
 */
const valueOf = (page: Page, key: string) =>
  diagnostics(page)
    .locator('app-kvp-item', { has: page.locator('.key').getByText(key, { exact: true }) })
    .locator('.value');
/**
 * Only a header directly under the page counts, so those nested deeper in its content don't make
 * the locator ambiguous.
 */
const title = (page: Page) => shown(page).locator('> ion-header ion-title');
const goBack = (page: Page) => shown(page).locator('> ion-header').getByRole('button', { name: 'Back' }).click();

test.describe('the ways into the pages', () => {
  // A browser has no biometrics, and the links to an invitation carry no token: the pages report both.
  test.use({ expectedErrors: /BiometricsTestingPage|AcceptInvitationPage|Invitations\/1\/accept/ });

  test('every link of the dashboard opens its page', async ({ page, cloud }) => {
    await openInCabin(page, cloud, '/development');
    const links = page.locator('app-development-dashboard ion-item');
    // `links.all()` doesn't wait for the list, so the count has to be settled first. It also has
    // to be changed whenever the dashboard gains or loses a link.
    await expect(links).toHaveCount(18);
    // The lock's dashboard says that the home has no link.
    const notice = page.locator('ion-alert', { hasText: 'No Integrations Found' });
    // The alert comes up at a moment the test can't foresee. Playwright calls the handler when the
    // alert is in the way of an action, and then carries on with that action.
    await page.addLocatorHandler(notice, () => notice.getByRole('button').last().click());
    for (const link of await links.all()) {
      await link.click();
      await expect(links.first()).toBeHidden();
      await expect(title(page)).not.toBeEmpty();
      await goBack(page);
      await expect(title(page)).toHaveText('Developer Dashboard');
    }
  });

  test('every development page opens', async ({ page }) => {
    // Opens the list afresh for each link rather than going back, so no page depends on the one
    // before. The bound and the count below have to change together.
    for (let index = 0; index < 15; index++) {
      await page.goto('/development/dev-pages');
      const links = page.locator('app-dev-pages ion-item');
      await expect(links).toHaveCount(15);
      await links.nth(index).click();
      await expect(links.first()).toBeHidden();
      await expect(shown(page)).not.toBeEmpty();
    }
  });
});

test('the diagnostics follow a device, and only a test cloud offers them for a switch', async ({ page, cloud }) => {
  await storeSignIn(page);
  const { id } = await cloud.named('IotSwitch', 'Floor Lamp');
  await page.goto(`/iot-mma-settings/${(await cloud.named('IotMma', 'Workshop Meter')).id}`);
  await expect(button(page, 'Real Time Diagnostics')).toBeVisible();
  await page.goto(`/iot-switch-advanced-settings/${id}`);
  await expect(shown(page).locator('ion-select').first()).toBeVisible();
  // The select above is awaited first, since on a page still loading the button would be missing
  // anyway.
  await expect(button(page, 'Real Time Diagnostics')).toHaveCount(0);

  // Points the app at a host name beginning with 'dev' on the same port. It takes the reload below
  // for the page to offer the diagnostics.
  await page.evaluate(() => localStorage.setItem('cloudBaseUrl', `http://dev.localhost:${location.port}`));
  await page.reload();
  await button(page, 'Real Time Diagnostics').click();
  await expect(valueOf(page, 'Model Type')).toHaveText('IotSwitch');
  await expect(valueOf(page, 'brightness')).toHaveText('40');
  await expectAccessible(page, 'the diagnostics');

  // One member for each kind of value that is awkward to show: a blank becomes '<Empty String>',
  // null and false are spelled out, and an object appears as JSON.
  const members = { Blank: ' ', Empty: null, Flag: false, Nested: { a: [1, 2] }, _zero: 0 };
  await cloud.change('IotSwitch', id, { brightness: 65, ...members });
  await expect(valueOf(page, 'brightness')).toHaveText('65');
  const cells = await diagnostics(page).locator('.key, .value').allTextContents();
  // Keys and values alternate, so positions 4 to 13 are the five added members, after the first
  // two rows. The texts are read once without waiting, which is why the new brightness is awaited
  // above.
  expect(cells.slice(4, 14).join(' ')).toBe('Blank <Empty String> Empty null Flag false Nested {"a":[1,2]} _zero 0');
});

test.describe('the editor', () => {
  test.use({ expectedErrors: /Failed to load resource/ });

  // The value is entered as JSON where it can be read as such: '"42"' is stored as text, while a
  // bare 42 becomes a number.
  async function save(page: Page, property: string, value: string): Promise<void> {
    await choose(choice(shown(page), 'Target Property'), property);
    await field(page, 'Desired Value').fill(value);
    await button(page, 'Save').click();
  }

  test("changes a panel's members, and is closed after a sign-out", async ({ page, cloud }) => {
    const { id } = await cloud.named('ResidentialBreakerPanel', 'Cabin Panel');
    const stored = async () => (await cloud.records('ResidentialBreakerPanel')).find((panel) => panel.id === id);
    const name = shown(page).locator('app-kvp-item .value').first();
    await openInCabin(page, cloud, editor);
    await button(page, /Cabin Panel/).click();
    await expect(name).toHaveText('Cabin Panel');
    await expect(button(page, 'Save')).toBeDisabled();

    await save(page, 'name', '"42"');
    await expect.poll(stored).toMatchObject({ name: '42' });
    await expectAccessible(page, "the editor's panel");
    await save(page, 'wifiSSID', '42');
    await expect.poll(stored).toMatchObject({ wifiSSID: 42 });
    await cloud.forget();
    await save(page, 'id', 'other');
    await expect.poll(cloud.writes).toHaveLength(1);
    // Changing the id does send a request, but without any member in it. A missing body counts the
    // same as an empty one here.
    expect((await cloud.writes())[0].body ?? {}).toEqual({});

    // Refused once, the page must go back to the stored name, '42', instead of keeping the one it
    // tried to save.
    await cloud.fail({ method: 'PUT', path: '/api/ResidentialBreakerPanels', status: 500, times: 1 });
    await save(page, 'name', 'Refused');
    await answerAlert(page, 'Looks like we need to fix something', 'OKAY');
    await expect(name).toHaveText('42');
    // The diagnostics watch the same panel, and must not take the page's live changes along when they close.
    await button(page, 'Real Time Diagnostics').click();
    await closeModal(diagnostics(page), 'Close');
    await cloud.change('ResidentialBreakerPanel', id, { name: 'From elsewhere' });
    await expect(name).toHaveText('From elsewhere');

    await page.setViewportSize({ width: 1280, height: 800 });
    await page.setViewportSize({ width: 390, height: 844 });
    await page.goto('/landing-tabs/devices');
    await page.getByRole('button', { name: 'Menu' }).click();
    await page
      .locator('ion-menu')
      .getByText(/Log ?out|Sign out/i)
      .click();
    await arriveAt(page, '**/login');
    const others = ['local-wifi-ota', 'iot-switch-mock-settings/1', 'rssi-testing'].map(
      (name) => `/development/${name}`,
    );
    // Signed out, the editor and two of the other pages have to stay closed; only the one with
    // 'rssi' in its path opens.
    for (const path of [`${editor}/panels/${id}`, ...others]) {
      const isOpened = await page.evaluate((path) => {
        const { ng } = window as any;
        // Navigates inside the running app, where `page.goto` would start it anew. The router's
        // promise gives true when the page was opened and false when it was refused.
        return ng.ɵgetRouterInstance(ng.getInjector(document.querySelector('app-login'))).navigateByUrl(path);
      }, path);
      expect(isOpened, path).toBe(path.includes('rssi'));
    }
  });

  test('trips a breaker and gives it energy points', async ({ page, cloud }) => {
    const { id, residentialBreakerPanelId: panelId } = await cloud.named('ResidentialBreaker', 'Well Pump');
    await openInCabin(page, cloud, `${editor}/panels/${panelId}/breakers`);
    await button(page, /Well Pump.*Model: QBR115 - Position: 9 - Poles: 1/).click();
    await page.waitForURL(`**/breakers/${id}`);
    // Loaded from its address alone, the page has to find the breaker without the list it came
    // from.
    await page.reload();
    await expect(shown(page).locator('app-kvp-item').first()).toContainText('Well Pump');

    await button(page, 'Real Time Diagnostics').click();
    // The diagnostics opened from a breaker carry the id of its panel, although the state below is
    // the breaker's.
    await expect(valueOf(page, 'Model ID')).toHaveText(panelId);
    await expect(valueOf(page, 'currentState')).toHaveText('ManualON');
    await closeModal(diagnostics(page), 'Close');
    // The diagnostics are closed for the trip and opened again after it, so 'SoftwareTrip' is read
    // from a fresh view.
    await button(page, 'Trip').click();
    await button(page, 'Real Time Diagnostics').click();
    await expect(valueOf(page, 'currentState')).toHaveText('SoftwareTrip');
    await closeModal(diagnostics(page), 'Close');

    await button(page, 'Generate Energy Points').click();
    // The generated points are told from others by position 1337. An array in `toMatchObject` must
    // match in length, so there have to be exactly ten, all of this breaker. They are polled for,
    // as the click doesn't wait until they are stored.
    await expect
      .poll(async () => (await cloud.records('ResidentialBreakerSnapshot')).filter(({ position }) => position === 1337))
      .toMatchObject(Array(10).fill({ residentialBreakerId: id }));
  });
});

test('the panel view and the graphs draw their samples without an account', async ({ page, cloud }) => {
  const log = consoleOf(page);
  await page.goto('/development/panel-view-tester');
  const cells = page.locator('app-load-center-panel-view .grid > button');
  await expect(cells).toHaveCount(35);
  // `and` keeps the cells that fit both locators: 7 of the 35 span two tracks of the grid.
  await expect(cells.and(page.locator('[style*="span 2"]'))).toHaveCount(7);
  await expect(page.getByText(/conflict/i)).toHaveCount(0);
  // Row 1, column 2 is an empty slot, and 'Dining Room' a breaker. The two clicks have to be
  // reported as different events, in this order.
  await cells.and(page.locator('[style*="grid-area: 1 / 2"]')).click();
  await cells.filter({ hasText: 'Dining Room' }).click();
  await expect
    .poll(() => log.flatMap((line) => /\w+SlotSelect/.exec(line) ?? []))
    .toEqual(['emptySlotSelect', 'onBreakerSlotSelect']);
  // No request for a home or anything in it may have gone out, since nobody is signed in.
  expect((await cloud.requests()).filter(({ path }) => /Residen/.test(path))).toEqual([]);

  await page.goto('/development/load-center-graph-testing');
  await expect(page.locator('app-load-center-consumption-graph td').last()).toHaveText('2.93 kWh');
  const values = page.locator('app-load-center-breaker-consumption-graph .value');
  await expect(values).toHaveText(Array(6).fill('$42.00'));
  await choose(shown(page).locator('ion-select'), 'Raw');
  // The same samples without their unit: '$42.00' turns into '42'.
  await expect(values).toHaveText(Array(6).fill('42'));
});

test('mock switches stay whole through reloads, and never reach the cloud', async ({ page, cloud }) => {
  const list = '/development/iot-switch-mock-list';
  const rows = page.locator('app-iot-switch-mock-list ion-item-sliding');
  await storeSignIn(page);
  await page.goto(list);
  // An empty list offers 'Generate New Model', one with entries offers 'Add'. The second round
  // therefore also shows that the first mock was kept.
  for (const [start, name] of [
    ['Generate New Model', 'First'],
    ['Add', 'Second'],
  ]) {
    await button(page, start).click();
    await expect(field(page, 'Name')).toHaveValue(/^QSW01 [\dA-F]{4}$/);
    await field(page, 'Name').fill(name);
    await button(page, 'Save').click();
    await goBack(page);
    await expect(title(page)).toHaveText('IotSwitch Mock List');
  }
  await rows.first().click();
  await button(page, 'Show Settings').click();
  await field(page, 'Device Name').fill('Renamed');
  await field(page, 'Device Name').press('Enter');
  await expect(page.locator('ion-toast')).toContainText('saved');
  await page.goBack();
  await page.waitForURL('**/iot-switch-mock-settings/*');
  // The new name was entered on the ordinary settings page. After a reload the mock's own page
  // must show it, so it was stored and not just held in memory.
  await page.reload();
  await expect(field(page, 'Name')).toHaveValue('Renamed');
  await expectAccessible(page, "a mock's settings");
  await button(page, 'Save').click();
  await goBack(page);
  await expect(rows).toHaveText([/Renamed.*9999_0000_/, /Second.*9999_0000_/]);

  // The numbers are the rows left after each deletion, so the loop ends with an empty list.
  for (const left of [1, 0]) {
    // Opens the row's hidden options through Ionic's own method, which spares the test a swipe.
    await rows.first().evaluate((row: HTMLIonItemSlidingElement) => row.open('end'));
    await rows.first().getByText('Delete').click();
    await expect(rows).toHaveCount(left);
  }
  await expect(button(page, 'Generate New Model')).toBeVisible();
  // A path with a 13-digit id after 'IotSwitches/' would mean that a mock had been asked for in
  // the cloud.
  expect((await cloud.requests()).filter(({ path }) => /IotSwitches\/\d{13}/.test(path))).toEqual([]);
});

test("a bridge's orphan is named in the log and taken off; an offline bridge keeps its nodes", async ({
  page,
  cloud,
}) => {
  const log = consoleOf(page);
  const { id } = await cloud.named('IotBridge', 'Hallway Bridge');
  const nodes = page.locator('app-iot-bridge-node-removal ion-item');
  await storeSignIn(page);
  await page.goto(`/iot-bridge-settings/${id}`);
  await button(page, 'Delete Enrolled Nodes').click();
  await expect(nodes).toHaveCount(2);
  await expectAccessible(page, "a bridge's nodes");
  await button(page, 'Load Orphans').click();
  // The page only logs which serial is orphaned, so the test polls the collected lines for it.
  await expect.poll(() => log.join()).toContain('orphaned serials result: ["D40E_33B7_0002"]');
  // The loading overlay has to be gone before the next click, which it would otherwise catch.
  await expect(page.locator('ion-loading')).toHaveCount(0);
  await nodes.filter({ hasText: 'D40E_33B7_0002' }).getByRole('button').click();
  await expect(nodes).toHaveCount(1);
  await expect(nodes).not.toContainText('D40E_33B7_0002');

  await expect(page.locator('ion-loading')).toHaveCount(0);
  // Offline, the bridge can't let go of a node. The attempt has to end in an alert, with the
  // remaining node still listed.
  await cloud.change('IotBridge', id, { connected: false });
  await nodes.getByRole('button').click();
  await answerAlert(page, 'Looks like we need to fix something', 'OKAY');
  await expect(nodes).toHaveCount(1);
});

test('the rosters show every component and picture', async ({ page }) => {
  await page.goto('/development/dev-pages');
  // The list was opened by its address, without the dashboard before it, yet 'Back' has to lead
  // there.
  await goBack(page);
  await button(page, 'Component Roster').click();
  const labels = page.locator('app-component-roster .page > h2');
  // The counts of components and pictures are fixed on purpose of comparison: adding or removing
  // one means changing the number here.
  await expect(labels).toHaveCount(84);
  await labels.last().click();
  await expect(labels.last()).toHaveText('web-header');
  await goBack(page);
  await expect(labels).toHaveCount(0);
  await expect(page).toHaveURL(/development\/dashboard$/);

  await button(page, 'Image Roster').click();
  await expect(page.locator('figure')).toHaveCount(454);
  // `fill` replaces the previous text, so each count is taken from the whole roster and not from
  // what the last search left.
  for (const [text, count] of Object.entries({ svg: 308, '64_': 6, Icon: 0 })) {
    await page.getByRole('searchbox').fill(text);
    await expect(page.locator('figure')).toHaveCount(count);
  }
});

test.describe('failures that nobody catches', () => {
  test.use({ expectedErrors: /AppErrorHandlerService/ });

  test('each is written down once, and the app goes on', async ({ page }) => {
    const log = consoleOf(page);
    // The keys are the buttons' labels and the values what the log must say for each. Clicks and
    // comparison both run through this object, so its order is also the order expected in the log.
    const expected = {
      'Throw generic error': /<message> = generic error/,
      'Throw specific error': /<raw> = TypeError/,
      'Throw object': /<json> = {"errorHandlerObjectTest":true}/,
      'Throw five': /<raw> = 5$/,
      'Throw promise rejection': /<raw> = test promise rejection$/,
    };
    await page.goto('/development/error-handler-testing');
    for (const name of Object.keys(expected)) await button(page, name).click();
    await goBack(page);
    await expect(title(page)).toHaveText('Developer Dashboard');
    // The whole filtered list is compared: five failures, five lines. One logged twice or not at
    // all changes the length and fails the test.
    expect(log.filter((line) => line.includes('> error was:'))).toEqual(
      Object.values(expected).map((pattern) => expect.stringMatching(pattern)),
    );
  });
});
