/*
 * Runs the whole wizard once over Bluetooth and once over an access point in a plain browser, and
 * checks that the cloud's switches stay untouched. The two runs part where the device is reached,
 * meet again at the choice of network and share the steps to the end. A last test reloads the page
 * on a step and follows the way back.
 */
import { expect } from './support/app.ts';
import { test } from './support/enrollment.ts';

// A developer's browser has no radios: the wizards run against made-up devices.

for (const [way, model] of [
  ['Bluetooth', 'QDM02'],
  ['an access point', 'QDM01'],
]) {
  test(`the wizard over ${way} runs to its end and leaves the cloud's devices alone`, async ({
    page,
    wizard,
    cloud,
  }) => {
    await wizard.openHome();
    // Taken before the wizard opens, as the yardstick for the comparison at the end.
    const before = await cloud.records('IotSwitch');
    await page.goto('/enrollment');
    await wizard.choose('Dimmer', model);
    // Clears the record just before the set-up proper, so the writes examined later stem from the
    // run itself.
    await cloud.forget();
    await wizard.letsGo();
    if (way === 'Bluetooth') {
      await expect((await wizard.at('select-wifi-device')).getByRole('checkbox')).toHaveCount(10);
      await wizard.connect('HARDS-Plug 0009');
      // Only the Bluetooth run meets this step; asking for another network brings it to the same
      // choice as the other run.
      await wizard.tap('select-wifi-network-skip-check', 'Change Wi-Fi Network');
    } else {
      await wizard.tap('open-wifi-settings', 'Go to my Wi-Fi settings');
    }
    await wizard.giveNetwork(way === 'Bluetooth' ? 'Alder31' : 'Network_B2', 'any-password');
    await (await wizard.reach('select-device-icon')).getByLabel('Chandelier').click();
    await wizard.tap('select-device-icon', 'Save');
    // The chosen icon's label is proposed as the name and accepted unchanged, which is why the
    // last search for a card uses 'Chandelier'.
    await expect((await wizard.at('enter-device-name')).getByRole('textbox')).toHaveValue('Chandelier');
    await wizard.tap('enter-device-name', 'Next');
    await (await wizard.at('select-device-room')).getByRole('radio', { name: 'Kitchen' }).click();
    await wizard.tap('select-device-room', 'Add to Room');
    await wizard.finish();

    // Other writes may occur; only paths containing `Iot` or `register` count.
    expect((await cloud.writes()).filter(({ path }) => /Iot|register/.test(path))).toEqual([]);
    expect(await cloud.records('IotSwitch')).toEqual(before);
    await expect(page.locator('app-iot-device-card', { hasText: 'Chandelier' })).toHaveCount(0);
    await wizard.expectLiveChanges(cloud);
  });
}

test('a reload on a step leads to the list of kinds, and back from there to the tabs', async ({ page, wizard }) => {
  await wizard.openHome();
  await page.goto('/enrollment');
  await wizard.choose('Voice Dimmer');
  await page.reload();
  await page.waitForURL('**/enrollment/device-type-selection');
  await page.locator('app-enrollment-device-type-selection').getByRole('button', { name: 'Back' }).click();
  await page.waitForURL('**/landing-tabs/devices');
});
