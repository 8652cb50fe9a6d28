/**
 * Prints how the grid of a 66-position panel does while every breaker changes once a second. Run it by
 * `npx tsx tools/bench/panel-grid.ts`.
 */
import { setTimeout as wait } from 'node:timers/promises';
import { expect } from '@playwright/test';
import { CloudControls } from '../../e2e/support/cloud-controls.ts';
import { cell, openPanelPage, waitUntilLive } from '../../e2e/support/panel.ts';
import { startLocalCloud } from '../../local-cloud/server.ts';
import { buildApp, launch, report, TraceEvent } from './support/measure.ts';

const POSITIONS = 66;
const SECONDS = 10;

const appFolder = await buildApp('local-web');
const server = await startLocalCloud({ port: 0, appFolder, testControls: true });
const cloud = new CloudControls(`http://localhost:${server.port}`);
const panelId = 'HDATA-LARGE-00000-00001';
await cloud.change('ResidentialBreakerPanel', panelId, {
  name: 'Large',
  residenceId: 2,
  panelSize: POSITIONS,
  online: 'now',
});
for (let position = 1; position <= POSITIONS; position++) {
  await cloud.change('ResidentialBreaker', `B${position}`, {
    ...{ residentialBreakerPanelId: panelId, name: `Circuit ${position}`, position, poles: 1, model: 'QBR115' },
    ...{ currentState: 'ManualON', operationalState: 'Normal', rmsCurrent: 0.5 },
  });
}

const browser = await launch();
const page = await browser.newPage({ viewport: { width: 390, height: 844 }, baseURL: cloud.address });
await page.addInitScript(`
  globalThis.__name = (value) => value;
  for (const level of ['log', 'debug', 'info', 'warn']) console[level] = () => undefined;
`);
await openPanelPage(page, cloud, 'panel-breakers', 'Large');
await expect(cell(page, 'Circuit')).toHaveCount(POSITIONS);
await waitUntilLive(cloud);
await page.waitForLoadState('networkidle');
await wait(2000);

const redraws = await page.locator('app-load-center-panel-view').evaluateHandle((grid) => {
  const counted = { changes: 0 };
  const observer = new MutationObserver((changes) => (counted.changes += changes.length));
  observer.observe(grid, { subtree: true, childList: true, attributes: true, characterData: true });
  return counted;
});

await browser.startTracing(page, {
  categories: ['toplevel', 'disabled-by-default-devtools.timeline', 'blink.user_timing'],
});
await page.evaluate(() => performance.mark('start'));
for (let change = 0; change < POSITIONS * SECONDS; change++) {
  const rmsCurrent = 1 + Math.floor(change / POSITIONS);
  await Promise.all([
    cloud.change('ResidentialBreaker', `B${1 + (change % POSITIONS)}`, { rmsCurrent }),
    wait(1000 / POSITIONS),
  ]);
}
await wait(500);
const { traceEvents } = JSON.parse((await browser.stopTracing()).toString()) as { traceEvents: TraceEvent[] };
await expect(cell(page, `${SECONDS}A`)).toHaveCount(POSITIONS);

const start = traceEvents.find(({ name }) => name === 'start')!;
const tasks = traceEvents.filter(
  ({ name, pid, tid, ts }) => name === 'RunTask' && pid === start.pid && tid === start.tid && ts > start.ts,
);
report(
  'the longest task, in ms of processor time',
  tasks.reduce((longest, { tdur = 0 }) => Math.max(longest, tdur), 0) / 1000,
  50,
);
report(
  'changes to the grid for each change of a current',
  (await redraws.evaluate(({ changes }) => changes)) / (POSITIONS * SECONDS),
  1,
);

await browser.close();
await server.close();
