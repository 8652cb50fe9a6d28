/**
 * Prints how many cloud calls wait for each other before somebody with a stored sign-in sees the first device. Run it by
 * `npx tsx tools/bench/start.ts`.
 */
import type { Route } from '@playwright/test';
import { storeSignIn } from '../../e2e/support/app.ts';
import { startLocalCloud } from '../../local-cloud/server.ts';
import { buildApp, launch, report } from './support/measure.ts';

const heldMs = 150;

const appFolder = await buildApp('local-web');
const server = await startLocalCloud({ port: 0, appFolder, testControls: true });
const browser = await launch();
const page = await browser.newPage({ baseURL: `http://localhost:${server.port}` });
await storeSignIn(page);
const held: Route[] = [];
await page.route('**/api/**', (route) => void held.push(route));
await page.goto('/');

// Calls are answered in rounds, all that are open at once, until no answer is missing for the first card.
let inARow = 0;
for (;;) {
  const hasCalls = held.length > 0;
  await new Promise((resolve) => setTimeout(resolve, heldMs));
  await page.evaluate('new Promise((drawn) => requestAnimationFrame(() => requestAnimationFrame(drawn)))');
  if (await page.locator('app-iot-device-card').count()) break;
  if (!hasCalls) continue;
  inARow++;
  await Promise.all(held.splice(0).map((route) => route.continue()));
  if (inARow > 20) break;
}
report(`cloud calls in a row before the first device card, each held for ${heldMs} ms`, inARow, 4);

await browser.close();
await server.close();
