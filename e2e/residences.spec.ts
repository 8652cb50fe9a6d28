/*
 * Walks a browser through the life of a home: setting one up, addressing it, sharing it, running
 * its Home and Away activities, renaming it and deleting it. The tests act on the pages and then
 * compare two sources, what the screen shows and what the records behind `cloud` hold, because
 * either can be right while the other is wrong. Lost answers and refused requests are arranged
 * before the tap that meets them. Where a second person takes part, that person acts through a
 * browser context of their own or through direct requests, and a test that counts on a live update
 * first waits until the app has subscribed to the record.
 */
import type { Page } from '@playwright/test';
import { addPerson, demo, expect, signIn, storeSignIn, test } from './support/app.ts';
import { answerAlert, chooseInAlert } from './support/dialogs.ts';
import { drag } from './support/drag.ts';
import { arriveAt, navigate, outlast } from './support/pages.ts';

// The browser reports the failures that these journeys provoke.
test.use({ expectedErrors: /Failed to load resource/ });

/**
 * Exact matching keeps 'Invite' from also finding 'Invite a User'. A click on a locator that
 * matches two elements fails.
 */
const button = (page: Page, name: string) => page.getByRole('button', { name, exact: true });

test('a new person names a home and can start', async ({ page, cloud }) => {
  const person = await addPerson(cloud, 'robin@harlund.test');
  await signIn(page, person, '/residence-setup-wizard/residence-name');
  await expect(button(page, 'Logout')).toBeVisible();
  await button(page, 'Continue').click();
  await answerAlert(page, 'Please enter a residence name.', 'OK');
  await page.getByRole('textbox', { name: 'Residence Name' }).fill('Cedar House');
  await button(page, 'Continue').click();
  // The cloud makes the home, but its answer is lost.
  await cloud.fail({ method: 'POST', path: '/api/ResidentialAccounts', status: 'withhold' });
  await button(page, 'Skip this step for now').click();
  await expect(page.getByText('Residence Created!')).toBeVisible();
  // The step before has a button of the same name, so two can match while the pages change. The
  // later one in the document belongs to the new step.
  await button(page, 'Skip this step for now').last().click();
  await arriveAt(page, '**/landing-tabs/devices');
  await expect(page.locator('app-landing-tab-devices ion-title')).toContainText('Cedar House');
  // One record shows that the app found the home that was already made. Had it simply posted again
  // after the lost answer, there would be two of that name.
  expect((await cloud.records('Residence')).filter(({ name }) => name === 'Cedar House')).toHaveLength(1);

  // Within the running app: a reload would empty the record whatever the wizard does.
  await navigate(page, '/residence-setup-wizard/residence-name');
  await expect(page.getByRole('textbox', { name: 'Residence Name' })).toHaveValue('');
});

test('a new home keeps the address and the unit that were typed', async ({ page, cloud }) => {
  await signIn(page, await addPerson(cloud, 'robin@harlund.test'), '/residence-setup-wizard/residence-name');
  await page.getByRole('textbox', { name: 'Residence Name' }).fill('Cedar Flat');
  await button(page, 'Continue').click();
  await button(page, "I'll enter my address").click();
  await arriveAt(page, '**/enter-address');
  await page.getByLabel('Full Address').fill('Nowhereton');
  await page.getByLabel('Unit, Ste, Apt').fill('4B');
  // Leaving the address page and opening it again must not lose what was typed, although nothing
  // has been saved yet at this point.
  await page.goBack();
  await button(page, "I'll enter my address").click();
  await expect(page.getByLabel('Unit, Ste, Apt')).toHaveValue('4B');
  await button(page, 'Save & Complete').click();
  await expect(page.getByText('Residence Created!')).toBeVisible();
  // The wizard takes an address without a street: the single word typed as the full address ends
  // up as the locality, and the unit as the subpremise.
  expect(await cloud.named('Residence', 'Cedar Flat')).toMatchObject({ locality: 'Nowhereton', subpremise: '4B' });
});

test('a new home that was left unfinished gives the next one neither its address nor its record', async ({
  page,
  cloud,
}) => {
  await storeSignIn(page);
  await page.goto('/residence-list');
  // Starts the wizard from the list and stops after the name, so that each caller chooses its own
  // way through the address step. It expects the list to be the page on show.
  const begin = async (name: string) => {
    await page.locator('app-residence-list').getByRole('button', { name: 'Add a residence' }).click();
    await page.getByRole('textbox', { name: 'Residence Name' }).fill(name);
    await button(page, 'Continue').click();
  };
  await begin('Cedar Flat');
  await button(page, "I'll enter my address").click();
  await arriveAt(page, '**/enter-address');
  await page.getByLabel('Full Address').fill('Nowhereton');
  // The cloud makes the home, and the app doesn't hear of it.
  await cloud.fail({ method: 'POST', path: '/api/ResidentialAccounts', status: 'withhold' });
  // With reading refused as well, the app can't look up whether the home was made after all, so it
  // has to report an error. Requests other than GET fall through to the handlers and the server
  // behind this route.
  await page.route(/ResidentialAccounts.\d+.residences/, (route) =>
    route.request().method() === 'GET' ? route.fulfill({ status: 500 }) : route.fallback(),
  );
  await button(page, 'Save & Complete').click();
  await answerAlert(page, 'Error while creating residence');
  // Reading must work again before the second home is begun, or its creation would be disturbed by
  // the failure that was meant for the first.
  await page.unrouteAll();
  await page.locator('app-enter-address').getByRole('button', { name: 'Close' }).click();
  await arriveAt(page, '**/residence-list');
  await begin('Cedar House');
  await button(page, 'Skip this step for now').click();
  await expect(page.getByText('Residence Created!')).toBeVisible();
  // Two homes exist before the test starts, so the slice leaves those made here. Both must be
  // there in this order: the first with its address although the app reported an error, the second
  // without any trace of that address.
  const made = (await cloud.records('Residence')).slice(2).map(({ name, locality }) => [name, locality]);
  expect(made).toEqual([
    ['Cedar Flat', 'Nowhereton'],
    ['Cedar House', undefined],
  ]);
});

test('leaving and coming home run the chosen activities', async ({ page, cloud }) => {
  const home = await cloud.named('Residence', 'Maple Street');
  const lamp = await cloud.named('IotSwitch', 'Floor Lamp');
  // The id of the stored sign-in doubles as the token for the requests that are sent past the app
  // further down.
  const { id: token } = await storeSignIn(page);
  await page.goto(`/residence-settings/home-away/settings/${home.id}`);
  await button(page, 'Setup Home & Away').click();
  await page.getByRole('radio', { name: 'Good Morning' }).click();
  await button(page, 'Next').click();
  // Both steps list the same activities. Ionic keeps the page one came from in the document, so
  // the search is limited to the page of the second step.
  const lastStep = page.locator('app-setup-wizard-select-away-activity');
  await lastStep.getByRole('radio', { name: 'Goodnight' }).click();
  await page.getByRole('checkbox', { name: "Randomize lights when it's dark" }).click();
  await page.getByRole('button', { name: 'Select the devices to randomize' }).click();
  await page.getByRole('checkbox', { name: 'Floor Lamp' }).click();
  // Ticking a device is only a choice so far. The record may change with Finish and not before, or
  // leaving the wizard would keep half a set-up.
  expect(await cloud.named('IotSwitch', 'Floor Lamp')).not.toMatchObject({ isRandomEnabled: true });

  // Somebody deletes two that were not chosen.
  const headers = { authorization: token };
  const { id: activity } = await cloud.named('ResidentialActivity', 'Reading Corner');
  // Requests of `page.request` go straight to the server, as those of another person's app would.
  // The wizard is still open and may hold the activity and the device that disappear here, and
  // Finish has to succeed all the same.
  await page.request.delete(`/api/Residences/${home.id}/residentialActivities/${activity}`, { headers });
  const { id: device } = await cloud.named('IotSwitch', 'Counter Lights');
  await page.request.post(`/api/IotSwitches/${device}/removeIotSwitch`, { headers });

  // The first Finish runs into this refusal and must leave the wizard open with its choices. The
  // second one then saves them without anything being chosen again.
  await cloud.fail({ method: 'PUT', path: '/api/ResidentialActivities', status: 422 });
  await button(page, 'Finish').click();
  await answerAlert(page, 'Failed to save activity, please try again', 'OK');
  await button(page, 'Finish').click();
  const summary = page.locator('app-home-away-settings');
  await expect(summary).toContainText(
    /Home Settings\s*Good Morning\s*Away Settings\s*Goodnight\s*Randomization\s*Enabled/,
  );
  // The summary can appear before the change of the device has reached the records, so the check
  // repeats until it has.
  await expect.poll(() => cloud.named('IotSwitch', 'Floor Lamp')).toMatchObject({ isRandomEnabled: true });

  await page.goto('/landing-tabs/devices');
  await page.locator('app-home-away ion-segment-button', { hasText: 'Away' }).click();
  await expect.poll(async () => (await cloud.named('Residence', 'Maple Street')).status).toBe('AWAY');
  // `lamp` was read at the start of the test. Its ON proves that the Off on the card comes from
  // the Goodnight activity and wasn't there all along.
  expect(lamp.power).toBe('ON');
  await expect(page.locator('app-iot-device-card', { hasText: 'Floor Lamp' })).toContainText('Off');
});

test('a choice for Home that could not be saved is not saved by a later set-up that shows another one', async ({
  page,
  cloud,
}) => {
  const { id } = await cloud.named('Residence', 'Maple Street');
  await storeSignIn(page);
  const settings = `/residence-settings/home-away/settings/${id}`;
  await page.goto(settings);
  await button(page, 'Setup Home & Away').click();
  // This has to be in place before the radio is tapped, because the first step saves a choice as
  // soon as it is made and not with a later button.
  await page.route('**/api/ResidentialActivities/*', (route) => route.fulfill({ status: 500 }));
  await page.getByRole('radio', { name: 'Good Morning' }).click();
  await answerAlert(page, 'Failed to save activity');
  await page.unrouteAll();
  await button(page, 'Cancel').click();
  await arriveAt(page, `**${settings}`);
  await button(page, 'Edit Home & Away Settings').click();
  // After the failure the page must show what is stored, which is no activity for Home. If it
  // still showed Good Morning, the person would take it for saved.
  await expect(page.getByRole('radio', { checked: true })).toHaveText(/Do not run/);
  await button(page, 'Next').click();
  await page.locator('app-setup-wizard-select-away-activity').getByRole('button', { name: 'Finish' }).click();
  await arriveAt(page, `**${settings}`);
  // The second set-up went through without a choice for Home. A value other than null would mean
  // that the failed choice had been kept in memory and sent along with Finish.
  expect(await cloud.named('ResidentialActivity', 'Good Morning')).toMatchObject({ onHomeId: null });
});

test('a typed address needs a street; the time zone tells the country', async ({ page, cloud }) => {
  const { id } = await cloud.named('Residence', 'Maple Street');
  await storeSignIn(page);
  await page.goto(`/residence-settings/location/${id}`);
  await button(page, 'Enter Manually').click();
  const address = page.getByLabel('Full Address');
  const save = button(page, 'Save & Finish');
  await address.fill('12 Main');
  // A number and a name are not enough: '12 Main' leaves the button disabled, and adding 'Street'
  // makes the address complete enough to save.
  await expect(save).toBeDisabled();
  await address.fill('12 Main Street');
  await page.locator('ion-select').click();
  await chooseInAlert(page, 'America/Phoenix');
  await save.click();
  await arriveAt(page, /dashboard/);
  // No city and no country were typed. The locality is therefore stored as an empty text, while
  // the country follows from the chosen zone: America/Phoenix gives US.
  expect(await cloud.named('Residence', 'Maple Street')).toMatchObject({
    street: '12 Main Street',
    locality: '',
    country: 'US',
    timezone: { id: 'America/Phoenix', name: '(GMT-07:00) Mountain Time - Arizona' },
  });
});

test('an invited person gets the home and can leave it again', async ({ page, browser, cloud, baseURL }) => {
  const guest = await addPerson(cloud, 'guest@harlund.test');
  await storeSignIn(page);
  await page.goto('/user-list');
  await button(page, 'Invite a User').click();
  await page.getByLabel('Email').fill(guest.email);
  // The address alone doesn't suffice. An invitation needs at least one home, so the button stays
  // disabled until Maple Street is ticked.
  await expect(button(page, 'Invite')).toBeDisabled();
  await page.getByRole('checkbox', { name: 'Maple Street' }).click();
  await button(page, 'Invite').click();
  await answerAlert(page, 'invite this user to your residence?', 'Ok');
  await answerAlert(page, 'Invitation sent to guest@harlund.test successfully!', 'OK');
  const row = page.locator('app-user-list ion-item', { hasText: 'Robin Field' });
  await expect(row).toContainText('Pending');

  // A context of its own has separate storage, so the guest's sign-in doesn't replace that of the
  // owner, who stays signed in on `page`.
  const other = await (await browser.newContext({ baseURL })).newPage();
  await storeSignIn(other, guest);
  const invitation = (await cloud.mails()).at(-1)!.links[0];
  // The cloud takes the acceptance only after the start-up has asked which homes are shared.
  const listed = other.waitForResponse(/residentialPermissions/);
  // The wait began before the page is opened, so the answer can't be missed. Holding the
  // acceptance back until then means that the list from the start-up can't contain Maple Street,
  // and the app must learn of the home after accepting.
  await other.route(/\/accept\?/, (route) => listed.then(() => route.continue()));
  await other.goto(invitation);
  await expect(other.getByText('Invitation Accepted!')).toBeVisible();
  await button(other, 'Get Started').click();
  await expect(other.locator('app-landing-tab-devices ion-title')).toContainText('Maple Street');
  await page.reload();
  await expect(row).toContainText('Confirmed');

  const account = (await cloud.records('ResidentialAccount')).at(-1);
  // The guest gets a second home under the account that was added last. Without it, the list at
  // the end couldn't show that leaving removes the shared home and nothing else.
  await cloud.change('Residence', 99, { name: 'Own Place', residentialAccountId: account.id });
  await other.goto('/residence-list');
  await other.locator('app-residence-list').getByText('Maple Street').click();
  // A guest may look at the settings of a shared home but not rename it. Leaving is what remains
  // to them.
  await expect(other.getByRole('textbox', { name: 'Residence Name' })).toBeDisabled();
  await button(other, 'Remove yourself from residence').click();
  await answerAlert(other, 'remove yourself from this residence', 'Confirm');
  await other.waitForURL(/residence-list|landing-tabs/);
  await other.goto('/residence-list');
  // An array demands exactly these items, so a Maple Street that lingered in the list would fail
  // the check.
  await expect(other.locator('app-residence-list ion-item')).toHaveText(['Own Place']);
});

test('a guest who is let into a home no longer leaves it with the next tap, and a deleted one at once', async ({
  page,
  cloud,
}) => {
  await page.setViewportSize({ width: 1200, height: 800 });
  const guest = await addPerson(cloud, 'guest@harlund.test');
  const { id: personId } = (await cloud.records('Person')).find(({ email }) => email === guest.email);
  const [street, cabin] = await cloud.records('Residence');
  // Grants the guest both homes directly, without invitations. Adding 90 to the id of the home
  // gives each permission a number of its own.
  for (const { id } of [street, cabin])
    await cloud.change('ResidentialPermission', 90 + id, { personId, residenceId: id });
  const owner = await (await page.request.post('/api/Person/login', { data: demo })).json();
  const headers = { authorization: owner.id };
  await storeSignIn(page, guest);
  await page.goto('/devices-on');
  await expect(page.getByText('Floor Lamp')).toBeVisible();

  await page.request.post(`/api/Residences/${street.id}/removePerson?email=${guest.email}`, { headers });
  // Nothing changes on the screen when the permission is withdrawn. The app finds out with this
  // tap, and should then move on to the home that is left, whose Deck Lights appear, without
  // showing an alert.
  await button(page, 'Turn All Off').click();
  await arriveAt(page, '**/landing-tabs/devices');
  await expect(page.getByText('Deck Lights')).toBeVisible();
  await expect(page.locator('ion-alert')).toHaveCount(0);

  // The deletion is announced only to those who listen. Deleting before the subscription stands
  // would leave the page waiting for news that had already passed.
  await cloud.untilSubscribed(`Residence/${cabin.id}`);
  await page.request.delete(`/api/ResidentialAccounts/${cabin.residentialAccountId}/residences/${cabin.id}`, {
    headers,
  });
  await arriveAt(page, '**/residence-setup-wizard/residence-name');
  await expect(button(page, 'Logout')).toBeVisible();
});

test('the settings of a home end when somebody deletes it, though another one is chosen', async ({ page, cloud }) => {
  const { id: authorization } = await storeSignIn(page);
  await page.goto('/landing-tabs/devices');
  await page.locator('app-landing-tab-devices ion-title button').click();
  // Opens the settings of Lake Cabin while Maple Street stays the chosen home, so the page has to
  // watch the home it shows and not the chosen one.
  await page.getByRole('button', { name: 'Lake Cabin, Residence Settings' }).click();
  const cabin = await cloud.named('Residence', 'Lake Cabin');
  await cloud.untilSubscribed(`Residence/${cabin.id}`);
  await page.request.delete(`/api/ResidentialAccounts/${cabin.residentialAccountId}/residences/${cabin.id}`, {
    headers: { authorization },
  });
  await arriveAt(page, '**/landing-tabs/devices');
  await expect(page.locator('app-landing-tab-devices ion-title')).toContainText('Maple Street');
});

test('who writes to the support above the settings of a home goes on when somebody deletes that home', async ({
  page,
  cloud,
}) => {
  const { id: authorization } = await storeSignIn(page);
  const cabin = await cloud.named('Residence', 'Lake Cabin');
  await page.goto(`/residence-settings/dashboard/${cabin.id}`);
  await expect(page.getByRole('textbox', { name: 'Residence Name' })).toHaveValue('Lake Cabin');
  // Moves within the running app, so that the settings page stays alive beneath the form. A fresh
  // load would remove the very page whose reaction to the deletion is in question.
  await navigate(page, '/support/submit-feedback');
  await arriveAt(page, '**/support/submit-feedback');
  const message = page.getByLabel('Message');
  await message.fill('The lamp in the hall');
  await cloud.untilSubscribed(`Residence/${cabin.id}`);
  await page.request.delete(`/api/ResidentialAccounts/${cabin.residentialAccountId}/residences/${cabin.id}`, {
    headers: { authorization },
  });
  // The message is in its field at once, so checking straight away would pass before the news of
  // the deletion had arrived. The second gives a wrong change of page time to happen.
  await outlast(page, 1000);
  await expect(message).toHaveValue('The lamp in the hall');
});

test('deleting homes chooses another one, also when a load fails after it, and after the last a new one is made', async ({
  page,
}) => {
  await storeSignIn(page);
  await page.goto('/landing-tabs/devices');
  await page.locator('app-landing-tab-devices ion-title button').click();
  await page.getByRole('button', { name: 'Maple Street, Residence Settings' }).click();
  const remove = async (name: string) => {
    await button(page, 'Delete Residence').click();
    await answerAlert(page, `Delete Residence ${name}?`, 'Delete');
  };
  // Registered after the pages have loaded and valid for one request, so it strikes the load that
  // follows the first deletion. The choice of the next home must not depend on that load.
  await page.route('**/residentialPermissions*', (route) => route.fulfill({ status: 500 }), { times: 1 });
  await remove('Maple Street');
  await arriveAt(page, '**/landing-tabs/devices');
  await expect(page.locator('app-landing-tab-devices ion-title')).toContainText('Lake Cabin');
  // With null in place of an id the page shows the chosen home. That the question names Lake Cabin
  // proves that it has become the chosen one.
  await page.goto('/residence-settings/dashboard/null');
  await remove('Lake Cabin');
  await arriveAt(page, '**/residence-setup-wizard/residence-name');
  await expect(button(page, 'Logout')).toBeVisible();
});

test('two people who change a home at once end with the same picture', async ({ page, browser, cloud, baseURL }) => {
  const other = await (await browser.newContext({ baseURL })).newPage();
  const both = [page, other];
  await Promise.all(both.map((each) => storeSignIn(each)));
  const kitchen = await cloud.named('ResidentialRoom', 'Kitchen');

  // Leaving the field is what saves it; there is no button. The toast confirms the save, so the
  // next step can build on it.
  const save = async (each: Page, field: string) => {
    await each.getByRole('textbox', { name: field }).blur();
    await expect(each.locator('ion-toast')).toContainText(`${field} has been saved successfully!`);
  };
  await Promise.all(both.map((each) => each.goto(`/room-details/${kitchen.id}`)));
  for (const each of both) await expect(each.getByLabel('Room Name')).toHaveValue('Kitchen');
  // Both pages must be listening before anybody saves, hence the count of two.
  await cloud.untilSubscribed(`ResidentialRoom/${kitchen.id}`, 2);
  await page.getByLabel('Room Name').fill('Galley');
  // Both names stand in their fields before either is saved. 'Galley' thus reaches a page where
  // 'Canteen' is typed but not stored, and must not overwrite it. The later save wins, and the
  // first page follows.
  await other.getByLabel('Room Name').fill('Canteen');
  await save(page, 'Room Name');
  await save(other, 'Room Name');
  await expect(page.getByLabel('Room Name')).toHaveValue('Canteen');

  await Promise.all([page.goto('/residence-settings/room-list/null'), other.goto('/room-add')]);
  const reorder = async () => {
    const rows = page.locator('app-reorder-row');
    await button(page, 'Reorder').click();
    await drag(page, rows.nth(0), rows.nth(2));
    await page.locator('app-residence-settings-room-list app-custom-back-button').click();
    await arriveAt(page, /dashboard/);
    // Waits until the stored name has loaded. Text filled in earlier could be replaced by the name
    // that arrives after it.
    await expect(page.getByRole('textbox', { name: 'Residence Name' })).toHaveValue('Maple Street');
    await page.getByRole('textbox', { name: 'Residence Name' }).fill('Elm Street');
    await save(page, 'Residence Name');
    await page.locator('app-residence-settings-dashboard app-custom-back-button').click();
    await page.waitForURL('**/landing-tabs/devices');
  };
  const addRoom = async () => {
    await other.getByLabel('Room Name').fill('Attic');
    await button(other, 'Next').click();
    await button(other, 'Skip this step for now').click();
    await other.waitForURL('**/landing-tabs/devices');
  };
  // Run together on purpose: one person sorts the rooms and renames the home while the other adds
  // a room, so neither change may undo the other.
  await Promise.all([reorder(), addRoom()]);

  for (const each of both) {
    await each.getByRole('dialog', { name: 'Tour' }).getByRole('button', { name: 'Close' }).click();
    const tabs = each.locator('ion-tab-bar');
    await tabs.getByRole('tab', { name: 'Activities' }).click();
    // Going to another tab and back shows the page anew without a reload, so the check sees what
    // the running app holds.
    await tabs.getByRole('tab', { name: 'Home' }).click();
    const tab = each.locator('app-landing-tab-devices');
    await expect(tab.locator('ion-title')).toContainText('Elm Street');
    const rooms = tab.locator('app-iot-room-card .header > button');
    // The rooms began as Living Room, Kitchen, Bedroom, Hallway. Dragging the first to the third
    // place gives Kitchen, Bedroom, Living Room, Hallway; Kitchen is now Canteen, and the new
    // Attic comes last.
    await expect(rooms).toHaveText(['Canteen', 'Bedroom', 'Living Room', 'Hallway', 'Attic']);
  }
});
