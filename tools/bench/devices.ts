/**
 * Prints how the home screen does with 500 devices in 40 rooms. Run it by `npx tsx tools/bench/devices.ts`; a folder
 * with an optimised local build may be given, otherwise one is made.
 *
 * Times are the processor time of the page's main thread, so that other work on the machine hardly counts.
 */
import { spawnSync } from 'node:child_process';
import { chromium, Page } from '@playwright/test';
import { signIn } from '../../e2e/support/app.ts';
import { CloudControls } from '../../e2e/support/cloud-controls.ts';
import { startLocalCloud } from '../../local-cloud/server.ts';
import { findChromium } from '../chromium.mjs';

interface TraceEvent {
  name: string;
  ts: number;
  dur: number;
  tdur: number;
  pid: number;
  tid: number;
}

function buildApp(): string {
  const options = ['--configuration', 'local-web', '--optimization', '--output-path', 'dist/bench'];
  const { status } = spawnSync('npx', ['ng', 'build', ...options], { stdio: ['ignore', 'ignore', 'inherit'] });
  if (status) process.exit(status);
  return 'dist/bench/browser';
}

const report = (name: string, ratio: number, limit: number) =>
  console.log(`${ratio <= limit ? 'ok  ' : 'SLOW'} ${name}: ${ratio.toFixed(2)} (limit ${limit})`);

/** Runs in every document: marks when it starts, when cards appear and when all of them are drawn with their pictures. */
function markDrawing(): void {
  console.log = () => undefined; // each line costs the automation, not the app
  performance.mark('start');
  new MutationObserver((_, observer) => {
    if (!document.querySelector('app-iot-device-card')) return;
    observer.disconnect();
    performance.mark('cards');
    const look = () => {
      const isComplete = document.readyState === 'complete' && [...document.images].every((image) => image.complete);
      if (isComplete) requestAnimationFrame(() => setTimeout(() => performance.mark('drawn')));
      else setTimeout(look, 20);
    };
    look();
  }).observe(document, { childList: true, subtree: true });
}

/** The page as it stands, without scripts: shadow trees and their styles become markup. */
function toStaticPage(): string {
  const shadowRoots: ShadowRoot[] = [];
  const collect = (root: Document | ShadowRoot) => {
    for (const element of root.querySelectorAll('*')) {
      if (!element.shadowRoot) continue;
      shadowRoots.push(element.shadowRoot);
      collect(element.shadowRoot);
    }
  };
  collect(document);
  for (const root of shadowRoots) {
    const style = document.createElement('style');
    style.textContent = root.adoptedStyleSheets.flatMap((sheet) => [...sheet.cssRules].map((r) => r.cssText)).join('');
    root.prepend(style);
  }
  document.querySelectorAll('script, link[rel=modulepreload]').forEach((element) => element.remove());
  const { className } = document.documentElement;
  const html = (document.documentElement as any).getHTML({ shadowRoots });
  return `<!doctype html><html class="${className}">${html}</html>`;
}

const appFolder = process.argv[2] ?? buildApp();
const server = await startLocalCloud({ port: 0, appFolder, testControls: true });
const cloud = new CloudControls(`http://localhost:${server.port}`);
await cloud.reset('large');
const browser = await chromium.launch({ executablePath: findChromium(), args: ['--no-sandbox'] });

async function open(): Promise<Page> {
  const context = await browser.newContext({ viewport: { width: 390, height: 844 }, baseURL: cloud.address });
  await context.addInitScript('globalThis.__name = (value) => value');
  await context.addInitScript(markDrawing);
  return context.newPage();
}

/** Milliseconds that the main thread worked from the mark until all cards were drawn. */
async function drawingTime(page: Page, address: string, from: 'start' | 'cards'): Promise<number> {
  await page.goto('about:blank');
  await browser.startTracing(page, {
    categories: ['toplevel', 'disabled-by-default-devtools.timeline', 'blink.user_timing'],
  });
  await page.goto(address);
  await page.waitForFunction(() => performance.getEntriesByName('drawn').length, undefined, { polling: 200 });
  const { traceEvents } = JSON.parse((await browser.stopTracing()).toString()) as { traceEvents: TraceEvent[] };
  const end = traceEvents.find(({ name }) => name === 'drawn')!;
  const isSameThread = ({ pid, tid }: TraceEvent) => pid === end.pid && tid === end.tid;
  const begin = traceEvents.findLast((event) => event.name === from && event.ts < end.ts && isSameThread(event))!;
  const tasks = traceEvents.filter(
    (event) =>
      event.name === 'RunTask' && isSameThread(event) && event.ts + event.dur >= begin.ts && event.ts <= end.ts,
  );
  return tasks.reduce((sum, { tdur }) => sum + (tdur ?? 0), 0) / 1000;
}

const page = await open();
await signIn(page);
await page.waitForFunction(() => performance.getEntriesByName('drawn').length);
await page.waitForTimeout(2000);
const markup = await page.evaluate(toStaticPage);
await page.route('**/static-page', (route) => route.fulfill({ contentType: 'text/html', body: markup }));

const times = { app: [] as number[], static: [] as number[] };
for (let run = 0; run < 5; run++) {
  times.app.push(await drawingTime(page, '/landing-tabs/devices', 'cards'));
  times.static.push(await drawingTime(page, '/static-page', 'start'));
}
if (process.env['SHOT']) await page.screenshot({ path: process.env['SHOT'] });
console.log(times);
report(
  'drawing the devices tab, compared with the same markup as a static page',
  Math.min(...times.app) / Math.min(...times.static),
  2,
);

await browser.close();
await server.close();
process.exit(0);
