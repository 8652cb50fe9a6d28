import { Page } from '@playwright/test';
import { expect, signIn, test } from './support/app.ts';
import { CloudControls } from './support/cloud-controls.ts';

const pick = <T>(items: T[]) => items[Math.floor(Math.random() * items.length)];

/** How many devices each live connection hears of. */
const watchedDevices = async (cloud: CloudControls) =>
  (await cloud.sockets()).map(
    ({ subscriptions }: { subscriptions: string[] }) =>
      subscriptions.filter((each) => each.startsWith('IotSwitch/')).length,
  );

/** Shows the devices tab of a home with 500 devices and gives their ids. */
async function openLargeHome(page: Page, cloud: CloudControls): Promise<number[]> {
  await cloud.reset('large');
  await signIn(page);
  await expect.poll(() => watchedDevices(cloud), { timeout: 20_000 }).toEqual([500]);
  return (await cloud.records('IotSwitch')).map(({ id }) => id);
}

const storedStates = async (cloud: CloudControls) =>
  (await cloud.records('IotSwitch')).map(({ name, power }) => `${name}: ${power === 'ON'}`).sort();
const shownStates = async (page: Page) => {
  const cards = await page.locator('app-iot-device-card').evaluateAll((elements) =>
    elements.map((card) => {
      const name = card.querySelector('.name')!.textContent;
      return `${name}: ${card.querySelector('[aria-pressed]')?.getAttribute('aria-pressed')}`;
    }),
  );
  return cards.sort();
};

/** Switches devices at random, as often as asked or as the machine allows. */
async function stir(cloud: CloudControls, ids: number[], seconds: number, perSecond: number): Promise<void> {
  const start = performance.now();
  let count = 0;
  const send = async () => {
    for (let mine = count++; mine < seconds * perSecond; mine = count++) {
      const early = (mine * 1000) / perSecond - (performance.now() - start);
      if (early > 0) await new Promise((resolve) => setTimeout(resolve, early));
      await cloud.change('IotSwitch', pick(ids), { power: pick(['ON', 'OFF']) });
    }
  };
  await Promise.all(Array.from({ length: 20 }, send));
}

/** 50 ms in the built app. The development build checks all views twice a second, which takes as long again. */
const longestTaskMs = 100;

/** What the page spent too much processor time on. The clock on the wall would also count the other journeys. */
async function longTasksDuring(page: Page, action: () => Promise<unknown>): Promise<string[]> {
  const browser = page.context().browser()!;
  await browser.startTracing(page, { categories: ['devtools.timeline'] });
  await action();
  const { traceEvents } = JSON.parse((await browser.stopTracing()).toString());
  expect(traceEvents.some(({ name, tdur }: any) => name === 'FunctionCall' && tdur > 0)).toBe(true);
  return traceEvents
    .filter(({ tdur }: any) => tdur > longestTaskMs * 1000)
    .map(({ name, tdur }: any) => `${name} ${tdur / 1000} ms`);
}

test('1,000 changes a second for ten seconds end in the right state and never block the page', async ({
  page,
  cloud,
}) => {
  const ids = await openLargeHome(page, cloud);
  const longTasks = await longTasksDuring(page, () => stir(cloud, ids, 10, 1000));
  const expected = await storedStates(cloud);
  await expect.poll(() => shownStates(page)).toEqual(expected);
  expect(longTasks).toEqual([]);
});

test.describe('a connection that is cut 20 times', () => {
  test.use({ expectedErrors: /ERR_|WebSocket|Failed to load/ });

  test('leaves one socket, one subscription a device and the devices as the cloud has them', async ({
    page,
    cloud,
  }) => {
    const ids = await openLargeHome(page, cloud);
    const changes = stir(cloud, ids, 10, 50);
    for (let cut = 0; cut < 20; cut++) {
      await page.waitForTimeout(Math.random() * 500);
      await cloud.reachable(false);
      await page.waitForTimeout(Math.random() * 300);
      await cloud.reachable(true);
    }
    await changes;
    const expected = await storedStates(cloud);
    await expect.poll(() => shownStates(page), { timeout: 30_000 }).toEqual(expected);
    expect(await watchedDevices(cloud)).toEqual([500]);

    await cloud.change('IotSwitch', ids[0], { power: 'OFF' });
    await cloud.change('IotSwitch', ids[0], { power: 'ON' });
    await expect.poll(() => shownStates(page)).toEqual(await storedStates(cloud));
  });
});
