/**
 * Prints how the home screen does with 500 devices in 40 rooms. Run it by `npx tsx tools/bench/devices.ts`.
 *
 * Times are the processor time of the page's main thread, so that other work on the machine hardly counts.
 */
import { Browser, Page } from '@playwright/test';
import { skipWelcome, storeSignIn } from '../../e2e/support/app.ts';
import { CloudControls } from '../../e2e/support/cloud-controls.ts';
import { startLocalCloud } from '../../local-cloud/server.ts';
import { freshBuild } from '../builds.mjs';
import { launch, launchInterpreter, report, TraceEvent, usedHeap } from './support/measure.ts';

/** Runs in every document: marks when it starts, when cards appear and when all of them are drawn with their pictures. */
function markDrawing(): void {
  console.log = () => undefined; // each line costs the automation, not the app
  performance.mark('start');
  // Watches from the start of the document, and stops at the first card so that it adds no work to
  // the drawing that follows.
  new MutationObserver((_, observer) => {
    if (!document.querySelector('app-iot-device-card')) return;
    observer.disconnect();
    performance.mark('cards');
    const look = () => {
      const isComplete = document.readyState === 'complete' && [...document.images].every((image) => image.complete);
      // A frame callback runs before the frame is painted; the timeout inside it puts the mark
      // behind that work.
      if (isComplete) requestAnimationFrame(() => setTimeout(() => performance.mark('drawn')));
      else setTimeout(look, 20);
    };
    look();
  }).observe(document, { childList: true, subtree: true });
}

/** The page as it stands, without scripts: shadow trees and their styles become markup. */
function toStaticPage(): string {
  const shadowRoots: ShadowRoot[] = [];
  // Goes down into nested shadow trees, which querySelectorAll does not enter by itself.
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
    // Adopted style sheets are not part of the markup, so their rules are written into a style
    // element of the same tree.
    style.textContent = root.adoptedStyleSheets.flatMap((sheet) => [...sheet.cssRules].map((r) => r.cssText)).join('');
    root.prepend(style);
  }
  // Keeps the app from starting again inside the static copy.
  document.querySelectorAll('script, link[rel=modulepreload]').forEach((element) => element.remove());
  // getHTML() gives only what lies inside the root element, so its classes are carried over by
  // hand.
  const { className } = document.documentElement;
  const html = (document.documentElement as any).getHTML({ shadowRoots });
  return `<!doctype html><html class="${className}">${html}</html>`;
}

const server = await startLocalCloud({ port: 0, appFolder: await freshBuild('web'), testControls: true });
const cloud = new CloudControls(`http://localhost:${server.port}`);
await cloud.reset('large');
const browser = await launch();

async function open(browser: Browser): Promise<Page> {
  const context = await browser.newContext({ viewport: { width: 390, height: 844 }, baseURL: cloud.address });
  // Comes before the scripts that are passed as functions, since these may call the __name helper
  // that tsx adds.
  await context.addInitScript('globalThis.__name = (value) => value');
  await context.addInitScript((address) => localStorage.setItem('cloudBaseUrl', address), cloud.address);
  await context.addInitScript(markDrawing);
  const page = await context.newPage();
  await skipWelcome(page);
  await storeSignIn(page);
  return page;
}

/** Milliseconds that the main thread worked from the last mark `from` to the mark `to` that `act` brings about. */
async function workBetween(from: string, to: string, page: Page, act: () => Promise<unknown>): Promise<number> {
  // Uses the browser of the module, so the page has to belong to that one.
  await browser.startTracing(page, {
    categories: ['toplevel', 'disabled-by-default-devtools.timeline', 'blink.user_timing'],
  });
  await act();
  // Asks five times a second instead of at each frame, which keeps the asking itself out of the
  // measured work.
  await page.waitForFunction((mark) => performance.getEntriesByName(mark).length, to, { polling: 200 });
  const { traceEvents } = JSON.parse((await browser.stopTracing()).toString()) as { traceEvents: TraceEvent[] };
  const end = traceEvents.find(({ name }) => name === to)!;
  const isSameThread = ({ pid, tid }: TraceEvent) => pid === end.pid && tid === end.tid;
  // The nearest earlier mark on the same thread; other processes and threads may carry marks of
  // the same name.
  const begin = traceEvents.findLast((event) => event.name === from && event.ts < end.ts && isSameThread(event))!;
  // Takes tasks that overlap the span, and takes them whole. With a span from 1000 to 5000, a task
  // from 900 to 1100 counts in full and one that begins at 5100 does not.
  const tasks = traceEvents.filter(
    (event) =>
      event.name === 'RunTask' && isSameThread(event) && event.ts + event.dur >= begin.ts && event.ts <= end.ts,
  );
  // Adds up processor time in microseconds and turns it into milliseconds: 1500 and 2500 give 4. A
  // task without that figure counts as 0.
  return tasks.reduce((sum, { tdur }) => sum + (tdur ?? 0), 0) / 1000;
}

async function drawingTime(page: Page, address: string, from: 'start' | 'cards'): Promise<number> {
  // Leaves the previous page before tracing begins, so each run loads a new document with marks of
  // its own.
  await page.goto('about:blank');
  return workBetween(from, 'drawn', page, () => page.goto(address));
}

/** From the tap on the home's tab, with another tab open, to the first picture after it. */
async function timeToFirstFrame(page: Page): Promise<number> {
  const tab = (name: string) => page.locator('ion-tab-bar').getByRole('tab', { name });
  await tab('Schedules').click();
  // Lets the work of opening the other tab end before the measured tap.
  await page.waitForTimeout(1000);
  await page.evaluate(() => {
    // Without this, the mark of the previous round would end the wait at once.
    performance.clearMarks('frame');
    const drawn = () => requestAnimationFrame(() => setTimeout(() => performance.mark('frame')));
    const options = { capture: true, once: true };
    // Capturing at the document marks the tap before handlers on the tab itself run. The listener
    // removes itself after one click, so rounds do not pile up.
    document.addEventListener(
      'click',
      () => {
        performance.mark('tap');
        drawn();
      },
      options,
    );
  });
  return workBetween('tap', 'frame', page, () => tab('Home').click());
}

async function openHome(page: Page): Promise<void> {
  await page.goto('/landing-tabs/devices');
  await page.waitForFunction(() => performance.getEntriesByName('drawn').length, undefined, { timeout: 120_000 });
}

const page = await open(browser);
await openHome(page);
await page.waitForTimeout(2000);
const markup = await page.evaluate(toStaticPage);
// Answers from the saved markup. The marking script runs there too, and finds the cards already in
// the markup.
await page.route('**/static-page', (route) => route.fulfill({ contentType: 'text/html', body: markup }));

const times = { app: [] as number[], static: [] as number[] };
// The least of many: whatever else the machine does only adds to a time.
for (let run = 0; run < 12; run++) {
  // Counts from the first cards, which leaves out starting the app and fetching its data. The
  // static page has nothing of that kind and counts from its start.
  times.app.push(await drawingTime(page, '/landing-tabs/devices', 'cards'));
  times.static.push(await drawingTime(page, '/static-page', 'start'));
}
// The best run of each side is compared: 300 ms against 240 ms gives 1.25.
report(
  'drawing the devices tab, compared with the same markup as a static page',
  Math.min(...times.app) / Math.min(...times.static),
  1.5,
);

await openHome(page);
const frames: number[] = [];
for (let run = 0; run < 8; run++) frames.push(await timeToFirstFrame(page));
report('first frame after a tap on the tab, in ms of processor time', Math.min(...frames), 50);

/**
 * Visits Devices On, a room, Activities, Schedules and Home. It begins and ends on Home, so it can
 * be repeated without a reload.
 */
async function visitFivePages(page: Page): Promise<void> {
  const home = page.locator('app-landing-tab-devices');
  // Pages underneath keep their own Back button in the document, so only the visible one may
  // match.
  const back = page.getByRole('button', { name: 'Back' }).filter({ visible: true });
  await home.getByRole('button', { name: 'Devices On' }).click();
  await page.waitForURL('**/devices-on');
  await back.click();
  await home.getByRole('button', { name: 'Room 1', exact: true }).click();
  await page.waitForURL('**/room-details/*');
  await back.click();
  for (const tab of ['Activities', 'Schedules', 'Home']) {
    await page.locator('ion-menu').getByText(tab, { exact: true }).click();
    // The Home tab has the address "devices"; the others use their name in lower case.
    await page.waitForURL(`**/landing-tabs/${tab === 'Home' ? 'devices' : tab.toLowerCase()}`);
  }
  await page.waitForTimeout(500);
}

await browser.close();

const interpreter = await launchInterpreter();
const visitor = await open(interpreter);
await visitor.setViewportSize({ width: 1280, height: 800 });
await openHome(visitor);
await visitFivePages(visitor);
/**
 * The first round is the base, so what the pages load once and keep does not count as growth.
 */
const firstRound = await usedHeap(visitor);
// Nine more rounds, which with the first make ten rounds of five pages, or 50 visits.
for (let round = 1; round < 10; round++) await visitFivePages(visitor);
const lastRound = await usedHeap(visitor);
report('memory after 50 visits to five pages, compared with the first round', lastRound / firstRound, 1.1);

await interpreter.close();
await server.close();
