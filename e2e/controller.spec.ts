/*
 * Runs the pages on which a controller's buttons are given something to do, and checks the outcome
 * both on screen and in the records of the `cloud` fixture. The usual path leads from a wizard,
 * where a lamp or activity is chosen, over a summary, where it is saved, to the selection of
 * buttons. Ids come from the fixture's records, because the pages are opened by address. Sign-in
 * comes before the first address, and a prepared failure or a listener before the click that sets
 * it off. The locators made with `top` are looked up anew at each use, so one constant serves
 * several visits to a page.
 */
import { Locator, Page, Route } from '@playwright/test';
import { device } from './both-builds.ts';
import { expectAccessible } from './support/accessibility.ts';
import { expect, signIn, storeSignIn, test } from './support/app.ts';
import { answerAlert, chooseInAlert } from './support/dialogs.ts';
import { doubleTap } from './support/double-tap.ts';
import { arriveAt, navigate, outlast } from './support/pages.ts';

/** The page on top: those beneath stay in the document. */
const top = (page: Page, selector: string): Locator => page.locator(`${selector}:not(.ion-page-hidden)`);

/**
 * Matches by substring and case, in the order in which `cloud.writes` lists the requests:
 * 'residentialActions' finds each write with that text anywhere in its path. Whatever came before
 * the last `cloud.forget` should be cleared first, or it may be counted too.
 */
const writesTo = async (cloud: { writes: () => Promise<{ path: string }[]> }, model: string) =>
  (await cloud.writes()).filter(({ path }) => path.includes(model));

test('a button that does nothing yet is made to toggle a lamp, and does', async ({ page, cloud }) => {
  const controller = await cloud.named('IotSwitch', 'Door Controller');
  await signIn(page);
  // Left before its buttons were done, the way to add a controller is over.
  await navigate(page, `/enrollment/four-button-controller/button-selection/${controller.id}`);
  await expect(page.getByText('Program Your Buttons')).toBeVisible();
  await page.goBack();
  // Kept as a function because the control is opened twice: first to find the button without a
  // job, later to press it once it has one.
  const openControl = () => device(page, 'Door Controller').getByRole('button', { name: 'details' }).click();
  const modal = page.locator('ion-modal.device-modal');
  await openControl();
  // The button still has its plain name, so pressing it runs nothing and asks whether to configure
  // it. 'Yes' leads on to the choice of a type.
  await modal.getByRole('button', { name: 'Button 1' }).click();
  await answerAlert(page, 'Button Not Configured', 'Yes');
  await arriveAt(page, '**/button-type-selection/*');
  // The modal has to be gone from the document, not just covered, before the page beneath it is
  // used.
  await expect(modal).toHaveCount(0);

  await top(page, 'app-button-type-selector').getByText('Toggle One Light').click();
  const wizard = top(page, 'app-new-toggle-wizard');
  await wizard.getByText('Counter Lights').click();
  await wizard.getByRole('button', { name: 'Next' }).click();
  const summary = top(page, 'app-toggle-configuration-summary');
  await expect(summary.locator('app-review-device-list')).toContainText('Counter Lights');
  await expectAccessible(page, 'summary of a toggle');
  await summary.getByRole('button', { name: 'Save' }).click();
  // The save returns to the reconfigure page, not to the enrollment visited at the start. That is
  // what shows that the abandoned enrollment no longer decides where a save leads.
  await arriveAt(page, `**/reconfigure-button-selection/${controller.id}`);
  const buttons = top(page, 'app-reconfigure-button-selection');
  await expect(buttons.getByRole('button', { name: 'Counter Lights' })).toBeVisible();

  // Looked at again and saved without a change, it stays as it is.
  await cloud.forget();
  await buttons.getByRole('button', { name: 'Counter Lights' }).click();
  await expect(summary.locator('app-review-device-list')).toContainText('Counter Lights');
  await summary.getByRole('button', { name: 'Save' }).click();
  await arriveAt(page, `**/reconfigure-button-selection/${controller.id}`);
  // Read only after the page has changed, so that a write sent by the save before it moved on
  // would be in the list. Since the earlier writes were forgotten, an empty list means that the
  // second save sent none.
  expect(await cloud.writes()).toEqual([]);

  await buttons.getByRole('button', { name: 'Done' }).click();
  // Checking 'Off' first gives the 'On' at the end its meaning: the change must come from the
  // press in between.
  await expect(device(page, 'Counter Lights')).toContainText('Off');
  await openControl();
  await modal.getByRole('button', { name: 'Counter Lights' }).click();
  await expect(page.locator('ion-toast')).toContainText('Your Activity has run successfully.');
  await modal.getByRole('button', { name: 'Close' }).click();
  await expect(device(page, 'Counter Lights')).toContainText('On');
});

test('what is opened by its address brings its home along', async ({ page, cloud }) => {
  const [{ id, iotSwitchId }] = await cloud.records('IotButton');
  // Moves the button's controller to the second home and out of its room. The wizard is then
  // opened with nothing but the button's id, and has to find that home through the controller.
  await cloud.change('IotSwitch', iotSwitchId, { residenceId: 2, residentialRoomId: null });
  await storeSignIn(page);
  await page.goto(`/new-toggle-wizard/${id}`);
  const wizard = top(page, 'app-new-toggle-wizard');
  await expect(wizard).toContainText('Deck Lights');
  // The absence is checked after 'Deck Lights' has appeared. On a list not drawn yet it would hold
  // for the wrong reason.
  await expect(wizard).not.toContainText('Floor Lamp');

  await page.goto(`/iot-switch-settings/${(await cloud.named('IotSwitch', 'Floor Lamp')).id}`);
  await expect(page.getByLabel('Device Name')).toHaveValue('Floor Lamp');
  await page.getByRole('button', { name: 'Close' }).click();
  // Closing the settings of a lamp from the other home has to land among that home's devices,
  // although the wizard before it belonged to the second one.
  await expect(page.locator('app-landing-tab-devices ion-title')).toContainText('Maple Street');
});

test('who leaves the summary of a button before it is there stays away', async ({ page, cloud }) => {
  const [{ id }] = await cloud.records('IotButton');
  await storeSignIn(page);
  await page.goto('/devices-on');
  await expect(page.getByText('Floor Lamp')).toBeVisible();
  // The handler only hands the route over and neither answers nor continues it, so the request
  // hangs until the test lets it go. It has to be in place before the navigation that sends the
  // request.
  const held = new Promise<Route>((resolve) => void page.route(`**/IotButtons/${id}*`, resolve));
  await navigate(page, `/button-summary/${id}`);
  // Waiting here proves that the summary has asked for its button. Going back earlier could leave
  // before there was any late answer to test.
  const request = await held;
  await page.goBack();
  await arriveAt(page, '**/devices-on');
  await request.continue();
  // The released answer needs time to arrive and do its harm. Read at once, the address would be
  // right even if the page left behind were about to navigate.
  await outlast(page, 1000);
  expect(page.url()).toContain('/devices-on');
});

test('nobody goes back to choose another lamp while a button is being saved', async ({ page, cloud }) => {
  const [{ id, iotSwitchId }] = await cloud.records('IotButton');
  await storeSignIn(page);
  await page.goto(`/new-toggle-wizard/${id}`);
  const wizard = top(page, 'app-new-toggle-wizard');
  await wizard.getByText('Counter Lights').click();
  await wizard.getByRole('button', { name: 'Next' }).click();
  // The two seconds of delay keep the save under way long enough for the step back to fall into
  // it.
  await cloud.fail({ method: 'POST', path: '/api/Residences/1/residentialActivities', delayMs: 2000 });
  // Listening starts before the click, since a request sent earlier would be missed. The pattern
  // is tied to the end of the address, so a POST to a path that goes on after 'Activities', such
  // as '/execute', doesn't count.
  const save = page.waitForRequest((request) => request.method() === 'POST' && /Activities$/.test(request.url()));
  await top(page, 'app-toggle-configuration-summary').getByRole('button', { name: 'Save' }).click();
  await save;
  await page.goBack();
  // The step back during the save ends at the selection of buttons instead of the wizard, where
  // another lamp could have been chosen.
  await arriveAt(page, `**/reconfigure-button-selection/${iotSwitchId}`);
});

test('what was chosen for one button is neither shown nor saved for another', async ({ page, cloud }) => {
  const [first, second] = await cloud.records('IotButton');
  const wizard = top(page, 'app-new-toggle-wizard');
  // Ends only when the summary is reached, so that the next navigation starts from a settled page
  // and the history has a known order.
  const choose = async (light: string) => {
    await wizard.getByText(light).click();
    await wizard.getByRole('button', { name: 'Next' }).click();
    await arriveAt(page, '**/toggle-configuration-summary/*');
  };
  await storeSignIn(page);
  await page.goto(`/new-toggle-wizard/${first.id}`);
  await choose('Floor Lamp');
  // Opens the second button's wizard on top of the first one's pages, which leaves both wizards in
  // the history at once.
  await navigate(page, `/new-toggle-wizard/${second.id}`);
  await arriveAt(page, `**/new-toggle-wizard/${second.id}`);
  await choose('Coffee Maker');
  await page.goBack();
  await arriveAt(page, `**/new-toggle-wizard/${second.id}`);
  // This step leads from the second wizard straight to the first one and passes over the first
  // button's summary.
  await page.goBack();
  await arriveAt(page, `**/new-toggle-wizard/${first.id}`);
  // 'Floor Lamp' was chosen here before, yet 'Next' is disabled: the earlier choice has been
  // dropped, and so can't be saved along with the wrong button.
  await expect(wizard.getByRole('button', { name: 'Next' })).toBeDisabled();
});

test('in a home with nothing but the controller, the lists say why they are empty', async ({ page, cloud }) => {
  const [button] = await cloud.records('IotButton');
  for (const model of ['IotSwitch', 'ResidentialActivity']) {
    for (const { id } of await cloud.records(model)) {
      // The controller stays in the home because the button belongs to it. Everything else is
      // detached, activities included, so each list has a reason to be empty.
      if (model === 'IotSwitch' && id === button.iotSwitchId) continue;
      await cloud.change(model, id, { residenceId: null, residentialRoomId: null });
    }
  }
  await storeSignIn(page);
  // The first word builds both the address and the selector, the second the expected sentence:
  // 'toggle' opens `/new-toggle-wizard/…` and has to say 'This residence has no lights yet.'
  for (const [kind, missing] of [
    ['activity', 'activities'],
    ['toggle', 'lights'],
    ['group', 'lights'],
  ]) {
    await page.goto(`/new-${kind}-wizard/${button.id}`);
    await expect(top(page, `app-new-${kind}-wizard`)).toContainText(`This residence has no ${missing} yet.`);
  }
  for (const address of ['/devices-off', '/schedule-wizard/add-devices']) {
    await page.goto(address);
    await expect(page.getByText('No Devices Found')).toBeVisible();
  }
});

test.describe('when the cloud refuses', () => {
  // Holds for this block only. The statuses 422 and 503 are the ones that the tests below ask for
  // with `cloud.fail`.
  test.use({ expectedErrors: /403|422|503/ });

  test('a group gets a new name without losing its lights', async ({ page, cloud }) => {
    const [button] = await cloud.records('IotButton');
    await storeSignIn(page);
    await page.goto(`/new-group-wizard/${button.id}`);
    const wizard = top(page, 'app-new-group-wizard');
    await wizard.getByText('Floor Lamp').click();
    await wizard.getByText('Coffee Maker').click();
    await wizard.getByRole('button', { name: 'Next' }).click();
    const summary = top(page, 'app-group-configuration-summary');
    // A list of patterns checks number and order as well: exactly two rows, the lamp first. The
    // states shown here, 40 % and Off, are the ones expected in the saved actions further down.
    await expect(summary.locator('app-review-device-list')).toHaveText([/Floor Lamp\s*40 %/, /Coffee Maker\s*Off/]);
    await expectAccessible(page, 'summary of a group');

    // A name that is taken is refused, and stays in the field.
    await summary.getByLabel('Button Name').fill('Movie Night');
    await summary.getByRole('button', { name: 'Save' }).click();
    await answerAlert(page, /name/i);
    await expect(summary.getByLabel('Button Name')).toHaveValue('Movie Night');
    await summary.getByLabel('Button Name').fill('Coffee');
    await summary.getByRole('button', { name: 'Save' }).click();
    await page.waitForURL('**/reconfigure-button-selection/*');

    // Loading anew drops what the app held in memory, so the group opened next has to be put
    // together from what was stored.
    await page.reload();
    await top(page, 'app-reconfigure-button-selection').getByRole('button', { name: 'Coffee' }).click();
    await expect(summary.locator('app-review-device-list')).toHaveCount(2);
    await summary.getByLabel('Button Name').fill('Breakfast');
    // Forgets the writes that created the group, so that the first one found below belongs to the
    // renaming.
    await cloud.forget();
    await summary.getByRole('button', { name: 'Save' }).click();
    await arriveAt(page, '**/reconfigure-button-selection/*');
    const [actions] = await writesTo(cloud, 'residentialActions');
    // An array inside `toMatchObject` must have the same length, so a lost light fails here even
    // if the other is right. A lamp at 40 % becomes power and brightness in one value, one that is
    // off only the power.
    expect(actions).toMatchObject({
      body: [{ targetValue: '{"power":"ON","brightness":40}' }, { targetProperty: 'power', targetValue: 'OFF' }],
    });
  });

  test('a press whose activity could not be run says so', async ({ page, cloud }) => {
    const [button] = await cloud.records('IotButton');
    await storeSignIn(page);
    await page.goto(`/new-activity-wizard/${button.id}`);
    const wizard = top(page, 'app-new-activity-wizard');
    await wizard.getByText('Movie Night').click();
    await wizard.getByRole('button', { name: 'Next' }).click();
    await top(page, 'app-activity-configuration-summary').getByRole('button', { name: 'Save' }).click();
    await top(page, 'app-reconfigure-button-selection').getByRole('button', { name: 'Done' }).click();
    await device(page, 'Door Controller').getByRole('button', { name: 'details' }).click();

    // Set after the button has been programmed, and for one request only, so that the failure
    // meets the press and nothing before it.
    await cloud.fail({ method: 'POST', path: '/api/ResidentialActivities/execute', status: 503, times: 1 });
    await page.locator('ion-modal.device-modal').getByRole('button', { name: 'Movie Night' }).click();
    await expect(page.locator('ion-alert')).toContainText('Looks like we need to fix something');
  });

  test('a button that could not be saved or cleared says so and keeps its page', async ({ page, cloud }) => {
    const [button] = await cloud.records('IotButton');
    await storeSignIn(page);
    await page.goto(`/new-activity-wizard/${button.id}`);
    const wizard = top(page, 'app-new-activity-wizard');
    await wizard.getByText('Movie Night').click();
    await wizard.getByRole('button', { name: 'Next' }).click();
    const summary = top(page, 'app-activity-configuration-summary');

    await expect(summary).toContainText('Movie Night');
    await expectAccessible(page, 'summary of an activity');
    // One failure is for 'Save' and one for 'Clear and start over'. The third attempt, the second
    // 'Save', then goes through on the same page.
    await cloud.fail({ method: 'PUT', path: '/api/IotSwitches', status: 422, times: 2 });
    await summary.getByRole('button', { name: 'Save' }).click();
    await answerAlert(page, 'Failed to complete configuration', /^ok/i);
    await summary.getByRole('button', { name: 'Clear and start over' }).click();
    await answerAlert(page, 'Clear', 'Clear');
    await answerAlert(page, 'Failed to complete configuration', /^ok/i);

    await summary.getByRole('button', { name: 'Save' }).click();
    await arriveAt(page, '**/reconfigure-button-selection/*');
    const buttons = top(page, 'app-reconfigure-button-selection');
    await buttons.getByRole('button', { name: 'Movie Night' }).click();
    await summary.getByRole('button', { name: 'Clear and start over' }).click();
    await answerAlert(page, 'Clear', 'Clear');
    // A cleared button falls back to its plain name, which shows that the activity has been taken
    // off it.
    await expect(buttons.getByRole('button', { name: 'Button 1' })).toBeVisible();
  });
});

// Here the enrollment is not left, unlike in the first test. The save therefore returns to its own
// selection of buttons, and 'Done' goes on to the end of the setup.
test('buttons programmed while their controller is added lead back into that', async ({ page, cloud }) => {
  const controller = await cloud.named('IotSwitch', 'Door Controller');
  await storeSignIn(page);
  await page.goto(`/enrollment/four-button-controller/button-selection/${controller.id}`);
  const selection = top(page, 'app-four-button-controller-enrollment-button-selection');
  await expect(selection.getByRole('button', { name: 'Do This Later' })).toBeVisible();
  await selection.getByRole('button', { name: 'Button 2' }).click();
  await top(page, 'app-button-type-selector').getByText('Toggle Home/Away').click();
  await expect(top(page, 'app-button-summary')).toBeVisible();
  await expectAccessible(page, 'summary of a button');
  await top(page, 'app-button-summary').getByRole('button', { name: 'Save' }).click();
  await expect(selection.getByRole('button', { name: 'Toggle Home/Away' })).toBeVisible();
  await selection.getByRole('button', { name: 'Done' }).click();
  await page.waitForURL('**/enrollment/vantra-smart/setup-complete');
});

test('engraved caps are ordered in the web store', async ({ page, cloud, context }) => {
  const controller = await cloud.named('IotSwitch', 'Door Controller');
  // Set on the context, because the store opens in a page of its own, which a route set on `page`
  // would not cover.
  await context.route('https://store.harlund.example/**', (route) => route.fulfill({ body: 'Cart' }));
  await storeSignIn(page);
  await page.goto(`/four-button-controller/engraving-wizard/edit-button-names/${controller.id}`);
  const names = top(page, 'app-engraving-wizard-edit-button-names');
  const caps = names.locator('app-four-button-controller-engraving button');
  await expect(caps).toHaveCount(4);
  await expect(names.getByRole('button', { name: 'Continue' })).toBeDisabled();
  await caps.nth(1).click();
  const modal = page.locator('app-edit-button-name-modal');
  await modal.getByLabel('Line 1').click(); // typing alone doesn't wait until the field is on screen
  // Twelve characters are typed and eight are kept: 'Hall & Porch' becomes 'Hall & P', with both
  // spaces and the ampersand counted.
  await page.keyboard.type('Hall & Porch');
  await expect(modal).toContainText('8 / 8 Characters');
  await expectAccessible(page, "a cap's text");
  await modal.getByRole('button', { name: 'Save' }).click();
  await expect(caps.nth(1)).toHaveText('Hall & P');
  await names.getByRole('button', { name: 'Continue' }).click();

  const kits = top(page, 'app-engraving-wizard-select-color-change-kit');
  await expect(kits.getByRole('button', { name: 'Continue to Checkout' })).toBeVisible();
  await expectAccessible(page, 'colors');
  await kits.locator('ion-select').click();
  await chooseInAlert(page, 'Black with White Text - $19.99');
  // Awaited only after the tap, but created before it, or the new page could open unnoticed.
  const store = context.waitForEvent('page');
  await doubleTap(kits.getByRole('button', { name: 'Continue to Checkout' }));
  const cart = new URL((await store).url());
  expect(cart.pathname).toBe('/cart/add');
  // The parsed parameters also prove the encoding: a bare '&' in the cap's text would have cut the
  // value off after 'Hall '.
  const order = Object.fromEntries(cart.searchParams);
  expect(order).toMatchObject({
    'properties[Button 2 Engraving Line 1]': 'Hall & P',
    id: '40000000000004',
    quanity: '1',
  });
  // Four buttons with two lines each make eight keys. Only one line was filled in, so the blank
  // ones are sent too.
  expect(Object.keys(order).filter((key) => /^properties\[Button [1-4] Engraving Line [12]\]$/.test(key))).toHaveLength(
    8,
  );
  await page.waitForURL(`**/iot-switch-settings/${controller.id}`);
  // The app and one store page: the second of the two taps must not have opened another cart.
  expect(context.pages()).toHaveLength(2);

  await page.goto(`/four-button-controller/engraving-wizard/select-color-change-kit/${controller.id}`);
  await page.waitForURL('**/edit-button-names/*'); // without a text there is nothing to order
});
