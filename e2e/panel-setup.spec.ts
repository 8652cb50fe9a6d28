/*
 * Drives the app in a browser through setting up a breaker panel, with its hub and its cloud both
 * under the tests' control. A typical test opens the home, joins a hub, scans for breakers, names
 * and places them, reviews the panel and joins a network. It then compares what the hub and the
 * cloud hold with what the person chose. Faults are arranged just before the step they should hit,
 * so the order of arranging and tapping matters. Variants cover an absent or refusing cloud, hub
 * failures, a change of network, hub replacement, factory reset, Bluetooth and a browser without a
 * phone.
 */
import { expectAccessible } from './support/accessibility.ts';
import { expect } from './support/app.ts';
import { CloudControls } from './support/cloud-controls.ts';
import { chooseInSheet } from './support/dialogs.ts';
import { doubleTap } from './support/double-tap.ts';
import { boxed, HardwareControls, steerPhone } from './support/hardware.ts';
import { consoleOf } from './support/pages.ts';
import { PanelSetup, test } from './support/panel-setup.ts';

test.use({ build: 'local-phone' });
const PANEL = 'ResidentialBreakerPanel';
/**
 * The answer a hub is made to give when it should refuse. Its message comes back in the app's
 * dialogs, as in "Failed to update breaker data (Timeout from BSM)", so changing the text here
 * breaks those expectations.
 */
const refusal = { status: 500, body: { error: { code: 'BSM_TIMEOUT', message: 'Timeout from BSM' } } };
const failedJoin = 'Error: Load Center failed to Join Harlund Cloud Services';

/**
 * Gives undefined when the cloud has no such panel, which the tests use to show that an unfinished
 * set-up claimed nothing.
 */
const panelInCloud = async (cloud: CloudControls, id = boxed.hub) =>
  (await cloud.records(PANEL)).find((panel) => panel.id === id);

const breakersInCloud = async (cloud: CloudControls, id = boxed.hub) =>
  (await cloud.records('ResidentialBreaker')).filter((breaker) => breaker.residentialBreakerPanelId === id);

/**
 * Keeps the order of the records, so a comparison checks their sequence as well as their places. A
 * breaker named Ceiling at position 2 becomes "2 Ceiling", and one without a place starts with 0.
 */
const layoutOf = (breakers: any[]) => breakers.map(({ name, position }) => `${position} ${name}`);

/**
 * Matches the end of the address. With the hub's own id as the route it finds posts to the hub
 * itself and leaves out those to paths below it, such as its breakers.
 */
const sentTo = async (hardware: HardwareControls, id: string, route: string) =>
  (await hardware.received(id)).filter(({ method, url }) => method === 'POST' && url.endsWith(route));

/** Leaves the boxed hub these of its breakers to discover. */
async function installOnly(hardware: HardwareControls, ...indexes: number[]): Promise<void> {
  // The indexes count in the list as it stands now, and the list is then replaced. A second call
  // would therefore count in the shortened list.
  const { undiscovered } = await hardware.device(boxed.hub);
  await hardware.change(boxed.hub, { undiscovered: indexes.map((index) => undiscovered[index]) });
}

/** Both panels of the cabin, moved into the home that opens first. */
async function homeWithTwoPanels(cloud: CloudControls): Promise<[any, any]> {
  await cloud.reset('two-panels');
  const { id: residenceId } = await cloud.named('Residence', 'Maple Street');
  // Moves the panels one after the other, keeping their ids, so their breakers still belong to
  // them.
  for (const { id } of await cloud.records(PANEL)) await cloud.change(PANEL, id, { residenceId });
  // Fetched after the move, so that the returned records carry the new residenceId. The
  // replacement test compares the cabin's record with this one at its end.
  return [await cloud.named(PANEL, 'Cabin Panel'), await cloud.named(PANEL, 'Workshop Panel')];
}

/**
 * Waits for the scan button first, because the step appears only after the app has connected to
 * the hub.
 */
async function skipBreakers(setup: PanelSetup): Promise<void> {
  await setup.until('Scan for Devices');
  await setup.tap('breaker-discovery', 'Skip this step for now');
}

test('a new panel goes from its box to its live dashboard over Wi-Fi', async ({ page, setup, cloud, hardware }) => {
  // Collecting starts before the app opens, so the check near the end covers the console output of
  // the whole set-up.
  const log = consoleOf(page);
  // Gives the indexes of the breakers whose light is blinking, counted in the hub's current list.
  // A metering pair yields two, and an unpaired breaker shifts those behind it down by one.
  const blinking = async () =>
    (await hardware.device(boxed.hub))['breakers'].flatMap(({ blinkLED }: any, index: number) =>
      blinkLED ? [index] : [],
    );
  await setup.openHome();
  setup.checkedSteps = new Set();

  await setup.startNewPanel();
  await (await setup.at('preflight-setup')).getByLabel('Panel Name').fill('Garage');
  await setup.select('20', '30');
  await setup.select('Top left', 'Bottom right');
  await setup.tap('preflight-setup', 'Continue');
  // Going back and continuing again must not lose the form. The cloud record at the end still has
  // to show Garage, 30 spaces and orientation 180, the last coming from "Bottom right".
  await setup.tap('open-wifi-settings', 'Back');
  await setup.tap('preflight-setup', 'Continue');
  await setup.joinAccessPoint(boxed.hub);
  await setup.until('Scan for Devices');
  await setup.scanOnHub();
  await expect(setup.shown).toContainText('We found 6 breakers and 3 metering accessories');
  await setup.tap('breaker-discovery', 'Continue with Setup');

  await expect(await setup.at('breaker-setup/0')).toContainText('Breaker 1 of 6');
  // Builds the names breaker-setup/0 to breaker-setup/8 and drops number 7, which leaves eight.
  // The nine steps are the 6 breakers, 0 to 5, followed by the 3 metering accessories, 6 to 8.
  setup.checkedSteps = new Set(Array.from({ length: 9 }, (_, n) => `breaker-setup/${n}`).filter((_, n) => n !== 7));
  // Polled because the light changes on the hub some time after the step appears. The light has to
  // follow the step shown: 0, then 1, then 0 again after Back.
  await expect.poll(blinking).toEqual([0]);
  // Choosing the kind of circuit fills in the name as well, and the name given in the next step
  // replaces it.
  await setup.select('What is on this circuit?', 'Lights');
  await expect(setup.shown.getByLabel('Circuit Name')).toHaveValue('Lights');
  await setup.setUpBreaker(0, { name: 'Ceiling', position: '2' });
  await expect.poll(blinking).toEqual([1]);
  await setup.tap('breaker-setup/1', 'Back');
  await expect((await setup.at('breaker-setup/0')).getByLabel('Circuit Name')).toHaveValue('Ceiling');
  await expect.poll(blinking).toEqual([0]);
  // Passes no values, so what was saved before Back must still stand: Ceiling at position 2.
  // Charger and Door get no position here either, and the final list has them at 1 and 4.
  await setup.setUpBreaker(0);
  await setup.setUpBreaker(1, { name: 'Charger' });
  await setup.setUpBreaker(2, { name: 'Door' });
  await setup.setUpBreaker(3, { name: 'Bench', position: '6' });
  await expect(await setup.at('breaker-setup/4')).toContainText('Breaker Updating');
  await setup.tap('breaker-setup/4', 'Skip this step for now');
  // A double tap must lead to one question and one unpairing. The steps keep their numbers
  // afterwards, so the next is 6, although that accessory has moved to index 5 on the hub.
  await doubleTap((await setup.at('breaker-setup/5')).getByRole('button', { name: "I don't see a flashing light." }));
  await setup.answer("Don't see a flashing light?", 'Unpair');
  await expect(await setup.at('breaker-setup/6')).toContainText('Metering Accessory 1 of 3');
  await setup.setUpBreaker(6, { name: 'Pump A' });
  await setup.setUpBreaker(7, { name: 'Pump B' });
  await setup.setUpBreaker(8, { name: 'Spare', position: '9', button: 'Continue & Review' });

  await setup.tap('panel-view', '8 Not Enrolled');
  await expect(setup.modal).toBeVisible();
  await expectAccessible(page, 'a breaker of the review');
  await setup.modal.getByRole('button', { name: 'Save' }).click();
  await expect(setup.shown.getByRole('button', { name: 'Breaker 8' })).toBeVisible();
  await setup.tapCard('panel-view', 'Pump A - Pump B');
  // The pumps were set up in steps 6 and 7, but breaker 5 has been unpaired since, so they are now
  // at 5 and 6. Opening the pair's card makes both blink.
  await expect.poll(blinking).toEqual([5, 6]);
  // Moving the pair moves its members too. With 10 chosen, Pump A ends at 10, Pump B at 12 and the
  // pair's own record at 10.
  await setup.select('Panel Position', '10', setup.modal);
  await setup.modal.getByRole('button', { name: 'Save' }).click();
  // The match is exact because "5 Not Enrolled" is also part of "15 Not Enrolled" and "25 Not
  // Enrolled".
  await expect(setup.shown.getByRole('button', { name: '5 Not Enrolled', exact: true })).toBeVisible();
  await doubleTap((await setup.at('panel-view')).getByRole('button', { name: 'Confirm & Continue' }));
  await setup.tapCard('installer-fork', 'I have an internet connection.');
  await setup.joinWifi('Lake Cabin');
  await setup.finish();

  const home = await cloud.named('Residence', 'Maple Street');
  const attributes = { name: 'Garage', panelSize: 30, orientation: 180 };
  expect(await panelInCloud(cloud)).toMatchObject({ ...attributes, residenceId: home.id, wifiSSID: 'Lake Cabin' });
  expect((await hardware.device(boxed.hub))['attributes']).toMatchObject({
    commissioned: true,
    hcsHostName: 'localhost',
  });
  // One post belongs to joining the hub and one to confirming the review; the test of the failing
  // hub refuses both in turn. A third would mean that the double tap on Confirm was sent twice.
  expect(await sentTo(hardware, boxed.hub, boxed.hub)).toHaveLength(2);
  const breakers = await breakersInCloud(cloud);
  // Ten records: five of the six breakers, since one was unpaired, the three accessories, the pair
  // made of two of them, and the breaker added by hand during the review. The skipped breaker
  // stays in the list at position 0 without a name.
  expect(layoutOf(breakers)).toEqual([
    ...['2 Ceiling', '1 Charger', '4 Door', '6 Bench', '0 '],
    ...['10 Pump A', '12 Pump B', '9 Spare', '10 Pump A - Pump B', '8 Breaker 8'],
  ]);
  expect(log.filter((line) => line.includes('loon-call-34'))).toEqual([]);

  await page.getByRole('button', { name: 'Manage' }).click();
  await page.getByText('Panel View').click();
  const door = page.locator('app-load-center-breaker-grid-cell', { hasText: 'Door' });
  await expect(door).toContainText('Normal');
  // The change must wait for the subscription. Made earlier, it could pass before the app listens,
  // and the cell would stay at Normal. Index 2 below is Door, following the order checked above.
  await cloud.untilSubscribed(`${PANEL}/${boxed.hub}`);
  await cloud.change('ResidentialBreaker', breakers[2].id, { currentState: 'OverloadTrip' });
  await expect(door).toContainText('Trip');
});

test.describe('with the cloud away', () => {
  // Requests fail in this way while the cloud is unreachable, so these console errors are expected
  // in this group.
  test.use({ expectedErrors: /ERR_EMPTY_RESPONSE/ });

  test('an installer without internet leaves the breakers on the hub, and Ethernet ends the set-up later', async ({
    setup,
    cloud,
    hardware,
  }) => {
    await installOnly(hardware, 0);
    await setup.openHome();
    await setup.startNewPanel();
    await setup.tap('preflight-setup', 'Continue');
    // The cloud goes away once this step is showing, so the steps before it still ran with a
    // connection.
    await setup.at('open-wifi-settings');
    await cloud.reachable(false);
    await setup.joinAccessPoint(boxed.hub);
    await setup.until('Scan for Devices');
    await setup.scanOnHub();
    await setup.tap('breaker-discovery', 'Continue with Setup');
    await setup.setUpBreaker(0, { name: 'Oven', button: 'Continue & Review' });
    await setup.tap('panel-view', 'Confirm & Continue');
    await setup.at('installer-fork');
    await cloud.reachable(true);
    await hardware.changePhone({ ssid: 'Maple Street' });
    await setup.tapCard('installer-fork', 'I don’t have internet.');
    await setup.atHome();
    // The breaker has been set up on the hub, but the cloud knows nothing of the panel yet. It
    // gets both when the hub joins a network further on.
    expect(await panelInCloud(cloud)).toBeUndefined();

    setup.checkedSteps = new Set([
      'preflight-setup',
      'open-wifi-settings',
      'panel-view',
      'installer-fork',
      'wifi-ethernet-fork',
      'setup-complete',
    ]);
    // Runs twice, because the first Ethernet join fails for want of a cable. The hub already holds
    // its breaker, so the app reports it as configured and goes to the review without a new scan.
    const reviewAndJoin = async () => {
      await setup.until('found 1 breakers that have been configured');
      await setup.tap('breaker-setup-complete', 'Continue');
      await expect(await setup.at('panel-view')).toContainText('Oven');
      await setup.tap('panel-view', 'Confirm & Continue');
      await setup.tapCard('installer-fork', 'I have an internet connection.');
      await setup.joinEthernet();
    };
    await setup.connectToNewHub(boxed.hub);
    await reviewAndJoin();
    await setup.until('Could Not Connect');
    // Plugged in only after the failure has been shown. Earlier, the first join would succeed and
    // the restart would not be exercised.
    await hardware.change(boxed.hub, { hasCable: true });
    await setup.tap('network-join/ethernet', 'Restart Setup');
    await setup.joinAccessPoint(boxed.hub);
    await reviewAndJoin();
    await setup.finish();

    expect(await panelInCloud(cloud)).toMatchObject({ wifiMode: 'Disabled', residenceId: 1 });
    expect(layoutOf(await breakersInCloud(cloud))).toEqual(['1 Oven']);
    expect(await sentTo(hardware, boxed.hub, 'wifiConnect')).toEqual([]);
  });

  test('a set-up can begin offline, and its review displaces and unpairs after asking', async ({
    setup,
    cloud,
    hardware,
  }) => {
    await installOnly(hardware, 0, 2, 3);
    await setup.openHome();
    await setup.openList();
    // The list is opened while the cloud can still be reached; everything from the preflight step
    // on runs without it.
    await cloud.reachable(false);
    await setup.shown.getByRole('heading', { name: /Load Center$/ }).click();
    await setup.tap('preflight-setup', 'Continue');
    await setup.joinAccessPoint(boxed.hub);
    await setup.until('Scan for Devices');
    await setup.scanOnHub();
    await setup.tap('breaker-discovery', 'Continue with Setup');
    await setup.setUpBreaker(0, { name: 'Oven' });
    await setup.setUpBreaker(1, { name: 'Porch' });
    await setup.setUpBreaker(2, { name: 'Stray', button: 'Continue & Review' });

    await setup.tapCard('panel-view', 'Porch');
    // A taken position is offered along with the name of its breaker. Choosing it asks first, then
    // displaces Oven: it vanishes from the panel view but stays on the hub at position 0, while
    // Stray, unpaired further on, leaves the hub altogether.
    await setup.select('Panel Position', '1 - Oven', setup.modal);
    await setup.modal.getByRole('button', { name: 'Save' }).click();
    await setup.answer('un-position Oven', 'Yes, Continue');
    await expect(setup.shown.getByText('Oven')).toHaveCount(0);

    await setup.tapCard('panel-view', 'Stray');
    await setup.modal.getByRole('button', { name: "I don't see a flashing light." }).click();
    await setup.answer("Don't see a flashing light?", 'Unpair');
    await expect(setup.shown.getByText('Stray')).toHaveCount(0);
    expect(layoutOf((await hardware.device(boxed.hub))['breakers'])).toEqual(['0 Oven', '1 Porch']);
  });
});

test('a wrong password claims nothing, and a restart with the right one succeeds', async ({
  page,
  setup,
  cloud,
  hardware,
}) => {
  await setup.openHome();
  await page.evaluate(() => {
    // Notes on the body that the modal was there at some moment, since a look at the end would
    // miss one that came and went. Setting the attribute doesn't call the observer again, because
    // it watches child nodes and not attributes. A page reload would lose both observer and note.
    new MutationObserver(() => {
      if (document.querySelector('app-connection-down-modal')) document.body.dataset['wasDown'] = 'yes';
    }).observe(document.body, { childList: true, subtree: true });
  });
  await setup.connectToNewHub(boxed.hub);
  await skipBreakers(setup);
  await setup.joinWifi('Maple Street', 'not-the-password');
  await setup.until(failedJoin);
  await expect(setup.shown).toContainText('Could Not Connect');
  await expect(setup.shown).toContainText('switch the breaker that powers its hub off and on again');
  expect(await panelInCloud(cloud)).toBeUndefined();
  // The failed join must not leave a registration behind, not even one that was undone later, so
  // the writes are searched as well as the records.
  expect((await cloud.writes()).filter(({ path }) => path.includes('register'))).toEqual([]);

  await setup.tap('network-join/wifi', 'Contact Support');
  await setup.tap('contact-us', 'Back');
  // The detour to support must not clear the error or start the join again.
  await expect(await setup.at('network-join/wifi')).toContainText(failedJoin);

  await hardware.change(boxed.hub, { isScanReversed: true });
  await setup.tap('network-join/wifi', 'Restart Setup');
  await setup.joinAccessPoint(boxed.hub);
  await skipBreakers(setup);
  // Set after the first join, so that it hits the second one. The unreadable answer must not be
  // taken for a failure, as the set-up has to finish and the panel has to be registered with its
  // network.
  await hardware.fail({ device: boxed.hub, path: 'wifiConnect', status: 'garble' }); // it joins all the same
  await setup.joinWifi('Maple Street');
  await setup.finish();
  expect(await panelInCloud(cloud)).toMatchObject({ wifiSSID: 'Maple Street', residenceId: 1 });
  await expect(page.locator('body')).not.toHaveAttribute('data-was-down');
});

test.describe('when the cloud refuses', () => {
  test.use({ expectedErrors: /status of 422/ });

  test('the hub of another home stays there, and the person is told why', async ({ setup, cloud, hardware }) => {
    const cabin = await cloud.named(PANEL, 'Cabin Panel');
    // The tests hold the button of an installed hub before they connect to it, while the boxed hub
    // is joined without that.
    await hardware.holdButton(cabin.id);
    await setup.openHome();
    await setup.connectToNewHub(cabin.id);
    // This hub already has breakers, so the app offers to discover them again where a new hub
    // would go straight to the scan.
    await setup.until('Device Connected');
    await setup.tap('breaker-setup-complete', 'Re-Discover Breakers');
    await skipBreakers(setup);
    await setup.joinWifi();
    await setup.until('Error: This panel is already registered.');
    await expect(setup.shown).toContainText('switch the breaker that powers its hub off and on again');
    expect(await panelInCloud(cloud, cabin.id)).toMatchObject({ residenceId: cabin.residenceId });
  });
});

test('a hub that fails at every step is set up all the same, and nothing is done twice', async ({
  page,
  setup,
  hardware,
}) => {
  const device = boxed.hub;
  // A refusal is used up by one request, so the same action succeeds when it is repeated. That is
  // why a new one is arranged before each step that should fail.
  const refuse = (path: string) => hardware.fail({ device, path, method: 'POST', ...refusal });
  await installOnly(hardware, 6, 7);
  await setup.openHome();
  await setup.connectToNewHub('Back to the app');
  await setup.until("We're sorry we couldn't connect");
  await setup.tap('open-wifi-settings', 'Retry');

  await refuse(device);
  await setup.joinAccessPoint(device);
  await setup.until("We're sorry we couldn't connect");
  await setup.tap('open-wifi-settings', 'Retry');
  await setup.joinAccessPoint(device);
  await setup.until('Scan for Devices');
  expect((await hardware.device(device))['attributes']).toMatchObject({
    name: 'Breaker Panel 1',
    hcsHostName: 'localhost',
  });

  await hardware.fail({ device, path: '00000-00000-00000-00000', status: 'drop' });
  await setup.tap('breaker-discovery', 'Scan for Devices');
  await setup.until('API_PING_FAILURE');
  // The scan failed for the app, but the hub is still searching. Scan Again has to cope with a
  // search that is already under way.
  expect(await hardware.device(device)).toMatchObject({ isDiscovering: true });
  await setup.scanOnHub('Scan Again');
  await setup.tap('breaker-discovery', 'Continue with Setup');

  const breakerFailure = 'Failed to update breaker data (Timeout from BSM)';
  await expect(await setup.at('breaker-setup/0')).toContainText('Identifying');
  await refuse('/residentialBreakers/');
  await setup.setUpBreaker(0, { name: 'Left' });
  await setup.answer(breakerFailure, 'Ok');
  // Gives no name, so the form must have kept Left through the failure. The final list on the hub
  // proves it.
  await setup.setUpBreaker(0);
  await refuse('AddBreaker');
  await setup.setUpBreaker(1, { name: 'Right', position: '3', button: 'Continue & Review' });
  await setup.answer(breakerFailure, 'Ok');
  await expect(await setup.at('breaker-setup/1')).toContainText('Identifying');
  // Names no method, unlike the refusals above, so it can hit the reading of the breaker list with
  // which the review opens.
  await hardware.fail({ device, path: `${device}/residentialBreakers`, ...refusal });
  await setup.tap('breaker-setup/1', 'Continue & Review');

  await expect(await setup.at('panel-view')).toContainText('Something went wrong.');
  // While the list is unknown, the review must not show places as free.
  await expect(setup.shown.getByText('Not Enrolled')).toHaveCount(0);
  await setup.tap('panel-view', 'Try Again');
  await refuse('AddBreaker');
  await setup.shown.getByRole('button', { name: '2 Not Enrolled', exact: true }).click();
  await setup.modal.getByRole('textbox').fill('Shed');
  await setup.modal.getByRole('button', { name: 'Save' }).click();
  await setup.answer(breakerFailure, 'Ok');
  // The form stays open with the typed name after the refusal, so that saving again is enough.
  await expect(setup.modal.getByRole('textbox')).toHaveValue('Shed');
  await setup.modal.getByRole('button', { name: 'Save' }).click();
  await expect(page.locator('app-load-center-breaker-grid-cell', { hasText: 'Shed' })).toBeVisible();

  await refuse(device);
  await setup.tap('panel-view', 'Confirm & Continue');
  await setup.answer('Failed to update panel data (Timeout from BSM)', 'Ok');
  await setup.tap('panel-view', 'Confirm & Continue');
  await setup.at('installer-fork');
  // Compares the complete list on the hub. A retry that repeated a step already done would show up
  // as a second pair or a second Shed.
  const { attributes, breakers } = await hardware.device(device);
  expect([attributes.commissioned, layoutOf(breakers)]).toEqual([
    true,
    ['1 Left', '3 Right', '1 Left - Right', '2 Shed'],
  ]);
});

test('a panel moves to another network with its breakers, and a set-up that was left stays left', async ({
  page,
  setup,
  cloud,
  hardware,
}) => {
  const [cabin] = await homeWithTwoPanels(cloud);
  // Taken before the move and compared in order afterwards, so a breaker that is lost, renamed or
  // shifted is noticed.
  const before = layoutOf(await breakersInCloud(cloud, cabin.id));
  const changeWifi = async () => {
    await setup.navigate(`/load-center/panel-settings/${cabin.id}`);
    await (await setup.at('panel-settings')).getByRole('button', { name: /Options$/ }).click();
    await chooseInSheet(page, 'Change Wi-Fi Network');
    await setup.at('open-wifi-settings');
  };
  await setup.openHome();
  await changeWifi();
  // The app drops its live connection to the cloud while it sends the person to another network.
  // After Back, the check for live changes shows that it has been opened again.
  await expect.poll(() => cloud.sockets()).toEqual([]);
  await setup.tap('open-wifi-settings', 'Back');
  await setup.at('panel-settings');
  await setup.navigate('/landing-tabs/devices');
  await setup.expectLiveChanges(cloud);

  await hardware.holdButton(cabin.id);
  await changeWifi();
  await setup.joinAccessPoint(cabin.id);
  await setup.joinWifi('Maple Street');
  await setup.finish();
  expect(await panelInCloud(cloud, cabin.id)).toMatchObject({ name: 'Cabin Panel', wifiSSID: 'Maple Street' });
  expect(layoutOf(await breakersInCloud(cloud, cabin.id))).toEqual(before);

  await hardware.holdButton(cabin.id);
  await changeWifi();
  await setup.joinAccessPoint(cabin.id);
  await hardware.fail({ device: cabin.id, path: 'cloud', status: 503 });
  await setup.joinWifi('Lake Cabin');
  // Waits until the hub is on the new network before leaving, so the set-up is abandoned in the
  // middle of the join.
  await expect.poll(() => hardware.device(cabin.id)).toMatchObject({ ssid: 'Lake Cabin' });
  await setup.leave('network-join/wifi');
  // Now the panel turns ready in the cloud, after the person has left. Time is moved on so that
  // leftover waiting gets its chance to act, and the address shows that it didn't pull the person
  // back.
  await cloud.change(PANEL, cabin.id, { status: 'READY' });
  await setup.passTime(10_000);
  await expect(page).toHaveURL(/landing-tabs\/devices$/);
});

test('of two panels the chosen one gets the new hub', async ({ page, setup, cloud }) => {
  const [cabin, workshop] = await homeWithTwoPanels(cloud);
  // Kept in the order cabin, workshop. The comparison at the end puts the boxed hub in the
  // workshop's place, so its breakers must have moved to the new hub.
  const before = await Promise.all([cabin, workshop].map(async ({ id }) => layoutOf(await breakersInCloud(cloud, id))));
  await setup.openHome();
  await setup.startNewPanel();
  await setup.tapCard('hub-replacement-fork', 'I’m replacing the Smart Hub');
  await chooseInSheet(page, 'Workshop Panel');
  // A look at the factory reset doesn't make the app forget which panel is meant.
  await setup.tap('open-wifi-settings', "The Load Center isn't in my network list");
  await setup.tap('load-center-enrollment-not-available', 'Continue with Factory Reset');
  await setup.tap('preflight-ble-check', 'Back');
  await setup.tap('load-center-enrollment-not-available', 'Back');
  await setup.joinAccessPoint(boxed.hub);
  await setup.joinWifi();
  await setup.finish();

  // Matching an array also checks its length, so two panels must remain: the untouched cabin, and
  // the new hub under the workshop's name. The old workshop record has to be gone.
  expect(await cloud.records(PANEL)).toMatchObject([cabin, { id: boxed.hub, name: 'Workshop Panel', residenceId: 1 }]);
  expect([await breakersInCloud(cloud, cabin.id), await breakersInCloud(cloud)].map(layoutOf)).toEqual(before);
});

test('a hub without an access point is reset over Bluetooth, also when the phone is offline afterwards', async ({
  page,
  setup,
  cloud,
  hardware,
}) => {
  const cabin = await cloud.named(PANEL, 'Cabin Panel');
  await cloud.change(PANEL, cabin.id, { residenceId: 1 });
  // The suffix tells this hub from the two others that the Bluetooth scan lists.
  const { suffix } = await hardware.holdButton(cabin.id);
  await setup.openHome();
  await expect(page.getByRole('button', { name: 'Manage' })).toBeVisible();
  setup.checkedSteps = new Set(['preflight-setup', 'open-wifi-settings']);
  await setup.startNewPanel();
  await setup.tapCard('hub-replacement-fork', 'additional Load Center');
  await setup.tap('preflight-setup', 'Continue');
  await setup.tap('open-wifi-settings', "The Load Center isn't in my network list");
  await setup.tap('load-center-enrollment-not-available', 'Continue with Factory Reset');

  await steerPhone(page, { isBluetoothOn: false, answer: 'denied' });
  await setup.tap('preflight-ble-check', "I've Power Cycled My Harlund Load Center");
  await setup.answer('Bluetooth Disabled', /ok/i);
  await steerPhone(page, { isBluetoothOn: true });
  await setup.tap('select-direct-connection', 'Rescan');
  const hubs = setup.shown.getByRole('checkbox');
  await expect(hubs).toHaveCount(3);
  await expect(hubs).toHaveText([/^Load Center /, /^Load Center /, /^Load Center /]);
  await setup.pick('select-direct-connection', `Load Center ${suffix}`);

  await setup.until('Run Factory Reset');
  // Leaves the first reset request unanswered. The failure shown must allow another try, though
  // the hub did receive the request.
  await hardware.fail({ device: cabin.id, path: cabin.id, method: 'POST', status: 'drop' });
  await setup.tap('factory-reset', 'Run Factory Reset');
  await setup.until('Factory Reset Failed');
  // The next try reaches the hub over Bluetooth but still counts as failed, since the phone has no
  // network. Success comes once it is online again, and by then the panel is gone from the cloud
  // too.
  await hardware.changePhone({ ssid: null, staysOffline: true });
  await setup.tap('factory-reset', 'Retry');
  await expect(setup.shown).toContainText('Running Factory Reset');
  await setup.until('Factory Reset Failed');
  const request = { via: 'bluetooth', body: { factoryReset: true } };
  expect(await sentTo(hardware, cabin.id, cabin.id), 'the first was not answered').toMatchObject([request, request]);
  await hardware.changePhone({ ssid: 'Maple Street', staysOffline: false });
  await setup.tap('factory-reset', 'Retry');
  await setup.until('Factory Reset Success');
  await setup.tap('factory-reset', 'Finish');
  await setup.atHome();
  expect(await cloud.records(PANEL)).toEqual([]);
  await expect(page.getByRole('button', { name: 'Manage' })).toHaveCount(0);

  setup.checkedSteps = undefined;
  await setup.connectToNewHub(cabin.id);
  await skipBreakers(setup);
  await setup.joinWifi();
  await setup.finish();
  // The reset hub starts afresh, with the default name and no breakers, and nothing is left of
  // Cabin Panel.
  expect(await cloud.records(PANEL)).toMatchObject([{ id: cabin.id, name: 'Breaker Panel 1', breakerCount: 0 }]);
});

test('a hub in bootloader mode gets no breaker steps, and its update by the forced road', async ({
  page,
  setup,
  cloud,
}) => {
  const id = boxed.bootloaderHub;
  await setup.openHome();
  await setup.connectToNewHub(id);
  // Follows the connection directly, without skipping the breaker steps, because this hub isn't
  // given them.
  await setup.joinWifi();
  await setup.finish();
  await page.getByRole('button', { name: 'Manage' }).click();
  await setup.tap('panel-dashboard', 'Add Breakers');
  await setup.answer('Critical Update Required', 'Cancel');

  await cloud.change(PANEL, id, { simulatedUpdate: 'error' });
  setup.checkedSteps = new Set();
  await setup.navigate('/enrollment/load-center/select-residence');
  await expect((await setup.at('select-residence')).getByRole('checkbox', { name: 'Maple Street' })).toBeChecked();
  await setup.tap('select-residence', 'Next');
  // Accepts 14:40 to 14:59, a countdown that has just begun from fifteen minutes, with some
  // seconds to spare for a slow start.
  await expect((await setup.at('update-required')).getByRole('timer')).toContainText(/14:[45]\d/);
  await setup.until('Something went wrong.');
  // Lifts the simulated error and makes an update available before the retry; otherwise Try Again
  // would run into the same failure.
  await cloud.change(PANEL, id, { simulatedUpdate: null, updateAvailability: 'UPDATE_AVAILABLE' });
  await setup.tap('update-required', 'Try Again');
  await setup.finish();
  expect(await panelInCloud(cloud, id)).toMatchObject({ versionBSMRadio: 'KXB7553000121' });
});

test('where full set-up over Bluetooth is allowed, a new panel is set up that way', async ({
  page,
  setup,
  cloud,
  hardware,
}) => {
  await installOnly(hardware, 0);
  await setup.openHome();
  await setup.startNewPanel();
  await (
    await setup.at('preflight-setup')
  ).evaluate((step) => {
    // Reaches the component through Angular's debugging function, which exists in development
    // builds. The flag sits on the class of the api object, so its instances share it, and it must
    // be set before Continue, which then leads to Bluetooth instead of the Wi-Fi settings.
    (window as any).ng.getComponent(step).api.constructor.allowFullEnrollmentViaBluetooth = true;
  });
  await setup.tap('preflight-setup', 'Continue');
  // A hub that doesn't echo must not be sent requests: the list of what it received stays empty.
  // Once it echoes, Next works with the hub still picked.
  await hardware.change(boxed.hub, { echo: false });
  await setup.pickHub('Load Center 1F01');
  await setup.waitFor(page.locator('ion-alert'));
  await setup.answer('', /ok/i);
  expect(await hardware.received(boxed.hub)).toEqual([]);
  await hardware.change(boxed.hub, { echo: true });
  await setup.tap('select-direct-connection', 'Next');
  await setup.until('Scan for Devices');
  await setup.scanOnHub();
  await setup.tap('breaker-discovery', 'Continue with Setup');
  // The accented letter takes two bytes in UTF-8, so a name cut or decoded byte by byte would
  // arrive changed. The cloud's copy is compared at the end.
  await setup.setUpBreaker(0, { name: 'Crêperie', button: 'Continue & Review' });

  const isBlinking = async () => (await hardware.device(boxed.hub))['breakers'][0].blinkLED;
  await setup.tapCard('panel-view', 'Crêperie');
  await expect(setup.modal.getByRole('button', { name: 'Save' })).toBeDisabled();
  await expect.poll(isBlinking).toBe(true);
  await setup.modal.getByLabel('Circuit Name').fill('Never mind');
  // Sends the event of the phone's back key. With a changed name it must ask first, and after
  // Discard the light goes out and the old name stays.
  await page.evaluate(() => document.dispatchEvent(new Event('backbutton')));
  await setup.answer('Unsaved Changes', 'Discard');
  await expect.poll(isBlinking).toBe(false);
  await setup.tap('panel-view', 'Confirm & Continue');
  await setup.tapCard('installer-fork', 'I have an internet connection.');
  await setup.joinWifi();
  await setup.finish();

  expect(layoutOf(await breakersInCloud(cloud))).toEqual(['1 Crêperie']);
  // Reducing the requests to their ways of travel shows that none went over Wi-Fi. The link is
  // polled afterwards because it may close a little after the last step.
  expect(new Set((await hardware.received(boxed.hub)).map(({ via }) => via))).toEqual(new Set(['bluetooth']));
  await expect.poll(() => hardware.device(boxed.hub)).toMatchObject({ isLinked: false });
});

test.describe("in a developer's browser", () => {
  test.use({ phone: 'none' });

  test('a new panel, a reset and the mocked wizard end without a word to the cloud', async ({ page, setup, cloud }) => {
    const walkMockBreakers = async () => {
      await setup.until('Scan for Devices');
      await setup.scanOnHub();
      await setup.tap('breaker-discovery', 'Continue with Setup');
      for (let index = 0; index < 8; index++) {
        // Step 2 is skipped and step 7, the last of eight, leads to the review. Other indexes give
        // undefined, which leaves the choice of button to setUpBreaker.
        const button = { 2: 'Skip this step for now', 7: 'Continue & Review' }[index];
        await setup.setUpBreaker(index, { button });
      }
    };
    await setup.openHome();
    await setup.startNewPanel();
    await setup.tap('preflight-setup', 'Continue');
    // Clears the recorded requests, so that those the home page made about panels don't count in
    // the check at the end.
    await cloud.forget();
    await setup.tap('open-wifi-settings', 'Go to my Wi-Fi settings');
    await walkMockBreakers();
    await expect(await setup.at('panel-view')).toContainText('Mock Breaker 1');
    await setup.tap('panel-view', 'Confirm & Continue');
    await setup.tapCard('installer-fork', 'I have an internet connection.');
    await setup.joinWifi('Test Network 3', 'anything');
    await setup.finish();

    await setup.navigate('/enrollment/load-center/load-center-enrollment-not-available');
    await setup.tap('load-center-enrollment-not-available', 'Continue with Factory Reset');
    await setup.pickHub('Load Center 0001');
    await setup.tap('factory-reset', 'Run Factory Reset');
    await setup.until('Factory Reset Success');
    await setup.tap('factory-reset', 'Finish');
    await setup.atHome();

    await setup.navigate('/development/dashboard');
    await (await setup.at('dashboard')).getByText('Load Center Breaker Setup Wizard (MOCKED)').click();
    await walkMockBreakers();
    await setup.tap('breaker-setup-complete', 'Finish');
    await expect(page).toHaveURL(/development\/dashboard$/);

    // The anchor belongs to the first alternative only: it needs a path that begins with the
    // breaker or panel records, while the registration call matches anywhere in the path.
    const aboutAPanel = /^\/api\/ResidentialBreaker|registerResidentialBreakerPanel/;
    expect((await cloud.requests()).filter(({ path }) => aboutAPanel.test(path))).toEqual([]);
  });

  test.describe('on a tablet', () => {
    // Wide enough to leave page visible beside the form, where the tap at 10, 400 lands.
    test.use({ viewport: { width: 1024, height: 800 } });

    test("a tap beside a breaker's form asks before it drops what was typed", async ({ page, setup }) => {
      await setup.openHome();
      await setup.startNewPanel();
      await setup.tap('preflight-setup', 'Continue');
      await setup.tap('open-wifi-settings', 'Go to my Wi-Fi settings');
      await setup.until('Scan for Devices');
      await setup.navigate('/enrollment/load-center/panel-view');
      await setup.tap('panel-view', '1 Not Enrolled');
      await setup.modal.getByRole('textbox').fill('Shed');
      const tapBesideForm = () => page.mouse.click(10, 400);
      // Taps until the question appears, with a short wait per round so that an early tap costs
      // little. Further on one tap is enough, because the form is already in place.
      await expect(async () => {
        await tapBesideForm(); // in vain while the form is still coming
        await expect(page.locator('ion-alert')).toBeVisible({ timeout: 1000 });
      }).toPass();
      await setup.answer('Unsaved Changes', 'Cancel');
      await expect(setup.modal.getByRole('textbox')).toHaveValue('Shed');
      await tapBesideForm();
      await setup.answer('Unsaved Changes', 'Discard');
      await expect(setup.modal).toHaveCount(0);
    });
  });
});
