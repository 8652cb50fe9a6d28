/**
 * Prints how HomeKit mode does in a home of 100 accessories that answer after 100 ms. Run it by
 * `npx tsx tools/bench/homekit.ts`.
 */
import { Browser, Page } from '@playwright/test';
import { skipWelcome } from '../../e2e/support/app.ts';
import { CloudControls } from '../../e2e/support/cloud-controls.ts';
import { HardwareControls } from '../../e2e/support/hardware.ts';
import { button, card, screen } from '../../e2e/support/homekit.ts';
import { startLocalCloud } from '../../local-cloud/server.ts';
import { buildApp, launch, launchInterpreter, report, usedHeap } from './support/measure.ts';

const appFolder = await buildApp('local-phone');
const server = await startLocalCloud({ port: 0, appFolder, testControls: true });
const cloud = new CloudControls(`http://localhost:${server.port}`);
const hardware = new HardwareControls(cloud);

await cloud.reset();
await hardware.saveHome('large', { name: 'Large' });
for (let number = 0; number < 100; number++) {
  // Padding makes the names sort as the numbers do, from "Light 00" to "Light 99". The ids are not
  // padded: the first is `light-0`, the last `light-99`.
  const name = `Light ${String(number).padStart(2, '0')}`;
  await hardware.add({
    id: `light-${number}`,
    kind: 'homekit-accessory',
    model: 'QDM02',
    name,
    homeId: 'large',
    answerMs: 100,
  });
}

async function open(browser: Browser): Promise<Page> {
  const phone = { viewport: { width: 390, height: 844 }, isMobile: true, hasTouch: true };
  const page = await browser.newPage({ ...phone, baseURL: cloud.address });
  page.setDefaultTimeout(120_000);
  await page.addInitScript(`
    globalThis.__name = (value) => value;
    for (const level of ['log', 'debug', 'info', 'warn']) console[level] = () => undefined;
    localStorage['CapacitorStorage.homekit$hasHomeKitDataPermission'] = 'true';
    localStorage['CapacitorStorage.homekit$preferredHomeId'] = 'large';
  `);
  await skipWelcome(page);
  await page.goto('/?phone=ios');
  await button(page, 'Use with HomeKit® Only').click();
  // Either state will do: it shows that the first accessory has answered, while the reading of the
  // others may still go on.
  await card(page, 'Light 00').getByText('Off').or(card(page, 'Light 00').getByText('On')).waitFor();
  return page;
}

/** Runs in the page: milliseconds from a tap on the first card to its device's answer. */
function timeTap(): Promise<number> {
  const bridge = window.phoneBridge as any;
  const { relay } = bridge;
  const start = performance.now();
  return new Promise((resolve) => {
    // Wraps the bridge for the length of one tap. Other calls pass through and leave the wrapper
    // in place; the first `write` to settle, even by failing, puts the original back and ends the
    // time. As the accessory takes 100 ms to answer, a time can hardly be shorter.
    bridge.relay = (plugin: string, method: string, options: object) =>
      relay(plugin, method, options).finally(() => {
        if (method !== 'write') return;
        bridge.relay = relay;
        resolve(performance.now() - start);
      });
    // The wrapper has to be in place before this click, or the write could slip past it. The click
    // lands on the first card in document order.
    document.querySelector<HTMLElement>('.iot-device-card-label-container')!.click();
  });
}

async function medianTap(page: Page): Promise<number> {
  const times: number[] = [];
  for (let tap = 0; tap < 9; tap++) times.push(await page.evaluate(timeTap));
  // Of nine sorted times, index 4 is the middle one, so up to four slow taps cannot move the
  // result beyond the times of the others.
  return times.sort((a, b) => a - b)[4];
}

/** The reading ends with the last accessory. */
const isQuiet = async () => (await hardware.received('light-99')).length > 0;

async function waitUntilQuiet(page: Page): Promise<void> {
  while (!(await isQuiet())) await page.waitForTimeout(500);
  // The last accessory has been asked by now but needs 100 ms to answer; the extra wait leaves
  // room for that and for the page to show it.
  await page.waitForTimeout(500);
}

const browser = await launch();
const page = await open(browser);
const whileReading = await medianTap(page);
// Guards the comparison: had the last accessory been reached already, some of the taps might have
// been timed in a quiet home.
if (await isQuiet()) throw new Error('the reading ended before the taps did');
await waitUntilQuiet(page);
report(
  'a tap during the background reading, compared with one in a quiet home',
  whileReading / (await medianTap(page)),
  3,
);
await browser.close();

const interpreter = await launchInterpreter();
const visitor = await open(interpreter);

async function heapAfter(rounds: number): Promise<number> {
  for (let round = 0; round < rounds; round++) {
    await button(visitor, 'Light 00, details').click();
    await button(screen(visitor, 'device-settings'), 'Advanced Settings').click();
    await visitor.getByText('Bulb Type').first().waitFor();
    // `waitUntilQuiet` takes anything received by `light-99` as the end of the reading. Clearing
    // that before the settings close makes the wait after the last round look for a new reading,
    // not an old one.
    await hardware.forget('light-99');
    await button(screen(visitor, 'device-advanced-settings'), 'Close').click();
    // Until the page has left the document, its memory would count as still in use.
    await visitor.locator('app-homekit-device-advanced-settings').waitFor({ state: 'detached' });
  }
  await waitUntilQuiet(visitor);
  return usedHeap(visitor);
}

/**
 * Five rounds come first so that what is loaded once is already part of the baseline. The next
 * call adds 45 on the same page, which makes 50 in all.
 */
const afterFive = await heapAfter(5);
report('memory after 50 rounds through the settings, compared with 5', (await heapAfter(45)) / afterFive, 1.1);

await interpreter.close();
await server.close();
