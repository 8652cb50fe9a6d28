/** How soon the login page can be used, against an empty Ionic page served the same way, and what it takes to get it. */
import { spawn } from 'node:child_process';
import { once } from 'node:events';
import { cpSync, mkdtempSync, readFileSync, rmSync, writeFileSync } from 'node:fs';
import { createServer } from 'node:http';
import type { AddressInfo } from 'node:net';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { chromium } from '@playwright/test';
import { startLocalCloud } from '../../local-cloud/server.ts';
import { Packing } from '../../local-cloud/static-files.ts';
import { freshBuild } from '../builds.mjs';
import { findChromium, withoutInternet } from '../chromium.mjs';
import { run } from '../run.mjs';

const rounds = 31;
/** kB */
const limit = 315;
const work = mkdtempSync(join(tmpdir(), 'first-load-'));

/** Takes the times that the measured pages report, and shows a page that leads to them from a browser at rest. */
const reports = createServer((request, response) => {
  const query = new URL(request.url!, 'http://localhost').searchParams;
  response.setHeader('content-type', 'text/html');
  response.end(`<script>setTimeout(() => location.replace(${JSON.stringify(query.get('next'))}), 1000)</script>`);
  if (query.has('ms')) reports.emit('measured', Number(query.get('ms')));
}).listen(0, '127.0.0.1');
await once(reports, 'listening');
const reportAddress = `http://127.0.0.1:${(reports.address() as AddressInfo).port}`;

/** The page says itself when its control is there, with its text, and nothing covers it. */
const probe = (control: string, text: string) => `<script>
  (function look() {
    const button = document.querySelector('${control}');
    const { x, y, width, height } = button?.getBoundingClientRect() ?? {};
    if (width && button.textContent.trim() === '${text}' && button.contains(document.elementFromPoint(x + width / 2, y + height / 2)))
      new Image().src = '${reportAddress}/?ms=' + performance.now();
    else requestAnimationFrame(look);
  })();
</script>`;

function serve(folder: string, control: string, text: string) {
  const appFolder = join(work, folder.replaceAll('/', '-'));
  cpSync(folder, appFolder, { recursive: true });
  const page = readFileSync(join(folder, 'index.html'), 'utf8');
  writeFileSync(join(appFolder, 'index.html'), page.replace('</body>', `${probe(control, text)}</body>`));
  // A host of published files packs each once, as well as it can.
  return startLocalCloud({ port: 0, appFolder, packing: Packing.BEST });
}

/**
 * Each time with nothing in the browser's stores. Without a test driver: one that listens to the network makes the
 * browser read the whole script again for every request that a script begins.
 */
async function usableAfter(address: string): Promise<number> {
  const profile = mkdtempSync(join(work, 'profile-'));
  const start = `${reportAddress}/?next=${encodeURIComponent(address)}`;
  const flags = ['--no-sandbox', '--remote-debugging-port=0', '--window-size=390,844', '--lang=en-US'];
  // A process group of its own: the program may be a script that starts the browser and passes on no signal.
  const options = { stdio: 'ignore', detached: true } as const;
  const browser = spawn(findChromium(), [...flags, `--user-data-dir=${profile}`, start], options);
  try {
    const [ms] = await once(reports, 'measured', { signal: AbortSignal.timeout(30_000) });
    return ms;
  } finally {
    process.kill(-browser.pid!, 'SIGKILL');
    await once(browser, 'exit');
  }
}

async function transferred(address: string): Promise<number> {
  const browser = await chromium.launch({ executablePath: findChromium(), args: ['--no-sandbox', withoutInternet] });
  const page = await browser.newPage({ viewport: { width: 390, height: 844 }, locale: 'en-US' });
  const session = await page.context().newCDPSession(page);
  let bytes = 0;
  session.on('Network.loadingFinished', ({ encodedDataLength }) => (bytes += encodedDataLength));
  await session.send('Network.enable');
  // With a cloud in reach: the notice of a missing one is no part of the page.
  await page.addInitScript((cloud) => localStorage.setItem('cloudBaseUrl', cloud), new URL(address).origin);
  await page.goto(address);
  await page.locator('app-login').waitFor();
  // What a busy machine begins late counts too.
  await page.waitForTimeout(3000);
  await browser.close();
  return bytes / 1000;
}

const median = (values: number[]) => values.toSorted((a, b) => a - b)[Math.floor(values.length / 2)];

const emptyPage = [
  '--browser',
  'tools/bench/empty-page/main.ts',
  '--ts-config',
  'tools/bench/empty-page/tsconfig.json',
];
const published = await freshBuild('web');
const quiet = { stdio: ['ignore', 'ignore', 'inherit'] };
const code =
  (await run('node_modules/.bin/ng', ['build', ...emptyPage, '--stats-json', '--output-path', 'dist/empty'], quiet)) ||
  (await run(process.execPath, ['tools/pack-scripts.mjs', 'dist/empty/browser', '--other-app'], quiet));
if (code) process.exit(code);

const app = await serve(published, 'app-login app-common-square-button ion-button', 'Login');
const empty = await serve('dist/empty/browser', 'ion-button', 'Empty');
const times = { app: [] as number[], empty: [] as number[] };
for (let round = 0; round < rounds; round++) {
  times.empty.push(await usableAfter(`http://localhost:${empty.port}/`));
  times.app.push(await usableAfter(`http://localhost:${app.port}/login`));
}
const kilobytes = await transferred(`http://localhost:${app.port}/login`);
await Promise.all([app.close(), empty.close()]);
reports.close();
rmSync(work, { recursive: true, force: true, maxRetries: 3 });

const ratio = median(times.app) / median(times.empty);
const figures = `${median(times.app).toFixed(0)} ms, an empty page ${median(times.empty).toFixed(0)} ms`;
console.log(`login page usable after ${ratio.toFixed(2)} times an empty page (${figures})`);
console.log(`first load transfers ${kilobytes.toFixed(0)} kB (limit ${limit})`);
process.exitCode = kilobytes <= limit ? 0 : 1;
