/*
 * Drives the settings page of one breaker through trips, renames, moves, pairings, deletions,
 * alerts, updates and usage, and checks both the page and what reached the cloud. Tests usually
 * open the page with openBreaker, then have the cloud fixture refuse, delay or lose a reply before
 * the action it concerns. panelWrites lists the writes received, and cloud.forget drops earlier
 * ones, so an exact list proves that nothing else was sent. After a save or delete the page
 * returns to the grid of breakers, which tapCell waits for before it opens the next one.
 */
import { Page } from '@playwright/test';
import { expectAccessible } from './support/accessibility.ts';
import { expect, test } from './support/app.ts';
import { CloudControls } from './support/cloud-controls.ts';
import { answerAlert, choose, openAlert } from './support/dialogs.ts';
import { doubleTap } from './support/double-tap.ts';
import { arriveAt, shown } from './support/pages.ts';
import {
  button,
  cell,
  changeBreaker,
  choice,
  field,
  grantRole,
  loseReply,
  openInCabin,
  openPanelPage,
  openTab,
  panelWrites,
  waitUntilLive,
} from './support/panel.ts';

// The tests below provoke these failures on purpose, so the messages they leave must not count
// against them.
test.use({ expectedErrors: /status of (500|404|422)|could not load|ERR_FAILED/ });

const saveError = 'Unknown error occurred while attempting to save breaker data';
const tripQuestion = 'Do you want to trip this breaker?';
const status = (page: Page) => shown(page).locator('.status[role=status]');
const breaker = (cloud: CloudControls, name: string) => cloud.named('ResidentialBreaker', name);
/**
 * The path is the common beginning of the addresses of breakers and of panels, so the helper can
 * refuse a trip, which is written to the breaker, as well as an alert, which is stored with the
 * panel.
 */
const refuseNext = (cloud: CloudControls, method: string, times = 1) =>
  cloud.fail({ method, path: '/api/ResidentialBreaker', status: 500, times });

/**
 * Returns the record as it was before the page opened; later changes have to be read again through
 * breaker(). A lone breaker offers Delete and a pair offers Decouple, so either button shows that
 * the page has loaded. Waiting until it is live matters for tests that change the cloud next and
 * expect the page to follow.
 */
async function openBreaker(page: Page, cloud: CloudControls, name: string) {
  const row = await breaker(cloud, name);
  await openInCabin(
    page,
    cloud,
    `/load-center/panel-breakers/${row.residentialBreakerPanelId}/breaker-settings/${row.id}`,
  );
  await expect(button(page, /^(Delete|Decouple) /)).toBeVisible();
  await waitUntilLive(cloud);
  return row;
}

/** The breaker's page has gone, and the grid's load has ended. */
const backAtGrid = (page: Page) =>
  expect(page.locator('app-load-center-panel-breaker-settings, ion-loading')).toHaveCount(0);

/**
 * Both pages can be in the document during a transition. Waiting first keeps the tap off a grid
 * that is still loading, and the hidden grid at the end shows that the next page has taken over.
 */
async function tapCell(page: Page, name: string | RegExp): Promise<void> {
  await backAtGrid(page);
  await cell(page, name).click();
  await expect(page.locator('app-load-center-panel-breakers')).toBeHidden();
}

test('a trip is asked for, sent once, and shown when the breaker reports it', async ({ page, cloud, browser }) => {
  const { id, residentialBreakerPanelId: panelId } = await openBreaker(page, cloud, 'Kitchen');
  // A second viewer with its own browser context, who can learn of the trip only through the
  // cloud.
  const other = await browser.newPage();
  await openPanelPage(other, cloud, 'panel-breakers');
  // Two pages are open now, and both have to be live before the trip is sent.
  await waitUntilLive(cloud, 2);
  await expect(cell(other, 'Kitchen')).toContainText('Normal');
  // The texts of the other cells, compared before and after to show that the trip touches Kitchen
  // alone.
  const otherCells = () =>
    shown(other).locator('app-load-center-breaker-grid-cell', { hasNotText: 'Kitchen' }).allTextContents();
  const before = await otherCells();
  await expectAccessible(page, 'a smart breaker');

  await button(page, 'Trip Breaker').click();
  await answerAlert(page, tripQuestion, 'Cancel');
  // A cancelled question must leave no write behind.
  expect(await panelWrites(cloud)).toEqual([]);

  await refuseNext(cloud, 'PUT');
  await button(page, 'Trip Breaker').click();
  await answerAlert(page, tripQuestion, 'TRIP');
  await answerAlert(page, saveError, 'Ok');
  // The refused trip must not be shown as done.
  await expect(status(page)).toContainText('Normal');

  // Drops the refused write, so that the exact list below holds just the trip that succeeds.
  await cloud.forget();
  // The button's offset is compared before and after the trip: if the new status moved the layout,
  // a second tap could land on Delete Breaker.
  const placeOfDelete = () => button(page, 'Delete Breaker').evaluate((element: HTMLElement) => element.offsetTop);
  const formerPlace = await placeOfDelete();
  // Both the button and the answer are tapped twice in quick succession. One question and one PUT
  // have to come of it.
  await doubleTap(button(page, 'Trip Breaker'));
  await doubleTap((await openAlert(page, tripQuestion)).getByRole('button', { name: 'TRIP' }));
  await expect(status(page)).toContainText('Software Trip');
  await expect(status(page)).toHaveClass(/fault/);
  expect(await placeOfDelete()).toBe(formerPlace);
  await expect(button(page, 'Trip Breaker')).toBeDisabled();
  expect(await panelWrites(cloud)).toEqual([[`PUT ${id}`, { remoteTrip: true }]]);
  // The other viewer's cell ends with the new state, though nothing was done on that page.
  await expect(cell(other, 'Kitchen')).toHaveText(/Software Trip$/);
  expect(await otherCells()).toEqual(before);

  await other.goto(`/load-center/panel-events/${panelId}`);
  await expect(other.locator('app-load-center-feed-item').first()).toHaveText(/KitchenPosition 1Remote Trip/);
  await other.close();
});

test('no trip goes to a panel that is offline or updating, or to the breaker of another panel', async ({
  page,
  cloud,
}) => {
  // A panel of another home, which serves at the end as the wrong panel in an address that names
  // Kitchen.
  await cloud.change('ResidentialBreakerPanel', 'HDATA-OTHER', {
    name: 'Barn',
    residenceId: 2,
    panelSize: 8,
    online: 'now',
  });
  const { id, residentialBreakerPanelId: panelId } = await openBreaker(page, cloud, 'Kitchen');
  await cloud.change('ResidentialBreakerPanel', panelId, { updateStatus: 'UPDATING' });
  await expect(button(page, 'Trip Breaker')).toBeDisabled();
  // The update is ended again, so the button can be tapped and being offline is the one obstacle
  // left.
  await cloud.change('ResidentialBreakerPanel', panelId, { updateStatus: '' });

  await button(page, 'Trip Breaker').click();
  // The panel goes offline while the question is open. The state that allowed the tap is out of
  // date by then, so it has to be checked once more when TRIP is answered.
  await cloud.change('ResidentialBreakerPanel', panelId, { online: null });
  await expect(page.locator('app-conflict-resolution-card')).toContainText('Load Center is Offline');
  await answerAlert(page, tripQuestion, 'TRIP');
  await answerAlert(page, 'Load Center is Offline', 'Ok');
  await expect(button(page, 'Trip Breaker')).toBeDisabled();

  // Kitchen's id under the Barn panel's address. The page must not open there, but give way to
  // that panel's own grid.
  await page.goto(`/load-center/panel-breakers/HDATA-OTHER/breaker-settings/${id}`);
  await arriveAt(page, '**/panel-breakers/HDATA-OTHER');
  expect(await panelWrites(cloud)).toEqual([]);
});

test('the page follows the breaker while a name is typed, and saves that name alone', async ({ page, cloud }) => {
  const { id } = await openBreaker(page, cloud, 'Kitchen');
  // Left unsaved on purpose: the live changes that follow must not overwrite it.
  await field(page, 'Name').fill('Kitch');
  await changeBreaker(cloud, 'Kitchen', { currentState: 'overloadtrip', rmsCurrent: 0.1, branchType: 'Sauna' });
  await expect(status(page)).toContainText('Over Load Trip');
  await expect(shown(page).locator('.readings')).toContainText('Current0.1');
  await expect(choice(shown(page), 'Branch Type').locator('.select-text')).toHaveText('Sauna');

  // The next change happens with the connection cut, so the page has to catch up by itself once it
  // is back.
  await cloud.dropSockets();
  // A state the page has no name for is shown as Unknown, not left at the old one.
  await changeBreaker(cloud, 'Kitchen', { currentState: 'Levitating' });
  await expect(status(page)).toContainText('Unknown');
  await expect(field(page, 'Name')).toHaveValue('Kitch');

  await button(page, 'Save').click();
  await expect(cell(page, 'Kitch')).toBeVisible();
  // The branch type was changed from elsewhere in the meantime. It must not be in the write, or a
  // save of the name could undo such a change.
  expect(await panelWrites(cloud)).toEqual([[`PUT ${id}`, { name: 'Kitch' }]]);

  await backAtGrid(page);
  await cloud.fail({ method: 'GET', path: '/api/ResidentialBreakerPanels', status: 500 });
  await tapCell(page, 'Kitch');
  await expect(shown(page)).toContainText('The panel could not be loaded.');
  // Without the panel's data neither a field nor Delete may be offered, as there would be nothing
  // sound to act on. The two locators are joined with or(), so one count covers both.
  await expect(shown(page).locator('input, ion-select').or(button(page, 'Delete Breaker'))).toHaveCount(0);
  await button(page, 'Try Again').click();
  await expect(field(page, 'Name')).toHaveValue('Kitch');
});

test('a move asks about the breaker under the second pole, and un-positions that one alone', async ({
  page,
  cloud,
}) => {
  // changeBreaker gives back the id, used below in addresses. The name contains markup, which the
  // question has to show as plain text.
  const bedrooms = await changeBreaker(cloud, 'Bedrooms', { name: '<b>Beds</b>' });
  const { id } = await openBreaker(page, cloud, 'Heating');
  // Heating has two poles, so position 6 also takes 8, and the question must concern the breaker
  // found there.
  await choose(choice(shown(page), 'Position'), '6');
  await button(page, 'Save').click();
  await answerAlert(page, 'un-position <b>Beds</b> and', 'Cancel');
  expect(await panelWrites(cloud)).toEqual([]);

  // The move itself is stored, the neighbour's part is refused.
  await cloud.fail({ method: 'PUT', path: `/api/ResidentialBreakers/${bedrooms}`, status: 500 });
  await button(page, 'Save').click();
  await answerAlert(page, 'Positioning Conflict', 'Yes, Continue');
  await answerAlert(page, saveError, 'Ok');
  // After the half-failed save the page still counts as unsaved, so leaving asks first. Cancel
  // stays, and the save can be tried again.
  await button(page, 'Back').click();
  await answerAlert(page, 'Unsaved Changes', 'Cancel');

  await cloud.forget();
  await button(page, 'Save').click();
  await answerAlert(page, 'Positioning Conflict', 'Yes, Continue');
  await expect(cell(page, 'Heating')).toHaveText(/^68Heating/);
  await expect(shown(page).locator('app-conflict-resolution-card')).toHaveText(/Un-Positioned Breakers/);
  // The order matters: the moved breaker is written first, then its neighbour is set to 0, which
  // means no position. The repeated save sends both again, although the first had been stored
  // already.
  expect(await panelWrites(cloud)).toEqual([
    [`PUT ${id}`, { position: 6 }],
    [`PUT ${bedrooms}`, { position: 0 }],
  ]);
});

test('a plain breaker is declared, changed and deleted', async ({ page, cloud }) => {
  await openPanelPage(page, cloud, 'panel-breakers');
  // A cell's text begins with its position, so the pattern is anchored to avoid a 17 elsewhere.
  await tapCell(page, /^17Not Enrolled/);
  await expect(choice(shown(page), 'Panel Position').locator('.select-text')).toHaveText('17 - Breaker 17');
  await choose(choice(shown(page), 'Breaker Type'), 'GFCI 2-Pole');
  await choose(choice(shown(page), 'Poles'), '2');
  await field(page, 'Breaker Name').fill('Sauna');
  await expectAccessible(page, 'a new plain breaker');
  await button(page, 'Save').click();
  // Two poles from 17 on take 17 and 19, the next place on the same side, and the cell shows both
  // numbers before the name.
  await expect(cell(page, 'Sauna')).toHaveText('1719Sauna');
  const created = await breaker(cloud, 'Sauna');
  expect(created).toMatchObject({ hwVersion: 'GFCI2Pole', model: 'NONE-1', poles: 2, branchType: 'None' });
  // The field has to be absent from the record, not merely empty.
  expect(created).not.toHaveProperty('series');

  await tapCell(page, 'Hallway');
  await choose(choice(shown(page), 'Poles'), '2');
  await button(page, 'Save').click();
  // The same rule from 4 on: a second pole adds position 6.
  await expect(cell(page, 'Hallway')).toHaveText('46Hallway');
  expect(await breaker(cloud, 'Hallway')).toMatchObject({ model: 'NONE-2', poles: 2 });

  await tapCell(page, 'Sauna');
  await button(page, 'Delete Breaker').click();
  await answerAlert(page, 'about to delete', 'Delete');
  // Deleting frees the place of the second pole too, so 19 is a cell of its own again.
  await expect(cell(page, /^19Not Enrolled/)).toBeVisible();
});

test('a new breaker takes a position only once it exists, and a second try makes no second one', async ({
  page,
  cloud,
}) => {
  const { residentialBreakerPanelId: panelId } = await breaker(cloud, 'Kitchen');
  // Opens the form for a new breaker at position 1, which Kitchen holds, so each save has to ask
  // about Kitchen.
  await openInCabin(page, cloud, `/load-center/panel-breakers/${panelId}/create-virtual-breaker/1`);
  const save = async () => {
    await button(page, 'Save').click();
    await answerAlert(page, 'un-position Kitchen', 'Yes, Continue');
  };
  await refuseNext(cloud, 'POST');
  await save();
  await answerAlert(page, saveError, 'Ok');
  // Creation failed, so Kitchen must still be in its place. Clearing it first would have left the
  // position with no breaker.
  expect(await breaker(cloud, 'Kitchen')).toMatchObject({ position: 1 });

  // Nor can the cloud be asked whether it has the breaker.
  await loseReply(page, '**/residentialBreakers');
  // The breaker now exists in the cloud, but the page knows neither that nor how to find out,
  // since its reads are refused as well.
  await refuseNext(cloud, 'GET', 4);
  await save();
  await answerAlert(page, 'Something went wrong', 'Ok');
  // A new name tells the second try from the first.
  await field(page, 'Breaker Name').fill('Pantry');
  await save();
  await expect(cell(page, 'Pantry')).toHaveText('1Pantry');
  const declared = (await cloud.records('ResidentialBreaker')).filter(({ id }) => id.includes('-PB-'));
  // One declared breaker with the later name: the second try found the one created before and
  // changed it instead of adding another. Then Kitchen gives up its position.
  expect(declared).toMatchObject([{ name: 'Pantry' }]);
  expect(await breaker(cloud, 'Kitchen')).toMatchObject({ position: 0 });
});

test('a grid that could not be loaded again says so, and shows what was saved; so does an offline one', async ({
  page,
  cloud,
}) => {
  const panelId = await openPanelPage(page, cloud, 'panel-breakers');
  await waitUntilLive(cloud);
  await tapCell(page, /^17Not Enrolled/);
  await expect(field(page, 'Breaker Name')).toBeVisible();
  // Set once the form is ready, so the failure meets the grid's load after the save and not the
  // form's own.
  await cloud.fail({ method: 'GET', path: '/api/ResidentialBreakerPanels', status: 500 });
  await button(page, 'Save').click();
  // The saved breaker is visible although the reload failed, so the grid must take it from the
  // save itself. Try Again then replaces this with the cloud's state.
  await expect(cell(page, 'Breaker 17')).toBeVisible();
  await expect(shown(page)).toContainText('The panel could not be loaded.');
  await button(page, 'Try Again').click();
  await expect(page.locator('app-load-failure, ion-loading')).toHaveCount(0);

  await waitUntilLive(cloud);
  await cloud.change('ResidentialBreakerPanel', panelId, { online: null });
  await expect(shown(page)).toContainText('Load Center is Offline');
});

test('a pairing and a delete whose replies are lost end as what they are, and a page leaves with its breaker', async ({
  page,
  cloud,
}) => {
  await openBreaker(page, cloud, 'Dryer B');
  await loseReply(page, '**/residentialBreakers');
  await button(page, 'Create Metering Accessory Pairing').click();
  // The pair is stored though its reply was lost. The page has to find that out and return to the
  // grid as after a normal success.
  await tapCell(page, 'Dryer A - Dryer B');

  await loseReply(page, '**/removeBreaker');
  await button(page, 'Decouple Metering Accessories').click();
  await answerAlert(page, 'about to delete', 'Delete');
  // Both halves stand alone again, and the missing reply must not end in an error message, since
  // the removal did happen.
  await expect(cell(page, 'Other Phase Missing')).toHaveCount(2);
  await expect(page.locator('ion-alert')).toHaveCount(0);

  await tapCell(page, 'Kitchen');
  await expect(status(page)).toContainText('Normal');
  const { residentialBreakerPanelId: panelId } = await breaker(cloud, 'Kitchen');
  // The reset makes the cloud drop Kitchen while its page is open; the poll waits until the record
  // is gone.
  await cloud.change('ResidentialBreakerPanel', panelId, { factoryResetBreaker: true });
  await expect
    .poll(() => cloud.records('ResidentialBreaker'))
    .not.toContainEqual(expect.objectContaining({ name: 'Kitchen' }));
  // The cloud announces no removed breaker: the page learns of it with its next order.
  await button(page, 'Identify Breaker').click();
  await answerAlert(page, saveError, 'Ok');
  await expect(cell(page, /^1Not Enrolled/)).toBeVisible();
});

test('two halves are paired, identified, moved together and decoupled', async ({ page, cloud }) => {
  const pair = button(page, 'Create Metering Accessory Pairing');
  // Reads both records afresh on each call and keeps the order A, B, on which the comparisons
  // below depend.
  const halves = () => Promise.all(['Dryer A', 'Dryer B'].map((name) => breaker(cloud, name)));
  await openBreaker(page, cloud, 'Dryer A');
  await expectAccessible(page, 'a detached half');
  await pair.click();
  await answerAlert(page, 'un-position Smoke Alarms', 'Cancel');
  // Choosing 20 avoids the conflict with Smoke Alarms, so the next attempt gets as far as the
  // refused POST.
  await choose(choice(shown(page), 'Paired Position'), '20');
  await refuseNext(cloud, 'POST');
  await pair.click();
  await answerAlert(page, saveError, 'Ok');
  await button(page, 'Back').click();
  // The refused pairing leaves both as lone halves, and neither may look paired.
  await expect(cell(page, /Dryer ..*Other Phase Missing/)).toHaveCount(2);

  await tapCell(page, 'Dryer B');
  await pair.click();
  // One cell now stands for both halves, with positions 18 and 20 and a current for each.
  await expect(cell(page, 'Dryer')).toHaveText([/^1820Dryer A - Dryer B.*Normal.*9\.8A.*9\.6A$/]);
  await tapCell(page, 'Smoke Alarms');
  await button(page, 'Delete Breaker').click();
  // With Smoke Alarms gone, the move further down is saved without a question about a conflict.
  await answerAlert(page, 'about to delete', 'Delete');

  await tapCell(page, 'Dryer');
  await expect(button(page, 'Trip Breaker')).toHaveCount(0);
  await button(page, 'Identify Metering Accessory 1').click();
  await button(page, 'Identify Metering Accessory 2').click();
  await expect.poll(halves).toMatchObject([{ blinkLED: true }, { blinkLED: true }]);
  await button(page, 'Identify Metering Accessory 1').click();
  // A second tap stops the blinking of that half alone, so the two have to be tracked apart.
  await expect.poll(halves).toMatchObject([{ blinkLED: false }, { blinkLED: true }]);
  await expect(shown(page).locator('app-identify-button:has(.identifying-icon)')).toHaveText(/Accessory 2/);

  await choose(choice(shown(page), 'Position'), '16');
  await button(page, 'Save').click();
  await expect(cell(page, 'Dryer')).toHaveText(/^1618/);
  // The second half follows two places behind the first: 16 brings 18.
  expect(await halves()).toMatchObject([{ position: 16 }, { position: 18 }]);

  await tapCell(page, 'Dryer');
  await button(page, 'Decouple Metering Accessories').click();
  await answerAlert(page, 'about to delete', 'Delete');
  await expect(cell(page, 'Other Phase Missing')).toHaveText([/^16Dryer A/, /^18Dryer B/]);
});

test('alerts are saved in turn beside those of other breakers, and a refused one goes back', async ({
  page,
  cloud,
}) => {
  const { id: panelId } = await cloud.named('ResidentialBreakerPanel', 'Cabin Panel');
  // An alert of another breaker in the same list. It has to survive the writes below, which change
  // that list for Kitchen.
  const foreign = { breakerId: 'other', triggerType: 'HIGH_DRAW_FOR_DURATION_WHILE_ON', enabled: true };
  await cloud.change('ResidentialBreakerPanel', panelId, { customNotifications: [foreign] });
  await grantRole(cloud, 'HLC_BETA');
  const { id } = await openBreaker(page, cloud, 'Kitchen');
  const stored = async () => (await cloud.named('ResidentialBreakerPanel', 'Cabin Panel')).customNotifications;
  const [draws, idles] = ['there is current', 'there is NO current'].map((name) =>
    page.getByRole('checkbox', { name }),
  );

  // A finger that begins to scroll on the box.
  await draws.dispatchEvent('touchstart', { touches: [{ identifier: 0 }] });
  // A cancelled touch is a scroll and not a tap, so the box must stay as it was.
  await draws.dispatchEvent('touchcancel');
  await expect(draws).not.toBeChecked();

  // With 600 ms for a write, the next changes are made while the first is still under way. They
  // share one list, so a write built on an outdated copy would lose an entry; they have to be
  // saved one after another.
  await cloud.fail({ method: 'PUT', path: '/api/ResidentialBreakerPanels', delayMs: 600 });
  await draws.click();
  await idles.press('Space');
  await choose(choice(page.getByRole('group', { name: 'NO current' }), 'for more than'), '1 week');
  // Durations are in minutes: the default of an hour is 60, and one week is 7 × 24 × 60 = 10080.
  await expect.poll(stored).toMatchObject([
    foreign,
    { breakerId: id, name: 'onFor', enabled: true, position: 1, thresholdDuration: 60 },
    {
      breakerId: id,
      name: 'offFor',
      enabled: true,
      thresholdDuration: 10080,
      thresholdDurationTranslation: '1 hour',
    },
  ]);
  await draws.click();
  // Clearing a box removes its entry instead of storing it as disabled, and the other two stay.
  await expect.poll(stored).toMatchObject([foreign, { name: 'offFor' }]);

  // Both controls start unchecked, so each must return there once its save is refused.
  for (const control of [draws, page.getByRole('switch', { name: 'Alternative Energy Source' })]) {
    await refuseNext(cloud, 'PUT');
    await control.click();
    await answerAlert(page, saveError, 'Ok');
    await expect(control).not.toBeChecked();
  }
});

test('one breaker updates at a time, and its arc-fault chip only while it is off', async ({ page, cloud }) => {
  const { residentialBreakerPanelId: panelId } = await openBreaker(page, cloud, 'Bedrooms');
  await button(page, 'Update Available').click();
  // While the breaker is on, it asks to be turned off by hand and sends nothing.
  await answerAlert(page, 'manually turned off', 'OKAY');
  await changeBreaker(cloud, 'Boiler', { updateStatus: 'UPDATING' });
  // Bedrooms is off now, which leaves the update of Boiler as the reason for the next refusal.
  await changeBreaker(cloud, 'Bedrooms', { currentState: 'ManualOFF' });
  await expect(status(page)).toContainText('Manual Off');
  await button(page, 'Update Available').click();
  await answerAlert(page, 'already updating', 'OKAY');
  await cloud.change('ResidentialBreakerPanel', panelId, { online: null });
  // Waits until the page knows of the loss, as the next answer depends on it.
  await expect(shown(page)).toContainText('Load Center is Offline');
  await button(page, 'Update Available').click();
  await answerAlert(page, 'Load Center is Offline', 'OKAY');
  await cloud.change('ResidentialBreakerPanel', panelId, { online: 'now' });
  // Three attempts were turned down by the page itself, so none may have reached the cloud.
  expect(await panelWrites(cloud)).toEqual([]);

  // Boiler has to be finished first, or Deck would be turned down for the same reason as Bedrooms.
  await changeBreaker(cloud, 'Boiler', { updateStatus: '' });
  await button(page, 'Back').click();
  await tapCell(page, 'Deck');
  await button(page, 'Update Available').click();
  await answerAlert(page, 'several minutes', 'OKAY');
  await expect(button(page, 'Updating')).toBeDisabled();
  await expect(shown(page).locator('app-breaker-firmware')).toHaveText('KXB7551000112KXB7552000105');
});

test('the usage graph fails by itself, and shows the range chosen last', async ({ page, cloud }) => {
  await openBreaker(page, cloud, 'Kitchen');
  await cloud.fail({ path: '/api/ResidentialBreakers/energyConsumptionForYear', status: 500 });
  await openTab(page, 'Usage');
  await expect(shown(page)).toContainText('The consumption could not be loaded.');
  // The breaker's status belongs to another tab and must not stay beside the failed graph.
  await expect(status(page)).toHaveCount(0);
  await button(page, 'Try Again').click();
  // A year has one row for each month.
  await expect(shown(page).locator('tr')).toHaveCount(12);

  // The month's answer takes 1.5 seconds, so it arrives after Week has been chosen.
  await cloud.fail({ path: '/api/ResidentialBreakers/energyConsumptionForMonth', delayMs: 1500 });
  const month = page.waitForResponse('**/energyConsumptionForMonth*');
  await openTab(page, 'Month');
  await openTab(page, 'Week');
  // Waits for the whole body of the late answer. Without this the check could pass before that
  // answer had a chance to replace the week.
  await (await month).finished();
  await expectAccessible(page, 'the usage of a breaker');
  // Seven headings made of letters alone are weekdays; the days of a month would be numbers.
  await expect(shown(page).locator('th')).toHaveText(Array(7).fill(/^[A-Z][a-z]+$/));
});
