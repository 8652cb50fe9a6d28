/** How soon the login page can be used, against an empty Ionic page served the same way, and what it takes to get it. */
import { chromium, type Browser } from '@playwright/test';
import { startLocalCloud } from '../../local-cloud/server.ts';
import { Packing } from '../../local-cloud/static-files.ts';
import { findChromium } from '../chromium.mjs';
import { run } from '../run.mjs';

const rounds = 9;
const limits = { ratio: 2, kilobytes: 300 };

/** Each time with nothing in the browser's stores. Usable means: the control can be pressed, nothing covers it. */
async function load(browser: Browser, address: string, control: string): Promise<{ ms: number; kilobytes: number }> {
  const context = await browser.newContext({ viewport: { width: 390, height: 844 }, locale: 'en-US' });
  const page = await context.newPage();
  const session = await context.newCDPSession(page);
  let bytes = 0;
  session.on('Network.loadingFinished', ({ encodedDataLength }) => (bytes += encodedDataLength));
  await session.send('Network.enable');
  const start = performance.now();
  await page.goto(address, { waitUntil: 'commit' });
  await page.locator(control).first().click({ trial: true });
  const ms = performance.now() - start;
  await page.waitForLoadState('networkidle');
  await context.close();
  return { ms, kilobytes: bytes / 1000 };
}

const median = (values: number[]) => values.toSorted((a, b) => a - b)[Math.floor(values.length / 2)];

const emptyPage = [
  '--browser',
  'tools/bench/empty-page/main.ts',
  '--ts-config',
  'tools/bench/empty-page/tsconfig.json',
];
const quiet = { stdio: ['ignore', 'ignore', 'inherit'] };
const code =
  (await run('npm', ['run', 'build'], quiet)) ||
  (await run('npm', ['run', 'build', '--', ...emptyPage, '--output-path', 'dist/empty'], quiet));
if (code) process.exit(code);

// A host of published files packs each once, as well as it can.
const app = await startLocalCloud({ port: 0, appFolder: 'dist/web', packing: Packing.BEST });
const empty = await startLocalCloud({ port: 0, appFolder: 'dist/empty/browser', packing: Packing.BEST });
const browser = await chromium.launch({ executablePath: findChromium(), args: ['--no-sandbox'] });
const results = { app: [] as number[], empty: [] as number[], kilobytes: 0 };
for (let round = 0; round < rounds; round++) {
  results.empty.push((await load(browser, `http://localhost:${empty.port}/`, 'ion-button')).ms);
  const login = await load(
    browser,
    `http://localhost:${app.port}/login`,
    'app-login app-common-square-button ion-button',
  );
  results.app.push(login.ms);
  results.kilobytes = login.kilobytes;
}
await browser.close();
await Promise.all([app.close(), empty.close()]);

const ratio = median(results.app) / median(results.empty);
const times = `${median(results.app).toFixed(0)} ms, an empty page ${median(results.empty).toFixed(0)} ms`;
console.log(`login page usable after ${ratio.toFixed(2)} times an empty page (${times}; limit ${limits.ratio})`);
console.log(`first load transfers ${results.kilobytes.toFixed(0)} kB (limit ${limits.kilobytes})`);
process.exitCode = ratio <= limits.ratio && results.kilobytes <= limits.kilobytes ? 0 : 1;
