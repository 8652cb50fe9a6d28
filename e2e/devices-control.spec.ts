/*
 * Operates devices the way a person does, by tap, mouse drag, finger and button, and checks both
 * the picture on screen and the exact writes that reach the cloud. The usual path is openHome,
 * which signs in and loads the devices tab, then openControl, which opens the modal of one device
 * and hands it back. Where a test wants an exact list of writes, it clears the log after loading
 * and before acting. A write that must not happen cannot be awaited, so such tests let some time
 * pass before they read the log.
 */
import { Locator, Page } from '@playwright/test';
import { device } from './both-builds.ts';
import { expect, storeSignIn, test } from './support/app.ts';
import { answerAlert } from './support/dialogs.ts';
import { arriveAt, outlast } from './support/pages.ts';

async function openHome(page: Page): Promise<void> {
  await storeSignIn(page);
  await page.goto('/landing-tabs/devices');
}

/**
 * Needs a page that shows the card of the device. It returns once the name is visible in the
 * modal, which can be before the opening animation has ended; callers that measure positions
 * therefore hover over the slider first, since a hover waits for a stable element.
 */
async function openControl(page: Page, name: string): Promise<Locator> {
  await device(page, name)
    .getByRole('button', { name: `${name}, details` })
    .click();
  const modal = page.locator('ion-modal.device-modal');
  await expect(modal.getByText(name, { exact: true })).toBeVisible();
  return modal;
}

/**
 * A pair rather than an object, so that it can be spread into tap(x, y). A box at 10, 20 that is
 * 40 wide and 60 high gives 30, 50.
 */
const middleOf = (box: { x: number; y: number; width: number; height: number }): [number, number] => [
  box.x + box.width / 2,
  box.y + box.height / 2,
];

test('a tap on a card switches the device at once, here and in a second browser', async ({
  page,
  cloud,
  browser,
  baseURL,
}) => {
  const lamp = await cloud.named('IotSwitch', 'Counter Lights');
  // The lamp is off but remembers a level. The card can therefore say "On, 40%" after a tap
  // although the app sends nothing but the power.
  await cloud.change('IotSwitch', lamp.id, { brightness: 40 });
  await openHome(page);
  // A page made by the browser itself gets a context of its own, so it needs its own sign-in and
  // has to be closed by the test.
  const other = await browser.newPage({ baseURL });
  await openHome(other);
  // Waits until the second browser has loaded the old state; otherwise "On" could come from its
  // first load instead of from a live update.
  await expect(device(other, 'Counter Lights')).toContainText('Off');

  await cloud.forget();
  // With the answer held back for 1.5 seconds, a card that says "On" two frames after the tap
  // cannot have waited for the cloud.
  await cloud.fail({ method: 'PUT', path: '/api/IotSwitches', delayMs: 1500 });
  // The card is read in the frame after the tap.
  const status = await device(page, 'Counter Lights').evaluate(async (element) => {
    // The click happens inside the page because a round trip between test and browser could take
    // longer than the frames that are being measured.
    element.querySelector<HTMLElement>('.label')!.click();
    // A frame callback runs before its frame is painted. The second one, requested from within the
    // first, runs after the first frame had its chance to be drawn.
    await new Promise((drawn) => requestAnimationFrame(() => requestAnimationFrame(drawn)));
    return element.querySelector('.status')!.textContent;
  });
  expect(status).toBe('On, 40%');
  await expect(device(other, 'Counter Lights')).toContainText('On, 40%');
  expect((await cloud.writes()).map(({ method, path, body }) => ({ method, path, body }))).toEqual([
    { method: 'PUT', path: `/api/IotSwitches/${lamp.id}`, body: { power: 'ON' } },
  ]);
  await other.close();
});

test('the dim bar saves once, after the finger has left it', async ({ page, cloud }) => {
  const lamp = await cloud.named('IotSwitch', 'Counter Lights');
  await openHome(page);
  const modal = await openControl(page, 'Counter Lights');
  await cloud.forget();

  await modal.getByRole('slider').hover(); // waits until the modal stands still
  const bar = (await modal.getByRole('slider').boundingBox())!;
  const x = bar.x + bar.width / 2;
  await page.mouse.move(x, bar.y + bar.height * 0.9);
  await page.mouse.down();
  await page.mouse.move(x, bar.y + bar.height * 0.5, { steps: 5 });
  // Levels count from the bottom of the bar. A point a quarter of the height below the top leaves
  // 1 - 0.25 = 0.75 beneath it, hence the 75% in the bubble.
  await page.mouse.move(x, bar.y + bar.height * 0.25, { steps: 5 });
  await expect(modal.locator('.bubble')).toHaveText('75%');
  // The button is still held down here. A save that was merely delayed would show up within this
  // pause.
  await outlast(page, 300);
  expect(await cloud.writes()).toEqual([]);

  await page.mouse.up();
  // Closing right after the release checks that the pending save is not lost together with the
  // modal.
  await modal.getByRole('button', { name: 'Close' }).click();
  await expect(device(page, 'Counter Lights')).toContainText('On, 75%');
  // One entry for the whole drag, without the 10% and 50% passed on the way. It carries the power
  // too, as the lamp was off before.
  await expect
    .poll(async () => (await cloud.writes()).map(({ path, body }) => ({ path, body })))
    .toEqual([{ path: `/api/IotSwitches/${lamp.id}`, body: { brightness: 75, power: 'ON' } }]);
});

test.describe('on a touch screen', () => {
  test.use({ hasTouch: true });

  test('a finger sets the speed of a fan, and lets go once', async ({ page, cloud }) => {
    await cloud.change('IotSwitch', (await cloud.named('IotSwitch', 'Ceiling Fan')).id, { power: 'OFF' });
    await openHome(page);
    const modal = await openControl(page, 'Ceiling Fan');
    await modal.getByRole('slider').hover(); // waits until the modal stands still
    const bar = (await modal.getByRole('slider').boundingBox())!;
    await cloud.forget();

    // Playwright's touchscreen can only tap, so a finger that moves has to be sent through the
    // DevTools protocol, which ties this test to Chromium.
    const screen = await page.context().newCDPSession(page);
    // Heights are shares of the bar measured from its bottom: 0.7 becomes 1 - 0.7 = 0.3 of the way
    // down from the top. Without a height the list of points is empty, as the end of a touch
    // requires.
    const touch = (type: 'touchStart' | 'touchMove' | 'touchEnd', ...heights: number[]) =>
      screen.send('Input.dispatchTouchEvent', {
        type,
        touchPoints: heights.map((height) => ({ x: bar.x + bar.width / 2, y: bar.y + bar.height * (1 - height) })),
      });
    await touch('touchStart', 0.1);
    for (const height of [0.2, 0.3, 0.5, 0.7]) await touch('touchMove', height);
    // The finger rests at 70%, yet the save below says 75: a fan takes named speeds, and 75 is
    // what High stands for.
    await expect(modal.locator('.bubble')).toHaveText('High');
    await outlast(page, 300);
    expect(await cloud.writes()).toEqual([]);
    await touch('touchEnd');
    await expect(modal.getByRole('tab', { name: 'On' })).toHaveAttribute('aria-selected', 'true');
    await expect.poll(cloud.writes).not.toEqual([]);
    await outlast(page, 1500); // behind the first save a second one waits for a second
    expect((await cloud.writes()).map(({ body }) => body)).toEqual([{ brightness: 75, power: 'ON' }]);
  });

  test('what moves no level changes nothing: a touch beside a bar, and a scroll that begins on a control', async ({
    page,
    cloud,
  }) => {
    const screen = await page.context().newCDPSession(page);
    // Puts a finger down, draws it 80 pixels downwards in two moves and lifts it. From y = 100 it
    // passes 140 and ends at 180.
    const scrollFrom = async (x: number, y: number) => {
      for (const [type, distance] of [
        ['touchStart', 0] as const,
        ['touchMove', 40] as const,
        ['touchMove', 80] as const,
      ])
        await screen.send('Input.dispatchTouchEvent', { type, touchPoints: [{ x, y: y + distance }] });
      await screen.send('Input.dispatchTouchEvent', { type: 'touchEnd', touchPoints: [] });
    };
    const fan = await cloud.named('IotSwitch', 'Ceiling Fan');
    const lamp = await cloud.named('IotSwitch', 'Floor Lamp');
    await cloud.change('IotSwitch', fan.id, { power: 'OFF' });
    // A level of 5 beneath a minimum of 20 is deliberate. A control that pulled its value into
    // range on a mere touch would give itself away by a write.
    await cloud.change('IotSwitch', lamp.id, { power: 'ON', brightness: 5, minLevel: 20 });
    await openHome(page);
    for (const name of ['Counter Lights', 'Ceiling Fan']) {
      const modal = await openControl(page, name);
      await modal.getByRole('slider').hover(); // waits until the modal stands still
      const bar = (await modal.getByRole('slider').boundingBox())!;
      const power = (await modal.locator('ion-segment').boundingBox())!;
      await cloud.forget();
      // Two near misses, one to the left of the bar and one just above its upper edge. The two
      // scrolls after them begin beside the bar and on the left half of the power switch.
      await page.touchscreen.tap(bar.x - 40, bar.y + 60);
      await page.touchscreen.tap(bar.x + bar.width / 2, bar.y - 6);
      await scrollFrom(bar.x - 40, bar.y + 60);
      await scrollFrom(power.x + power.width / 4, power.y + power.height / 2);
      await modal.getByRole('button', { name: 'Close' }).click();
      // The next round opens another modal of the same class, so this one has to be gone first.
      await expect(modal).toHaveCount(0);
      await outlast(page, 300);
      // The name of the device goes along as the message, to tell which round of the loop failed.
      expect(await cloud.writes(), name).toEqual([]);
    }

    await cloud.change('IotSwitch', fan.id, { power: 'ON', brightness: 25 });
    await page.goto(`/room-details/${fan.residentialRoomId}`);
    // Pages that were left can stay hidden in the document, so only visible controls count. Two
    // are expected, which the next line makes sure of before the loop takes its snapshot of them.
    const levels = page.locator('app-brightness-controls .texts, app-fan-speed-controls').filter({ visible: true });
    await expect(levels).toHaveCount(2);
    await levels.last().hover(); // waits until the list stands still
    await cloud.forget();
    for (const level of await levels.all()) {
      const { x, y, width, height } = (await level.boundingBox())!;
      // Starts near the right end of each control, within its area, so the control itself receives
      // the beginning of the scroll.
      await scrollFrom(x + width * 0.9, y + height / 2);
    }
    await page.touchscreen.tap(...middleOf((await levels.first().boundingBox())!));
    await outlast(page, 1000); // a fan's speed is sent half a second after the last choice
    expect(await cloud.writes()).toEqual([]);
  });
});

test('an open control follows a device that goes offline and comes back', async ({ page, cloud }) => {
  const outlet = await cloud.named('IotSwitch', 'Coffee Maker');
  await openHome(page);
  const modal = await openControl(page, 'Coffee Maker');
  const power = modal.getByRole('button', { name: 'Power' });
  await expect(power).toBeEnabled();

  await cloud.change('IotSwitch', outlet.id, { connected: false });
  await expect(modal.getByText('Device Offline')).toBeVisible();
  await expect(modal.getByText('OFFLINE', { exact: true })).toBeVisible();
  await expect(power).toBeDisabled();
  await expect(device(page, 'Coffee Maker')).toContainText('Offline');

  await cloud.change('IotSwitch', outlet.id, { connected: true });
  // Waits for the label to return to OFF, the sign that the modal has taken in the reconnection,
  // before the button is used again.
  await expect(modal.getByText('OFF', { exact: true })).toBeVisible();
  await power.click();
  await expect(modal.getByText('ON', { exact: true })).toBeVisible();
  await expect(device(page, 'Coffee Maker')).toContainText('On');
});

test.describe('an answer that comes too late', () => {
  test.use({ expectedErrors: /Timeout|AppErrorHandler/ });

  test('leaves the device as the cloud has it', async ({ page, cloud }) => {
    await openHome(page);
    await expect(device(page, 'Reading Light')).toContainText('Off');
    await cloud.fail({ method: 'PUT', path: '/api/IotSwitches', status: 'withhold' });
    // The waiter is set up before the tap, since an event that fires before anybody listens is
    // lost.
    const givenUp = page.waitForEvent('requestfailed');
    await device(page, 'Reading Light').locator('.label').click();
    await givenUp;
    await outlast(page, 1000); // in which the app asks the cloud
    // Read only after the pause: a card that had gone back to Off when the request was given up,
    // and stayed there, would fail here. The absent alert shows that the person is not bothered
    // with it.
    await expect(device(page, 'Reading Light')).toContainText('On');
    await expect(page.locator('ion-alert')).toHaveCount(0);
  });
});

test('a running fan is left alone until somebody picks a speed', async ({ page, cloud }) => {
  await storeSignIn(page);
  await page.goto('/devices-on');
  const fan = page.locator('app-device-row', { hasText: 'Ceiling Fan' });
  await expect(fan).toBeVisible();
  const sent = async () =>
    (await cloud.writes()).filter(({ path }) => path.includes('IotSwitches')).map(({ body }) => body);
  // The row fills its speed control with the level of the fan. Time passes so that a save
  // triggered by this would be noticed.
  await outlast(page, 1000);
  expect(await sent()).toEqual([]);
  await fan.locator('ion-segment-button', { hasText: 'High' }).click();
  // The fan is already running, so the speed goes out without the power that the save from a
  // stopped fan carries.
  await expect.poll(sent).toEqual([{ brightness: 75 }]);
});

test('Home and Away stay as they are until what they do is set up', async ({ page, cloud }) => {
  await openHome(page);
  await expect(device(page, 'Floor Lamp')).toBeVisible();
  // Requests of the loading page must have ended before the log is cleared, or a late one could be
  // taken for a result of the tap.
  await page.waitForLoadState('networkidle');
  await cloud.forget();
  const part = (name: string) => page.locator('app-home-away ion-segment-button', { hasText: name });

  await part('Away').click();
  await answerAlert(page, 'Setup Home & Away', 'Cancel');
  // The tap alone may move the mark to Away; after Cancel it has to be back on Home, with nothing
  // sent.
  await expect(part('Home')).toHaveClass(/segment-button-checked/);
  expect(await cloud.writes()).toEqual([]);

  await part('Away').click();
  await answerAlert(page, 'Setup Home & Away', 'Ok');
  await page.waitForURL('**/residence-settings/home-away/settings/1');
});

test('everything that is on can be switched off at once', async ({ page, cloud }) => {
  await openHome(page);
  await page.getByRole('button', { name: 'Devices On' }).click();
  await arriveAt(page, '**/devices-on');
  const list = page.locator('app-devices-on');
  // count() reads at once and does not wait, so the rows must be there before it is called.
  await expect(list.locator('app-device-row')).not.toHaveCount(0);
  const count = await list.locator('app-device-row').count();
  await cloud.forget();
  await list.getByRole('button', { name: 'Turn All Off' }).click();
  await expect(list.getByText("It's dark in here")).toBeVisible();
  await expect(list.getByText('Looks like everything is off.')).toBeVisible();
  await expect.poll(cloud.writes).toHaveLength(count);
  const writes = await cloud.writes();
  expect(writes.map(({ body }) => body)).toEqual(Array(count).fill({ power: 'OFF' }));
  // Distinct paths show that each device got its own write. Three writes to only two devices would
  // have the right length and bodies, but give a set of 2.
  expect(new Set(writes.map(({ path }) => path)).size).toBe(count);
});

test.describe('while the cloud fails', () => {
  test.use({ expectedErrors: /503/ });

  test('a home that could not be loaded is not taken for an empty one', async ({ page, cloud }) => {
    // Loading the residence fails five times and then works, so the last expectation, reached
    // without any click, shows that the app keeps trying by itself.
    await cloud.fail({ path: '/api/Residences/', method: 'GET', status: 503, times: 5 });
    await openHome(page);
    await expect(page.locator('app-landing-tab-devices app-load-failure')).toBeVisible();
    // The button to add a device would suggest that the home has none, which nobody can know while
    // loading fails.
    await expect(page.getByRole('button', { name: 'Add a Device' })).toHaveCount(0);
    await expect(device(page, 'Floor Lamp')).toBeVisible();
  });
});
