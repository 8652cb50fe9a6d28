/*
 * Registers journeys that have to pass in a browser and on a phone: a switch whose answer is late,
 * a room order saved under load, and a return after a pause. The helpers above them open the
 * signed-in home, sign out and imitate the events of a phone. Inside a journey the test acts on
 * the page, while the cloud fixture holds, alters or reads the records behind it, so that what is
 * shown and what is stored can be compared. Waits for a live subscription come before steps that
 * depend on the socket.
 */
import { Page, Route } from '@playwright/test';
import { addPerson, expect, skipWelcome, storeSignIn, submitLogin, test } from './support/app.ts';
import { answerAlert } from './support/dialogs.ts';
import { drag } from './support/drag.ts';
import { arriveAt, openMenu, outlast } from './support/pages.ts';

/**
 * Playwright compares hasText as a part of the text and ignores case, so a name has to occur in
 * one card alone. Otherwise an action on the locator fails for matching several.
 */
export const device = (page: Page, name: string) => page.locator('app-iot-device-card', { hasText: name });

/**
 * Both preparations precede the first navigation, so the app starts with them in place. The
 * visible lamp card then shows that the home's devices have arrived.
 */
export async function openHome(page: Page): Promise<void> {
  await skipWelcome(page);
  await storeSignIn(page);
  await page.goto('/');
  await expect(device(page, 'Floor Lamp')).toBeVisible();
}

/**
 * The address alone is not enough: a remaining ion-loading overlay would catch the taps that a
 * caller makes next on the login form.
 */
export async function signOut(page: Page): Promise<void> {
  await openMenu(page);
  await page.getByRole('button', { name: 'Logout' }).click();
  await arriveAt(page, '**/login');
  await expect(page.locator('ion-loading')).toHaveCount(0);
}

/** Tells the app of pauses and returns, with the given ms between them. */
export const tellApp = (page: Page, ...steps: ('pause' | 'resume' | number)[]) =>
  page.evaluate(async (all) => {
    // The steps run in one evaluate call, so no round trip to the test lengthens a gap. The wait
    // spins and holds the page's thread: with 'pause', 200, 'resume', no timer of the app can fire
    // before the resume has been dispatched.
    for (const step of all) {
      if (typeof step === 'string') document.dispatchEvent(new Event(step));
      // A timer may come much too late on a busy machine.
      else for (const end = Date.now() + step; Date.now() < end;);
    }
  }, steps);

/** What has to hold in a browser and on a phone alike. The file of each build calls this. */
export function journeysOfBothBuilds(): void {
  test.describe('a switch whose answer is late', () => {
    test('shows at once and stays; after five seconds it is given up, and the app goes on', async ({ page, cloud }) => {
      await openHome(page);
      // The home is loaded once more when the socket is there, and that would show the cloud's state again.
      await cloud.untilSubscribed(`IotSwitch/${(await cloud.named('IotSwitch', 'Reading Light')).id}`);
      await page.waitForLoadState('networkidle');
      const lamp = device(page, 'Reading Light');
      // Typed by the two methods it needs, so it serves both for the request of a reply and for a
      // failed request.
      const isWrite = (request: { method(): string; url(): string }) =>
        request.method() === 'PUT' && request.url().includes('/api/IotSwitches');
      // Held before the cloud has it, so that no live notice can switch the card.
      const held = new Promise<Route>((resolve) => void page.route('**/api/IotSwitches/*', resolve, { times: 1 }));
      // Set up before the tap, since a reply that came earlier would be missed.
      const answered = page.waitForResponse((reply) => isWrite(reply.request()));
      // The three seconds count from the moment the request is caught and stay below the
      // five-second limit, so this write still succeeds.
      const isLate = held.then(() => page.waitForTimeout(3000));
      await lamp.locator('.label').click();
      await expect(lamp).toContainText('On');
      // The card says On while the cloud still has OFF, which proves that the page did not wait
      // for the answer.
      expect(await cloud.named('IotSwitch', 'Reading Light')).toMatchObject({ power: 'OFF' });
      await isLate;
      await (await held).continue();
      await answered;
      await expect(lamp).toContainText('On');

      // No answer comes at all now, so the request can end only by the page giving it up.
      await cloud.fail({ method: 'PUT', path: '/api/IotSwitches', status: 'hang' });
      const failed = page.waitForEvent('requestfailed', isWrite);
      const tappedAt = Date.now();
      await lamp.locator('.label').click();
      await failed;
      expect(Date.now() - tappedAt).toBeGreaterThanOrEqual(5000);
      await answerAlert(page, 'Error');
      // This tap would have switched the lamp off. After the failure the card is back at On, the
      // last state the cloud accepted.
      await expect(lamp).toContainText('On');
      await device(page, 'Floor Lamp').locator('.label').click();
      await expect.poll(() => cloud.named('IotSwitch', 'Floor Lamp')).toMatchObject({ power: 'OFF' });
    });
  });

  test('two quick drags end in one stored order, which follows the person and nobody else', async ({
    page,
    cloud,
    browser,
  }) => {
    await skipWelcome(page);
    const { userId } = await storeSignIn(page);
    const rows = page.locator('app-reorder-row');
    await page.goto('/');
    await page.locator('app-landing-tab-devices').getByRole('button', { name: 'Maple Street' }).click();
    await page.getByRole('button', { name: 'Maple Street, Residence Settings' }).click();
    await page.locator('app-residence-settings-dashboard').getByText('Rooms', { exact: true }).click();
    await expect(rows).toHaveText(['Living Room', 'Kitchen', 'Bedroom', 'Hallway']);
    await page.getByRole('button', { name: 'Reorder' }).click();
    // A slow save makes the second drag fall into the time in which the first order is still being
    // stored.
    await cloud.fail({ path: `/api/Person/${userId}/preferences`, method: 'POST', delayMs: 1000 });
    await drag(page, rows.nth(0), rows.nth(2));
    await expect(rows.nth(2)).toHaveText('Living Room');
    await drag(page, rows.nth(0), rows.nth(3));
    // From Living Room, Kitchen, Bedroom, Hallway the first drag gives Kitchen, Bedroom, Living
    // Room, Hallway. The second takes Kitchen to the end.
    const order = ['Bedroom', 'Living Room', 'Hallway', 'Kitchen'];
    await expect(rows).toHaveText(order);
    const own = async () => (await cloud.records('Preference')).filter(({ personId }) => personId === userId);
    const storedOrders = async () => (await own()).filter(({ name }) => name.includes('sorting$'));
    // The rooms are stored by number, 1 to 4 in their first order, so Bedroom, Living Room,
    // Hallway, Kitchen reads 3, 1, 4, 2. The array also has to have this length, so a second
    // record would fail here.
    await expect.poll(storedOrders).toMatchObject([{ value: '[3,1,4,2]' }]);

    const roomsOf = (shown: Page) => shown.locator('app-iot-room-card .header');
    // A page from browser.newPage has a context of its own and shares no storage with the first,
    // so the order must come from the cloud.
    const second = await browser.newPage();
    await openHome(second);
    await expect(roomsOf(second)).toContainText(order);
    await second.close();

    const guest = await addPerson(cloud, 'guest@harlund.test');
    // Relies on the person just added being the last record.
    const personId = (await cloud.records('Person')).at(-1).id;
    const [{ appId, name }] = await storedOrders();
    await cloud.change('ResidentialPermission', 900, { personId, residenceId: 1, access: 'admin', status: 'active' });
    // The guest's order uses the same appId and name as the first person's, so personId alone
    // tells the two apart. 4, 3, 2, 1 is the reverse of the rooms' first order.
    await cloud.change('Preference', 900, { personId, appId, name, value: '[4,3,2,1]' });
    const before = await own();
    await page.goBack();
    await page.goBack();
    await arriveAt(page, '**/landing-tabs/devices');
    await signOut(page);
    await submitLogin(page, guest);
    await expect(roomsOf(page)).toContainText(['Hallway', 'Bedroom', 'Kitchen', 'Living Room']);
    // The guest's choice of a home is the first write after the change of person.
    const homes = async () => (await cloud.records('Preference')).filter((each) => /lastSelected/.test(each.name));
    await expect.poll(homes).toMatchObject([{ personId: userId }, { personId }]);
    // Compares the first person's preferences with the copy taken before the guest signed in, so a
    // write under the wrong person would show.
    expect(await own()).toEqual(before);
  });

  test('a return after a pause loads the switches once, and after a very short pause not at all', async ({
    page,
    cloud,
  }) => {
    await openHome(page);
    const lamp = await cloud.named('IotSwitch', 'Reading Light');

    const loads = async () => (await cloud.requests()).filter(({ path }) => path.endsWith('/iotSwitches')).length;
    // Forgetting comes first, so loads() counts just what the step caused.
    const loadsAfter = async (step: () => Promise<unknown>) => {
      await cloud.forget();
      await step();
      await cloud.untilSubscribed(`IotSwitch/${lamp.id}`);
      await outlast(page, 1000); // in which a further load would follow
      return loads();
    };
    /** A connection that takes more than five seconds to return counts as lost, which costs a load more: try again. */
    const expectLoadsAfter = (step: () => Promise<unknown>, count: number) =>
      expect(async () => expect(await loadsAfter(step)).toBe(count)).toPass();
    // An empty step lets the loads of the opening pass before the counting starts.
    await loadsAfter(async () => undefined);

    const pauseForASecond = async () => {
      await tellApp(page, 'pause');
      await expect.poll(() => cloud.sockets()).toEqual([]);
      // Changed while no socket is open, so no notice can bring it: the card can say On only
      // through the load after the return.
      await cloud.change('IotSwitch', lamp.id, { power: 'ON' });
      await tellApp(page, 1000, 'resume');
      await expect(device(page, lamp.name)).toContainText('On');
    };
    await expectLoadsAfter(pauseForASecond, 1);
    await expectLoadsAfter(() => tellApp(page, 'pause', 200, 'resume'), 0);
    // A resume with no pause before it. The poll waits for the load to begin, as nothing else in
    // this step shows it.
    const resume = async () => {
      await tellApp(page, 'resume');
      await expect.poll(loads).toBeGreaterThan(0);
    };
    await expectLoadsAfter(resume, 1);
  });
}
