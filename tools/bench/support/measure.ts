import { chromium, Page } from '@playwright/test';
import { freshBuild } from '../../builds.mjs';
import { findChromium } from '../../chromium.mjs';

export interface TraceEvent {
  name: string;
  ts: number;
  dur: number;
  tdur: number;
  pid: number;
  tid: number;
}

/** The folder of a local build, optimised as the published ones are. */
export const buildApp = (configuration: 'local-web' | 'local-phone') => freshBuild(`bench-${configuration}/browser`);

export const launch = (...args: string[]) =>
  chromium.launch({ executablePath: findChromium(), args: ['--no-sandbox', ...args] });

/** The engine compiles what runs often into machine code, which lies on the same heap and hides what the app keeps. */
export const launchInterpreter = () => launch('--js-flags=--no-opt --no-maglev --no-sparkplug');

export function report(name: string, ratio: number, limit: number): void {
  console.log(`${name}: ${ratio.toFixed(2)} (limit ${limit})`);
  if (ratio > limit) process.exitCode = 1;
}

/** Bytes of the page's objects that are in use. */
export async function usedHeap(page: Page): Promise<number> {
  const session = await page.context().newCDPSession(page);
  for (let i = 0; i < 3; i++) await session.send('HeapProfiler.collectGarbage');
  const { usedSize } = await session.send('Runtime.getHeapUsage');
  await session.detach();
  return usedSize;
}
