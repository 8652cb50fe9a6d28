import { setTimeout as wait } from 'node:timers/promises';
import { expect, Locator, Page, Request } from '@playwright/test';
import { boxedDevices, Network } from '../../local-cloud/hardware/boxed.ts';
import type { DeviceState } from '../../local-cloud/hardware/device.ts';
import type { Fault, Received } from '../../local-cloud/hardware/exchange.ts';
import type { Phone } from '../../local-cloud/hardware/phone.ts';
import { type CloudControls, journeySpeed } from './cloud-controls.ts';

type Permission = 'granted' | 'prompt' | 'prompt-with-rationale' | 'denied';

/** What steers the phone's side in the page, and what it was handed. Each script of the bridge adds its members. */
export interface SimulatedPhone {
  /** False lets the answers to Google's app fail. */
  canAnswerOtherApps: boolean;
  openedUrls: string[];
  isAmazonCapturingLinks: boolean;
  location: Permission | 'approximate';
  camera: Permission;
  bluetooth: Permission;
  /** What the person answers when the phone asks for a permission. */
  answer: Permission | 'approximate';
  /** What the phone was made to show, the newest last: "ask location", "settings wifi" and the like. */
  shown: string[];
  [member: string]: any;
}

declare global {
  interface Window {
    simulatedPhone?: Partial<SimulatedPhone>;
    phoneBridge?: { callsUnderWay(): number[]; emit(plugin: string, event: string, data?: unknown): void };
  }
}

type PhoneRadios = ReturnType<Phone['toJSON']>;

/** The ids of the boxed devices. */
export const boxed = Object.fromEntries(Object.entries(boxedDevices).map(([name, { id }]) => [name, id])) as Record<
  keyof typeof boxedDevices,
  string
>;

/** What a test does to the devices and phones behind the app's back. */
export class HardwareControls {
  constructor(private readonly cloud: CloudControls) {}

  state = (): Promise<{ speed: number; networks: Network[]; devices: DeviceState[]; phones: PhoneRadios[] }> =>
    this.cloud.get('hardware');
  set = (world: { speed?: number; networks?: Partial<Network>[] }) => this.cloud.post('hardware', world);

  add = (device: Partial<DeviceState>): Promise<DeviceState> => this.cloud.post('hardware/devices', device);
  device = (id: string): Promise<DeviceState> => this.cloud.get(`hardware/devices/${id}`);
  change = (id: string, members: Partial<DeviceState>) => this.cloud.post(`hardware/devices/${id}`, members);
  holdButton = (id: string) => this.change(id, { isInSetUp: true });
  fail = (fault: Fault) => this.cloud.post('hardware/faults', fault);

  saveHome = (id: string, members: { name?: string; isPrimary?: boolean }) =>
    this.cloud.post(`hardware/homes/${id}`, members);
  deleteHome = (id: string) => this.cloud.call(`hardware/homes/${id}`, { method: 'DELETE' });

  /** The requests that a device got since the last call of `forget`, oldest first. */
  received = (id: string): Promise<Received[]> => this.cloud.get(`hardware/devices/${id}/received`);
  forget = (id: string) => this.cloud.call(`hardware/devices/${id}/received`, { method: 'DELETE' });

  /** Phones count in the order in which their first page was opened. */
  async phone(index = 0): Promise<PhoneRadios> {
    await expect.poll(async () => (await this.state()).phones.length, 'phones').toBeGreaterThan(index);
    return (await this.state()).phones[index];
  }

  async changePhone(changes: { ssid?: string | null; staysOffline?: boolean }, index = 0): Promise<PhoneRadios> {
    return this.cloud.post(`hardware/phones/${(await this.phone(index)).id}`, changes);
  }
}

/** Sets the phone's state from the start of every page that follows. */
export const startPhoneWith = (page: Page, state: Partial<SimulatedPhone>) =>
  page.addInitScript((state) => void Object.assign((window.simulatedPhone ??= {}), state), state);

export const steerPhone = (page: Page, state: Partial<SimulatedPhone>) =>
  page.evaluate((state) => void Object.assign((window.simulatedPhone ??= {}), state), state);

export const phoneState = (page: Page) => page.evaluate(() => window.simulatedPhone as SimulatedPhone);

/** Taps a network, or "Back to the app", in the phone's Wi-Fi settings. */
export async function chooseWifi(page: Page, name: string): Promise<void> {
  const settings = page.locator('dialog[aria-label="Wi-Fi"]');
  await settings.getByRole('button', { name, exact: true }).click();
  await expect(settings).toHaveCount(0);
}

const stepMs = 250;
const graceMs = 100;
/** What has had no answer for this long hangs on purpose, and is no longer waited for. */
const hangingMs = 2000;

/**
 * Runs the page's installed clock forward, no faster than the devices live and with time for answers to arrive. It
 * stops early once `until` is on screen.
 */
export async function passTime(page: Page, ms: number, until?: Locator): Promise<void> {
  const requests = new Set<Request>();
  const begin = (request: Request) => void requests.add(request);
  const end = (request: Request) => void requests.delete(request);
  page.on('request', begin).on('requestfinished', end).on('requestfailed', end);

  const firstSeen = new Map<unknown, number>();
  async function isBusy(): Promise<boolean> {
    const underWay = [...requests, ...(await page.evaluate(() => window.phoneBridge?.callsUnderWay() ?? []))];
    for (const each of underWay) if (!firstSeen.has(each)) firstSeen.set(each, Date.now());
    return underWay.some((each) => Date.now() - firstSeen.get(each)! < hangingMs);
  }

  try {
    for (let left = ms; left > 0 && !(await until?.isVisible()); left -= stepMs) {
      const pace = wait(stepMs / journeySpeed);
      const deadline = Date.now() + graceMs;
      while ((await isBusy()) && Date.now() < deadline) await wait(5);
      await page.clock.runFor(Math.min(stepMs, left));
      await pace;
    }
  } finally {
    page.off('request', begin).off('requestfinished', end).off('requestfailed', end);
  }
}
