/*
 * Tests the socket that keeps the app in step with the cloud: single changes, floods of them, lost
 * connections and a cloud that answers with errors. Frames sent by the app are turned into sorted
 * lines, one list for each open connection, so they can be compared whatever order they were sent
 * in. Most tests first call subscribedHome, which waits until the home is fully subscribed and
 * returns those lines as a baseline. Changes made before that point could pass unheard.
 */
import { WebSocket } from '@playwright/test';
import { device, openHome, tellApp } from './both-builds.ts';
import { expect, storeSignIn, test } from './support/app.ts';
import { CloudControls } from './support/cloud-controls.ts';
import { chooseHomeInMenu } from './support/homes.ts';
import { longestTaskDuring, openLargeHome, pick, shownStates, stir, storedStates } from './support/storm.ts';

/** What each connection has said about records, such as "subscribe IotSwitch/12". */
const framesOf = async (cloud: CloudControls): Promise<string[][]> =>
  (await cloud.sockets()).map(({ frames }: { frames: any[] }) =>
    frames
      .filter(({ subscription }) => subscription)
      .map(({ type, subscription }) => `${type} ${subscription.modelName}/${subscription.modelId}`)
      .sort(),
  );

/** Shows the demo home and gives what its only connection has said once it hears of every device and room. */
async function subscribedHome(cloud: CloudControls): Promise<string[]> {
  const shown = ['subscribe Residence/1'];
  for (const model of ['IotSwitch', 'ResidentialRoom']) {
    const records = (await cloud.records(model)).filter(({ residenceId }) => residenceId === 1);
    shown.push(...records.map(({ id }) => `subscribe ${model}/${id}`));
  }
  // The outer list has one entry, so a second connection fails the check. Within it,
  // arrayContaining allows subscriptions to other records too.
  await expect.poll(() => framesOf(cloud)).toEqual([expect.arrayContaining(shown)]);
  const [frames] = await framesOf(cloud);
  // A set drops repeats, so the lists differ in length if 'subscribe IotSwitch/12' was sent twice.
  expect(frames).toEqual([...new Set(frames)]);
  return frames;
}

test('a change made elsewhere shows at once', async ({ page, cloud }) => {
  const { id: authorization } = await storeSignIn(page);
  await page.goto('/');
  const lamp = await cloud.named('IotSwitch', 'Reading Light');
  await expect(device(page, lamp.name)).toContainText('Off');
  await subscribedHome(cloud);
  // Sent as a plain request with the signed-in person's authorization, so the page's own code
  // knows nothing of it and can learn of it only from the cloud.
  await page.request.put(`/api/IotSwitches/${lamp.id}`, { data: { power: 'ON' }, headers: { authorization } });
  await expect(device(page, lamp.name)).toContainText('On');
});

test('two pages that show a record ask for it once, and the last one to go lets go of it', async ({ page, cloud }) => {
  await page.setViewportSize({ width: 1200, height: 800 });
  await openHome(page);
  await subscribedHome(cloud);
  const lamp = await cloud.named('IotSwitch', 'Floor Lamp');
  // The model name and slash are part of the match, so the lines of IotSwitch/112 aren't taken for
  // those of IotSwitch/12.
  const frames = async () => (await framesOf(cloud)).flat().filter((frame) => frame.endsWith(`IotSwitch/${lamp.id}`));
  const [subscribe, unsubscribe] = ['subscribe', 'unsubscribe'].map((type) => `${type} IotSwitch/${lamp.id}`);

  await page.getByRole('button', { name: 'Living Room' }).click();
  await expect(page.locator('app-room-details')).toContainText('Floor Lamp');
  await page.locator('app-room-details').getByRole('button', { name: 'Close' }).click();
  await expect(page.locator('app-room-details')).toHaveCount(0);
  // The room page is gone but the tab still shows the lamp. This change arrives only if closing
  // the room page left the subscription in place.
  await cloud.change('IotSwitch', lamp.id, { power: 'OFF' });
  await expect(device(page, lamp.name)).toContainText('Off');
  expect(await frames()).toEqual([subscribe]);

  await chooseHomeInMenu(page, 'Maple Street', 'Lake Cabin');
  // The lines are sorted, so subscribe comes first by spelling; the check counts one of each and
  // doesn't prove their order in time.
  await expect.poll(frames).toEqual([subscribe, unsubscribe]);
});

test('1,000 changes a second for ten seconds end in the right state and never block the page', async ({
  page,
  cloud,
}) => {
  const ids = await openLargeHome(page, cloud);
  const longestTask = await longestTaskDuring(page, () => stir(cloud, ids, 10, 1000));
  // Read once the storm is over, so it holds the final states. The page is then polled until it
  // has caught up.
  const expected = await storedStates(cloud);
  await expect.poll(() => shownStates(page)).toEqual(expected);
  // The bench holds the built app to 50 ms. The development build also checks all views twice a second.
  expect(longestTask).toBeLessThan(100);
});

test.describe('a connection that is lost', () => {
  test.use({ expectedErrors: /ERR_|WebSocket|Failed to load|HardbSocketConnection|could not load the/ });

  test('comes back with the cloud, asks once for each record and misses nothing', async ({ page, cloud }) => {
    await openHome(page);
    const frames = await subscribedHome(cloud);
    const lamp = await cloud.named('IotSwitch', 'Reading Light');
    // The wait starts before the cut, or the message could be logged before anyone looks for it.
    const isNoticed = page.waitForEvent('console', (message) =>
      /onCoarseConnectionChange.*hcs\W+false/.test(message.text()),
    );
    await cloud.reachable(false);
    // No socket is there to carry this change, so the lamp can show On only if the app catches up
    // after it reconnects.
    await cloud.change('IotSwitch', lamp.id, { power: 'ON' });
    await isNoticed;
    expect(await cloud.sockets()).toEqual([]);
    await cloud.reachable(true);
    await expect(device(page, lamp.name)).toContainText('On');
    // The new connection must repeat the baseline exactly: the same records, once each, and no
    // unsubscribe.
    await expect.poll(() => framesOf(cloud)).toEqual([frames]);
    await cloud.change('IotSwitch', lamp.id, { power: 'OFF' });
    await expect(device(page, lamp.name)).toContainText('Off');
  });

  test('20 times leaves one socket, one subscription a record and the home as the cloud has it', async ({
    page,
    cloud,
  }) => {
    const sockets: WebSocket[] = [];
    // Attached before the home opens, so the first socket is counted as well.
    page.on('websocket', (socket) => sockets.push(socket));
    await openHome(page);
    const frames = await subscribedHome(cloud);
    const ofHome = async (model: string) => (await cloud.records(model)).filter(({ residenceId }) => residenceId === 1);
    const [devices, rooms] = [await ofHome('IotSwitch'), await ofHome('ResidentialRoom')];
    let changes = 0;
    const changeHome = () =>
      Promise.all([
        cloud.change('IotSwitch', pick(devices).id, { name: `Device no. ${++changes}.` }),
        cloud.change('ResidentialRoom', pick(rooms).id, { name: `Room no. ${changes}.` }),
        cloud.change('Residence', 1, { name: `Home no. ${changes}.` }),
      ]);

    // Squaring favours short waits: a random 0.5 gives 125 ms, while the longest stay just below
    // 500 ms.
    for (let cut = 0; cut < 20; cut++) {
      // The cut falls into the sign-in of the socket, its subscriptions, the loads that catch up, or the quiet after.
      await page.waitForTimeout(Math.random() ** 2 * 500);
      // This change races with the cut and may or may not be delivered. The one after it surely
      // falls into the outage.
      await Promise.all([changeHome(), cloud.reachable(false)]);
      await changeHome();
      await cloud.reachable(true);
      // After the last cut the app gets no resume and has to find its way back alone.
      if (cut === 19) break;
      // Left alone, the app looks after its socket every ten seconds, and most cuts would meet none.
      await expect(async () => {
        await tellApp(page, 'resume');
        // Looking every 5 ms spots the new socket early, so the next cut can still hit its
        // sign-in. If none appears in time, toPass sends resume again.
        await expect.poll(() => cloud.sockets(), { intervals: [5], timeout: 10_000 }).not.toEqual([]);
      }).toPass();
    }

    await expect.poll(() => framesOf(cloud)).toEqual([frames]);
    const home = page.locator('app-landing-tab-devices');
    const names = async () => [...(await ofHome('IotSwitch')), ...(await ofHome('ResidentialRoom'))];
    for (const { name } of await names()) await expect(home).toContainText(name);
    await expect(home).toContainText(`Home no. ${changes}.`);
    // The first socket and one for each of the 20 cuts make at least 21; failed attempts may add
    // more. Just one of them may still be open.
    expect(sockets.length).toBeGreaterThan(20);
    expect(sockets.filter((socket) => !socket.isClosed())).toHaveLength(1);
    // A last change shows that the remaining socket still delivers and isn't merely open.
    await changeHome();
    await expect(home).toContainText(`Device no. ${changes}.`);
  });
});

test.describe('a cloud that does not answer', () => {
  test.use({ expectedErrors: /503.*apiversion/ });

  test('is told on the tabs after 20 seconds and not before, until it answers again', async ({ page }) => {
    await openHome(page);
    const notice = page.getByText('Lost Connection to Harlund Cloud Services');
    // Set up before the route, so the very first 503 is caught; the 20 seconds are counted from
    // the start of its request.
    const firstFailure = page.waitForResponse((reply) => reply.status() === 503);
    await page.route('**/apiversion', (route) => route.fulfill({ status: 503 }));
    const since = (await firstFailure).request().timing().startTime;
    // The long timeout leaves room for the 20 seconds to pass. The check after it sets the lower
    // limit, with 100 ms of slack.
    await expect(notice).toBeVisible({ timeout: 60_000 });
    // The app reads its clock a moment before the request starts.
    expect(Date.now() - since).toBeGreaterThan(19_900);
    // From here on requests reach the cloud again, and the notice must go away without any action
    // by the user.
    await page.unroute('**/apiversion');
    await expect(notice).toBeHidden();
  });
});
