import { expect, JSHandle, Page } from '@playwright/test';
import type { DeviceLink } from '../../src/local-phone/device-link.ts';
import { skipWelcome, storeSignIn } from './app.ts';
import { passTime } from './hardware.ts';

declare global {
  interface Window {
    loadDeviceLink(): Promise<DeviceLink>;
  }
}

/** Runs in the page: the app's own link, and the few steps that every wizard takes with it. */
async function loadLink() {
  const link = await window.loadDeviceLink();
  const { bluetooth } = link;
  const api = new link.VantraVoiceBleApi();

  /** Scans until the device shows. */
  async function find(id: string) {
    const devices = await bluetooth.startCustomScan();
    await new Promise<void>((found) => devices.subscribe((device) => device.id === id && found()));
    await bluetooth.stopScanSafe();
    return bluetooth.deviceCache.get(id)!;
  }

  /** Leaves `api` on a plain link to a device that a scan has found. */
  async function connect(id: string) {
    const device = bluetooth.deviceCache.get(id)!;
    device.configureVantraVoiceSocket();
    api.jsonSocket.bufferLayer.pipe(device.socket);
    await device.openSocketConnection();
    api.jsonSocket.maxPacketSize = device.mtu;
    api.resetEncryptionLayer();
    return device;
  }

  /** How a call ended and after how many ms. Of a failure it keeps the code, or else what names it. */
  async function outcomeOf(call: Promise<unknown>): Promise<{ value?: any; failure?: unknown; ms: number }> {
    const start = Date.now();
    const outcome = await call.then(
      (value) => ({ value }),
      (error) => ({ failure: error.code ?? error.errorMessage ?? error.name ?? error }),
    );
    return { ...outcome, ms: Date.now() - start };
  }

  return { ...link, api, find, connect, outcomeOf, open: async (id: string) => connect((await find(id)).id) };
}

export type Link = JSHandle<Awaited<ReturnType<typeof loadLink>>>;

export const linkOf = (page: Page): Promise<Link> => page.evaluateHandle(loadLink);

/** Opens the devices tab of the phone app, signed in, with a clock that `passTime` can run forward. */
export async function openHome(page: Page): Promise<{ id: string }> {
  await skipWelcome(page);
  const token = await storeSignIn(page);
  await page.clock.install();
  await page.goto('/landing-tabs/devices');
  await expect(page.locator('app-iot-device-card', { hasText: 'Floor Lamp' })).toBeVisible();
  return token;
}

export async function openDeveloperDashboard(page: Page): Promise<void> {
  await page.getByRole('button', { name: 'Menu' }).click();
  await page.locator('ion-menu').getByRole('button', { name: 'Development' }).click();
  await expect(page.getByRole('button', { name: 'BLE Device List' })).toBeVisible();
  await expect(page.locator('app-iot-device-card').first()).toBeHidden();
}

/** Runs the clock until a wait of the app has ended. */
export async function sitOut<T>(page: Page, wait: Promise<T>): Promise<T> {
  let isOver = false;
  const result = wait.finally(() => (isOver = true));
  result.catch(() => undefined); // it is returned below
  while (!isOver) await passTime(page, 500);
  return result;
}
