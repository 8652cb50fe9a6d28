/*
 * Tries the developer pages that need a phone: firmware updates over the local network, HomeKit,
 * network discovery and biometrics. The phone's side is simulated through the support helpers,
 * while `cloud` holds the records to compare with. Where a page waits on a timer, the test
 * installs a fake clock before the page loads and moves it on by hand.
 */
import type { Page } from '@playwright/test';
import { demo, expect, skipWelcome, storeSignIn, submitLogin, test } from './support/app.ts';
import { openDeveloperDashboard } from './support/device-link.ts';
import { answerAlert, choose } from './support/dialogs.ts';
import { changeRelease, updateModal, waitForText } from './support/firmware.ts';
import { passTime, startPhoneWith } from './support/hardware.ts';
import { ids, startAt } from './support/homekit.ts';
import { arriveAt, shown } from './support/pages.ts';
import { button, choice } from './support/panel.ts';

test.use({ build: 'local-phone', viewport: { width: 390, height: 844 } });

test('the update bench updates a switch, and leaves one without an address alone', async ({ page, cloud }) => {
  await changeRelease(cloud, 'QDM05', { version: '1.6.2' });
  // With a blank address there is nowhere to send an update, which is the case tried first below.
  await cloud.change('IotSwitch', (await cloud.named('IotSwitch', 'Garden Lights')).id, { localIP: '' });
  await skipWelcome(page);
  await storeSignIn(page);
  await page.clock.install();
  await page.goto('/landing-tabs/devices');
  await page.locator('app-iot-device-card', { hasText: 'Counter Lights' }).waitFor();
  await openDeveloperDashboard(page);
  await button(page, 'Local WiFi OTA Testing').click();
  const row = (name: string) => page.locator('app-local-wifi-ota ion-item', { hasText: name });

  await row('Garden Lights').getByRole('button', { name: 'Browser OTA' }).click();
  await answerAlert(page, 'Looks like we need to fix something', 'OKAY');
  // The alert alone doesn't prove that the switch was left alone; the missing write does.
  expect((await cloud.writes()).filter(({ path }) => path.includes('IotSwitches'))).toEqual([]);

  await row('Counter Lights').getByRole('button', { name: 'Modal OTA' }).click();
  await updateModal(page).getByRole('button', { name: 'Yes, Continue Update' }).click();
  await waitForText(updateModal(page), 'Device is rebooting... please wait');
  // Moves the installed clock past the wait for the reboot instead of sitting it out.
  await passTime(page, 4000);
  await expect(updateModal(page)).toContainText('Update Complete!');
  // The new version has to reach the cloud's record, not just the modal.
  expect(await cloud.named('IotSwitch', 'Counter Lights')).toMatchObject({ version: '1.6.2' });
});

test.describe('on an iPhone', () => {
  test.use({ phone: 'ios' });

  // Waits until the login page is hidden as well, so that the buttons found next belong to the
  // bench.
  async function openBench(page: Page, name: string): Promise<void> {
    await skipWelcome(page);
    await startAt(page, `/development/${name}`);
    await expect(page.locator(`app-${name}`)).toBeVisible();
    await expect(page.locator('app-login')).toBeHidden();
  }

  test('the HomeKit bench walks from the homes to a characteristic and reads it', async ({ page, hardware }) => {
    const pick = (label: string, option: string) => choose(choice(shown(page), label), option);
    // For lists whose options have no name known to the test: reads the first option's text and
    // picks by that.
    const pickFirst = async (label: string) =>
      pick(label, await choice(shown(page), label).locator('ion-select-option').first().innerText());
    await openBench(page, 'homekit-testing');
    await expect(button(page, 'Load Target Home Configuration')).toBeDisabled();
    await button(page, 'Load Homes').click();
    await pickFirst('Target Home');
    await button(page, 'Load Target Home Configuration').click();
    await expect(choice(shown(page), 'Target Accessory')).toContainText('Hallway');
    await pick('Target Accessory', 'Hallway');
    await button(page, 'Load Target Accessory Configuration').click();
    await pickFirst('Target Service');
    await expect(button(page, 'Read Target Characteristic')).toBeDisabled();
    await pick('Target Characteristic', 'brightness');

    // Takes the value from the page's component through Angular's debugging global `ng`, and runs
    // anew at each poll.
    const value = () =>
      page.evaluate(() => {
        const bench = (window as any).ng.getComponent(document.querySelector('app-homekit-testing'));
        return bench.characteristic.target().value;
      });
    await hardware.change(ids.hallway, { brightness: 37 });
    // The accessory has changed, but the bench must still hold its old value. Otherwise the 37
    // below would not prove that the button reads it.
    expect(await value()).not.toBe(37);
    await button(page, 'Read Target Characteristic').click();
    await expect.poll(value).toBe(37);
  });

  test('the update bench finds the address of a first-generation accessory', async ({ page }) => {
    await openBench(page, 'local-wifi-ota-homekit');
    await button(page, 'Load Accessories').click();
    await expect(button(page, /Hallway IPV4 Address: Unknown/)).toBeVisible();
    // Checked after 'Hallway' is listed, so the absence isn't just that of an unloaded list.
    await expect(button(page, /Dining Room/)).toHaveCount(0);
    await page.getByRole('group', { name: 'Hallway' }).getByRole('button', { name: 'Load IP' }).click();
    await expect(button(page, /Hallway IPV4 Address: \d+\./)).toBeVisible();
  });

  test('the discovery lists what is announced and ends after half a minute', async ({ page }) => {
    await page.clock.install();
    await openBench(page, 'network-api-discovery');
    const scan = button(page, 'Scan For HomeKit Accessories');
    await scan.click();
    await expect(shown(page).locator('ion-item', { hasText: 'Hallway' }).first()).toContainText('_hap._tcp.');
    await expect(scan).toBeDisabled();
    // The scan's button was disabled just before; half a minute on the fake clock has to free it
    // again.
    await page.clock.fastForward(30_000);
    await expect(scan).toBeEnabled();
  });
});

test('after both biometrics checks the person still signs in by fingerprint', async ({ page }) => {
  await skipWelcome(page);
  await startPhoneWith(page, { biometrics: { type: 'finger' } });
  await page.goto('/login');
  await submitLogin(page);
  await page.getByRole('button', { name: 'Login With Fingerprint' }).click();
  await arriveAt(page, '**/landing-tabs/devices');
  await openDeveloperDashboard(page);
  await button(page, 'Biometrics Testing Ground').click();
  await expect(shown(page)).toContainText('Are biometrics available: true');

  await button(page, /Confirm basic cache storage/).click();
  await expect(shown(page)).toContainText('User password length: 10');
  await button(page, /Confirm cache storage changes/).click();
  // The second check replaces the stored person with another, whose password has 9 characters
  // instead of 10. Opened again, the page must show the first person.
  await expect(shown(page)).toContainText('second@example.comUser password length: 9');
  await page.goBack();
  await button(page, 'Biometrics Testing Ground').click();
  await expect(shown(page)).toContainText(demo.email);

  await page.evaluate(() => {
    // `Object.keys` gives a finished list, so removing entries during the loop skips none.
    for (const key of Object.keys(localStorage)) if (key.includes('$HarlundCloud$')) localStorage.removeItem(key);
  });
  await page.goto('/login');
  // Nothing is typed or clicked this time: the stored fingerprint sign-in has to lead to the
  // devices by itself.
  await page.waitForURL('**/landing-tabs/devices');
});
