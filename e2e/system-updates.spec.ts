/*
 * Drives the System Updates page against a simulated cloud whose records the tests read and
 * change. A test opens the page, presses a row's button or "Update All", then plays the device's
 * part by changing its record, and watches the rows and the menu count follow. Where a command
 * must not take effect at once, the cloud is told beforehand to answer it with a bare 200. The
 * last tests run the mocked Wi-Fi and Bluetooth transfers instead.
 */
import type { Page } from '@playwright/test';
import { expectAccessible } from './support/accessibility.ts';
import { expect, storeSignIn } from './support/app.ts';
import type { CloudControls } from './support/cloud-controls.ts';
import { answerAlert } from './support/dialogs.ts';
import { test } from './support/enrollment.ts';
import { changeRelease, openUpdates, updateModal, updateRow, updatesPage, waitForText } from './support/firmware.ts';
import { chooseHomeInMenu } from './support/homes.ts';
import { outlast } from './support/pages.ts';
import { tap } from './support/wizard.ts';

test.use({ viewport: { width: 1280, height: 800 } });

const names = (page: Page) => page.locator('app-update-device-card h3');
const rowButton = (page: Page, name: string) => updateRow(page, name).locator('ion-button');
const menuEntry = (page: Page) => page.locator('app-side-menu ion-item', { hasText: 'System Updates' });
/**
 * Gives the apply_ota value of each recorded write to one device, in order. Since repeats stay in
 * the list, a comparison with [2] also proves that the command went out once. A write without that
 * field would show as undefined.
 */
const commandsTo = async (cloud: CloudControls, path: string) =>
  (await cloud.writes()).filter((write) => write.path === `/api/${path}`).map(({ body }) => body.apply_ota);

async function openByAddress(page: Page): Promise<void> {
  await storeSignIn(page);
  await page.goto('/system-updates');
}

test('the cloud installs an update, and the row stays until the version is there', async ({ page, cloud }) => {
  await storeSignIn(page);
  await page.goto('/landing-tabs/devices');
  await expect(menuEntry(page)).toHaveText('System Updates 3');
  await expect(page.locator('app-residence-overview')).toContainText(/3\s*Update/i);
  await openUpdates(page);
  await expect(names(page)).toHaveText(['Floor Lamp', 'Ceiling Fan', 'Hallway Bridge', 'Porch Light']);
  await expect(menuEntry(page)).toHaveText('System Updates 4');
  await expectAccessible(page, 'updates');

  // The command is accepted but reaches the device only when the test passes it on.
  await cloud.forget();
  // This has to stand before the click. Otherwise the cloud would carry out the command itself and
  // the row could vanish before its "Updating" state is seen.
  await cloud.fail({ method: 'PUT', path: '/api/IotSwitches/1', status: 200 });
  await rowButton(page, 'Floor Lamp').click();
  await answerAlert(page, 'allow up to 10 minutes', 'Ok');
  await expect(rowButton(page, 'Hallway Bridge')).toHaveText('UPDATE');
  // Leaving and reopening builds the page anew, so the "Updating" seen below must outlive the page
  // that sent the command.
  await page.goBack();
  await expect(updatesPage(page)).toHaveCount(0);
  await openUpdates(page);
  // The bridge's command shows that the reopened page has done its own sending. Only then is one
  // plain read of the lamp's list enough: a second command to it would have made the list longer
  // than [2].
  await expect.poll(() => commandsTo(cloud, 'IotBridges/1')).toEqual([1]);
  expect(await commandsTo(cloud, 'IotSwitches/1')).toEqual([2]);

  // Offline for its restart, it leaves the count but keeps its row.
  await cloud.change('IotSwitch', 1, { connected: false });
  await expect(menuEntry(page)).toHaveText('System Updates 3');
  await expect(rowButton(page, 'Floor Lamp')).toHaveText('Updating');
  await cloud.change('IotSwitch', 1, { connected: true });
  await expect(menuEntry(page)).toHaveText('System Updates 4');

  // This passes the held command on. The count goes from 4 to 3 and the row disappears, this time
  // for good, because the record now has version 2.1.40.
  await cloud.change('IotSwitch', 1, { apply_ota: 2 });
  await expect(menuEntry(page)).toHaveText('System Updates 3');
  await expect(updateRow(page, 'Floor Lamp')).toHaveCount(0);
  expect(await cloud.named('IotSwitch', 'Floor Lamp')).toMatchObject({ version: '2.1.40' });
});

test.describe('when requests fail', () => {
  test.use({ expectedErrors: /could not load|Failed to load resource|showGenericErrorAlert/ });

  test('"Update All" goes on past a refusal, and a device that keeps its version is offered again', async ({
    page,
    cloud,
  }) => {
    await cloud.change('IotBridge', 1, { simulatedUpdate: 'old-version' });
    await openByAddress(page);
    await expect(updateRow(page, 'Hallway Bridge')).toContainText('Available Version: 1.2.7');
    await cloud.fail({ method: 'PUT', path: '/api/IotSwitches/2', status: 500 });
    // The bridge gets its command only when the test passes it on.
    await cloud.fail({ method: 'PUT', path: '/api/IotBridges/1', status: 200 });
    await tap(updatesPage(page), 'UPDATE ALL');
    // The alerts come in this order: first the error for the refused fan, then the note on waiting
    // for the devices that accepted. The first must be answered to get to the second.
    await answerAlert(page, 'Error');
    await answerAlert(page, 'allow up to 10 minutes', 'Ok');
    await expect(names(page)).toHaveText(['Ceiling Fan', 'Hallway Bridge', 'Porch Light']);
    const buttons = page.locator('app-update-device-card ion-button');
    // The buttons stand in the order of the names above: the fan was refused and can be tried
    // again, the bridge has accepted, and Porch Light still waits for its own press. Floor Lamp
    // took its update and is gone.
    await expect(buttons).toHaveText(['UPDATE', 'Updating', 'UPDATE']);
    // The bridge now gets its command but comes back with its old version, so its button turns
    // from "Updating" to "UPDATE" again.
    await cloud.change('IotBridge', 1, { apply_ota: 2 });
    await expect(buttons).toHaveText(['UPDATE', 'UPDATE', 'UPDATE']);
  });

  // Each row becomes a test of its own. The const assertion keeps the rows as pairs; without it
  // TypeScript would see each element as text or object, and fault.path would not compile.
  for (const [what, fault] of [
    ['the device list', { method: 'GET', path: '/api/Residences/1/iotBridges' }],
    ['the check', { method: 'PUT', path: '/api/IotSwitches/1' }],
  ] as const) {
    test(`a failure of ${what} is never "All Clear!", and a later check finds what is new`, async ({ page, cloud }) => {
      // Devices and releases are brought level, so that a working check finds nothing to install.
      // A wrong "All Clear!" after the failure would then look just like the right one, which is
      // what makes the test sharp.
      for (const id of [1, 2]) await cloud.change('IotSwitch', id, { version: '2.1.40' });
      await changeRelease(cloud, 'QSW01', { version: '1.5.46' });
      await changeRelease(cloud, 'QBR01', { version: '1.2.6' });
      await changeRelease(cloud, 'QPD02', { version: '2.1.38' });
      await page.setViewportSize({ width: 390, height: 844 });
      // The fault is in place before the page opens, so the first check meets it. Requests with
      // another method to the same address fall through and are answered as usual.
      await page.route(`**${fault.path}`, (route) =>
        route.request().method() === fault.method ? route.fulfill({ status: 500 }) : route.fallback(),
      );
      await openByAddress(page);
      await expect(page.getByText('Something went wrong, please try again later.')).toBeVisible();
      await expect(page.getByText('All Clear!')).toHaveCount(0);
      // A failed check must leave no time of a last check behind. The keys are joined into one
      // text, so the name is also found inside a longer key.
      expect(await page.evaluate(() => Object.keys(localStorage).join())).not.toContain('firmwareUpdateLastCheck');

      await page.unrouteAll();
      await tap(updatesPage(page), 'Try Again');
      await expect(updatesPage(page)).toContainText(/All Clear!.*Last Checked: Today, \d+:\d\d/);
      // What the check has changed comes live, and shows the new release too.
      await cloud.untilSubscribed('IotSwitch/1');
      await outlast(page, 1000);
      // This release alone moves, from 2.1.38 to 2.2.0, so the next check should list a single
      // device.
      await changeRelease(cloud, 'QPD02', { version: '2.2.0' });
      await tap(updatesPage(page), 'Check For Updates');
      await expect(names(page)).toHaveText(['Bedside Lamp']);
    });
  }
});

test("another home shows its own devices only, and a panel's update counts when its fourth number is there", async ({
  page,
  cloud,
}) => {
  const { id } = await cloud.named('ResidentialBreakerPanel', 'Cabin Panel');
  const changePanel = (changes: object) => cloud.change('ResidentialBreakerPanel', id, changes);
  // With this setting the update stays at DOWNLOADING until the test changes the record, which
  // leaves time to see the row as "Updating" and to choose how the update ends.
  await changePanel({ simulatedUpdate: 'hang' });
  await openByAddress(page);
  await expect(updateRow(page, 'Floor Lamp')).toBeVisible();
  await chooseHomeInMenu(page, 'Maple Street', 'Lake Cabin');
  await expect(names(page)).toHaveText(['Deck Lights', 'Cabin Panel']);
  // The two versions differ in the fourth number alone, 40 against 44. A comparison of three
  // numbers would call them equal and show no row.
  await expect(updateRow(page, 'Cabin Panel')).toContainText(/Version: 1.9.2.40\s*Available Version: 1.9.2.44/);
  await rowButton(page, 'Cabin Panel').click();
  await expect
    .poll(() => cloud.named('ResidentialBreakerPanel', 'Cabin Panel'))
    .toMatchObject({ updateAvailability: 'DOWNLOADING' });
  await expect(rowButton(page, 'Cabin Panel')).toHaveText('Updating');

  // A panel whose update has failed offers nothing until it is asked again.
  await changePanel({ updateStatus: '', updateAvailability: 'ERROR' });
  await expect(updatesPage(page)).toContainText('Something went wrong, please try again later.');
  await tap(updatesPage(page), 'Try Again');

  // So does one that comes back with its old firmware, and that one says "up to date".
  await rowButton(page, 'Cabin Panel').click();
  await expect
    .poll(() => cloud.named('ResidentialBreakerPanel', 'Cabin Panel'))
    .toMatchObject({ updateAvailability: 'DOWNLOADING' });
  // The page has seen the update run once it shows a later change.
  await changePanel({ packageVer: '1.9.2.39' });
  await expect(updateRow(page, 'Cabin Panel')).toContainText('1.9.2.39');
  // Clearing simulatedUpdate also ends the hang, so the press below runs through to 1.9.2.44.
  await changePanel({ updateStatus: '', updateAvailability: 'UP_TO_DATE', simulatedUpdate: null });
  // The anchors matter: without them "Updating" could not be told apart from a longer label that
  // merely contains the word.
  await expect(rowButton(page, 'Cabin Panel')).toHaveText(/^\s*update\s*$/i);
  await rowButton(page, 'Cabin Panel').click();
  await expect(names(page)).toHaveText(['Deck Lights']);
  expect(await cloud.named('ResidentialBreakerPanel', 'Cabin Panel')).toMatchObject({ packageVer: '1.9.2.44' });
});

test.describe('in a development build in the browser', () => {
  test('the mocked Wi-Fi transfer runs to its end', async ({ page }) => {
    await openByAddress(page);
    await rowButton(page, 'Porch Light').click();
    await tap(updateModal(page), 'Yes, Continue Update');
    await expect(updateModal(page)).toContainText('Update Complete!');
  });

  test('the mocked Bluetooth transfer runs to its end', async ({ page, wizard }) => {
    // The clock has to be replaced before the page loads, so that the timers of the mocked
    // transfer run on it.
    await page.clock.install();
    await storeSignIn(page);
    await page.goto('/development');
    await page.getByRole('button', { name: 'Vantra Smart BLE OTA (MOCKED)' }).click();
    await wizard.letsGo();
    await expect((await wizard.at('select-wifi-device')).getByRole('checkbox')).toHaveCount(10);
    await wizard.connect('0003');
    const step = await wizard.reach('bluetooth-ota');
    // The pattern also fixes the order: 1.2.3 is shown ahead of 2.0.9.
    await expect(step).toContainText(/1.2.3.*2.0.9/);
    await tap(step, 'Start Update');
    await waitForText(step, 'Update Complete!');
  });
});
