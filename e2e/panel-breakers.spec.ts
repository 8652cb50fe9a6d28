/*
 * Watches the panel page while breaker records change underneath it, and follows the taps that
 * lead away from it. Tests that change records on an open page first wait until the cards are
 * loaded and the live connection stands, then make the change through the cloud fixture and expect
 * the card to follow without a reload. The last group makes the first request fail and expects a
 * message with a way to try again.
 */
import { Page } from '@playwright/test';
import { expect, storeSignIn, test } from './support/app.ts';
import { CloudControls } from './support/cloud-controls.ts';
import { answerAlert, choose, openAlert } from './support/dialogs.ts';
import { chooseHomeInMenu } from './support/homes.ts';
import { changeBreaker, openPanelPage, waitUntilLive } from './support/panel.ts';

const panelPage = (page: Page) => page.locator('app-load-center-panel-breakers');
const cells = (page: Page) => panelPage(page).locator('app-load-center-breaker-grid-cell');
/**
 * The text matches as a substring, whatever its case, so a name that is part of another breaker's
 * name would find both cards.
 */
const cell = (page: Page, name: string) => cells(page).filter({ hasText: name });
const tab = (page: Page, name: string) => panelPage(page).locator('ion-segment-button', { hasText: name });

/** Opens the page by its address, which it returns. */
const openPanel = async (page: Page, cloud: CloudControls) =>
  `/load-center/panel-breakers/${await openPanelPage(page, cloud, 'panel-breakers')}`;

/**
 * Must run before a test changes a record and expects the card to follow: until the page is
 * listening, a change could be missed or arrive as part of the first load.
 */
async function waitForCards(page: Page, cloud: CloudControls): Promise<void> {
  await cell(page, 'Kitchen').waitFor();
  await expect(page.locator('ion-loading')).toHaveCount(0);
  await waitUntilLive(cloud);
}

test('a breaker that trips changes its own card and nothing else, and stays with its panel', async ({
  page,
  cloud,
}) => {
  const address = await openPanel(page, cloud);
  await waitForCards(page, cloud);
  await expect(cell(page, 'Kitchen')).toHaveText(/Normal.*4\.2A/);
  // The handle keeps the Set inside the page, so the observer goes on filling it after this call
  // returns, and each later evaluate reads what has gathered by then. It starts once the cards are
  // loaded, so their first rendering is not counted.
  const touched = await panelPage(page)
    .locator('.app-web')
    .evaluateHandle((content) => {
      const places = new Set<string>();
      new MutationObserver((changes) => {
        for (const { target } of changes) {
          // A change of characterData has a text node as its target, which has no closest method,
          // so its parent element is taken instead.
          const element = target instanceof Element ? target : target.parentElement;
          const card = element?.closest('app-load-center-breaker-grid-cell');
          // A change outside the cards is noted with its element's name, so a failed comparison
          // tells where it happened. However many changes one card sees, the Set holds its name
          // once.
          places.add(card?.querySelector('.name')?.textContent ?? `outside the cards: ${element?.localName}`);
        }
      }).observe(content, { subtree: true, childList: true, attributes: true, characterData: true });
      return places;
    });

  const id = await changeBreaker(cloud, 'Kitchen', { currentState: 'OverloadTrip', rmsCurrent: 0 });

  // The pattern ends with the state, so the current shown before, 4.2A, has to be gone as well.
  await expect(cell(page, 'Kitchen')).toHaveText(/Over Load Trip$/);
  await expect(cell(page, 'Kitchen')).toHaveCSS('outline-style', 'dashed');
  expect(await touched.evaluate((places) => [...places])).toEqual(['Kitchen']);

  // Not even a notice that names another panel takes the breaker from its own.
  const panelId = address.split('/').pop();
  const data = { ResidentialBreaker: [{ id, currentState: 'ManualON', residentialBreakerPanelId: 'HDATA-OTHER' }] };
  // The notice is addressed to the panel on the page; only the row inside it claims another one.
  // The new state must therefore be taken over while the row's panel id is not.
  const notification = { event: 'saved', modelName: 'ResidentialBreakerPanel', modelId: panelId, data };
  const text = JSON.stringify({ type: 'notification', notification });
  await page.request.post('/test/sockets', { data: { action: 'send', text } });
  await expect(cell(page, 'Kitchen')).toHaveText(/Normal$/);
  // The card's text does not tell the panel id, so the row is read from the Angular component that
  // owns the card. The ng global exists only when Angular runs in development mode. Spreading the
  // row gives a plain object that can be passed out of the page.
  const shownRow = await cell(page, 'Kitchen').evaluate((card) => ({
    ...(window as any).ng.getOwningComponent(card).slot().primaryBreaker,
  }));
  expect(shownRow).toMatchObject({ id, residentialBreakerPanelId: panelId });
  expect(await touched.evaluate((places) => [...places])).toEqual(['Kitchen']);
});

test('what somebody else does shows at once: a breaker takes its new place, and with its panel the page goes', async ({
  page,
  cloud,
}) => {
  // The id of the stored sign-in is kept because the removal below is sent outside the page's own
  // code and needs it as its authorization header.
  const authorization = (await storeSignIn(page)).id;
  const address = await openPanel(page, cloud);
  await waitForCards(page, cloud);
  await expect(cell(page, 'Laundry')).toHaveText(/^7/);
  await changeBreaker(cloud, 'Laundry', { position: 17 });
  await expect(cell(page, 'Laundry')).toHaveText(/^17/);
  // The place that Laundry left must be drawn as a free one. The anchor keeps position 17 from
  // matching.
  await expect(cells(page).filter({ hasText: /^7Not Enrolled/ })).toBeVisible();
  // With Laundry on position 1, a click on Kitchen opens an alert about that position. The alert
  // has to be open when the panel is removed, since the last check wants it to go with the page.
  await changeBreaker(cloud, 'Laundry', { position: 1 });
  const id = address.split('/').pop();
  const log = await page.context().newPage();
  await log.goto(`/load-center/panel-events/${id}`);
  // Waiting for the entries makes sure that the second page has loaded the panel before it is
  // removed; both pages must then leave by themselves.
  await expect(log.locator('app-load-center-feed-item')).toHaveCount(6);
  await cell(page, 'Kitchen').click();
  await openAlert(page, 'position 1');

  await page.request.post(`/api/ResidentialBreakerPanels/${id}/removePanel`, { headers: { authorization } });
  await page.waitForURL('**/landing-tabs/devices');
  await log.waitForURL('**/landing-tabs/devices');
  await expect(page.locator('ion-alert')).toHaveCount(0);
});

test('the cards go on following their breakers after a lost connection', async ({ page, cloud }) => {
  await page.setViewportSize({ width: 1200, height: 800 });
  await storeSignIn(page);
  await page.goto('/landing-tabs/devices');
  await chooseHomeInMenu(page, 'Maple Street', 'Lake Cabin');
  await page.getByRole('button', { name: 'Manage' }).click();
  await page.getByText('Panel View').click();
  await waitForCards(page, cloud);

  await cloud.dropSockets();
  // There is no wait for a new connection here, so this change may happen while nobody listens and
  // the card still has to catch up. The second change comes after that and shows that the card
  // follows again.
  await changeBreaker(cloud, 'Well Pump', { currentState: 'GFCIFault' });
  await expect(cell(page, 'Well Pump')).toContainText('GFCI Fault');
  await changeBreaker(cloud, 'Well Pump', { currentState: 'ManualON' });
  await expect(cell(page, 'Well Pump')).toContainText('Normal');

  await panelPage(page).getByRole('button', { name: 'Back' }).click();
  await expect(page).toHaveURL(/panel-dashboard\/HDATA-/);
});

test('taps lead to the breaker, to a new one, or to the wizard that a conflict needs', async ({ page, cloud }) => {
  // Laundry on 5 collides with Heating, whose alert names position 3, and position 0 leaves Deck
  // without a place. Neither gets a card of its own, and each case brings up the button for its
  // wizard.
  await changeBreaker(cloud, 'Laundry', { position: 5 });
  await changeBreaker(cloud, 'Deck', { position: 0 });
  const heating = await cloud.named('ResidentialBreaker', 'Heating');
  const address = await openPanel(page, cloud);
  // Loads the panel page anew after each target is reached, so every tap starts from the same
  // state and not from what the previous one left open.
  const leadsTo = async (target: string) => {
    await page.waitForURL(`**${target}`);
    await page.goto(address);
  };
  await expect(cell(page, 'Heating').getByRole('img', { name: 'Positioning Conflict' })).toBeVisible();
  await expect(cells(page).filter({ hasText: /Laundry|Deck/ })).toHaveCount(0);

  // One alert stands before two ways: putting it off goes on to the breaker's settings, resolving
  // it goes to the wizard.
  await cell(page, 'Heating').click();

  await answerAlert(page, 'position 3', 'Do this later');
  await leadsTo(`${address}/breaker-settings/${heating.id}`);
  await cell(page, 'Heating').click();
  await answerAlert(page, 'position 3', 'Resolve');
  await leadsTo('/position-conflict-wizard/preflight');
  // Without exact, the name would also match the free position 16.
  await page.getByRole('button', { name: '6 Not Enrolled', exact: true }).click();
  await leadsTo(`${address}/create-virtual-breaker/6`);
  await page.getByRole('button', { name: 'Positioning Conflicts' }).click();
  await leadsTo('/position-conflict-wizard/preflight');
  await page.getByRole('button', { name: 'Un-Positioned Breakers' }).click();
  await page.waitForURL('**/position-assignment-wizard/preflight');
});

test.describe('when the cloud fails', () => {
  test.use({ expectedErrors: /status of 500|could not load/ });

  test('the breakers show without their energy figures, which can be asked for again', async ({ page, cloud }) => {
    // Only the first request fails, so the page has to show the breakers without it, and "Try
    // Again" can succeed later.
    await cloud.fail({ path: '/api/ResidentialBreakers/', status: 500, times: 1 });
    await openPanel(page, cloud);
    await waitForCards(page, cloud);
    await expect(page.locator('app-conflict-resolution-card')).toHaveCount(0);

    await tab(page, 'Consumption').click();
    await expect(panelPage(page).locator('app-load-failure')).toContainText('The consumption could not be loaded.');
    await panelPage(page).getByRole('button', { name: 'Try Again' }).click();
    const bars = panelPage(page).getByRole('listitem');
    await expect(bars.filter({ hasText: 'Kitchen' })).toHaveText(/\$\d+\.\d\d/);
    await expect(bars.filter({ hasText: 'Hallway' })).toHaveCount(0);

    await choose(panelPage(page).locator('ion-select'), 'kWh');
    // A digit must come before any dollar sign. "Kitchen$1.23" would fail, because nothing ahead
    // of its sign is a digit.
    await expect(bars.filter({ hasText: 'Kitchen' })).toHaveText(/^[^$]*\d/);
  });

  test('a panel that could not be loaded is not shown as an empty one', async ({ page, cloud }) => {
    await cloud.fail({ path: '/api/ResidentialBreakerPanels/', status: 500, times: 1 });
    await openPanel(page, cloud);
    await panelPage(page).getByText('The panel could not be loaded.').waitFor();
    // This count means something only after the message is up, since a page that is still loading
    // has no cells either.
    await expect(cells(page)).toHaveCount(0);
    await panelPage(page).getByRole('button', { name: 'Try Again' }).click();
    await expect(cell(page, 'Kitchen')).toBeVisible();
  });
});
