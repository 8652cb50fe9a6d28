/**
 * Prints how the Bluetooth wizard does in a crowded place and over many starts. Run it by
 * `npx tsx tools/bench/enrollment.ts`.
 */
import { Browser, expect } from '@playwright/test';
import { openHome } from '../../e2e/both-builds.ts';
import { CloudControls } from '../../e2e/support/cloud-controls.ts';
import { Wizard } from '../../e2e/support/enrollment.ts';
import { boxed, HardwareControls } from '../../e2e/support/hardware.ts';
import { startLocalCloud } from '../../local-cloud/server.ts';
import { buildApp, launch, launchInterpreter, report, TraceEvent, usedHeap } from './support/measure.ts';

const appFolder = await buildApp('local-phone');
/**
 * Port 0 lets the system pick a free port, so the address below can only be built from
 * `server.port` once the server is up.
 */
const server = await startLocalCloud({ port: 0, appFolder, testControls: true });
const cloud = new CloudControls(`http://localhost:${server.port}`);
const hardware = new HardwareControls(cloud);

/** The devices tab, and the text of every script that the page fetches. */
async function open(browser: Browser): Promise<{ wizard: Wizard; scripts: Promise<string>[] }> {
  await cloud.reset();
  const phone = { viewport: { width: 390, height: 844 }, isMobile: true, hasTouch: true };
  const page = await browser.newPage({ ...phone, baseURL: cloud.address });
  await page.addInitScript(`
    globalThis.__name = (value) => value;
    globalThis.CapacitorCustomPlatform = { name: 'android' };
    for (const level of ['log', 'debug', 'info', 'warn']) console[level] = () => undefined;
  `);
  const scripts: Promise<string>[] = [];
  // Attached before `openHome`, or the first scripts would be missed. The array goes on filling
  // after `open` has returned, so a later look at it also sees scripts fetched since.
  page.on('response', (reply) => reply.url().endsWith('.js') && scripts.push(reply.text()));
  await openHome(page);
  return { wizard: new Wizard(page), scripts };
}

/** Runs in the page. Every tenth advertiser is one of the maker's; each is heard five times a second for 10 s. */
async function advertise(names: string[]): Promise<void> {
  const start = performance.now();
  // One advertisement falls due each millisecond. With 200 names that makes 200 * 50 = 10,000 in
  // 10 s, or five a second for each; another number of names would change the rate for each one.
  for (let sent = 0; sent < names.length * 50;) {
    await new Promise((resolve) => setTimeout(resolve));
    // The phone hands over each advertisement in a task of its own; timers are too coarse for that.
    const due = Math.min(performance.now() - start, sent + 10);
    // At most ten go out in one turn, even when the page has fallen behind: with 100 sent after
    // 150 ms, `due` is 110 and not 150. The loop thus catches up in small steps instead of making
    // a long task itself.
    for (; sent < due; sent++) {
      const name = names[sent % names.length];
      // The length byte counts the type byte as well, so "Gadget 11" with its 9 characters gives
      // 10. `name.length` equals the number of encoded bytes only while names are plain ASCII.
      const bytes = [2, 1, 6, name.length + 1, 9, ...new TextEncoder().encode(name)];
      // The signal strength runs from -40 to -86. As 200 is no multiple of 47, a device is heard
      // at a new strength the next time: the first at -40, then at -52.
      window.phoneBridge!.emit('BluetoothLe', 'onScanResult', {
        device: { deviceId: `crowd-${sent % names.length}`, name },
        localName: name,
        rssi: -40 - (sent % 47),
        rawAdvertisement: bytes.map((byte) => byte.toString(16).padStart(2, '0')).join(''),
      });
    }
  }
}

const browser = await launch();
const { wizard, scripts } = await open(browser);
const { page } = wizard;

/** Texts that only the cipher library and the Bluetooth stack hold. */
const heavyParts = ['RSAES-PKCS1-V1_5', 'vantraSmartOtaReceive'];
const fetchedParts = async () => {
  const text = (await Promise.all(scripts)).join();
  return heavyParts.filter((part) => text.includes(part));
};
await page.waitForTimeout(5000); // what the app preloads comes by then
report('of cipher library and Bluetooth stack, the devices tab fetches', (await fetchedParts()).length, 0);

for (const id of [boxed.dimmer, boxed.oldSwitch, boxed.plug]) await hardware.change(id, { isInRange: false });
await wizard.start('Dimmer', 'QDM02');
const list = await wizard.at('select-wifi-device');
// Shows that both texts can be found once the wizard has needed them. Without this, the count
// above could be 0 merely because a text had changed.
expect(await fetchedParts(), 'the texts that tell the heavy parts').toEqual(heavyParts);
await expect.poll(() => hardware.phone()).toMatchObject({ isScanning: true });

/**
 * Places 0, 10, 20 and so on become plugs, 20 in all, from `HARDS-Plug 9999` down to `HARDS-Plug
 * 9809`. The numbers fall as the places rise, so order of arrival differs from alphabetical order.
 */
const names = Array.from({ length: 200 }, (_, place) =>
  place % 10 ? `Gadget ${place}` : `HARDS-Plug ${9999 - place}`,
);
await browser.startTracing(page, {
  categories: ['toplevel', 'disabled-by-default-devtools.timeline', 'blink.user_timing'],
});
// This mark tells the page's main thread from the others in the trace: its `pid` and `tid` select
// the tasks below.
await page.evaluate(() => void performance.mark('crowd'));
await page.evaluate(advertise, names);
const { traceEvents } = JSON.parse((await browser.stopTracing()).toString()) as { traceEvents: TraceEvent[] };
await expect(list.locator('ion-checkbox')).toHaveText(names.filter((name) => name.startsWith('HARDS')));
const main = traceEvents.find(({ name }) => name === 'crowd')!;
/**
 * `tdur` is in microseconds of processor time, hence the division by 1000 in the report. Tasks
 * without it count as 0.
 */
const longest = traceEvents
  .filter(({ name, pid, tid }) => name === 'RunTask' && pid === main.pid && tid === main.tid)
  .reduce((most, { tdur }) => Math.max(most, tdur ?? 0), 0);
report('longest task among 200 advertisers, in ms of processor time', longest / 1000, 50);
await browser.close();

const interpreter = await launchInterpreter();
const visitor = (await open(interpreter)).wizard;
async function connectAndLeave(): Promise<void> {
  await visitor.start('Dimmer', 'QDM02');
  await visitor.connect('1A01');
  await visitor.leave('select-wifi-network');
}
await connectAndLeave();
/**
 * The first round is the baseline, so whatever is loaded once and then kept does not count as
 * growth. The loop below starts at 1 and adds 19 rounds to make 20.
 */
const firstRound = await usedHeap(visitor.page);
for (let round = 1; round < 20; round++) await connectAndLeave();
report('memory after 20 Bluetooth wizards, compared with the first', (await usedHeap(visitor.page)) / firstRound, 1.2);

await interpreter.close();
await server.close();
