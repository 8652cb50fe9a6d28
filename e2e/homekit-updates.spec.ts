/*
 * Checks how firmware updates are offered, started and followed on the updates page. Some
 * accessories have already downloaded their firmware and only need to be told to install it, while
 * a first-generation one is sent it by the phone. The tests set versions and faults on `hardware`
 * or take the cloud away, act on the page, and compare its cards with the state and writes of the
 * accessories. For waits, the page clock is installed before the app starts, and time then moves
 * only as far as a test needs.
 */
import type { Page } from '@playwright/test';
import { expectAccessible } from './support/accessibility.ts';
import { expect } from './support/app.ts';
import { answerAlert } from './support/dialogs.ts';
import { updateModal, waitForText } from './support/firmware.ts';
import { passTime, phoneState } from './support/hardware.ts';
import {
  button,
  dismissError,
  expectCardToSwitch,
  expectDevicesTab,
  ids,
  openDevicesTab,
  openSettings,
  preferHome,
  screen,
  startAt,
  test,
  writesTo,
} from './support/homekit.ts';
import { tap } from './support/wizard.ts';

test.use({ build: 'local-phone' });

/**
 * An accessory has a card here only while there is something to install, so a count of zero means
 * that its update is done.
 */
const update = (page: Page, name: string) => page.locator('app-update-device-card', { hasText: name });

test('an accessory installs what it has downloaded, and its card follows', async ({ page, hardware }) => {
  // So slow that the installation ends only when the test says so.
  await hardware.set({ speed: 0.01 });
  await openDevicesTab(page);
  const settings = await openSettings(page, 'Dining Room');
  await tap(settings, 'Check for new firmware');
  await expect(page.locator('app-update-device-card h3')).toHaveText(['Dining Room', 'Hallway']);
  // The versions have to be compared part by part as numbers: as plain text, 1.10.0 would sort
  // before 1.9.0 and not be offered.
  await expect(update(page, 'Dining Room')).toContainText(/Current Version: 1.9.0\s*Available Version: 1.10.0/);
  await expectAccessible(page, 'updates');

  await update(page, 'Dining Room').getByRole('button').click();
  await expect.poll(async () => (await hardware.device(ids.diningRoom))['otaStatus']).toBe(1);
  await expect(update(page, 'Dining Room')).toContainText('Updating');
  // Plays the end of the installation: the new version and the cleared status arrive in one
  // change, and the card has to go without a reload.
  await hardware.change(ids.diningRoom, { version: '1.10.0', otaStatus: 0 });
  await expect(update(page, 'Dining Room')).toHaveCount(0);
  await tap(screen(page, 'system-updates'), 'Back');
  // The settings page was left open underneath and has to show the new version without being
  // entered again.
  await expect(settings).toContainText('1.10.0');
});

test('"Update All" asks every accessory although one refuses, and then rests', async ({ page, hardware }) => {
  await page.clock.install();
  // Holds for one request only, so the second 'Update All' gets through to the same accessory.
  await hardware.fail({ device: ids.diningRoom, path: 'applyOta', status: 500 });
  await startAt(page, '/homekit/system-updates');
  const updateAll = button(page, 'Update All');
  await updateAll.click();
  await dismissError(page);
  // The pantry is asked although the dining room refused, and although it has no card in the list
  // of the test above. The hallway gets nothing, since its firmware comes from the phone.
  expect(await writesTo(hardware, ids.pantry)).toEqual([['applyOta', 2]]);
  expect(await writesTo(hardware, ids.hallway)).toEqual([]);

  await updateAll.click();
  await expect(update(page, 'Dining Room')).toHaveCount(0);
  // The rest is measured from the end of the requests, so these have to be over before the clock
  // moves.
  await expect(page.locator('ion-loading')).toHaveCount(0);
  await passTime(page, 15_000);
  // Still off after 15 seconds and on again after 30: the rest ends somewhere between.
  await expect(updateAll).toBeDisabled();
  await passTime(page, 15_000);
  await expect(updateAll).toBeEnabled();
});

test('firmware that a check finds shows at the next entry', async ({ page, hardware }) => {
  await preferHome(page, 'home-1');
  // Only offered and not yet downloaded, so the page still says that all is clear. The check below
  // is what makes the accessory fetch it.
  await hardware.change(ids.fan, { offeredFirmware: '2.2.0' });
  await startAt(page, '/homekit/system-updates');
  await expect(page.getByText('All Clear!')).toBeVisible();
  await expectAccessible(page, 'all clear');
  await button(page, 'Check For Updates').click();
  await answerAlert(page, 'Cloud Firmware Check', 'Ok');
  // Leave the page only once the download has ended; the next entry would otherwise find nothing
  // new.
  await expect.poll(async () => (await hardware.device(ids.fan))['downloaded']).toBe('2.2.0');

  await button(page, 'Back').click();
  await expectDevicesTab(page);
  await button(page, 'Menu').click();
  await page.locator('app-side-menu-homekit').getByText('System Updates').click();
  await expect(update(page, 'Ceiling Fan')).toContainText('Available Version: 2.2.0');
});

test('an accessory that does not answer is no all-clear, and holds up nobody for long', async ({ page, hardware }) => {
  await page.clock.install();
  await preferHome(page, 'home-1');
  // A request that hangs gives no error, so only a time limit in the app can end the wait.
  await hardware.fail({ device: ids.fan, path: 'downloaded', status: 'hang' });
  await startAt(page, '/homekit/system-updates');
  const failure = page.getByText("Couldn't find out whether there are updates.");
  await passTime(page, 15_000, failure);
  await expect(failure).toBeVisible();

  // Now one accessory has an update while another is silent: the page has to show the card and
  // still say that some did not answer.
  await hardware.change('home-1-accessory-1', { downloaded: '2.2.0' });
  await button(page, 'Try Again').click();
  await passTime(page, 15_000, update(page, 'Bedroom'));
  await expect(page.getByText("Some accessories didn't answer.")).toBeVisible();

  // Its silence has ended.
  await passTime(page, 30_000);
  await button(page, 'Try Again').click();
  await expect(update(page, 'Bedroom')).toBeVisible();
  // With an answer from the silent one too, there is nothing left to try again.
  await expect(button(page, 'Try Again')).toHaveCount(0);
});

test('a first-generation accessory takes its firmware from the phone', async ({ page, hardware }) => {
  await page.clock.install();
  // The second home's "Hallway" goes on announcing itself.
  await hardware.change(ids.hallway, { isSilent: true });
  await startAt(page, '/homekit/system-updates');
  await update(page, 'Hallway').getByRole('button').click();
  const modal = updateModal(page);
  await expect(modal).toContainText('Are your iPhone and "Hallway" connected');
  await tap(modal, 'Yes, Continue Update');
  await waitForText(modal, 'Preparing to send update...');
  // The search has to be running before time is moved, or the check for no writes would prove
  // nothing.
  await expect.poll(async () => (await phoneState(page))['watchedServices']).toEqual(['_hap._tcp.']);
  await passTime(page, 1000);
  // Together with the second before, half a minute passes in which only the namesake announces
  // itself. The firmware must wait and not be sent on the strength of a name.
  await page.clock.fastForward(30_000);
  expect(await writesTo(hardware, ids.hallway), 'writes to one that is not found').toEqual([]);

  // As soon as the right accessory is heard, the waiting update goes on by itself, without another
  // click.
  await hardware.change(ids.hallway, { isSilent: false });
  await waitForText(modal, 'Update Complete!');
  expect(await hardware.device(ids.hallway)).toMatchObject({ version: '1.5.46', ota: 0 });
  await tap(modal, 'DONE');
  await expect(modal).toHaveCount(0);
  await expect(page.locator('app-update-device-card h3')).toHaveText(['Dining Room']);
});

test.describe('with the cloud away', () => {
  // The second half of the pattern is the browser's own message for a request that fails, which
  // comes on top of the app's.
  test.use({ expectedErrors: /could not load|Failed to load resource/ });

  test('the page says that it failed, and the devices still switch', async ({ page, cloud, hardware }) => {
    await cloud.reachable(false);
    await startAt(page, '/homekit/system-updates');
    await expect(page.getByText("Couldn't find out whether there are updates.")).toBeVisible();
    await button(page, 'Back').click();
    await expectDevicesTab(page);
    // Switching goes to the accessory directly and so must not depend on the cloud.
    await expectCardToSwitch(page, hardware, 'Bedroom', ids.bedroom);

    // The same failure by the other way in, from the settings of an accessory; this time the cloud
    // comes back and the retry has to recover.
    await tap(await openSettings(page, 'Bedroom'), 'Check for new firmware');
    await expect(button(page, 'Try Again')).toBeVisible();
    await cloud.reachable(true);
    await button(page, 'Try Again').click();
    await expect(update(page, 'Dining Room')).toBeVisible();
  });
});
