/**
 * Prints how the published web build does while its 500 devices change 1,000 times a second for ten seconds. Run it by
 * `npx tsx tools/bench/socket-storm.ts`.
 */
import { chromium, expect } from '@playwright/test';
import { CloudControls } from '../../e2e/support/cloud-controls.ts';
import { longestTaskDuring, openLargeHome, shownStates, stir, storedStates } from '../../e2e/support/storm.ts';
import { startLocalCloud } from '../../local-cloud/server.ts';
import { freshBuild } from '../builds.mjs';
import { findChromium, withoutInternet } from '../chromium.mjs';

const perSecond = 1000;
/** ms */
const limit = 50;

const server = await startLocalCloud({ port: 0, appFolder: await freshBuild('web'), testControls: true });
const cloud = new CloudControls(`http://localhost:${server.port}`);
const browser = await chromium.launch({ executablePath: findChromium(), args: ['--no-sandbox', withoutInternet] });
const page = await browser.newPage({ viewport: { width: 390, height: 844 }, baseURL: cloud.address, locale: 'en-US' });
await page.addInitScript(`localStorage.setItem('cloudBaseUrl', '${cloud.address}')`);

try {
  const ids = await openLargeHome(page, cloud);
  await page.waitForTimeout(2000); // the first drawing has a figure of its own
  let reached = 0;
  const longest = await longestTaskDuring(page, async () => {
    reached = await stir(cloud, ids, 10, perSecond);
    await page.waitForTimeout(1000);
  });
  console.log(`longest task at ${reached.toFixed(0)} changes a second: ${longest.toFixed(0)} ms (limit ${limit})`);
  expect(await shownStates(page)).toEqual(await storedStates(cloud));
  console.log(`a second later all ${ids.length} cards show their last value`);
  const isStorm = reached >= perSecond * 0.95;
  if (!isStorm) console.log(`this machine could not make ${perSecond} changes a second`);
  process.exitCode = isStorm && longest <= limit ? 0 : 1;
} finally {
  await browser.close();
  await server.close();
}
