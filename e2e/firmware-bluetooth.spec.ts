/*
 * Runs firmware updates over Bluetooth against simulated hardware, from the updates page through
 * the wizard to the result. `start` opens that page and calls `connect`, which walks the wizard to
 * its transfer step and returns the step's locator. The tests set the device's state and faults
 * through `hardware` beforehand, then compare the text of the step with the requests that the
 * device received. The last test goes to a development address instead and sends a package built
 * by `packageOf`.
 */
import { gzipSync } from 'node:zlib';
import type { Locator } from '@playwright/test';
import type { DeviceState } from '../local-cloud/hardware/device.ts';
import type { Fault } from '../local-cloud/hardware/exchange.ts';
import { makeImage, signatureOf } from '../local-cloud/hardware/firmware.ts';
import { expectAccessible } from './support/accessibility.ts';
import { expect } from './support/app.ts';
import { answerAlert } from './support/dialogs.ts';
import { test, type Wizard } from './support/enrollment.ts';
import {
  changeRelease,
  grantSideLoading,
  openUpdates,
  updateRow,
  updatesPage,
  waitForText,
} from './support/firmware.ts';
import { boxed, type HardwareControls, passTime, phoneState } from './support/hardware.ts';
import { tap } from './support/wizard.ts';

test.use({ build: 'local-phone' });

async function connect(wizard: Wizard, name = '1A01'): Promise<Locator> {
  await tap(updatesPage(wizard.page), 'Bluetooth OTA');
  await wizard.letsGo();
  await wizard.connect(name);
  return wizard.reach('bluetooth-ota');
}

async function start(wizard: Wizard, name?: string): Promise<Locator> {
  await wizard.openHome();
  await openUpdates(wizard.page);
  await expect(updatesPage(wizard.page).locator('[appSecretButton]'), 'on the production cloud').toHaveCount(0);
  const step = await connect(wizard, name);
  await tap(step, 'Start Update');
  return step;
}

const statusesSent = async (hardware: HardwareControls, id = boxed.dimmer) =>
  (await hardware.received(id))
    .filter(({ method, url }) => method === 'PUT' && url === 'ota/status')
    .map(({ body }) => (body as { status: string }).status);

/**
 * Builds a gzipped tar by hand. Each file becomes a 512-byte header, its content, and zeros up to
 * the next multiple of 512.
 */
function packageOf(files: Record<string, Buffer>) {
  const entries = Object.entries(files).flatMap(([name, content]) => {
    // The checksum of a tar header is summed with its own eight bytes, 148 to 155, taken as
    // spaces. So they are filled first, and the sum is written over them last, when name and size
    // are in place.
    const header = Buffer.alloc(512).fill(' ', 148, 156);
    header.write(name);
    // Tar keeps the size as octal text: 500,001 bytes become `1720441`.
    header.write(content.length.toString(8), 124);
    header.write(header.reduce((sum, byte) => sum + byte).toString(8), 148);
    // `-length & 511` is the distance to the next multiple of 512. For 500,001 bytes it is 223,
    // and for 1024 it is 0, so full blocks get no padding.
    return [header, content, Buffer.alloc(-content.length & 511)];
  });
  return { name: 'firmware.tgz', mimeType: 'application/gzip', buffer: gzipSync(Buffer.concat(entries)) };
}

test.describe('with the role for side-loading', () => {
  test.use({ expectedErrors: /generatePreconditionError|silent for too long/ });
  test.beforeEach(({ cloud }) => grantSideLoading(cloud));

  for (const [how, members, refusals, applied] of [
    ['as frames, and restarts without an answer', { asksAtOnce: true }, 0, 'drop'],
    ['in replies, after bad requests', { wantsInlineBlocks: true, sendsBadBlockRequests: true }, 3, undefined],
  ] as const) {
    test(`a dimmer takes its image ${how}`, async ({ page, wizard, cloud, hardware }) => {
      const { serial } = await cloud.named('IotSwitch', 'Floor Lamp');
      // The new name ends in the 7777 that `start` is given below; the default of `connect` would
      // look for 1A01.
      await hardware.change(serial, { ...members, isInSetUp: true, name: 'HARDS-Dimmer 7777' });
      await hardware.fail({ device: serial, path: 'ota/status', method: 'PUT', status: applied });
      const step = await start(wizard, '7777');
      await waitForText(step, 'Update Complete!');
      // It reports DOWNLOADED only when hash and signature are right.
      expect(await statusesSent(hardware, serial)).toEqual(['APPLYING', 'COMPLETE']);
      expect((await hardware.received(serial)).filter(({ code }) => code === 412)).toHaveLength(refusals);
      expect(await cloud.named('IotSwitch', 'Floor Lamp')).toMatchObject({ version: '2.1.40' });
      await expect.poll(() => phoneState(page)).toMatchObject({ isKeptAwake: false });
      await tap(step, 'DONE');
      await wizard.atHome();
      await openUpdates(page);
      // The fan's row shows that the list has loaded. Without it the missing lamp could just mean
      // a page that is still empty.
      await expect(updateRow(page, 'Ceiling Fan')).toBeVisible();
      await expect(updateRow(page, 'Floor Lamp')).toHaveCount(0);
    });
  }

  // The optional fourth member decides where the update breaks. With it the transfer is hit after
  // 5000 bytes; without it the image gets through and the trouble comes after APPLYING.
  const failures: [string, string, Partial<DeviceState>, Fault['status']?][] = [
    ['reports ERROR about the version that it has', 'ERR_INVALID_STATUS', { version: '2.1.40' }, 500],
    ['falls silent', 'ERR_STREAM_BROKEN', {}, 'hang'],
    ['drops the link', 'ERR_STREAM_BROKEN', {}, 'drop'],
    ['comes back with its old version', 'ERR_VERSION_MISMATCH', { keepsOldVersion: true }],
    ['is not found again', 'ERR_DEVICE_NOT_FOUND_IN_SCAN_RESULTS', { staysAway: true }],
  ];
  for (const [what, code, members, status] of failures) {
    test(`the update fails when the device ${what}`, async ({ wizard, hardware }) => {
      await hardware.change(boxed.dimmer, members);
      if (status) await hardware.fail({ device: boxed.dimmer, path: 'image', afterBytes: 5000, status });
      const step = await start(wizard);
      await waitForText(step, `Error: ${code}`);
      // A device hit during the transfer has been sent no status yet; the others got APPLYING but
      // never COMPLETE.
      expect(await statusesSent(hardware)).toEqual(status ? [] : ['APPLYING']);
      await expect.poll(() => hardware.phone()).toMatchObject({ isScanning: false });
      await tap(step, 'Retry');
      await wizard.at('preflight-check');
    });
  }

  test('leaving ends the frames', async ({ page, wizard, cloud, hardware }) => {
    await changeRelease(cloud, 'QDM02', { size: 200_000 });
    await hardware.change(boxed.dimmer, { maxSendInterval: 100 });
    const step = await start(wizard);
    // A single digit before the percent sign means that the transfer has begun but is below 10%,
    // so frames are still due when the step is left.
    await expect(step).toContainText(/Sending update...\s*[1-9]%/);
    await wizard.leave('bluetooth-ota');
    // Clears the record, so that anything found after the next three seconds was sent after
    // leaving.
    await hardware.forget(boxed.dimmer);
    await passTime(page, 3000);
    expect(await hardware.received(boxed.dimmer)).toEqual([]);
    await expect.poll(() => phoneState(page)).toMatchObject({ isKeptAwake: false });
  });
});

test('on the development cloud seven taps lead to an update from a package', async ({
  page,
  wizard,
  cloud,
  hardware,
}) => {
  // Names under `localhost` lead to the same machine, so this is the same cloud under another host
  // name.
  const devCloud = cloud.address.replace('localhost', 'dev.localhost');
  // Init scripts run before the page's own, so the app finds this address at its first start.
  await page.addInitScript((url) => localStorage.setItem('CapacitorStorage.cloudBaseUrl', url), devCloud);
  await hardware.change(boxed.dimmer, { mtu: 517 });
  await wizard.openHome();
  await openUpdates(page);
  await expect(updateRow(page, 'Floor Lamp')).toBeVisible();
  await expect(page.getByText('Bluetooth OTA')).toHaveCount(0);
  await updatesPage(page).locator('[appSecretButton]').click({ clickCount: 7 });
  const step = await connect(wizard);
  const startButton = step.getByRole('button', { name: 'Start Update' });
  await expect(startButton).toBeEnabled();
  await step.locator('ion-segment-button', { hasText: 'Custom' }).click();
  await expect(startButton).toBeDisabled();
  await expectAccessible(page, 'package');

  const image = makeImage('2.3.4', 500_001);
  const good = packageOf({ 'VS2_OTA_2.3.4.bin': image, 'VS2_OTA_2.3.4.bin.signature': signatureOf(image) });
  // The first bad package is cut short by 40 bytes; the second is whole but has no signature.
  for (const bad of [{ ...good, buffer: good.buffer.subarray(0, -40) }, packageOf({ 'VS2_OTA_2.3.4.bin': image })]) {
    // The good package goes first in each round, so that the button can only be disabled by the
    // bad one that follows.
    await step.getByLabel('Image').setInputFiles(good);
    await expect(startButton).toBeEnabled();
    await step.getByLabel('Image').setInputFiles(bad);
    await answerAlert(page, 'Error');
    await expect(page.locator('ion-alert')).toHaveCount(0);
    await expect(startButton).toBeDisabled();
  }
  await step.getByLabel('Image').setInputFiles(good);
  await startButton.click();
  await expect(step).toContainText('Device is rebooting', { timeout: 120_000 });
  await waitForText(step, 'Update Complete!');
  expect(await hardware.device(boxed.dimmer)).toMatchObject({ version: '2.3.4' });
});
