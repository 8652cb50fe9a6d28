import { Page } from '@playwright/test';
import { build } from 'esbuild';
import { demo, expect, test } from './support/app.ts';
import { CloudControls } from './support/cloud-controls.ts';

let script: string;

test.beforeAll(async () => {
  const { outputFiles } = await build({
    entryPoints: ['src/testing/session-page.ts'],
    tsconfig: 'tsconfig.json',
    define: { global: 'globalThis' },
    bundle: true,
    write: false,
    logLevel: 'error',
  });
  script = outputFiles[0].text;
});

const watchedDevices = async (cloud: CloudControls) =>
  (await cloud.sockets()).map(({ subscriptions }: { subscriptions: string[] }) => subscriptions.length);

/** Opens the page with a home of 500 devices and waits until the cloud tells of each. */
async function open(page: Page, cloud: CloudControls): Promise<number[]> {
  await cloud.reset('large');
  await page.goto('/apiversion');
  await page.setContent('<session-page></session-page>');
  await page.addScriptTag({ content: script });
  await page.evaluate(({ email, password }) => (window as any).sessionPage.signIn(email, password), demo);
  await expect.poll(() => watchedDevices(cloud)).toEqual([500]);
  return (await cloud.records('IotSwitch')).map(({ id }) => id);
}

const pick = <T>(items: T[]) => items[Math.floor(Math.random() * items.length)];
const states = (devices: any[]) => devices.map(({ id, power, brightness }) => `${id} ${power} ${brightness}`).sort();
const shownStates = async (page: Page) => states(await page.evaluate(() => (window as any).sessionPage.devices()));

/** Changes devices at random, as often as asked or as the machine allows. */
async function stir(cloud: CloudControls, ids: number[], seconds: number, perSecond: number): Promise<void> {
  const start = performance.now();
  let count = 0;
  const send = async () => {
    for (let mine = count++; mine < seconds * perSecond; mine = count++) {
      const early = (mine * 1000) / perSecond - (performance.now() - start);
      if (early > 0) await new Promise((resolve) => setTimeout(resolve, early));
      await cloud.change('IotSwitch', pick(ids), { power: pick(['ON', 'OFF']), brightness: mine });
    }
  };
  await Promise.all(Array.from({ length: 20 }, send));
}

/** What the page spent more than 50 ms of processor time on. The clock on the wall also counts the other journeys. */
async function longTasksDuring(page: Page, action: () => Promise<unknown>): Promise<string[]> {
  const browser = page.context().browser()!;
  await browser.startTracing(page, { categories: ['devtools.timeline'] });
  await action();
  const { traceEvents } = JSON.parse((await browser.stopTracing()).toString());
  expect(traceEvents.some(({ name, tdur }: any) => name === 'FunctionCall' && tdur > 0)).toBe(true);
  return traceEvents.filter(({ tdur }: any) => tdur > 50_000).map(({ name, tdur }: any) => `${name} ${tdur / 1000} ms`);
}

test('1,000 changes a second for ten seconds end in the right state and never block the page', async ({
  page,
  cloud,
}) => {
  const ids = await open(page, cloud);
  const longTasks = await longTasksDuring(page, () => stir(cloud, ids, 10, 1000));
  const expected = states(await cloud.records('IotSwitch'));
  await expect.poll(() => shownStates(page)).toEqual(expected);
  const { id, name, power, brightness } = pick(await cloud.records('IotSwitch'));
  await expect(page.locator(`#device-${id}`)).toHaveText(`${name}: ${power} ${brightness}`);
  expect(longTasks).toEqual([]);
});

test.describe('a connection that is cut 20 times', () => {
  test.use({ expectedErrors: [/ERR_|WebSocket|Failed to load/] });

  test('leaves one socket, one subscription a device and the devices as the cloud has them', async ({
    page,
    cloud,
  }) => {
    const ids = await open(page, cloud);
    const changes = stir(cloud, ids, 10, 50);
    for (let cut = 0; cut < 20; cut++) {
      await page.waitForTimeout(Math.random() * 500);
      await cloud.reachable(false);
      await page.waitForTimeout(Math.random() * 300);
      await cloud.reachable(true);
    }
    await changes;
    const expected = states(await cloud.records('IotSwitch'));
    await expect.poll(() => shownStates(page), { timeout: 30_000 }).toEqual(expected);
    expect(await watchedDevices(cloud)).toEqual([500]);

    await cloud.change('IotSwitch', ids[0], { brightness: 77 });
    await expect(page.locator(`#device-${ids[0]}`)).toContainText('77');
  });
});
