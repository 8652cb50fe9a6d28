/*
 * Moves devices that already belong to a home to another Wi-Fi network and checks that they stay
 * the same devices. A shared helper leads from the device's settings to the list of networks, and
 * each test then gives a right or a wrong password. Success is judged by the simulated hardware
 * and the cloud's records as well as by the wizard's pages. The failing cases matter as much,
 * since a device that never moved must not be reported as moved.
 */
import { expectAccessible } from './support/accessibility.ts';
import { expect } from './support/app.ts';
import type { CloudControls } from './support/cloud-controls.ts';
import { test, Wizard } from './support/enrollment.ts';
import type { HardwareControls } from './support/hardware.ts';

test.use({ build: 'local-phone' });
test.beforeEach(({ wizard }) => wizard.openHome());

/** From the settings of a device of the home to its list of networks. */
async function reconfigure(
  wizard: Wizard,
  hardware: HardwareControls,
  { name: card, serial }: { name: string; serial: string },
) {
  // The button is held first, so that the device is ready when the wizard looks for it. The name
  // returned here is the one its access point is joined by, which is why the name on the card goes
  // by another variable.
  const { name, suffix, kind } = await hardware.holdButton(serial);
  await wizard.page.getByRole('button', { name: `${card}, details` }).click();
  // A meter's details offer the reconfiguration directly, without the modal and its settings
  // button.
  if (kind !== 'meter') await wizard.page.locator('ion-modal').getByRole('button', { name: 'Settings' }).click();
  await wizard.page.getByRole('button', { name: 'Reconfigure Wireless' }).click();
  await wizard.letsGo();
  // First-generation switches are reached through their own access point, the others by choosing
  // their suffix from what the wizard finds.
  if (kind === 'gen1-switch') await wizard.joinAccessPoint(name);
  else await wizard.connect(suffix);
  // Second-generation switches get one more page, where changing the network has to be chosen
  // before the list appears.
  if (kind === 'gen2-switch') await wizard.tap('select-wifi-network-skip-check', 'Change Wi-Fi Network');
}

/**
 * Collects the requests that would identify or register a device. The end anchor belongs to the
 * second alternative alone: "identify" counts anywhere in a path, "registerDevice" just at its
 * end.
 */
const claims = async (cloud: CloudControls) =>
  (await cloud.requests()).filter(({ path }) => /identify|register(Device|Hsmma)$/.test(path));

// Each row becomes a test of its own when the file is loaded. The model names the cloud collection
// in which the device is looked up.
for (const [kind, model, name] of [
  ['first-generation dimmer', 'IotSwitch', 'Counter Lights'],
  ['controller', 'IotSwitch', 'Door Controller'],
  ['second-generation plug', 'IotSwitch', 'Coffee Maker'],
  ['voice dimmer', 'IotSwitch', 'Hall Light'],
  ['meter', 'IotMma', 'Workshop Meter'],
]) {
  test(`a ${kind} moves to another network and stays what it was`, async ({ wizard, cloud, hardware }) => {
    // Read before the move, to be compared with the same record afterwards.
    const { id, serial, customType, residentialRoomId, residenceId } = await cloud.named(model, name);
    await reconfigure(wizard, hardware, { name, serial });
    await wizard.giveNetwork('Lake Cabin');
    await expect(await wizard.reach('setup-complete')).toContainText('Setup Complete!');
    await wizard.finish();
    await expect.poll(() => hardware.device(serial)).toMatchObject({ ssid: 'Lake Cabin', isLinked: false });
    // The home owns the device already, so moving it must send no new claim.
    expect(await claims(cloud)).toEqual([]);
    const after = await cloud.named(model, name);
    // An equal id shows that the record was kept and not replaced by a new one with the same name.
    expect([after.id, after.customType, after.residentialRoomId, after.residenceId]).toEqual([
      id,
      customType,
      residentialRoomId,
      residenceId,
    ]);
  });
}

test('another device in set-up mode is not taken for the one that is to move', async ({
  page,
  wizard,
  cloud,
  hardware,
}) => {
  // The steps of the helper are repeated here because it would connect to the right device
  // straight away, and this test needs the wrong one first.
  const device = await cloud.named('IotSwitch', 'Coffee Maker');
  const { suffix } = await hardware.holdButton(device.serial);
  await page.getByRole('button', { name: 'Coffee Maker, details' }).click();
  await page.locator('ion-modal').getByRole('button', { name: 'Settings' }).click();
  await page.getByRole('button', { name: 'Reconfigure Wireless' }).click();
  await wizard.letsGo();
  // Picks a different device that is also waiting. The wizard must refuse it by name and then let
  // the person choose again.
  await wizard.connect('1A01');
  await wizard.answer('Choose the device that you call “Coffee Maker”', /^ok$/i);
  await wizard.connect(suffix);
  await wizard.tap('select-wifi-network-skip-check', 'Change Wi-Fi Network');
  await wizard.giveNetwork('Lake Cabin');
  await wizard.reach('setup-complete');
  expect(await hardware.device(device.serial)).toMatchObject({ ssid: 'Lake Cabin' });
  await wizard.tap('setup-complete', 'Add another product');
  // Back from the selection must lead home and not into the set-up that was just finished.
  await page.locator('app-enrollment-device-type-selection').getByRole('button', { name: 'Back' }).click();
  await wizard.atHome();
});

test('a first-generation device that stays offline has not moved, and can be given the network again', async ({
  page,
  wizard,
  cloud,
  hardware,
}) => {
  const device = await cloud.named('IotSwitch', 'Counter Lights');
  await reconfigure(wizard, hardware, device);
  // Set before the network is given, so the wizard sees a device that is offline and does not come
  // back.
  await cloud.change('IotSwitch', device.id, { connected: false });
  await wizard.giveNetwork('Lake Cabin', 'wrong-password');
  await wizard.waitFor(page.getByText('Double check your Wi-Fi network name and password'));
  await wizard.tap('network-join', 'Restart Setup');
  await wizard.letsGo();
  // The access point's name is read from the hardware because the helper does not return it.
  await wizard.joinAccessPoint((await hardware.device(device.serial)).name);
  await wizard.giveNetwork('Lake Cabin');
  await wizard.reach('setup-complete');
  expect(await hardware.device(device.serial)).toMatchObject({ ssid: 'Lake Cabin' });
  // Covers both attempts, so neither the failure nor the repeat may have claimed the device.
  expect(await claims(cloud)).toEqual([]);
});

test('a device that stays on its former network has not moved', async ({ page, wizard, cloud, hardware }) => {
  // The cloud's record is left untouched here, so the device still counts as connected through its
  // old network. That alone must not pass for success.
  await reconfigure(wizard, hardware, await cloud.named('IotSwitch', 'Coffee Maker'));
  await wizard.giveNetwork('Lake Cabin', 'wrong-password');
  await wizard.waitFor(page.getByText('Double check your Wi-Fi network name and password'));
});

test('a first-generation device that the cloud still hears has not moved when its access point is open again', async ({
  page,
  wizard,
  cloud,
  hardware,
}) => {
  // Unlike the test with the offline device, the cloud still reports this one as connected. The
  // wizard must reach the same hint about name and password.
  await reconfigure(wizard, hardware, await cloud.named('IotSwitch', 'Counter Lights'));
  await wizard.giveNetwork('Lake Cabin', 'wrong-password');
  await wizard.waitFor(page.getByText('Double check your Wi-Fi network name and password'));
});

test.describe('on an iPhone, which sees no access points', () => {
  test.use({ phone: 'ios' });

  test('the end of that set-up claims no success', async ({ page, wizard, cloud, hardware }) => {
    await reconfigure(wizard, hardware, await cloud.named('IotSwitch', 'Counter Lights'));
    await wizard.giveNetwork('Lake Cabin', 'wrong-password');
    // The wrong password is not noticed on this phone and the last page is reached, so its wording
    // has to leave the outcome open.
    const lastPage = await wizard.reach('setup-complete');
    await expect(lastPage).toContainText('One Last Check');
    await expect(lastPage).not.toContainText('Setup Complete!');
    await expectAccessible(page, 'last check');
  });
});
