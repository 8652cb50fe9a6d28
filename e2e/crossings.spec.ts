/*
 * Lets two signed-in pages switch the same things at nearly the same moment, while the first of
 * them is also loading its data anew with slow replies. Each round ends with a wait, after which
 * both pages and the cloud's record have to agree. The rounds go from a lamp over a room and a
 * dragged slider to a schedule, and each builds on the state the last one left.
 */
import type { Page } from '@playwright/test';
import { device, tellApp } from './both-builds.ts';
import { expect, storeSignIn, test } from './support/app.ts';

async function open(page: Page, address: string): Promise<void> {
  await storeSignIn(page);
  await page.goto(address);
}

test('what two people switch at once, while a page loads anew, ends the same for both and in the cloud', async ({
  page,
  cloud,
  browser,
  baseURL,
}) => {
  // A page made by the browser has a context and storage of its own, hence its separate sign-in.
  const other = await browser.newPage({ baseURL });
  await open(page, '/landing-tabs/devices');
  await open(other, '/landing-tabs/devices');
  const pages = [page, other];
  const lamp = await cloud.named('IotSwitch', 'Counter Lights');
  for (const each of pages) await expect(device(each, 'Counter Lights')).toBeVisible();
  // Both pages must be listening before anything is switched, or one could miss the other's
  // change.
  await cloud.untilSubscribed(`IotSwitch/${lamp.id}`, 2);

  /** Slow replies to a load that has just begun. */
  const loadAnew = async () => {
    await cloud.fail({ method: 'GET', path: '/api/Residences', delayMs: 700, times: 4 });
    await tellApp(page, 'pause', 1200, 'resume');
  };
  // Keeps only the part before the comma: 'On, 75%' counts as 'On'.
  const shown = (name: string) =>
    Promise.all(pages.map(async (each) => (await device(each, name).locator('.status').innerText()).split(',')[0]));
  const agree = async (name: string) => {
    await page.waitForTimeout(4000);
    const power = (await cloud.named('IotSwitch', name)).power === 'ON' ? 'On' : 'Off';
    expect(await shown(name)).toEqual([power, power]);
  };
  const tap = (each: Page, name: string, times: number) =>
    device(each, name)
      .locator('.label')
      .evaluate((label, count) => {
        // Three taps fall at 0, 80 and 160 ms. `evaluate` returns once they are scheduled, not
        // once they are done.
        for (let i = 0; i < count; i++) setTimeout(() => (label as HTMLElement).click(), i * 80);
      }, times);

  await loadAnew();
  await Promise.all([tap(other, 'Counter Lights', 1), tap(page, 'Counter Lights', 3)]);
  await agree('Counter Lights');

  await loadAnew();
  const room = (each: Page) => each.getByRole('switch', { name: 'Living Room, power' });
  await Promise.all([room(page).click(), tap(other, 'Floor Lamp', 1)]);
  await agree('Floor Lamp');

  await device(page, 'Counter Lights').getByRole('button', { name: 'Counter Lights, details' }).click();
  const slider = page.locator('ion-modal.device-modal').getByRole('slider');
  await slider.hover();
  const bar = (await slider.boundingBox())!;
  await page.mouse.move(bar.x + bar.width / 2, bar.y + bar.height * 0.9);
  // Begun with the pointer already in place, so that the drag falls into the slow load.
  await loadAnew();
  await page.mouse.down();
  await page.mouse.move(bar.x + bar.width / 2, bar.y + bar.height * 0.5, { steps: 5 });
  await tap(other, 'Counter Lights', 1);
  // A quarter of the way down from the top means 75 %, the value expected everywhere below.
  await page.mouse.move(bar.x + bar.width / 2, bar.y + bar.height * 0.25, { steps: 5 });
  await page.mouse.up();
  await page.waitForTimeout(4000);
  const text = (each: Page) => device(each, 'Counter Lights').locator('.status').innerText();
  expect([await text(page), await text(other)]).toEqual(['On, 75%', 'On, 75%']);
  expect(await cloud.named('IotSwitch', 'Counter Lights')).toMatchObject({ power: 'ON', brightness: 75 });

  for (const each of pages) await each.goto('/landing-tabs/schedules');
  const toggles = pages.map((each) => each.locator('app-landing-tab-schedules').getByRole('switch').first());
  await expect(toggles[0]).toBeVisible();
  await expect(toggles[1]).toBeVisible();
  const [{ id }] = await cloud.records('ResidentialSchedule');
  await cloud.untilSubscribed(`ResidentialSchedule/${id}`, 2);
  await loadAnew();
  await Promise.all(toggles.map((toggle) => toggle.click()));
  await page.waitForTimeout(300);
  // The first page switches a second time, shortly after both have switched at once.
  await toggles[0].click();
  await page.waitForTimeout(4000);
  const states = await Promise.all(toggles.map((toggle) => toggle.isChecked()));
  const named = await toggles[0].getAttribute('aria-label');
  const stored = (await cloud.records('ResidentialSchedule')).find(({ name }) => named?.includes(name))!;
  // A schedule stores `disabled`, so a switch that is on stands for false.
  expect(states).toEqual([!stored.disabled, !stored.disabled]);
});
