/*
 * Sets up Wi-Fi bridges and the no-neutral switches that join a home through them, and moves both
 * kinds when they are reconfigured. The helpers bring the wizard to a common starting point, or
 * add and read records in the cloud. A switch is listed by the bridges that hear it, taken in by
 * one of them, and then claimed for the home, and the tests break this chain at each of these
 * links. Many of them finally compare the cloud's records and writes with what the page has shown,
 * often after `forget` has cleared the writes of the preparation.
 */
import { expectAccessible } from './support/accessibility.ts';
import { expect } from './support/app.ts';
import { CloudControls } from './support/cloud-controls.ts';
import { answerAlert } from './support/dialogs.ts';
import { test, Wizard } from './support/enrollment.ts';
import { arriveAt } from './support/pages.ts';
import { tap, tick } from './support/wizard.ts';

// The tests make the cloud refuse requests on purpose, so the failed loads that the browser logs
// for them are expected here.
test.use({
  build: 'local-phone',
  viewport: { width: 390, height: 844 },
  expectedErrors: /Failed to load resource.*(403|500)/,
});

/**
 * One node under two names: the list of devices shows the `nodeId`, while the cloud's switch is
 * found by its serial.
 */
const cellar = { nodeId: 'HARDN-Switch-0003', serial: 'D40E_33B7_0003' };
/**
 * What the bridge `1B02` still holds, in the order in which the wizard shows them: first the shed
 * switch, then the pantry dimmer.
 */
const leftovers = ['D40E_33B7_0B01', 'D40E_33B7_0B02'];
const skip = 'Skip this step for now';

/**
 * Expects the wizard to be past the preflight check, at the search for devices. It ends once the
 * name is sent; what follows depends on whether the bridge still holds devices.
 */
async function addBridge(wizard: Wizard, suffix: string, name: string): Promise<void> {
  await wizard.connect(suffix);
  await wizard.giveNetwork();
  await expect((await wizard.reach('enter-device-name')).getByRole('textbox')).toHaveValue('Wi-Fi Bridge');
  await wizard.name(name);
}

async function listPeripherals(wizard: Wizard) {
  await wizard.openHome();
  await wizard.start('Switch', 'QSW04');
  return scanned(wizard);
}

/**
 * Ends after the preflight check. What comes next differs: a bridge is searched for over
 * Bluetooth, a no-neutral switch through the bridges.
 */
async function reconfigure(wizard: Wizard, settings: string): Promise<void> {
  await wizard.openHome();
  await wizard.navigate(settings);
  await wizard.page.getByRole('button', { name: 'Reconfigure Wireless' }).click();
  await wizard.letsGo();
}

/** The list of devices, once the bridges have answered. */
async function scanned(wizard: Wizard) {
  // Waits for a final text, so that a list which is still being filled isn't read. An unanswered
  // scan shows neither text, so the test of the offline bridge can't use this helper.
  const list = wizard.step('select-iot-bridge-peripheral');
  await expect(list).toContainText(/found these|No Devices Found/);
  return wizard.at('select-iot-bridge-peripheral');
}

/** A second bridge of the home, which hears what the first one does: at this strength, or not at all. */
async function addSecondBridge(
  cloud: CloudControls,
  id: number,
  name: string,
  hears: Record<string, number>,
  fields = {},
) {
  // Takes the home from the first bridge there is, so at least one must exist.
  const [{ residenceId }] = await cloud.records('IotBridge');
  // The id ends the serial: bridge 11 becomes `B20F_11C4_0011`.
  const serial = `B20F_11C4_00${id}`;
  await cloud.change('IotBridge', id, { name, serial, residenceId, model: 'QBR01', connected: true, ...fields });
  for (const [place, [serial, rssi]] of Object.entries(hears).entries()) {
    // The label is built from the last four characters of the serial, so `D40E_33B7_0003` becomes
    // `HARDN-Switch-0003`, the same as in `cellar`.
    const node = { serial, rssi, nodeId: `HARDN-Switch-${serial.slice(-4)}`, model: 'QSW04', name: 'Cellar Switch' };
    // Node ids count up from ten times the bridge's id: bridge 11 gets 110, bridge 12 gets 120 and
    // 121. Tests address a node by this number, and more than ten nodes would run into the next
    // bridge's ids.
    await cloud.change('BridgeNode', id * 10 + place, { ...node, iotBridgeId: id, enrolled: false });
  }
}

/**
 * Gives undefined when there is no such switch, which is how a removal is checked.
 */
const switchOf = async (cloud: CloudControls, serial: string) =>
  (await cloud.records('IotSwitch')).find((device) => device.serial === serial);

const heldBy = async (cloud: CloudControls, iotBridgeId: number) =>
  (await cloud.records('BridgeNode')).filter((node) => node.iotBridgeId === iotBridgeId && node.enrolled);

test.describe('a bridge that still holds devices', () => {
  // Both tests begin at the question about the devices found, with the bridge already claimed and
  // named.
  test.beforeEach(async ({ wizard }) => {
    await wizard.openHome();
    await wizard.start('Wi-Fi Bridge');
    await addBridge(wizard, '1B02', 'Garden Bridge');
    await expect(wizard.step('bridge-peripherals-found')).toContainText(
      'We found 2 devices linked to Garden Bridge. Would you like to import them to Maple Street?',
    );
  });

  test('brings them into the home, where each is set up or removed', async ({ page, wizard, cloud }) => {
    await expectAccessible(page, 'devices discovered');
    const bridges = await cloud.records('IotBridge');
    // Drops the writes of the bridge's own set-up, so that the later check for writes to bridges
    // sees just those of the import.
    await cloud.forget();
    await wizard.tap('bridge-peripherals-found', 'Yes, import devices');

    // Each device gets a page of its own made of the same element, and left pages stay in the
    // document. Taking the last one that isn't hidden makes these locators follow the page on
    // screen.
    const step = page.locator('app-vantra-smart-enrollment-select-device-settings:not(.ion-page-hidden)').last();
    const name = step.getByRole('textbox', { name: 'Name' });
    const back = step.getByRole('button', { name: 'Back' });
    await expect(name).toHaveValue('Shed Switch');
    // There is no device before the first one, and the import can't be undone by going back.
    await expect(back).toBeDisabled();
    await tap(step, 'Choose an Icon');
    const icons = page.locator('app-device-icon-selector-modal');
    await tap(icons, 'Garage');
    await tap(icons, 'Save');
    await expect(icons).toHaveCount(0);
    await step.getByRole('button', { name: 'Room' }).click();
    const rooms = page.locator('app-device-room-selector-modal');
    await expect(rooms).toContainText('Assign Shed Switch to a room.');
    await rooms.getByRole('radio', { name: 'Porch' }).click();
    await expectAccessible(page, 'room modal');
    await tap(rooms, 'Save');
    await expect(rooms).toHaveCount(0);
    await expect(step.locator('.room')).toHaveText('Porch');
    await tap(step, 'Identify Device');
    await expect(step.locator('.identifying-icon')).toBeVisible();
    await expectAccessible(page, 'settings of a leftover device');

    await name.fill('Stair Light');
    await tap(step, 'Next');
    await answerAlert(page, 'Name Already Taken', 'OKAY');
    // A refused name stays in the field for correction instead of falling back to the old one.
    await expect(name).toHaveValue('Stair Light');
    await name.fill('Tool Shed');
    // One failed save, after which `Try Again` must succeed and lead to the second device.
    await cloud.fail({ method: 'PUT', path: '/api/IotSwitches', status: 500 });
    await tap(step, 'Next');
    await answerAlert(page, 'Something went wrong', 'Try Again');

    await expect(name).toHaveValue('Pantry Dimmer');
    // The failure comes a second late, when Back has already been pressed. It must still be
    // reported, and the way back must end at the first device with the name it was given.
    await cloud.fail({ method: 'PUT', path: '/api/IotSwitches', status: 500, delayMs: 1000 });
    await tap(step, 'Next');
    await back.click();
    await answerAlert(page, 'One of your last changes could not be saved.');
    await expect(name).toHaveValue('Tool Shed');
    await tap(step, 'Next');
    await expect(name).toHaveValue('Pantry Dimmer');
    // The removal fails once. The device has to stay on the page, so that it can be removed with a
    // second try.
    await cloud.fail({ path: `/api/IotSwitches/${(await switchOf(cloud, leftovers[1])).id}/`, status: 500 });
    await tap(step, 'Remove Device');
    await answerAlert(page, 'Delete Device', 'Ok');
    await answerAlert(page, 'we need to fix something', 'OKAY');
    await expect(name).toHaveValue('Pantry Dimmer');
    await tap(step, 'Remove Device');
    await answerAlert(page, 'Delete Device', 'Ok');
    await wizard.reach('setup-complete');

    const porch = await cloud.named('ResidentialRoom', 'Porch');
    const shed = await switchOf(cloud, leftovers[0]);
    // Name, icon and room were chosen on one page and must all have reached the same record.
    expect(shed).toMatchObject({
      name: 'Tool Shed',
      customType: 'garage',
      residentialRoomId: porch.id,
      residenceId: 1,
    });
    expect(await switchOf(cloud, leftovers[1])).toBeUndefined();
    const writes = await cloud.writes();
    expect(writes).toContainEqual(
      expect.objectContaining({ path: `/api/IotSwitches/${shed.id}`, body: { identify: 3 } }),
    );
    // The import concerns the devices alone: the bridges must get no writes, and keep their names.
    expect(writes.filter(({ path }) => path.includes('IotBridges'))).toEqual([]);
    expect((await cloud.records('IotBridge')).map(({ name }) => name)).toEqual(bridges.map(({ name }) => name));

    await page.goBack();
    // The page of a removed device can still be reached by going back. It must say so and offer no
    // second removal, while the first device stays editable.
    await expect(step).toContainText('Device has been removed');
    await expect(step.getByRole('button', { name: 'Remove Device' })).toBeDisabled();
    await back.click();
    await expect(name).toHaveValue('Tool Shed');
  });

  test('forgets them, once it is online', async ({ page, wizard, cloud }) => {
    const found = wizard.step('bridge-peripherals-found');
    const { id } = await cloud.named('IotBridge', 'Garden Bridge');
    // An offline bridge can't drop its devices. Skipping leads on to the end, but both must then
    // still be held.
    await cloud.change('IotBridge', id, { connected: false });
    await tap(found, 'Forget these devices');
    await answerAlert(page, 'Forget these devices?', 'Delete Devices');
    await answerAlert(page, 'Something went wrong', skip);
    await wizard.reach('setup-complete');
    expect(await heldBy(cloud, id)).toHaveLength(2);

    await page.goBack();
    await tap(found, 'Forget these devices');
    await answerAlert(page, 'Forget these devices?', 'Delete Devices');
    await expect(page.locator('ion-alert')).toContainText('Something went wrong');
    // The bridge returns while the alert is open, so that `Try Again` is what succeeds, without a
    // new start.
    await cloud.change('IotBridge', id, { connected: true });
    await answerAlert(page, 'Something went wrong', 'Try Again');
    await arriveAt(page, '**/setup-complete');
    expect(await heldBy(cloud, id)).toEqual([]);
  });
});

test('a bridge whose name is not saved, and whose devices stay unknown, is set up all the same', async ({
  page,
  wizard,
  cloud,
}) => {
  await wizard.openHome();
  await wizard.start('Wi-Fi Bridge');
  await wizard.connect('1B02');
  await wizard.giveNetwork();
  await wizard.reach('enter-device-name');
  // Until a name is saved, the record carries the one the bridge came with. Its id is needed for
  // the path that fails below.
  const { id } = await cloud.named('IotBridge', 'HARDS-Bridge-1B02');
  await cloud.fail({ path: `/api/IotBridges/${id}/getNodeScanList`, status: 500, times: 2 });
  await cloud.fail({ method: 'PUT', path: '/api/IotBridges', status: 500, times: 2 });
  // The first alert is about the name, the next two about the list of devices. After one more try
  // that is skipped, and the bridge remains in the home under its first name.
  await wizard.name('Garden Bridge');
  await answerAlert(page, 'please try again later', 'Ok');
  await answerAlert(page, 'Something went wrong', 'Try Again');
  await answerAlert(page, 'Something went wrong', skip);
  await wizard.finish();
  expect(await cloud.named('IotBridge', 'HARDS-Bridge-1B02')).toMatchObject({ id, residenceId: 1 });
});

test('an offline bridge is said to give no answer, not to hear no device', async ({ page, wizard, cloud }) => {
  await cloud.change('IotBridge', 1, { connected: false });
  await wizard.openHome();
  await wizard.start('Switch', 'QSW04');
  await answerAlert(page, 'Error');
  const list = await wizard.at('select-iot-bridge-peripheral');
  // Without an answer nobody knows whether there are devices, so the text for an empty result
  // would be wrong here.
  await expect(list).toContainText("Couldn't get an answer from your Wi-Fi Bridge.");
  await expectAccessible(page, 'no answer');
  await cloud.change('IotBridge', 1, { connected: true });
  // The same page must recover once the bridge is back, with no need to start over.
  await tap(list, 'Try Again');
  await expect(list.getByRole('checkbox', { name: cellar.nodeId })).toBeVisible();
});

test('a set-up that cannot start says so', async ({ page, wizard, cloud }) => {
  await wizard.openHome();
  await wizard.openList();
  await page.getByRole('heading', { name: 'Switch', exact: true }).click();
  // Two failures may bring just one alert, and the next click must get through. The list stays
  // open in between, so the same entry can be pressed again.
  await cloud.fail({ path: '/api/Residences/1/iotBridges', status: 500, times: 2 });
  await page.getByText('QSW04').click();
  await answerAlert(page, 'Error');
  await page.getByText('QSW04').click();
  await wizard.at('preflight-check');
});

test('a home without a bridge gets one first, and then its no-neutral switch', async ({ page, wizard, cloud }) => {
  // Moves the bridge to another home instead of deleting it. What counts is the home on screen,
  // not whether the account has a bridge.
  await cloud.change('IotBridge', 1, { residenceId: (await cloud.named('Residence', 'Lake Cabin')).id });
  await wizard.openHome();
  await wizard.openList();
  await page.getByRole('heading', { name: 'Switch', exact: true }).click();
  await page.getByText('QSW04').click();
  await tap(page.locator('app-wifi-bridge-required-modal'), 'Set up WiFi Bridge');
  await expect(wizard.step('preflight-check')).toContainText('is your Wi-Fi Bridge installed');
  // The modal must be gone before the page behind it is checked for accessibility.
  await expect(page.locator('ion-modal')).toHaveCount(0);
  await expectAccessible(page, 'preflight check');
  await wizard.letsGo();
  await addBridge(wizard, '1B01', 'Cellar Bridge');
  const complete = wizard.step('setup-complete');
  await expect(complete).toContainText('Google Assistant');
  await expectAccessible(page, 'setup complete');
  await tap(complete, 'Add another product');

  await wizard.choose('Switch', 'QSW04');
  await wizard.letsGo();
  await expect(await scanned(wizard)).toContainText('Cellar Bridge found these No-Neutral Switches');
  await expectAccessible(page, 'list of peripherals');
  // Forgets the bridge's claim, so that the one found at the end is the switch's.
  await cloud.forget();
  await wizard.pick('select-iot-bridge-peripheral', cellar.nodeId);
  const icon = wizard.step('select-device-icon');
  await tap(icon, 'Bulb');
  await expectAccessible(page, 'icon');
  await tap(icon, 'Save');
  // A node that brings a name keeps it as the proposal, even though an icon was chosen just
  // before.
  await expect(wizard.step('enter-device-name').getByRole('textbox')).toHaveValue('Cellar Switch');
  await expectAccessible(page, 'name');
  await wizard.name('Cellar Steps');
  const room = wizard.step('select-device-room');
  await room.getByRole('radio', { name: 'Hallway' }).click();
  await expectAccessible(page, 'room');
  await tap(room, 'Add to Room');
  await tap(complete, 'Finish');
  await expect(page.locator('app-iot-device-card', { hasText: 'Cellar Steps' })).toBeVisible();

  expect(await switchOf(cloud, cellar.serial)).toMatchObject({
    customType: 'bulb',
    residentialRoomId: (await cloud.named('ResidentialRoom', 'Hallway')).id,
    iotBridgeId: (await cloud.named('IotBridge', 'Cellar Bridge')).id,
  });
  const claims = (await cloud.writes()).filter(({ path }) => path.endsWith('registerDevice'));
  // Exactly one claim, and without a key: a missing parameter and a blank one count the same here.
  expect(claims.map(({ query }) => query['regKey'] ?? '')).toEqual(['']);
});

test('a node that two bridges hear joins the nearer one, and only what failed is tried again', async ({
  page,
  wizard,
  cloud,
}) => {
  await addSecondBridge(cloud, 11, 'Near Bridge', { [cellar.serial]: -40 });
  // At -36 this bridge hears the node better than the one at -40, but it is offline. It must
  // neither win the node nor add its second one to the list.
  await addSecondBridge(cloud, 12, 'Dead Bridge', { [cellar.serial]: -36, D40E_33B7_0009: -36 }, { connected: false });
  const list = await listPeripherals(wizard);
  await expect(list).toContainText('Near Bridge found these');
  // The node is heard more than once but may be listed only once.
  await expect(list.getByRole('checkbox')).toHaveText([cellar.nodeId]);

  // Node 110 is the first one of bridge 11, the bridge that should take the switch in.
  await cloud.change('BridgeNode', 110, { simulatedAdoption: 'fails' });
  await wizard.pick('select-iot-bridge-peripheral', cellar.nodeId);
  const join = wizard.step('bridge-peripheral-join');
  await expect(join).toContainText('Error: peripheral_join_failed');
  await expectAccessible(page, 'failed join');
  await tap(join, 'Contact Support');
  await arriveAt(page, '**/support/contact-us');
  await page.goBack();
  await expect(join).toContainText('Error: peripheral_join_failed');

  // This bridge doesn't report the serial: it is found in its list.
  await cloud.change('BridgeNode', 110, { simulatedAdoption: 'keeps-node-id' });
  // Now the bridge takes the node in, but the claim keeps failing until the step gives up with
  // `CLOUD_JOIN`.
  await cloud.fail({ path: '/api/Residences/1/registerDevice', status: 500, times: 10 });
  await cloud.forget();
  // Listening starts before the tap, since a request sent in between would be missed.
  const claim = page.waitForRequest(/registerDevice/);
  await tap(join, 'Try Again');
  await claim;
  await expect(join.getByRole('button')).toHaveCount(0);
  await wizard.waitFor(join.getByText('Error: CLOUD_JOIN'));
  await expect(join).toContainText("we couldn't add your Harlund device to your home");
  await tap(join, 'Try Again');
  await wizard.reach('select-device-icon');

  expect(await switchOf(cloud, cellar.serial)).toMatchObject({ residenceId: 1, iotBridgeId: 11 });
  const orders = (await cloud.writes()).filter(({ body }) => body?.nodeEnrollId);
  // The writes were cleared before the first retry. A single order since then shows that the
  // second retry repeated the claim alone, and didn't make the bridge take the node in again.
  expect(orders.map(({ path }) => path)).toEqual(['/api/IotBridges/11']);

  // Coming back to a finished join must offer the way on instead of joining again.
  await page.goBack();
  await tap(join, 'Next');
  await page.waitForURL('**/select-device-icon');
});

test('scanning again drops the tick, and from the second time on offers help', async ({ page, wizard, cloud }) => {
  const list = await listPeripherals(wizard);
  const modal = page.locator('app-enrollment-troubleshooting-modal');
  // The old list still shows its final text after the click, so `scanned` alone would pass at
  // once. Waiting for the response makes sure that the new result is being read.
  const scanAgain = async () => {
    const answer = page.waitForResponse(/getNodeScanList/);
    await list.getByRole('button', { name: 'Scan again' }).click();
    await answer;
    await scanned(wizard);
  };
  await tick(list, cellar.nodeId);
  await scanAgain();
  await expect(list.getByRole('checkbox')).not.toBeChecked();
  await expect(list.getByRole('button', { name: 'Next' })).toBeDisabled();

  // Marked as enrolled, the cellar switch is no longer offered, and the next scan comes back
  // empty.
  await cloud.change('BridgeNode', 3, { enrolled: true });
  await scanAgain();
  await expect(modal).toContainText('Not seeing your device?');
  await expectAccessible(page, 'troubleshooting');
  await tap(modal, 'Close');
  await expect(modal).toHaveCount(0);
  await expect(list).toContainText('No Devices Found');
  await expectAccessible(page, 'no peripherals');

  await scanAgain();
  // The help opens from a link inside the modal, which must close itself and not stay on top of
  // the new page.
  await modal.getByRole('button', { name: 'enrollment mode.' }).click();
  const help = wizard.step('preflight-help');
  await expect(help.locator('ol > li').last()).toContainText('The Switch is now in enrollment mode.');
  await expect(modal).toHaveCount(0);
  await expectAccessible(page, 'help');

  // Coming back scans, and counts from the start.
  const answer = page.waitForResponse(/getNodeScanList/);
  await tap(help, 'Back');
  await answer;
  await scanned(wizard);
  // The first scan after the return must bring no modal, or it would cover the button that the
  // second one presses.
  await scanAgain();
  await scanAgain();
  await modal.getByRole('button', { name: 'contact Support.' }).click();
  await page.waitForURL('**/support/contact-us');
});

test('a scan that the bridge never ends covers no other page', async ({ page, wizard, cloud }) => {
  await wizard.openHome();
  await wizard.openList();
  await wizard.choose('Switch', 'QSW04');
  // The order is answered as if it were carried out, but never reaches the bridge.
  const bridge = await cloud.named('IotBridge', 'Hallway Bridge');
  await page.route(`**/api/IotBridges/${bridge.id}`, (route) => route.fulfill({ json: { ...bridge, nodeScan: true } }));
  await wizard.letsGo();
  // The wait for the bridge covers the page, and in this test it has no end of its own. Leaving
  // the page has to remove the cover.
  await expect(page.locator('ion-loading')).toBeVisible();
  // A link leaves the page also while it is covered.
  await page.evaluate(() =>
    window.phoneBridge!.emit('App', 'appUrlOpen', { url: `${location.origin}/registration-successful` }),
  );
  await wizard.atHome();
  await expect(page.locator('ion-loading')).toHaveCount(0);
});

test('a bridge that is picked by hand is named above the devices', async ({ page, wizard, cloud }) => {
  await addSecondBridge(cloud, 11, 'Far Bridge', {});
  await wizard.openHome();
  await wizard.openList();
  // The kind is chosen before the address is opened, since the address itself doesn't name one.
  await wizard.choose('Switch', 'QSW04');
  await wizard.navigate('/enrollment/vantra-smart/select-iot-bridge');
  const step = wizard.step('select-iot-bridge');
  await expect(step.getByRole('checkbox')).toHaveText(['Hallway Bridge', 'Far Bridge']);
  // The cover of the scan has to be gone before the page is checked and used.
  await expect(page.locator('ion-loading')).toHaveCount(0);
  await expect(step.getByRole('button', { name: 'Next' })).toBeDisabled();
  await expectAccessible(page, 'list of bridges');
  await wizard.pick('select-iot-bridge', 'Far Bridge');
  const list = await scanned(wizard);
  await expect(list).toContainText('Far Bridge found these');
  await expect(list.getByRole('checkbox')).toHaveText([cellar.nodeId]);
});

test('a bridge moves to another network, and stays what it was', async ({ page, wizard, cloud, hardware }) => {
  // Read before the move, to be compared with the only bridge record there may be afterwards.
  const { id, name, serial, residenceId } = await cloud.named('IotBridge', 'Hallway Bridge');
  // The bridge is already in use, so its button has to be held before the search can find it.
  await hardware.holdButton(serial);
  await reconfigure(wizard, `/iot-bridge-settings/${id}`);
  await wizard.pick('select-wifi-device', (await hardware.device(serial)).name);
  await wizard.tap('select-wifi-network-skip-check', 'Change Wi-Fi Network');
  await wizard.giveNetwork('Lake Cabin');
  await wizard.reach('setup-complete');

  await expect
    .poll(() => hardware.device(serial))
    .toMatchObject({ ssid: 'Lake Cabin', isInSetUp: false, isLinked: false });
  // The list must have exactly this one entry: a move that claimed the bridge anew could leave a
  // second record or lose the name.
  expect(await cloud.records('IotBridge')).toMatchObject([{ id, name, residenceId }]);
  expect((await cloud.writes()).filter(({ path }) => /identify|register/.test(path))).toEqual([]);

  await wizard.tap('setup-complete', 'IFTTT');
  await page.waitForURL('**/connections');
});

test('a no-neutral switch moves to the other bridge, and keeps its record', async ({ wizard, cloud, request }) => {
  const { id, name, serial, customType, residentialRoomId } = await cloud.named('IotSwitch', 'Stair Light');
  await addSecondBridge(cloud, 11, 'Near Bridge', { [serial]: -36 });
  await request.post(`/hardware/devices/${serial}/button`);
  await reconfigure(wizard, `/iot-switch-settings/${id}`);
  await expect(await scanned(wizard)).toContainText('Hallway Bridge, Near Bridge found these');
  await wizard.pick('select-iot-bridge-peripheral', serial.slice(-4));
  await wizard.tap('select-device-icon', skip);
  // The name is left as it is. It must not be refused as taken, since the switch itself is what
  // bears it.
  await wizard.tap('enter-device-name', 'Next');
  const room = wizard.step('select-device-room');
  // The present room comes ticked, so passing through the step doesn't take the switch out of it.
  await expect(room.getByRole('radio', { name: 'Hallway' })).toBeChecked();
  await tap(room, 'Add to Room');
  await wizard.reach('setup-complete');

  const moved = { iotBridgeId: 11, iotBridgeSerial: 'B20F_11C4_0011' };
  // Same id, name, icon and room as before; just the two fields that point to the bridge have
  // changed.
  expect(await switchOf(cloud, serial)).toMatchObject({ id, name, customType, residentialRoomId, ...moved });
});

test('bad names are refused; a failing cloud is told once a step and stops nothing', async ({
  page,
  wizard,
  cloud,
}) => {
  await listPeripherals(wizard);
  await wizard.pick('select-iot-bridge-peripheral', cellar.nodeId);
  const icon = wizard.step('select-device-icon');
  await expect(icon).toBeVisible();
  await cloud.fail({ method: 'PUT', path: '/api/IotSwitches', status: 500, times: 2 });
  await tap(icon, 'Save');
  await answerAlert(page, 'please try again later', 'Ok');
  await tap(icon, skip);

  const field = wizard.step('enter-device-name').getByRole('textbox');
  // In JavaScript this one symbol has a length of 2. It must be refused all the same, so the name
  // has to be measured in characters and not in code units.
  await wizard.name('💡');
  await answerAlert(page, 'at least 2 characters', 'OKAY');
  await expect(field).toHaveValue('Cellar Switch');
  await wizard.name('Stair Light');
  await answerAlert(page, 'Name Already Taken', 'OKAY');
  // 31 letters and one symbol make 32 characters but 33 code units. A limit by code units would
  // cut the symbol in half.
  const longest = `${'x'.repeat(31)}💡`;
  // Eight surplus characters are cut, then a single one. The second time the shortened value
  // equals the one before, and the field must be corrected nevertheless.
  for (const surplus of ['12345678', '9']) {
    await field.fill(longest + surplus);
    await expect(field).toHaveValue(longest);
  }

  await cloud.fail({ method: 'PUT', path: '/api/IotSwitches', status: 500, times: 2 });
  await wizard.name('Cellar Steps');
  await answerAlert(page, 'please try again later', 'Ok');
  const room = wizard.step('select-device-room');
  await room.getByRole('radio', { name: 'Hallway' }).click();
  await tap(room, 'Add to Room');
  await answerAlert(page, 'we need to fix something', 'OKAY');
  await wizard.tap('setup-complete', 'Finish');
  await arriveAt(page, '**/landing-tabs/devices');
  // The claim has held, so the switch belongs to the home, with the name it came with and no room.
  // None of the failed saves may have left a trace.
  expect(await switchOf(cloud, cellar.serial)).toMatchObject({
    name: 'Cellar Switch',
    residenceId: 1,
    residentialRoomId: null,
  });
});

test('the help on generations speaks of the kind that was chosen', async ({ page, wizard }) => {
  await wizard.openHome();
  // The locator is shared by the rounds of the loop: the same step must change its words with the
  // kind.
  const help = wizard.step('preflight-help-generation');
  for (const [kind, words] of [
    ['Plugin', 'QPM02 or QPD02 means'],
    ['Switch', 'QSW01 means a 1st Generation device, QSW02 a 2nd'],
  ]) {
    await wizard.navigate('/enrollment/device-type-selection');
    await page.getByRole('heading', { name: kind, exact: true }).click();
    await page.getByRole('button', { name: 'How can I tell the difference?' }).click();
    await expect(help).toContainText(words);
  }
  await expectAccessible(page, 'help on generations');
  // Opened this way the help isn't tied to a kind, so it gives the general rule and no list of
  // steps.
  await wizard.navigate('/enrollment/vantra-smart/preflight-help-generation?showGeneralCatalogInfo=true');
  await expect(help).toContainText('Its first characters tell the generation');
  await expect(help.locator('ol')).toHaveCount(0);
});
