/**
 * Prints whether the add-breakers wizard slows down as its pages pile up. Run it by
 * `npx tsx tools/bench/breaker-walk.ts`.
 */
import { CloudControls } from '../../e2e/support/cloud-controls.ts';
import { HardwareControls } from '../../e2e/support/hardware.ts';
import { PanelSetup } from '../../e2e/support/panel-setup.ts';
import { installedBreakers } from '../../local-cloud/hardware/hub.ts';
import { startLocalCloud } from '../../local-cloud/server.ts';
import { buildApp, launch, report } from './support/measure.ts';

const panelId = 'HDATA-BENCH-00000-00042';
/**
 * Serves as the panel's size, the number of breakers to be found and the length of the walk.
 */
const size = 42;

const appFolder = await buildApp('local-web');
/**
 * Port 0 lets the system pick a free one, so the real number is read from the server afterwards.
 */
const server = await startLocalCloud({ port: 0, appFolder, testControls: true });
const cloud = new CloudControls(`http://localhost:${server.port}`);
await cloud.reset();
const online = new Date().toISOString();
await cloud.change('ResidentialBreakerPanel', panelId, { model: 'QHB', residenceId: 1, panelSize: size, online });
/**
 * Describes 42 breakers of the same model; fill() puts the same object into each place.
 */
const undiscovered = installedBreakers('0042', Array(size).fill({ model: 'QBR120' }));
await new HardwareControls(cloud).change(panelId, { undiscovered });

const browser = await launch();
const page = await browser.newPage({ viewport: { width: 390, height: 844 }, baseURL: cloud.address });
await page.addInitScript(`
  globalThis.__name = (value) => value;
  for (const level of ['log', 'debug', 'info', 'warn']) console[level] = () => undefined;
`);
const scripts: Promise<string>[] = [];
// Listens before the first page opens, so that the scripts of the start are collected too.
page.on('response', (reply) => reply.url().endsWith('.js') && scripts.push(reply.text()));
const setup = new PanelSetup(page);
await setup.openHome();
await page.waitForTimeout(5000); // what the app preloads comes by then
await setup.navigate(`/load-center/add-breakers-wizard/breaker-discovery/${panelId}`);
await setup.scanThroughCloud('Scan for Devices', 'Smart Devices Found');
await setup.tap('breaker-discovery', 'Continue with Setup');
await setup.at('breaker-setup/0');

/** Texts that only the hub's interface, the cipher library and the mock panel hold. */
const fetched = (await Promise.all(scripts)).join();
/**
 * Keeps the texts that were found, so the reported number tells how many of the three parts were
 * fetched, and 0 means none.
 */
const heavyParts = ['wifiSSIDsWithRSSI', 'RSAES-PKCS1-V1_5', 'Mock Breaker Panel'].filter((part) =>
  fetched.includes(part),
);
report('of device link, ciphers and mocks, the devices tab and the cloud wizard fetch', heavyParts.length, 0);

const session = await page.context().newCDPSession(page);
// Counts the time that the thread really ran, not the time that passed.
await session.send('Performance.enable', { timeDomain: 'threadTicks' });
/**
 * A running total since the measuring began, so a step's share is the difference of two readings.
 */
const workedSeconds = async () =>
  (await session.send('Performance.getMetrics')).metrics.find(({ name }) => name === 'TaskDuration')!.value;

/** Runs in the page, because the test driver's own search of a large document would count as the app's work. */
function stepForward(): Promise<unknown> {
  const outlet = document.querySelector('ion-router-outlet')!;
  // Earlier pages stay in the outlet, hidden, and each has its own confirm button; the search must
  // therefore start from the visible page.
  const shown = outlet.querySelector(':scope > .ion-page:not(.ion-page-hidden)')!;
  shown.querySelector<HTMLElement>('.confirm-button')!.click();
  // Resolves a little after the old page has left, so that work right behind the transition still
  // counts for this step.
  return new Promise((resolve) => shown.addEventListener('ionViewDidLeave', () => setTimeout(resolve, 100)));
}

const steps: number[] = [];
// From breaker-setup/0 it takes 41 steps to reach the last of 42 pages, breaker-setup/41.
while (steps.length < size - 1) {
  const before = await workedSeconds();
  await page.evaluate(stepForward);
  steps.push((await workedSeconds()) - before);
}
// Makes sure that the walk really ended on the last page before its times are reported.
await setup.at(`breaker-setup/${size - 1}`);
// Compares the last step with the first: 0.09 seconds against 0.05 gives 1.8.
report(`the step to breaker ${size}, compared with the step to the second`, steps.at(-1)! / steps[0], 2);

await browser.close();
await server.close();
