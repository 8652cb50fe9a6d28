/**
 * Prints the longest task of the phone build while 100,000 log lines that came in one loop are written. Run it by
 * `npx tsx tools/bench/log-burst.ts`.
 *
 * Times are the processor time of the page's main thread, so that other work on the machine hardly counts. The phone's
 * file system is one in memory: the browser's stand-in for it writes a whole file anew at each append.
 */
import { chromium } from '@playwright/test';
import { startLocalCloud } from '../../local-cloud/server.ts';
import { findChromium, withoutInternet } from '../chromium.mjs';
import { run } from '../run.mjs';

const lines = 100_000;
/** ms */
const limit = 50;
/** bytes */
const fileLimit = 2_000_000;

interface TraceEvent {
  name: string;
  ts: number;
  dur?: number;
  tdur?: number;
  pid: number;
  tid: number;
}

async function buildApp(): Promise<string> {
  const build = [
    ...['node_modules/@angular/cli/bin/ng.js', 'build', '--no-progress', '--configuration', 'phone'],
    ...['--output-path', 'dist/log-burst'],
    ...['--browser', 'tools/bench/log-burst/main.ts', '--ts-config', 'tools/bench/log-burst/tsconfig.json'],
  ];
  const failed = await run(process.execPath, build, { stdio: ['ignore', 'ignore', 'inherit'] });
  if (failed) process.exit(failed);
  return 'dist/log-burst/browser';
}

/** Runs in the page before the app: a phone whose files live in memory. `written` has all that went to them. */
function makePhone(): void {
  console.log = console.warn = () => undefined; // each line costs the automation, not the app
  const files = new Map<string, { size: number; mtime: number }>();
  const written: { data: string; size: number }[] = [];
  const write = (path: string, data: string, kept = 0) => {
    const size = kept + data.length;
    files.set(path, { size, mtime: performance.now() });
    written.push({ data, size });
  };
  const nativeSide: Record<string, (options: { path: string; data: string }) => unknown> = {
    getUri: () => ({ uri: 'file:///cache' }),
    mkdir: () => undefined,
    stat: ({ path }) => {
      if (!path.endsWith('.log')) return { type: 'directory' };
      const file = files.get(path);
      if (!file) throw new Error('no such file');
      return { type: 'file', size: file.size, mtime: file.mtime };
    },
    appendFile: ({ path, data }) => write(path, data, files.get(path)?.size),
    writeFile: ({ path, data }) => write(path, data),
    deleteFile: ({ path }) => void files.delete(path),
    checkBiometry: () => ({ isAvailable: false }),
  };
  const methods = Object.keys(nativeSide).map((name) => ({ name, rtype: 'promise' }));
  Object.assign(globalThis, {
    CapacitorCustomPlatform: { name: 'android' },
    Capacitor: {
      PluginHeaders: [
        { name: 'Filesystem', methods },
        // Without a native side this plugin calls itself for ever.
        { name: 'BiometricAuthNative', methods },
      ],
      // What goes to a phone's side goes as text, and the answer comes in a task of its own.
      nativePromise: (_: string, name: string, options: unknown) =>
        new Promise((resolve, reject) => {
          const message = JSON.stringify(options ?? {});
          setTimeout(() => {
            try {
              resolve(nativeSide[name](JSON.parse(message)));
            } catch (error) {
              reject(error);
            }
          });
        }),
    },
    written,
  });
}

const server = await startLocalCloud({ port: 0, appFolder: await buildApp() });
const browser = await chromium.launch({ executablePath: findChromium(), args: ['--no-sandbox', withoutInternet] });
const context = await browser.newContext({ isMobile: true, hasTouch: true, viewport: { width: 390, height: 844 } });
await context.addInitScript('globalThis.__name = (value) => value');
await context.addInitScript(makePhone);
const page = await context.newPage();
const waitForLine = (text: string) =>
  page.waitForFunction(`written.slice(-3).some(({ data }) => data.includes('${text}'))`, undefined, { polling: 1000 });

/** The times in ms of the task that runs the loop and of all later ones, until the page is done. */
async function tasksOf(untilDone: () => Promise<unknown>): Promise<number[]> {
  await browser.startTracing(page, { categories: ['toplevel', 'blink.user_timing'] });
  await page.evaluate(`setTimeout(() => { performance.mark('burst'); logBurst(${lines}); })`);
  await untilDone();
  const { traceEvents } = JSON.parse((await browser.stopTracing()).toString()) as { traceEvents: TraceEvent[] };
  const start = traceEvents.find(({ name }) => name === 'burst')!;
  return traceEvents
    .filter(({ name, pid, tid }) => name.endsWith('RunTask') && pid === start.pid && tid === start.tid)
    .filter(({ ts, dur = 0 }) => ts + dur > start.ts)
    .sort((a, b) => a.ts - b.ts)
    .map(({ tdur = 0 }) => tdur / 1000);
}

const address = `http://localhost:${server.port}`;
await page.addInitScript(`localStorage.setItem('CapacitorStorage.cloudBaseUrl', '${address}')`);
const startApp = async () => {
  await page.goto(address);
  await waitForLine('APPLICATION START');
};

// The best of three rounds: what else the machine does can only add to a time.
let longest = Infinity;
for (let round = 0; round < 3; round++) {
  await startApp();
  const [, ...later] = await tasksOf(() => waitForLine(`line ${lines};`));
  longest = Math.min(longest, Math.max(...later));
}
const written = await page.evaluate<{ data: string; size: number }[]>('written');
await browser.close();
await server.close();

console.log(`longest task while they are written: ${longest.toFixed(0)} ms (limit ${limit})`);

const numbers = written.flatMap(({ data }) => [...data.matchAll(/ line (\d+);/g)].map(([, number]) => Number(number)));
const isGapless = numbers.length === lines && numbers.every((number, index) => number === index + 1);
const largest = Math.max(...written.map(({ size }) => size));
console.log(`${numbers.length} lines reached the files, ${isGapless ? 'none' : 'SOME'} lost or out of order`);
console.log(`largest file: ${largest} bytes (limit ${fileLimit})`);
process.exitCode = longest <= limit && isGapless && largest <= fileLimit ? 0 : 1;
