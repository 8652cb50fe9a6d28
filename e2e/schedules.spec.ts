/*
 * Drives the schedule pages in a browser against a cloud that the tests can read, alter and make
 * fail. Tests sign in first, mostly by a stored sign-in, then act through the wizard, the list or
 * the pages of one schedule, and compare what the page shows with the records the cloud holds. Ids
 * are looked up by name at run time, and records are often read before the act as the yardstick
 * for afterwards. Where timing matters, a reply is held back by a route and let go later, so that
 * a late answer meets a page that has moved on.
 */
import type { Page, Route } from '@playwright/test';
import { expectAccessible } from './support/accessibility.ts';
import { expect, signIn, storeSignIn, test } from './support/app.ts';
import type { CloudControls } from './support/cloud-controls.ts';
import { answerAlert, closeModal } from './support/dialogs.ts';
import { doubleTap } from './support/double-tap.ts';
import { drag } from './support/drag.ts';
import { visitOtherHome } from './support/homes.ts';
import { arriveAt, navigate, outlast } from './support/pages.ts';
import { pick } from './support/time-picker.ts';

const alert = (page: Page) => page.locator('ion-alert');
/**
 * The text is matched as a part and without regard to case, so a row's name must not occur in
 * another row. Otherwise a click or a text check on it fails for having two matches.
 */
const row = (page: Page, name: string) => page.locator('app-landing-tab-schedules .row', { hasText: name });
/**
 * Compared with an array, this checks the whole list: the number of rows, their names and their
 * order.
 */
const names = (page: Page) => page.locator('app-landing-tab-schedules .name');

/**
 * Keeps only which device is meant and what it is set to, so that toEqual does not trip over ids
 * and other fields of the record. The order is that of the cloud's records, and toEqual heeds it.
 */
async function actionsOf(cloud: CloudControls, scheduleId: number) {
  const actions = await cloud.records('ResidentialAction');
  return actions
    .filter((action) => action.residentialScheduleId === scheduleId)
    .map(({ targetModelId, targetValue }) => ({ targetModelId, targetValue }));
}

/** Of the next request there. Resolves once the cloud has carried it out, with what lets the answer go. */
function holdAnswer(page: Page, address: string): Promise<() => Promise<void>> {
  // Call this before the action that sends the request, and await its result only after that
  // action. Awaited earlier, it would wait for a request that nobody has sent. The inner function
  // is what the caller runs to let the page have its reply.
  return new Promise((resolve) => {
    const hold = async (route: Route) => {
      // The request really goes to the cloud here, so the record is already changed while the page
      // still waits.
      const response = await route.fetch();
      resolve(() => route.fulfill({ response }));
    };
    // With times set to 1, a second request to the same address passes untouched. Tests rely on
    // that to hold up one page while the next one loads normally.
    void page.route(address, hold, { times: 1 });
  });
}

test.describe('while the cloud fails once', () => {
  test.use({ expectedErrors: /residentialActions|ScheduleService/ });

  test('a new schedule starts at the time picked, and a save that broke off makes one schedule', async ({
    page,
    cloud,
  }) => {
    await signIn(page);
    await visitOtherHome(page, cloud);
    await page.locator('app-landing-tab-schedules').getByRole('button', { name: 'Add schedule' }).click();
    await arriveAt(page, '**/schedule-wizard/add-devices');
    await expect(page.locator('app-device-choice').getByText('Counter Lights')).toBeVisible();
    await expect(page.locator('app-device-choice').getByText('Deck Lights')).toHaveCount(0); // of the other home
    await page.getByRole('checkbox', { name: 'Floor Lamp' }).click();
    await page.getByRole('button', { name: 'Next' }).click();

    await page.locator('app-set-time-widget').getByRole('button').last().click();
    // 7:05 PM is picked because it shows both conversions: the hour must be stored as 12 + 7 = 19,
    // and the minute as 5 although it is shown as 05.
    await pick(page, 'Hour', '7');
    await pick(page, 'Minute', '05');
    await pick(page, 'Period', 'PM');
    await closeModal(page.locator('ion-modal'), 'Set');
    await expect(page.locator('app-set-time-widget')).toContainText('7:05 PM');
    // Without exact, T would also match Th, and the click would fail for having several matches.
    for (const day of ['M', 'T', 'W', 'Th', 'F']) await page.getByRole('button', { name: day, exact: true }).click();
    await expectAccessible(page, 'times');
    // Names are matched without regard to case by default, so exact is what tells this NEXT from
    // the Next of the device step.
    await page.getByRole('button', { name: 'NEXT', exact: true }).click();

    await page.getByLabel('Schedule Name').fill('Evening');
    await expectAccessible(page, 'name');
    // Only one request is refused: the first Finish breaks off, the second one gets through.
    await cloud.fail({ method: 'POST', path: '/api/ResidentialSchedules', status: 500, times: 1 });
    await page.getByRole('button', { name: 'Finish' }).click();
    await answerAlert(page, 'Save Error');
    await expect(page).toHaveURL(/set-name/);
    // Placed between the two attempts so that the writes counted below are those of the double tap
    // alone.
    await cloud.forget();
    // The second tap comes before the first save can have ended, so the page itself must keep it
    // from saving again.
    await doubleTap(page.getByRole('button', { name: 'Finish' }));
    await expect(alert(page)).toHaveText(['You have successfully created a schedule.']);
    expect((await cloud.writes()).filter(({ path }) => path.endsWith('/residentialActions'))).toHaveLength(1);

    await expect(row(page, 'Evening')).toContainText('7:05 PM');
    await expect(row(page, 'Evening')).toContainText('Weekdays | 1 Device');
    const made = (await cloud.records('ResidentialSchedule')).filter(({ name }) => name === 'Evening');
    // An array with exactly one element also rules out a second record left by the broken-off save
    // or by the double tap.
    expect(made).toEqual([expect.objectContaining({ hour: 19, minute: 5, endTime: null })]);
    const lamp = await cloud.named('IotSwitch', 'Floor Lamp');
    expect(await actionsOf(cloud, made[0].id)).toEqual([
      { targetModelId: lamp.id, targetValue: '{"power":"ON","brightness":100}' },
    ]);
  });
});

test.describe('on the day when the clocks change', () => {
  test.use({ timezoneId: 'America/New_York' });

  test('a new name leaves everything else of a schedule as it was', async ({ page, cloud }) => {
    const { id } = await cloud.named('ResidentialSchedule', 'Reading Hour');
    // On 14 March 2027 the clocks in New York jump from 2:00 to 3:00, so 2:30 does not exist that
    // day. Code that turned hour and minute into a time of today and back would store another
    // hour.
    await cloud.change('ResidentialSchedule', id, { hour: 2, minute: 30 });
    // Read after the change, so that the record to compare with already has 2:30.
    const before = await cloud.named('ResidentialSchedule', 'Reading Hour');
    const actions = await actionsOf(cloud, id);

    // The clock is set before the page loads, so the app sees this date from its first line on.
    // Noon at -04:00 lies after the jump.
    await page.clock.install({ time: new Date('2027-03-14T12:00:00-04:00') });
    await storeSignIn(page);
    await page.goto(`/schedules/schedule-settings/${id}`);
    await expect(page.getByLabel('Schedule Name')).toHaveValue('Reading Hour');
    await page.getByLabel('Schedule Name').fill('Late Reading');
    // No save button is pressed: filling the field and leaving the page must be enough to store
    // the name.
    await page.locator('app-schedule').getByRole('button', { name: 'Back' }).click();
    await expect(row(page, 'Late Reading')).toBeVisible();
    // The former record is spread first and its name replaced, so each other field must still have
    // its old value. It is polled because the list may show the name before the cloud has it.
    await expect
      .poll(() => cloud.records('ResidentialSchedule'))
      .toContainEqual(expect.objectContaining({ ...before, name: 'Late Reading' }));
    expect(await actionsOf(cloud, id)).toEqual(actions);
  });
});

test('schedules stay where they are dropped, also when the next drop comes early', async ({ page, cloud }) => {
  await storeSignIn(page);
  await page.goto('/landing-tabs/schedules');
  // Sorted by position, since the order in which the cloud lists its records need not be the order
  // on the page.
  const stored = async () =>
    (await cloud.records('ResidentialSchedule')).sort((a, b) => a.position - b.position).map(({ name }) => name);
  await expect(names(page)).toHaveText(['Morning Lights', 'Porch at Dusk', 'Reading Hour', 'Weekend Brunch']);

  await drag(page, row(page, 'Morning Lights'), row(page, 'Reading Hour'));
  // Dropped on the third row, Morning Lights takes the third place, and the two rows it passed
  // move up by one.
  const first = ['Porch at Dusk', 'Reading Hour', 'Morning Lights', 'Weekend Brunch'];
  await expect(names(page)).toHaveText(first);
  await expect.poll(stored).toEqual(first);

  // The first place of the next order is stored, but its reply comes only after one more drop.
  const { id } = await cloud.named('ResidentialSchedule', 'Reading Hour');
  // The next drop gives Reading Hour, Morning Lights, Weekend Brunch, Porch at Dusk. Reading Hour
  // comes first there, so its write is the one to hold.
  const held = holdAnswer(page, `**/api/ResidentialSchedules/${id}`);
  await drag(page, row(page, 'Porch at Dusk'), row(page, 'Weekend Brunch'));
  const answer = await held;
  await drag(page, row(page, 'Reading Hour'), row(page, 'Weekend Brunch'));
  // Reading Hour moves from the first place to the third, where Weekend Brunch was; Morning Lights
  // and Weekend Brunch move up, and Porch at Dusk stays last.
  const second = ['Morning Lights', 'Weekend Brunch', 'Reading Hour', 'Porch at Dusk'];
  // Checked while the reply is still held: the page must show the new order without waiting for
  // the cloud.
  await expect(names(page)).toHaveText(second);
  await answer();
  await expect.poll(stored).toEqual(second);
  await outlast(page, 1000); // in which the writing of the former order would go on
  // The poll above is content with the right order for one moment. Only this second look shows
  // that no late write of the former order has replaced it.
  await expect(names(page)).toHaveText(second);
  expect(await stored()).toEqual(second);
});

test('pages that were left while they loaded leave the next schedule alone', async ({ page, cloud }) => {
  const { id } = await cloud.named('ResidentialSchedule', 'Reading Hour');
  await storeSignIn(page);
  await page.goto(`/schedules/schedule-settings/${id}`);
  await expect(page.getByLabel('Schedule Name')).toHaveValue('Reading Hour');
  const saved = holdAnswer(page, `**/api/ResidentialSchedules/${id}`);
  await page.getByLabel('Schedule Name').fill('Late Reading');
  await page.locator('app-schedule .times').click();
  await arriveAt(page, '**/set-times/**'); // waits for the save
  // Leaves the set-times page while the reply to the save is still held, so that its continuation
  // falls into the life of a later page.
  await navigate(page, '/landing-tabs/schedules');

  const add = async () => {
    await arriveAt(page, '**/landing-tabs/schedules');
    await page.locator('app-landing-tab-schedules').getByRole('button', { name: 'Add schedule' }).click();
    await arriveAt(page, '**/schedule-wizard/add-devices');
  };
  // Holds the rooms for the first visit to the wizard only. That visit is cancelled, and the
  // second one loads its own rooms and can be used.
  const loaded = holdAnswer(page, '**/api/Residences/*/residentialRooms*');
  await add();
  await page.getByRole('button', { name: 'Cancel' }).click();
  await add();
  await page.getByRole('checkbox', { name: 'Floor Lamp' }).click();
  // Both late replies arrive after the lamp is ticked in the new wizard. Awaiting each promise
  // first makes sure that its request was sent; had one never gone out, the test would stop here.
  for (const held of [saved, loaded]) await (await held)();
  await outlast(page, 500); // in which the former pages would go on
  await page.getByRole('button', { name: 'Next' }).click();
  await page.getByRole('button', { name: 'NEXT', exact: true }).click();
  await page.getByRole('textbox', { name: 'Schedule Name' }).fill('Evening');
  await page.getByRole('button', { name: 'Finish' }).click();
  // One device means that the tick outlasted the late replies. The next line shows that the save
  // of the page that was left counted all the same.
  await expect(row(page, 'Evening')).toContainText('1 Device');
  await expect(row(page, 'Late Reading')).toBeVisible();
});

test.describe('with the menu beside the page', () => {
  test.use({ viewport: { width: 1280, height: 800 } });

  test('going back and forth between a new schedule and another one mixes up neither', async ({ page, cloud }) => {
    const { id } = await cloud.named('ResidentialSchedule', 'Morning Lights');
    const actions = await actionsOf(cloud, id);
    await storeSignIn(page);
    await page.goto(`/schedules/manage-devices/${id}`);
    await expect(page.getByRole('checkbox', { name: 'Coffee Maker' })).toBeChecked();
    const add = page.getByRole('navigation', { name: 'Menu' }).getByRole('button', { name: 'Add schedule' });
    await add.click();
    await arriveAt(page, '**/schedule-wizard/add-devices');
    await page.getByRole('checkbox', { name: 'Floor Lamp' }).click();
    // Add schedule is pressed while the first step is already open with a lamp ticked. Next is
    // then clicked without another tick, and a click waits for an enabled button, so the choice
    // must have been kept.
    await add.click();
    await page.getByRole('button', { name: 'Next' }).click();
    await arriveAt(page, '**/schedule-wizard/set-times');

    const loaded = holdAnswer(page, '**/api/Residences/*/residentialRooms*');
    await navigate(page, `/schedules/manage-devices/${id}`);
    await arriveAt(page, '**/manage-devices/**');
    // From here on the cloud has answered but the page has nothing yet, which is the state in
    // which Save must be disabled.
    const release = await loaded;
    await expect(page.getByRole('button', { name: 'Save' })).toBeDisabled();
    await release();
    await expect(page.getByRole('checkbox', { name: 'Coffee Maker' })).toBeChecked();

    // The entry behind this page is the set-times step, yet the first step is expected with
    // nothing ticked: opening the other schedule has ended the draft.
    await page.goBack();
    await arriveAt(page, '**/schedule-wizard/add-devices');
    await expect(page.getByRole('button', { name: 'Next' })).toBeDisabled();
    expect(await actionsOf(cloud, id)).toEqual(actions);

    // Begun anew at its last step, a schedule is not saved without times.
    await page.getByRole('checkbox', { name: 'Floor Lamp' }).click();
    await page.getByRole('button', { name: 'Next' }).click();
    await page.getByRole('button', { name: 'NEXT', exact: true }).click();
    await arriveAt(page, '**/schedule-wizard/set-name');
    await add.click();
    await arriveAt(page, '**/schedule-wizard/add-devices');
    await page.getByRole('checkbox', { name: 'Coffee Maker' }).click();
    // Back leads towards the set-name step of the draft given up before. The disabled Next shows
    // an empty first step instead, although Coffee Maker was ticked a moment ago.
    await page.goBack();
    await expect(page.getByRole('button', { name: 'Next' })).toBeDisabled();

    // After a reload the first step stays beneath the pages of the other schedule.
    await page.reload();
    await page.getByRole('checkbox', { name: 'Floor Lamp' }).click();
    await page.getByRole('button', { name: 'Next' }).click();
    await arriveAt(page, '**/schedule-wizard/set-times');
    await page.getByRole('link', { name: 'Schedules', exact: true }).click();
    await row(page, 'Morning Lights').click();
    await page.getByText('Manage Devices').click();
    await expect(page.getByRole('checkbox', { name: 'Coffee Maker' })).toBeChecked();
    // Counted back from manage-devices: the schedule's settings are one step away, the list two,
    // set-times three. A single jump does not stop at the pages between, and the wizard must again
    // fall back to its first step.
    await page.evaluate(() => history.go(-3));
    await arriveAt(page, '**/schedule-wizard/add-devices');
    await expect(page.getByRole('button', { name: 'Next' })).toBeDisabled();
  });

  test('a new schedule has its own time also on a page that was left and found again by Back', async ({ page }) => {
    const menu = page.getByRole('navigation', { name: 'Menu' });
    // Starts a new schedule from the menu and stops at the time step with Sunset chosen. It is run
    // twice, the second time from the page that Back has found again.
    const chooseSunset = async () => {
      await menu.getByRole('button', { name: 'Add schedule' }).click();
      await page.getByRole('checkbox', { name: 'Floor Lamp' }).click();
      await page.getByRole('button', { name: 'Next' }).click();
      await arriveAt(page, '**/schedule-wizard/set-times');
      await page.locator('ion-segment-button', { hasText: 'Sunset' }).click();
    };
    await storeSignIn(page);
    await page.goto('/landing-tabs/schedules');
    await chooseSunset();
    // One key press moves the slider off its middle, which gives the first draft an offset that
    // the second must not inherit.
    await page.getByRole('slider').press('ArrowRight');
    await expect(page.locator('app-set-time-widget')).toContainText('after Sunset');
    await menu.getByRole('link', { name: 'Schedules', exact: true }).click();
    await arriveAt(page, '**/landing-tabs/schedules');
    await page.goBack();
    await arriveAt(page, '**/schedule-wizard/set-times');
    await chooseSunset();
    // At Sunset means no offset. A time left over from the first draft would read as after Sunset.
    await expect(page.locator('app-set-time-widget')).toContainText('At Sunset');
  });
});

test('a new schedule takes over neither the time of another one nor its record', async ({ page, cloud }) => {
  await storeSignIn(page);
  await page.goto('/landing-tabs/schedules');
  // Opening and closing this schedule first gives the app another schedule's time to remember; the
  // new one must still begin at plain Sunset.
  await row(page, 'Porch at Dusk').click();
  await expect(page.getByLabel('Schedule Name')).toHaveValue('Porch at Dusk');
  await page.locator('app-schedule').getByRole('button', { name: 'Back' }).click();
  await page.locator('app-landing-tab-schedules').getByRole('button', { name: 'Add schedule' }).click();
  await page.getByRole('checkbox', { name: 'Floor Lamp' }).click();
  await page.getByRole('button', { name: 'Next' }).click();
  await page.locator('ion-segment-button', { hasText: 'Sunset' }).click();
  await expect(page.locator('app-set-time-widget')).toContainText('At Sunset');

  // Goes from the time step over the name to Finish, without waiting for the save, so that a held
  // reply does not block the test.
  const name = async (text: string) => {
    await page.getByRole('button', { name: 'NEXT', exact: true }).click();
    await page.getByLabel('Schedule Name').fill(text);
    await page.getByRole('button', { name: 'Finish' }).click();
  };
  const held = holdAnswer(page, '**/residentialSchedules');
  await name('Evening');
  const answer = await held;
  // From set-name, set-times is one step back and add-devices two. The second schedule thus starts
  // on the pages of the first while a reply to that one is outstanding.
  await page.evaluate(() => history.go(-2));
  await arriveAt(page, '**/schedule-wizard/add-devices');
  // The lamp is still ticked from the first schedule, so this click clears it and the next one
  // leaves Coffee Maker as the only device.
  await page.getByRole('checkbox', { name: 'Floor Lamp' }).click();
  await page.getByRole('checkbox', { name: 'Coffee Maker' }).click();
  await page.getByRole('button', { name: 'Next' }).click();
  await name('Night');
  await answer();
  // Each schedule must hold its own device and no other, which fails if the late reply made one
  // take over the other's record or choice.
  for (const [schedule, device] of [
    ['Evening', 'Floor Lamp'],
    ['Night', 'Coffee Maker'],
  ]) {
    await expect(row(page, schedule)).toContainText('1 Device');
    const { id } = await cloud.named('ResidentialSchedule', schedule);
    const { id: targetModelId } = await cloud.named('IotSwitch', device);
    expect(await actionsOf(cloud, id)).toEqual([{ targetModelId, targetValue: '{"power":"ON","brightness":100}' }]);
  }
});

test('the devices of a schedule can be changed, down to none', async ({ page, cloud }) => {
  const { id } = await cloud.named('ResidentialSchedule', 'Morning Lights');
  await storeSignIn(page);
  await page.goto(`/schedules/manage-devices/${id}`);
  const save = page.getByRole('button', { name: 'Save' });
  await expect(page.getByRole('checkbox', { name: 'Coffee Maker' })).toBeChecked();
  // Save waits for a change: what is ticked still equals what is stored.
  await expect(save).toBeDisabled();
  // The box of the room acts on its devices and clears Coffee Maker. Unlike Next in the wizard,
  // Save must then be enabled with nothing ticked.
  await page.getByRole('checkbox', { name: 'Kitchen' }).click();
  await save.click();
  await expect(page.getByText('No devices attached to this schedule.')).toBeVisible();
  expect(await actionsOf(cloud, id)).toEqual([]);
});

test('a day that is ticked outlasts a lost connection, and is saved', async ({ page, cloud }) => {
  const [{ id, dayOfWeek }] = await cloud.records('ResidentialSchedule');
  await storeSignIn(page);
  await page.goto(`/schedules/set-times/${id}`);
  await page.getByRole('button', { name: 'Sa', exact: true }).click();
  // The connection has to stand before it can be dropped, or the drop would hit nothing.
  await expect.poll(async () => (await cloud.sockets()).length).toBe(1);
  // The wait begins before the drop, as the reply could otherwise pass unseen. Its arrival means
  // that the schedules were fetched again while the ticked day was still unsaved.
  const caughtUp = page.waitForResponse('**/residentialSchedules');
  await cloud.dropSockets();
  await caughtUp;
  await page.getByRole('button', { name: 'SAVE' }).click();
  await arriveAt(page, `**/schedule-settings/${id}`);
  // Saturday is the last of seven places, index 6. The first six must be unchanged and the last
  // one flipped: with false stored before, true is expected now. The first record is read both
  // times, so the cloud must keep its order.
  expect((await cloud.records('ResidentialSchedule'))[0].dayOfWeek).toEqual([...dayOfWeek.slice(0, 6), !dayOfWeek[6]]);
});
