import { expect, Page } from '@playwright/test';
import { signIn } from './app.ts';
import { CloudControls } from './cloud-controls.ts';
import { outlast } from './pages.ts';

export const pick = <T>(items: T[]) => items[Math.floor(Math.random() * items.length)];

/** Shows the devices tab of a home with 500 devices, waits until it rests, and gives their ids. */
export async function openLargeHome(page: Page, cloud: CloudControls): Promise<number[]> {
  await cloud.reset('large');
  await signIn(page);
  const watchedDevices = async () =>
    (await cloud.sockets()).map(
      ({ subscriptions }: { subscriptions: string[] }) =>
        subscriptions.filter((each) => each.startsWith('IotSwitch/')).length,
    );
  await expect.poll(watchedDevices).toEqual([500]);
  // The app asks for the home once more soon after its first connection.
  const isAskedAgain = async () =>
    (await cloud.requests()).some(({ path, status }) => path === '/api/Residences/1' && status === 200);
  await expect.poll(isAskedAgain).toBe(true);
  await outlast(page, 1000);
  return (await cloud.records('IotSwitch')).map(({ id }) => id);
}

export const storedStates = async (cloud: CloudControls) =>
  (await cloud.records('IotSwitch')).map(({ name, power }) => `${name}: ${power === 'ON'}`).sort();

export async function shownStates(page: Page): Promise<string[]> {
  const cards = await page.locator('app-iot-device-card').evaluateAll((elements) =>
    elements.map((card) => {
      const name = card.querySelector('.name')!.textContent;
      return `${name}: ${card.querySelector('[aria-pressed]')?.getAttribute('aria-pressed')}`;
    }),
  );
  return cards.sort();
}

/** Turns devices over at random, as often as asked or as the machine allows. Gives the changes a second that it made. */
export async function stir(cloud: CloudControls, ids: number[], seconds: number, perSecond: number): Promise<number> {
  const isOn = new Map((await cloud.records('IotSwitch')).map(({ id, power }) => [id, power === 'ON']));
  const start = performance.now();
  let count = 0;
  const send = async () => {
    for (let mine = count++; mine < seconds * perSecond; mine = count++) {
      const early = (mine * 1000) / perSecond - (performance.now() - start);
      if (early > 0) await new Promise((resolve) => setTimeout(resolve, early));
      const id = pick(ids);
      isOn.set(id, !isOn.get(id));
      await cloud.change('IotSwitch', id, { power: isOn.get(id) ? 'ON' : 'OFF' });
    }
  };
  await Promise.all(Array.from({ length: 20 }, send));
  return (seconds * perSecond * 1000) / (performance.now() - start);
}

/** The processor time in ms of the page's longest task. The clock on the wall would also count other programs. */
export async function longestTaskDuring(page: Page, action: () => Promise<unknown>): Promise<number> {
  const browser = page.context().browser()!;
  await browser.startTracing(page, { categories: ['toplevel', 'blink.user_timing'] });
  await page.evaluate(() => void performance.mark('watched'));
  await action();
  const { traceEvents } = JSON.parse((await browser.stopTracing()).toString());
  const { pid, tid } = traceEvents.find(({ name }: any) => name === 'watched');
  const times: number[] = traceEvents
    .filter((event: any) => event.name.endsWith('RunTask') && event.pid === pid && event.tid === tid)
    .map(({ tdur = 0 }) => tdur / 1000);
  const longest = times.reduce((a, b) => Math.max(a, b), 0);
  expect(longest, 'the trace tells the times of tasks').toBeGreaterThan(0);
  return longest;
}
