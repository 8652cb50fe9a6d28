/**
 * Prints what somebody with a stored sign-in waits for until their first device is on screen: the calls to the cloud, one
 * after the other, and all that is fetched. Run it by `npx tsx tools/bench/start.ts`.
 */
import type { BrowserContext, Route } from '@playwright/test';
import { storeSignIn } from '../../e2e/support/app.ts';
import { startLocalCloud } from '../../local-cloud/server.ts';
import { Packing } from '../../local-cloud/static-files.ts';
import { freshBuild } from '../builds.mjs';
import { withoutInternet } from '../chromium.mjs';
import { launch, report } from './support/measure.ts';

const heldMs = 150;

// A host of published files packs each once, as well as it can.
const packing = Packing.BEST;
const server = await startLocalCloud({ port: 0, appFolder: await freshBuild('web'), packing, testControls: true });
const baseURL = `http://localhost:${server.port}`;
const browser = await launch(withoutInternet);

async function signedIn(): Promise<BrowserContext> {
  const context = await browser.newContext({ baseURL, viewport: { width: 390, height: 844 } });
  await context.addInitScript((address) => localStorage.setItem('cloudBaseUrl', address), baseURL);
  const page = await context.newPage();
  await storeSignIn(page);
  await page.goto('/');
  await page.locator('app-iot-device-card').first().waitFor({ timeout: 60_000 });
  await page.close();
  return context;
}

/** Calls are answered in rounds, all that are open at once, until no answer is missing for the first card. */
async function callsInARow(context: BrowserContext): Promise<number> {
  const page = await context.newPage();
  const held: Route[] = [];
  await page.route('**/api/**', (route) => void held.push(route));
  await page.goto('/');
  for (let inARow = 0; ;) {
    const hasCalls = held.length > 0;
    await new Promise((resolve) => setTimeout(resolve, heldMs));
    await page.evaluate('new Promise((drawn) => requestAnimationFrame(() => requestAnimationFrame(drawn)))');
    if (inARow > 20 || (await page.locator('app-iot-device-card').count())) return inARow;
    if (!hasCalls) continue;
    inARow++;
    await Promise.all(held.splice(0).map((route) => route.continue()));
  }
}

async function fetched(context: BrowserContext): Promise<{ kilobytes: number; requests: number }> {
  const page = await context.newPage();
  const session = await context.newCDPSession(page);
  let [bytes, requests] = [0, 0];
  session.on('Network.loadingFinished', ({ encodedDataLength }) => {
    bytes += encodedDataLength;
    requests++;
  });
  await session.send('Network.enable');
  await page.goto('/', { waitUntil: 'commit' });
  await page.locator('app-iot-device-card').first().waitFor({ timeout: 60_000 });
  return { kilobytes: bytes / 1000, requests };
}

const context = await signedIn();
report(`cloud calls in a row before the first device card, each held for ${heldMs} ms`, await callsInARow(context), 1);
const { kilobytes, requests } = await fetched(context);
report('kB until the first device card', kilobytes, 500);
report('requests until then', requests, 70);

await browser.close();
await server.close();
