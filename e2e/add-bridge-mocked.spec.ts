import { expect, storeSignIn, test } from './support/app.ts';
import { CloudControls } from './support/cloud-controls.ts';
import { answerAlert, chooseKind, giveName, passPreflight, pick, stepPage, tap } from './support/wizard.ts';

test.setTimeout(90_000);

const devicesOf = (cloud: CloudControls) => Promise.all([cloud.records('IotSwitch'), cloud.records('IotBridge')]);

test('in a browser a made-up bridge and no-neutral switch are set up, and the cloud hears of neither', async ({ page, cloud }) => {
  const before = await devicesOf(cloud);
  await storeSignIn(page);
  await page.goto('/enrollment/device-type-selection');
  await chooseKind(page, 'Wi-Fi Bridge');
  await passPreflight(page);
  for (const name of ['select-wifi-device', 'select-wifi-network']) {
    await stepPage(page, name).getByRole('checkbox').first().click({ timeout: 20_000 });
    await tap(stepPage(page, name), 'Next');
  }
  await stepPage(page, 'enter-wifi-password').locator('input[name=wifi-password]').fill('any password');
  await tap(stepPage(page, 'enter-wifi-password'), 'Next');
  await page.waitForURL('**/enter-device-name');
  await giveName(page, 'Made-up Bridge');
  await expect(stepPage(page, 'bridge-peripherals-found')).toContainText('We found 3 devices linked to Made-up Bridge.');
  await tap(stepPage(page, 'bridge-peripherals-found'), 'Yes, import devices');
  await page.waitForURL('**/select-device-settings/0');
  const settings = stepPage(page, 'select-device-settings');
  for (const serial of ['9999_0000_0000', '9999_0000_0001']) {
    await expect(settings.getByRole('textbox')).toHaveValue(serial);
    await tap(settings, 'Identify Device');
    await tap(settings, 'Next');
  }
  await expect(settings.getByRole('textbox')).toHaveValue('9999_0000_0002');
  await tap(settings, 'Remove Device');
  await answerAlert(page, 'Delete Device', 'Ok');
  await tap(stepPage(page, 'setup-complete'), 'Add another product');

  await chooseKind(page, 'Dimmer', 'No-Neutral');
  await passPreflight(page);
  await expect(stepPage(page, 'select-iot-bridge-peripheral')).toContainText('Mock Bridge 3 found these');
  await pick(page, 'select-iot-bridge-peripheral', 'HARDN-FakeDimmer-0001');
  await tap(stepPage(page, 'select-device-icon'), 'Save');
  await giveName(page, 'Made-up Dimmer');
  await stepPage(page, 'select-device-room').getByRole('radio', { name: 'Porch' }).click();
  await tap(stepPage(page, 'select-device-room'), 'Add to Room');
  await tap(stepPage(page, 'setup-complete'), 'Finish');

  await expect(page.getByText('Hallway Bridge')).toBeVisible();
  await expect(page.locator('app-landing-tab-devices')).not.toContainText(/Made-up|Mock/);
  expect(await devicesOf(cloud)).toEqual(before);
  expect((await cloud.writes()).filter(({ path }) => /Iot|register|Rooms/i.test(path))).toEqual([]);
});
