/*
 * Sets up a made-up bridge and then a made-up dimmer behind it, and checks that the real home
 * stays as it was. The two halves form one test, because the dimmer is looked for after the bridge
 * has been finished. The cloud's switches and bridges are read before the first step and compared
 * with those at the end.
 */
import { expect } from './support/app.ts';
import { CloudControls } from './support/cloud-controls.ts';
import { answerAlert } from './support/dialogs.ts';
import { test } from './support/enrollment.ts';
import { tap } from './support/wizard.ts';

const devicesOf = (cloud: CloudControls) => Promise.all([cloud.records('IotSwitch'), cloud.records('IotBridge')]);

test('in a browser a made-up bridge and no-neutral switch are set up, and the cloud hears of neither', async ({
  page,
  wizard,
  cloud,
}) => {
  const before = await devicesOf(cloud);
  await wizard.openHome();
  await page.goto('/enrollment/device-type-selection');
  await wizard.choose('Wi-Fi Bridge');
  await wizard.letsGo();
  await wizard.connect('0001');
  await wizard.tap('select-wifi-network-skip-check', 'Looks Good!');
  await wizard.name('Made-up Bridge');
  await expect(wizard.step('bridge-peripherals-found')).toContainText('We found 3 devices linked to Made-up Bridge.');
  await wizard.tap('bridge-peripherals-found', 'Yes, import devices');
  await wizard.reach('select-device-settings');
  const settings = wizard.step('select-device-settings');
  // The devices follow one another in the same step, so the serial in the field tells which one is
  // shown. Two are kept, and the third is removed to cover that way out too.
  for (const serial of ['9999_0000_0000', '9999_0000_0001']) {
    await expect(settings.getByRole('textbox')).toHaveValue(serial);
    await tap(settings, 'Identify Device');
    await tap(settings, 'Next');
  }
  await expect(settings.getByRole('textbox')).toHaveValue('9999_0000_0002');
  await tap(settings, 'Remove Device');
  await answerAlert(page, 'Delete Device', 'Ok');
  await wizard.tap('setup-complete', 'Add another product');

  await wizard.choose('Dimmer', 'QDM04');
  await wizard.letsGo();
  await expect(wizard.step('select-iot-bridge-peripheral')).toContainText('Mock Bridge 3 found these');
  await wizard.pick('select-iot-bridge-peripheral', 'HARDN-FakeDimmer-0001');
  await wizard.tap('select-device-icon', 'Save');
  await wizard.name('Made-up Dimmer');
  await wizard.step('select-device-room').getByRole('radio', { name: 'Porch' }).click();
  await wizard.tap('select-device-room', 'Add to Room');
  await wizard.tap('setup-complete', 'Finish');

  await expect(page.getByText('Hallway Bridge')).toBeVisible();
  await expect(page.locator('app-landing-tab-devices')).not.toContainText(/Made-up|Mock/);
  expect(await devicesOf(cloud)).toEqual(before);
  // Other writes are allowed; the filter picks those about devices, claims and rooms, of which
  // there may be none.
  expect((await cloud.writes()).filter(({ path }) => /Iot|register|Rooms/i.test(path))).toEqual([]);
});
