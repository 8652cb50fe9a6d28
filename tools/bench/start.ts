/**
 * Prints how many cloud calls wait for each other before somebody with a stored sign-in sees the first device. Run it by
 * `npx tsx tools/bench/start.ts`; a folder with a local build may be given, otherwise one is made.
 */
import { storeSignIn } from '../../e2e/support/app.ts';
import { startLocalCloud } from '../../local-cloud/server.ts';
import { buildApp, launch, report } from './support/measure.ts';

const heldMs = 150;

const appFolder = process.argv[2] ?? (await buildApp('local-web'));
const server = await startLocalCloud({ port: 0, appFolder, testControls: true });
const browser = await launch();
const page = await browser.newPage({ baseURL: `http://localhost:${server.port}` });
await storeSignIn(page);
await page.route('**/api/**', async (route) => {
  await new Promise((resolve) => setTimeout(resolve, heldMs));
  await route.continue();
});
await page.addInitScript(`
  performance.setResourceTimingBufferSize(5000);
  new MutationObserver((_, observer) => {
    if (!document.querySelector('app-iot-device-card')) return;
    observer.disconnect();
    performance.mark('card');
  }).observe(document, { childList: true, subtree: true });
`);
await page.goto('/');
await page.locator('app-iot-device-card').first().waitFor();

const calls = await page.evaluate(() => {
  const [card] = performance.getEntriesByName('card');
  return (performance.getEntriesByType('resource') as PerformanceResourceTiming[])
    .filter(({ name, responseEnd }) => name.includes('/api/') && responseEnd <= card.startTime)
    .map(({ startTime, responseEnd }) => ({ startTime, responseEnd }));
});
// The longest row of calls of which each left after the one before was answered.
let [inARow, answeredAt] = [0, 0];
for (const { startTime, responseEnd } of calls.sort((a, b) => a.responseEnd - b.responseEnd)) {
  if (startTime >= answeredAt) [inARow, answeredAt] = [inARow + 1, responseEnd];
}
report(`cloud calls in a row before the first device card, each held for ${heldMs} ms`, inARow, 4);

await browser.close();
await server.close();
