/**
 * Prints the longest task of the phone build while 100,000 log lines come at once. Run it by
 * `npx tsx tools/bench/log-burst.ts`; a folder with the build that it makes may be given.
 *
 * Times are the processor time of the page's main thread, so that other work on the machine hardly counts. The phone's
 * file system is one in memory: the browser's stand-in for it writes a whole file anew at each append.
 */
import { chromium } from '@playwright/test';
import { startLocalCloud } from '../../local-cloud/server.ts';
import { findChromium } from '../chromium.mjs';
import { run } from '../run.mjs';

const lines = 100_000;
/** ms */
const limit = 50;

interface TraceEvent {
  name: string;
  ts: number;
  tdur?: number;
  pid: number;
  tid: number;
}

async function buildApp(): Promise<string> {
  const build = [
    ...['node_modules/@angular/cli/bin/ng.js', 'build', '--no-progress', '--configuration', 'local-phone'],
    ...['--optimization', '--source-map=false', '--output-path', 'dist/log-burst'],
    ...['--browser', 'tools/bench/log-burst/main.ts', '--ts-config', 'tools/bench/log-burst/tsconfig.json'],
  ];
  const failed = await run(process.execPath, build, { stdio: ['ignore', 'ignore', 'inherit'] });
  if (failed) process.exit(failed);
  return 'dist/log-burst/browser';
}

/** Runs in the page before the app: a phone whose files live in memory. `logFiles` tells what they hold. */
function makePhone(): void {
  console.log = console.warn = () => undefined; // each line costs the automation, not the app
  const files = new Map<string, { pieces: string[]; size: number; mtime: number }>();
  const write = (path: string, data: string, kept = { pieces: [] as string[], size: 0 }) =>
    void files.set(path, { pieces: [...kept.pieces, data], size: kept.size + data.length, mtime: performance.now() });
  const fileSystem: Record<string, (options: { path: string; data: string }) => unknown> = {
    getUri: () => ({ uri: 'file:///cache' }),
    mkdir: () => undefined,
    stat: ({ path }) => {
      if (!path.endsWith('.log')) return { type: 'directory' };
      const file = files.get(path);
      if (!file) throw new Error('no such file');
      return { type: 'file', size: file.size, mtime: file.mtime };
    },
    appendFile: ({ path, data }) => write(path, data, files.get(path)),
    writeFile: ({ path, data }) => write(path, data),
    deleteFile: ({ path }) => void files.delete(path),
  };
  const methods = Object.keys(fileSystem).map((name) => ({ name, rtype: 'promise' }));
  Object.assign(globalThis, {
    CapacitorCustomPlatform: { name: 'android' },
    Capacitor: {
      PluginHeaders: [{ name: 'Filesystem', methods }],
      // What goes to a phone's side goes as text, and the answer comes in a task of its own.
      nativePromise: (_: string, name: string, options: unknown) =>
        new Promise((resolve, reject) => {
          const message = JSON.stringify(options ?? {});
          setTimeout(() => {
            try {
              resolve(fileSystem[name](JSON.parse(message)));
            } catch (error) {
              reject(error);
            }
          });
        }),
    },
    logFiles: () => [...files.values()].sort((a, b) => a.mtime - b.mtime).map(({ pieces }) => pieces.join('')),
  });
}

const server = await startLocalCloud({ port: 0, appFolder: process.argv[2] ?? (await buildApp()) });
const browser = await chromium.launch({ executablePath: findChromium(), args: ['--no-sandbox'] });
const context = await browser.newContext({ isMobile: true, hasTouch: true, viewport: { width: 390, height: 844 } });
await context.addInitScript('globalThis.__name = (value) => value');
await context.addInitScript(makePhone);
const page = await context.newPage();
await page.goto(`http://localhost:${server.port}/`);
const waitForLine = (text: string) =>
  page.waitForFunction(`logFiles().some((log) => log.includes('${text}'))`, undefined, { polling: 1000 });

await waitForLine('APPLICATION START');
await browser.startTracing(page, { categories: ['toplevel', 'blink.user_timing'] });
await page.evaluate(`setTimeout(() => { performance.mark('burst'); logBurst(${lines}); })`);
await waitForLine(`line ${lines};`);
const { traceEvents } = JSON.parse((await browser.stopTracing()).toString()) as { traceEvents: TraceEvent[] };
const logs = await page.evaluate<string[]>('logFiles()');
await browser.close();
await server.close();

const start = traceEvents.find(({ name }) => name === 'burst')!;
const tasks = traceEvents.filter(
  ({ name, ts, pid, tid }) => name.endsWith('RunTask') && ts > start.ts && pid === start.pid && tid === start.tid,
);
const longest = Math.max(...tasks.map(({ tdur = 0 }) => tdur)) / 1000;
console.log(`longest task while ${lines} lines are logged: ${longest.toFixed(0)} ms (limit ${limit})`);

const numbers = [...logs.join('').matchAll(/ line (\d+);/g)].map(([, number]) => Number(number));
const isGapless = numbers.every((number, index) => number === lines - numbers.length + 1 + index);
const isWithinLimits = logs.every((log) => log.length <= 2_000_000);
console.log(`the newest ${numbers.length} lines are kept, ${isGapless ? 'none' : 'SOME'} lost`);
process.exitCode = longest <= limit && isGapless && isWithinLimits ? 0 : 1;
