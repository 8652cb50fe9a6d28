/*
 * Takes a switch through an update over the local network, in the modal of the updates page, and
 * compares what the modal says with what the simulated switch, phone and cloud report.
 * `openPorchModal` installs a fake clock before the page loads, so that `expectCompletion` can
 * move it past the wait after the restart. `offsets` tells which pieces reached the switch, and
 * `holds` whether the phone is still kept awake and tied to its Wi-Fi. Both holds must be on
 * during a transfer and off after it, whether it succeeds or fails.
 */
import type { Locator, Page } from '@playwright/test';
import { openHome } from './both-builds.ts';
import { expectAccessible } from './support/accessibility.ts';
import { expect, test } from './support/app.ts';
import type { CloudControls } from './support/cloud-controls.ts';
import { answerAlert } from './support/dialogs.ts';
import { changeRelease, openUpdates, updateModal, updateRow, waitForText } from './support/firmware.ts';
import { type HardwareControls, passTime, phoneState } from './support/hardware.ts';
import { tap } from './support/wizard.ts';

test.use({ build: 'local-phone' });

/**
 * The cloud's addresses use `id`, while the simulated hardware is asked by `serial`.
 */
const porch = { id: 13, serial: '1A2C_7F10_000D' };
const garden = { serial: '1A2C_7F10_000E' };

async function openModal(page: Page, name: string): Promise<Locator> {
  await updateRow(page, name).getByRole('button', { name: 'UPDATE', exact: true }).click();
  // The name in the question shows that the modal belongs to the wanted device.
  await expect(updateModal(page)).toContainText(`Are your Android Device and "${name}" connected`);
  return updateModal(page);
}

async function openPorchModal(page: Page): Promise<Locator> {
  await page.clock.install();
  await openHome(page);
  await openUpdates(page);
  // The check of the page's entry has ended.
  await expect(updateRow(page, 'Hallway Bridge')).toBeVisible();
  return openModal(page, 'Porch Light');
}

/** The switch's answer to the identify request takes a real second, so the clock is not run past it. */
async function expectCompletion(modal: Locator): Promise<void> {
  await waitForText(modal, 'Device is rebooting... please wait');
  await expect(modal).toContainText('100%');
  await passTime(modal.page(), 4000);
  await expect(modal).toContainText('Update Complete!');
}

const holds = async (page: Page, hardware: HardwareControls) => [
  (await phoneState(page))['isKeptAwake'],
  (await hardware.phone()).isWifiEnforced,
];
/**
 * Reads where each received piece starts. A request without an offset makes this throw, so it fits
 * only a device that was sent nothing but pieces.
 */
const offsets = async (hardware: HardwareControls, serial: string) =>
  (await hardware.received(serial)).map(({ url }) => Number(/offset=(\d+)/.exec(url)![1]));

test('a switch gets every byte, also when it asks for a piece twice', async ({ page, cloud, hardware }) => {
  await hardware.fail({ device: porch.serial, path: 'image', afterBytes: 2048, status: 200, body: 1024 });
  const modal = await openPorchModal(page);
  await expectAccessible(page, 'intro');
  await tap(modal, 'Yes, Continue Update');
  await expect.poll(() => holds(page, hardware)).toEqual([true, true]);
  await expectCompletion(modal);
  // Pieces are 1024 bytes long. The piece at 2048 is answered with 1024, so the app goes back
  // there and sends 1024 and 2048 once more.
  expect((await offsets(hardware, porch.serial)).slice(0, 5)).toEqual([0, 1024, 2048, 1024, 2048]);
  // The switch takes the version only from an image whose every byte is right.
  expect(await cloud.named('IotSwitch', 'Porch Light')).toMatchObject({ version: '1.6.2', ota: false });
  // Both holds must be given back on completion, before DONE is tapped.
  await expect.poll(() => holds(page, hardware)).toEqual([false, false]);
  await tap(modal, 'DONE');
  await expect(modal).toHaveCount(0);
  await expect(page.locator('app-update-device-card h3')).toHaveText(['Floor Lamp', 'Ceiling Fan', 'Hallway Bridge']);
});

test.describe('a transfer that fails', () => {
  test.use({ expectedErrors: /Failed to load resource|downloaded file size/ });

  // One function both breaks and repairs: it is called with `true` before the first try and with
  // `false` before the retry.
  type Change = (
    world: { page: Page; cloud: CloudControls; hardware: HardwareControls },
    isBroken: boolean,
  ) => Promise<unknown>;
  const [download, start, network, reboot] = [
    'Firmware file download failure',
    'Device OTA failed to start',
    'Check that your Android Device is connected to the same network as "Porch Light"',
    'IOT Device Reboot Failure',
  ];
  // prettier-ignore
  const failures: [what: string, text: string, change: Change][] = [
    ['no metadata', download, async ({ page, cloud }, isBroken) => {
      await changeRelease(cloud, 'QSW01', { appId: isBroken ? 'WITHDRAWN' : 'VANTRA_SMART' });
      // Moves the page's date on by eleven minutes without firing its timers.
      if (isBroken) await page.clock.setSystemTime(Date.now() + 11 * 60_000);
    }],
    ['a short image', download, ({ cloud }, isBroken) => changeRelease(cloud, 'QSW01', { missingBytes: +isBroken })],
    ['a refused flag', start, async ({ cloud }, isBroken) => isBroken && cloud.fail({ method: 'PUT', path: `/api/IotSwitches/${porch.id}`, status: 500, times: 5 })],
    ['another network', network, ({ hardware }, isBroken) => hardware.changePhone({ ssid: isBroken ? 'Guest' : 'Maple Street' })],
    ['no address', network, ({ cloud }, isBroken) => cloud.change('IotSwitch', porch.id, { localIP: isBroken ? null : '192.168.1.33' })],
    ['the old version after the restart', reboot, ({ hardware }, isBroken) => hardware.change(porch.serial, { keepsOldVersion: isBroken })],
    ['no return after the restart', reboot, async ({ cloud, hardware }, isBroken) => {
      await hardware.change(porch.serial, { staysAway: isBroken, isInRange: true });
      await cloud.change('IotSwitch', porch.id, { connected: true });
    }],
  ];
  for (const [what, text, change] of failures) {
    test(`for ${what} says so, and succeeds at the next try`, async ({ page, cloud, hardware }) => {
      const modal = await openPorchModal(page);
      // The fault comes after the modal is open, so the loading of the page itself is not hit.
      await change({ page, cloud, hardware }, true);
      await tap(modal, 'Yes, Continue Update');
      if (what.includes('old version')) {
        // It answers, and is asked again all the same.
        await waitForText(modal, 'Device is rebooting');
        const identifies = async () => (await cloud.writes()).filter(({ body }) => body?.identify).length;
        await expect.poll(identifies).toBeGreaterThan(1);
      }
      await waitForText(modal, text);
      await expect.poll(() => holds(page, hardware)).toEqual([false, false]);
      await expect.poll(() => cloud.named('IotSwitch', 'Porch Light')).not.toMatchObject({ ota: true });
      // Only the two failures after the restart may have sent pieces; the other five must stop
      // before the first one.
      expect((await offsets(hardware, porch.serial)).length > 0, 'pieces arrived').toBe(text === reboot);

      await change({ page, cloud, hardware }, false);
      await tap(modal, 'Retry');
      await expectCompletion(modal);
    });
  }
});

test('a stopped transfer sends nothing more, and leaves the next one alone', async ({ page, cloud, hardware }) => {
  // 20,000 bytes make the 20 pieces expected for the second switch: nineteen of 1024 and a last
  // one of 544, which starts at 19,456.
  await changeRelease(cloud, 'QPS01', { version: '1.7.0', size: 20_000 });
  // After 10,240 bytes the switch refuses up to 100 times, which holds the transfer at 23% while
  // the app keeps sending.
  await hardware.fail({ device: porch.serial, path: 'image', afterBytes: 10_240, status: 500, times: 100 });
  const modal = await openPorchModal(page);
  await tap(modal, 'Yes, Continue Update');
  await waitForText(modal, '23%');
  await tap(modal, 'Close');
  await answerAlert(page, 'Stop This Update?', 'Continue Transfer');
  const sent = async () => (await offsets(hardware, porch.serial)).length;
  // The count on the right is taken once and the left one again and again, so this passes only
  // when further pieces arrive after the choice to continue.
  await expect.poll(sent).toBeGreaterThan(await sent());
  await tap(modal, 'Close');
  await answerAlert(page, 'Stop This Update?', 'Stop Transfer');
  await expect(modal).toHaveCount(0);
  await expect.poll(() => cloud.named('IotSwitch', 'Porch Light')).toMatchObject({ ota: false });
  // Clears the first switch's record, so that the zero at the end speaks only of the time after
  // the stop.
  await hardware.forget(porch.serial);

  await tap(await openModal(page, 'Garden Lights'), 'Yes, Continue Update');
  await waitForText(modal, 'Device is rebooting');
  // The end of the stopped transfer must not release what the new one holds.
  expect(await holds(page, hardware)).toEqual([true, true]);
  await expectCompletion(modal);
  expect(await offsets(hardware, garden.serial)).toEqual(Array.from({ length: 20 }, (_, index) => index * 1024));
  expect(await sent()).toBe(0);
});
