/*
 * Walks through a panel's settings, notifications, event log and printable directory, and compares
 * what the page shows with what the cloud fixture recorded or stores. Failures, delays and lost
 * replies are arranged before the action that meets them, and the page must then show the value
 * the cloud really holds. Where a test compares writes after earlier ones, it calls forget first.
 * The helpers open and back wait for the old page to go, because many locators look only at the
 * page that is shown.
 */
import { Page, Response } from '@playwright/test';
import { signOut } from './both-builds.ts';
import { expectAccessible } from './support/accessibility.ts';
import { addPerson, expect, storeSignIn, submitLogin, test } from './support/app.ts';
import { CloudControls } from './support/cloud-controls.ts';
import { answerAlert, choose } from './support/dialogs.ts';
import { passTime } from './support/hardware.ts';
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
  toggle,
} from './support/panel.ts';

test.use({ expectedErrors: /status of 500|could not load|ERR_FAILED/ });

const failure = 'Something went wrong.';
const chosen = (page: Page, label: string) => choice(shown(page), label).locator('.select-text');

/**
 * Notes the element name of the current page before the click and waits until that element is
 * hidden; without this, the next lookup could still find the old page. It works only between pages
 * with different element names.
 */
async function open(page: Page, row: string): Promise<void> {
  const from = await shown(page).evaluate(({ localName }) => localName);
  await shown(page).locator('ion-item', { hasText: row }).click();
  await expect(page.locator(from)).toBeHidden();
}

/**
 * Waits for the page to leave the document, not just to be hidden: Ionic keeps a page that is
 * covered by a newer one but removes it on the way back.
 */
async function back(page: Page, from: string): Promise<void> {
  await page.locator(`app-load-center-${from}`).getByRole('button', { name: 'Back' }).click();
  await expect(page.locator(`app-load-center-${from}`)).toHaveCount(0);
}

/**
 * Adds a second panel to the home that the cabin tests use, with two breakers, and returns its id.
 * The name contains markup, so tests that look for it literally also show that it is rendered as
 * text.
 */
async function addBarn(cloud: CloudControls): Promise<string> {
  const id = 'HDATA-BARN0-00000-00001';
  await cloud.change('ResidentialBreakerPanel', id, {
    name: '<i>Barn</i>',
    residenceId: 2,
    panelSize: 8,
    online: 'now',
  });
  // The two breakers differ in their model, and after the factory reset further down only Barn 2
  // is still in the grid.
  for (const [position, model] of [
    [1, 'QBR115'],
    [2, 'NONE-1'],
  ] as const) {
    const breaker = { residentialBreakerPanelId: id, name: `Barn ${position}`, position, poles: 1, model };
    await cloud.change('ResidentialBreaker', `BARN${position}`, breaker);
  }
  return id;
}

test('name, orientation and size reach the grid; what is refused goes back', async ({ page, cloud }) => {
  const id = await openPanelPage(page, cloud, 'panel-settings');
  await expect(field(page, 'Panel Name')).toHaveValue('Cabin Panel');
  // A name of nothing but spaces is not accepted: leaving the field brings the old name back.
  await field(page, 'Panel Name').fill(' ');
  await field(page, 'Panel Name').blur();
  await expect(field(page, 'Panel Name')).toHaveValue('Cabin Panel');
  await expectAccessible(page, 'the settings of a panel');

  await cloud.fail({ method: 'PUT', path: '/api/ResidentialBreakerPanels', status: 500 });
  await choose(choice(shown(page), 'Number of Positions'), '42');
  await answerAlert(page, failure, 'Ok');
  await expect(chosen(page, 'Number of Positions')).toHaveText('20');
  // The target cost is stored with the person's preferences and not with the panel, so it needs a
  // failure of its own. Both controls must fall back to their former values, 20 and 200.
  await cloud.fail({ method: 'POST', path: '/api/Person/1/preferences', status: 500 });
  const cost = shown(page).getByLabel('Target Energy Cost');
  await expect(cost).toHaveValue('200');
  await cost.fill('150');
  await cost.blur();
  await answerAlert(page, failure, 'Ok');
  await expect(cost).toHaveValue('200');

  // Clears the recorded writes, so that the refused attempts above are not counted in the
  // comparison below.
  await cloud.forget();
  await choose(choice(shown(page), 'Number of Positions'), '30');
  await choose(choice(shown(page), 'Orientation'), 'Flipped');
  await field(page, 'Panel Name').fill('Cellar');
  await field(page, 'Panel Name').press('Enter');
  await expect(page.locator('ion-toast')).toContainText('Load Center Name has been saved successfully!');
  // Each change is sent by itself, with just the field that changed and in the order in which it
  // was made. "Flipped" is stored as 180.
  const sent = [{ panelSize: 30 }, { orientation: 180 }, { name: 'Cellar' }];
  expect(await panelWrites(cloud)).toEqual(sent.map((body) => [`PUT ${id}`, body]));
  await back(page, 'panel-settings');
  await open(page, 'Panel View');
  await expect(shown(page).locator('ion-header')).toContainText('Cellar');
  // With 30 positions and the panel turned round, the first cell is the last position. The pattern
  // matches any cell with text.
  await expect(cell(page, /./).first()).toHaveText('30Not Enrolled');
});

test('a target cost and a phone number whose replies are lost show as the cloud holds them', async ({
  page,
  cloud,
}) => {
  await openPanelPage(page, cloud, 'panel-settings');
  const cost = shown(page).getByLabel('Target Energy Cost');
  await expect(cost).toHaveValue('200');
  await cost.fill('150');
  // The cloud takes the new cost but its reply never arrives, so the page cannot know the outcome
  // and has to ask again. It must then show 150 and not fall back to 200.
  await cloud.fail({ method: 'POST', path: '/api/Person/1/preferences', status: 'withhold' });
  await cost.blur();
  // The write goes to an address that also contains this path, so the method is needed to tell the
  // new read from it.
  const asked = (reply: Response) => reply.request().method() === 'GET' && reply.url().includes('/preferences');
  await page.waitForResponse(asked);
  await expect(cost).toHaveValue('150');

  await openTab(page, 'Notifications');
  await field(page, 'Phone Number').fill('15041231234');
  // Set up after typing and before blur, because leaving the field is what sends the number.
  await loseReply(page, '**/api/Person/1');
  await field(page, 'Phone Number').blur();
  await expect(toggle(page, 'SMS')).toBeEnabled();
  await expect(field(page, 'Phone Number')).toHaveValue('15041231234');
});

test('a new billing day changes dates and amounts at once', async ({ page, cloud }) => {
  // The date is fixed before the page loads, since the range shown and the amounts both depend on
  // today.
  await page.clock.setFixedTime(new Date('2025-04-20T15:00:00Z'));
  await openPanelPage(page, cloud, 'panel-dashboard');
  const gauge = page.locator('app-load-center-cost-gauge');
  // Drops the currency sign in front: "$12.50" becomes 12.5.
  const amount = async () => Number((await gauge.locator('.amount').textContent())!.slice(1));
  await expect(gauge).toContainText(/This Month\$.*Apr 1 - Apr 20/);
  const fromTheFirst = await amount();

  await open(page, 'Settings');
  await choose(choice(shown(page), 'Billing Cycle Day'), '17');
  await back(page, 'panel-settings');
  await expect(gauge).toContainText(/This Month\$.*Apr 17 - Apr 20/);
  // April 1 to 20 covers 20 days and April 17 to 20 covers 4, about a fifth. The limit of a third
  // leaves room for days of uneven use.
  await expect.poll(amount).toBeLessThan(fromTheFirst / 3);

  await open(page, 'Panel View');
  await openTab(page, 'Consumption');
  await choose(choice(shown(page), 'View'), 'kWh');
  const figure = shown(page).locator('li', { hasText: 'Kitchen' }).locator('.value');
  await expect(figure).toHaveText(/^\d/);
  // Taken from the list of all breakers, to be compared with the sum of the daily figures on the
  // breaker's own page.
  const kwh = Number(await figure.textContent());
  await openTab(page, 'Panel');
  await cell(page, 'Kitchen').click();
  await expect(page.locator('app-load-center-panel-breakers')).toBeHidden();
  await openTab(page, 'Usage');
  await openTab(page, 'Month');
  await expect(shown(page).locator('th')).toHaveText(['4/17', '4/18', '4/19', '4/20']);
  const days = await shown(page).locator('td').allTextContents();
  // parseFloat ignores whatever follows the number in a cell. toBeCloseTo allows a difference
  // below 0.005, which absorbs the error of adding fractions.
  expect(days.reduce((sum, text) => sum + parseFloat(text), 0)).toBeCloseTo(kwh);
});

test('notifications are kept, lead to a mail, and belong to one person', async ({ page, cloud }) => {
  const id = await openPanelPage(page, cloud, 'panel-settings');
  await openTab(page, 'Notifications');
  await expect(toggle(page, 'SMS')).toBeDisabled();
  await expectAccessible(page, 'the notifications of a panel');
  await cloud.fail({ method: 'POST', path: '/api/Person/1/notificationTriggers', status: 500 });
  await toggle(page, 'Low Voltage').click();
  await answerAlert(page, failure, 'Ok');
  await expect(toggle(page, 'Low Voltage')).not.toBeChecked();

  // Holds the first reply for a second while the switch is clicked on, off and on again. The
  // switch must follow each click without waiting, and in the end exactly one trigger may be
  // stored, as the check of the records below confirms.
  await cloud.fail({ method: 'POST', path: '/api/Person/1/notificationTriggers', delayMs: 1000 });
  const slowReply = page.waitForResponse(
    (reply) => /notificationTriggers/.test(reply.url()) && reply.request().method() === 'POST',
  );
  for (const checked of [true, false, true]) {
    await toggle(page, 'Breaker Trip').click();
    await expect(toggle(page, 'Breaker Trip')).toBeChecked({ checked });
  }
  await toggle(page, 'Email').click();
  await slowReply;
  await cloud.forget();
  // Ten digits are refused on the page, so the cloud must see a single write, the one with eleven
  // digits. toMatchObject also compares the length of an array, so a second write would fail the
  // test.
  await field(page, 'Phone Number').fill('5041231234');
  await field(page, 'Phone Number').blur();
  await answerAlert(page, 'valid 11 digit phone number', 'Ok');
  await field(page, 'Phone Number').fill('15041231234');
  await field(page, 'Phone Number').blur();
  await expect(toggle(page, 'SMS')).toBeEnabled();
  const personWrites = (await cloud.writes()).filter(({ path }) => path === '/api/Person/1');
  expect(personWrites).toMatchObject([{ body: { phone: '15041231234' } }]);

  // After a reload the switches can only come from what was stored: "Breaker Trip" and "Email"
  // make the two that are on.
  await page.reload();
  await openTab(page, 'Notifications');
  await expect(shown(page).getByRole('switch', { checked: true })).toHaveCount(2);
  expect(await cloud.records('NotificationTrigger')).toMatchObject([{ event: 'breakerTrip', residenceId: 2 }]);
  // A fault on a breaker of this home must now produce one mail, which shows that the stored
  // trigger and the email switch work together.
  await changeBreaker(cloud, 'Boiler', { currentState: 'GFCIFault' });
  expect(await cloud.mails()).toMatchObject([{ to: 'demo@harlund.test', subject: expect.stringContaining('Boiler') }]);

  const guest = await addPerson(cloud, 'guest@harlund.test');
  // The last person record is the one that addPerson has just created; its id is needed to let the
  // guest into the same home.
  const personId = (await cloud.records('Person')).at(-1).id;
  await cloud.change('ResidentialPermission', 900, { personId, residenceId: 2, access: 'admin', status: 'active' });
  await back(page, 'panel-settings');
  await back(page, 'panel-dashboard');
  await signOut(page);
  await submitLogin(page, guest);
  await page.getByRole('button', { name: 'Manage' }).click();
  await arriveAt(page, `**/panel-dashboard/${id}`);
  await open(page, 'Settings');
  await openTab(page, 'Notifications');
  // The guest manages the same panel, yet every switch is off, because the choices made above
  // belong to the other person.
  await expect(shown(page).getByRole('switch', { checked: false })).toHaveCount(8);
});

test("reset and delete hit the address's panel only, and an offline one gets no order", async ({ page, cloud }) => {
  const id = await addBarn(cloud);
  // The page's clock has to be replaced before the page opens, so that its timers can be moved
  // forward later on.
  await page.clock.install();
  await openInCabin(page, cloud, '/load-center/panels');
  await expect(page.locator('app-panel-rows ion-item')).toHaveCount(2);
  await open(page, 'Barn');
  await expect(page.locator('app-load-center-cost-gauge')).toContainText('This Month');
  await page.clock.fastForward(3000); // or the dashboard's preferences would serve
  await cloud.fail({ method: 'GET', path: '/api/Person/1', status: 500, times: 2 });
  await open(page, 'Settings');
  await expect(shown(page)).toContainText('Your target cost and billing day could not be loaded.');
  await openTab(page, 'Notifications');
  await expect(shown(page)).toContainText('Your notification settings could not be loaded.');
  await openTab(page, 'Factory Reset');

  await button(page, 'Factory Reset Breakers').click();
  await answerAlert(page, 'Reset Breakers', 'Continue');
  await expect(page.locator('ion-loading', { hasText: 'being reset' })).toBeVisible();
  // Moves the page's clock on by 16 seconds, so the test need not sit through the reset's real
  // waiting time.
  await passTime(page, 16_000, page.locator('ion-alert'));
  await answerAlert(page, 'Breakers in <i>Barn</i> are now reset!', 'OKAY');
  await back(page, 'panel-settings');
  await open(page, 'Panel View');
  await expect(cell(page, 'Barn')).toHaveText(['2Barn 2']);
  await back(page, 'panel-breakers');

  await open(page, 'Settings');
  await openTab(page, 'Factory Reset');
  await button(page, 'Factory Reset Metering Accessories').click();
  await answerAlert(page, 'Reset Metering Accessories', 'Continue');
  await expect(page.locator('ion-loading', { hasText: 'being reset' })).toBeVisible();
  // The panel goes offline while the reset is under way, so the wait must end with the offline
  // message and not with success.
  await cloud.change('ResidentialBreakerPanel', id, { online: null });
  await passTime(page, 16_000, page.locator('ion-alert'));
  await answerAlert(page, 'Load Center is Offline', 'Ok');
  await expect(page.locator('ion-loading')).toHaveCount(0);
  // This time the panel is offline from the start. The list of writes at the end holds one order
  // for the metering accessories, so this second press must send nothing.
  await button(page, 'Factory Reset Metering Accessories').click();
  await answerAlert(page, 'Load Center is Offline', 'Ok');

  await openTab(page, 'General');
  await expect(shown(page).getByRole('img', { name: 'Offline' })).toBeVisible();
  await button(page, 'Delete Harlund Load Center').click();
  await answerAlert(page, 'completely remove', 'Delete');
  await page.getByRole('button', { name: 'Manage' }).click();
  // With Barn gone, "Manage" leads straight to the one panel that is left and no longer to a list
  // of two.
  await expect(shown(page).locator('ion-title')).toHaveText('Cabin Panel');
  // Every write carries the id of Barn, the panel in the address, although Cabin Panel is in the
  // same home. The array also has to match in length, so an additional order would show.
  expect(await panelWrites(cloud)).toMatchObject([
    [`PUT ${id}`, { factoryResetBreaker: true }],
    [`PUT ${id}`, { factoryResetHSBMA: true }],
    [`POST ${id}/removePanel`, expect.anything()],
  ]);
});

test('the event log shows one panel or all, newest first, and a failure as one', async ({ page, cloud }) => {
  const barn = await addBarn(cloud);
  // Gives Barn an event of its own, newer than the six of Cabin Panel. It must be absent from the
  // log of one panel and come first in the log of all.
  await cloud.change('ResidentialBreakerPanel', barn, { status: 'NOT_READY' });
  await cloud.fail({ path: '/api/Residences/2/residentialFeedItems', status: 500 });
  await openPanelPage(page, cloud, 'panel-events');
  await expect(shown(page)).toContainText('The events could not be loaded.');
  // A failed request must not read like a log without entries.
  await expect(shown(page)).not.toContainText('No Events');
  await button(page, 'Try Again').click();
  const events = page.locator('app-load-center-feed-item');
  // An array of patterns must match in number and order, so this also proves that no event of Barn
  // slipped in.
  await expect(events).toHaveText([
    /M\s*LaundryPosition 7ON/,
    /LaundryPosition 7Not Communicating/,
    /Well PumpPosition 9ON/,
    /Well PumpPosition 9Ground-Fault Trip/,
    /Cabin PanelConnected/,
    /Cabin PanelDisconnected/,
  ]);
  await expect(shown(page).locator('ion-header')).toContainText('Cabin Panel');
  await expectAccessible(page, 'the event log');

  await page.goto('/load-center/events');
  await expect(events).toHaveCount(7);
  await expect(events.first()).toContainText('<i>Barn</i>Disconnected');
});

test('whoever has no home can still make the directory of a panel', async ({ page, cloud }) => {
  // A newly added person has no home and so no panel to pick; the name is typed in by hand
  // instead.
  await storeSignIn(page, await addPerson(cloud, 'guest@harlund.test'));
  await page.goto('/load-center-utility');
  await field(page, 'Panel Name').fill('Garage');
  await button(page, 'Next').click();
  await expect(button(page, 'PRINT')).toBeVisible();
});

test("the directory of the account's panel opens in a new window, or is downloaded; no record changes", async ({
  page,
  cloud,
}) => {
  await openInCabin(page, cloud, '/load-center-utility');
  await choose(choice(shown(page), 'Select a Panel'), 'Cabin Panel');
  await button(page, 'Next').click();
  await cell(page, 'Hallway').click();
  const modal = page.locator('app-breaker-name-modal');
  await modal.getByRole('textbox', { name: 'Name' }).fill('Stairs');
  // Hallway stands at position 4, and a second pole adds the next one on the same side, 6. The
  // card therefore reads "46Stairs".
  await choose(choice(modal, 'Poles'), '2');
  await modal.getByRole('button', { name: 'Ok', exact: true }).click();
  await expect(cell(page, 'Stairs')).toHaveText('46Stairs');

  // A browser without a screen shows no PDF, so the window is played. The second one is blocked.
  const windows = await page.evaluateHandle(() => {
    const addresses: string[] = [];
    // push returns the new length of the list: 1 on the first call, which yields a window, and 2
    // on the second, which yields null as a blocked pop-up does.
    window.open = (address) => (addresses.push(String(address)) === 1 ? window : null);
    return addresses;
  });
  const print = async () => {
    await button(page, 'PRINT').click();
    await answerAlert(page, 'Select a template', 'Standard (8.5 x 11)');
  };
  await print();
  // The address is fetched inside the page that made it, and polled because it is not there until
  // the file is ready. Stairs must be printed at both 4 and 6, with Heating at 5 between them.
  await expect
    .poll(() => windows.evaluate(async ([address]) => address && (await fetch(address)).text()))
    .toMatch(/^%PDF[^]*\(Cabin Panel\)[^]*\(4 {2}Stairs\)[^]*\(5 {2}Heating\)[^]*\(6 {2}Stairs\)/);
  // With the window refused, the same file must arrive as a download; the wait begins before the
  // click so that it is not missed.
  const download = page.waitForEvent('download');
  await print();
  expect((await download).suggestedFilename()).toBe('Cabin Panel.pdf');
  // Renaming Hallway changes only the printed directory, so no write may have reached the panel.
  expect(await panelWrites(cloud)).toEqual([]);
});

test('the browser has no push', async ({ page, cloud }) => {
  // The role is granted here as in the phone's push test, but in the browser the switch only
  // brings up a message and goes back to off.
  await grantRole(cloud, 'VANTRA_SMART_ALPHA');
  await openPanelPage(page, cloud, 'panel-settings');
  await openTab(page, 'Notifications');
  const push = page.getByRole('switch', { name: 'Push' });
  await push.click();
  await answerAlert(page, 'not available on the web app', 'Ok');
  await expect(push).not.toBeChecked();
});
