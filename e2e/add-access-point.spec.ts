/*
 * Walks the wizard through devices that are reached by their own access point: the phone leaves
 * the app for its Wi-Fi settings, joins the device's network, comes back, and hands over the home
 * network. Steps are driven by `wizard`, while `hardware` and `cloud` tell afterwards what the
 * device stored and what was claimed. The hook opens the home page first, so a test can begin with
 * `start`. The last group repeats the beginning on an iPhone, where an explanation comes before
 * the settings.
 */
import { expectAccessible } from './support/accessibility.ts';
import { expect } from './support/app.ts';
import { test } from './support/enrollment.ts';
import { boxed, chooseWifi, passTime, phoneState } from './support/hardware.ts';

// The cloud doesn't know a device until it has joined.
test.use({ build: 'local-phone', expectedErrors: /404/ });
test.beforeEach(({ wizard }) => wizard.openHome());

// One network without a password and one with. The length is that of the key sent with the claim:
// none for the open network, 12 characters for the other.
for (const { kind, model, id, ssid, keyLength } of [
  { kind: 'Switch', model: 'QSW01', id: boxed.gen1Switch, ssid: 'Guest', keyLength: 0 },
  { kind: 'Dimmer', model: 'QDM01', id: boxed.gen1Dimmer, ssid: 'Maple Street', keyLength: 12 },
]) {
  test(`${model} joins "${ssid}" through its access point, with a key of ${keyLength} characters`, async ({
    page,
    wizard,
    cloud,
    hardware,
  }) => {
    await wizard.start(kind, model);
    await wizard.at('open-wifi-settings');
    await expectAccessible(page, 'instructions');
    await wizard.joinAccessPoint(`Harlund Device ${id.slice(-4)}`);
    await wizard.at('select-wifi-network');
    // The phone still sits on the device's network here. Twenty seconds of that must not raise the
    // modal for a lost connection.
    await passTime(page, 20_000);
    await expect(page.locator('app-connection-down-modal')).toHaveCount(0);
    await wizard.giveNetwork(ssid);
    await wizard.skipIcon();
    await wizard.name('Pantry');
    await wizard.skipRoom();
    await wizard.finish();

    const claim = (await cloud.writes()).find(({ path }) => path.endsWith('/registerDevice'))!;
    expect(claim.query['regKey']).toHaveLength(keyLength);
    // A key without characters is compared as null, so for `Guest` the device must hold no key,
    // and for `Maple Street` the very key of the claim.
    expect(await hardware.device(id)).toMatchObject({ ssid, registerKey: claim.query['regKey'] || null });
    await wizard.expectLiveChanges(cloud, 'Pantry');
  });
}

test('a controller takes no icon, and its buttons come before the end', async ({ page, wizard }) => {
  await wizard.start('4 Button Controller');
  await wizard.joinAccessPoint('Harlund Device 1E03');
  await wizard.giveNetwork();
  await wizard.name('Garage Buttons');
  await wizard.skipRoom();
  const buttons = page.locator('app-four-button-controller-enrollment-button-selection');
  await expect(buttons).toContainText('Program Your Buttons');
  await buttons.getByRole('button', { name: 'Do This Later' }).click();
  await wizard.finish();
});

test('a switch whose access point closes before its reply has joined all the same', async ({ wizard, hardware }) => {
  // The order to join gets no reply. Reaching the icon step shows that the wizard doesn't take
  // this for a failed join.
  await hardware.fail({ device: boxed.gen1Dimmer, path: 'wifi/join', status: 'drop' });
  await wizard.start('Dimmer', 'QDM01');
  await wizard.joinAccessPoint('Harlund Device 1E01');
  await wizard.giveNetwork();
  await wizard.reach('select-device-icon');
});

test('a wrong password shows at the claim, and is typed anew after the restart', async ({ page, wizard, hardware }) => {
  await wizard.start('Dimmer', 'QDM01');
  await wizard.joinAccessPoint('Harlund Device 1E01');
  await wizard.giveNetwork('Maple Street', 'wrong-password');
  await wizard.waitFor(page.getByText('Double check your Wi-Fi network name and password'));
  await wizard.tap('network-join', 'Restart Setup');
  await wizard.letsGo();
  await wizard.joinAccessPoint('Harlund Device 1E01');
  await wizard.pick('select-wifi-network', 'Maple Street');
  const password = (await wizard.at('enter-wifi-password')).getByLabel('Password', { exact: true });
  // The network is the same as before the restart, yet the refused password must not be filled in
  // again.
  await expect(password).toHaveValue('');
  await password.fill('maple-syrup-12');
  await wizard.tap('enter-wifi-password', 'Next');
  await wizard.reach('select-device-icon');
  expect(await hardware.device(boxed.gen1Dimmer)).toMatchObject({ ssid: 'Maple Street' });
});

test('who never joins the access point is offered the settings again, then a new start', async ({ page, wizard }) => {
  await wizard.start('Dimmer', 'QDM01');
  // This choice returns to the app without joining a network. The first hint must survive a second
  // such return, before the step gives up.
  await wizard.joinAccessPoint('Back to the app');
  const step = wizard.step('open-wifi-settings');
  await wizard.waitFor(step.getByText('This is taking longer than usual'));
  await wizard.joinAccessPoint('Back to the app');
  await expect(step).toContainText('This is taking longer than usual');
  await wizard.waitFor(step.getByText('Could Not Connect'));
  await expectAccessible(page, 'no access point');
  await wizard.tap('open-wifi-settings', 'Restart Setup');
  await wizard.letsGo();
  await expect(await wizard.at('open-wifi-settings')).toContainText('HARLUND-XXXX');
});

test.describe('on an iPhone', () => {
  test.use({ phone: 'ios' });

  test('the local network is explained before the settings open', async ({ page, wizard }) => {
    await wizard.start('Dimmer', 'QDM01');
    await wizard.tap('open-wifi-settings', 'Go to my Wi-Fi settings');
    await expect(wizard.step('open-wifi-settings')).toContainText('One more thing...');
    // The first tap may bring up the explanation but open nothing on the phone; the second tap
    // leads to the settings.
    expect((await phoneState(page)).shown).toEqual([]);
    await wizard.tap('open-wifi-settings', 'Got it. Now go to my Wi-Fi Settings.');
    await chooseWifi(page, 'Harlund Device 1E01');
    await wizard.giveNetwork();
    await wizard.reach('select-device-icon');
  });
});
