/*
 * Makes, runs, renames, changes and deletes activities in the browser, and compares the outcome
 * with the simulated cloud's records and the writes it received. Helpers find a device's row and
 * the footer button of the shown page, and actionsOf reduces the stored actions to what can be
 * compared. The later tests let the cloud fail once in the middle of a save and then save again,
 * to show that nothing is doubled or lost.
 */
import type { Page } from '@playwright/test';
import { expectAccessible } from './support/accessibility.ts';
import { expect, signIn, storeSignIn, test } from './support/app.ts';
import { answerAlert } from './support/dialogs.ts';
import { doubleTap } from './support/double-tap.ts';
import { arriveAt, shown } from './support/pages.ts';

const device = (page: Page, name: string) => page.locator('app-iot-switch-action-select', { hasText: name });
const tick = (page: Page, name: string) => device(page, name).getByRole('checkbox').click();
/**
 * Several wizard steps have a Next button, so the search is held to the footer of the page now
 * shown. The exact name keeps Save apart from Save & Complete.
 */
const button = (page: Page, name: string) =>
  shown(page).locator('app-footer-fixed-buttons').getByRole('button', { name, exact: true });

/** What an activity does, device by device, without the ids that the cloud gives. */
async function actionsOf(cloud: { records(model: string): Promise<any[]> }, activityId: number) {
  // Gives pairs of device id and value, such as [3, 'ON'], in the order of the cloud's records.
  // Comparisons with toEqual depend on that order.
  const actions = await cloud.records('ResidentialAction');
  return actions
    .filter(({ residentialActivityId }) => residentialActivityId === activityId)
    .map(({ targetModelId, targetValue }) => [targetModelId, targetValue]);
}

test('an activity is made, runs, and does what was chosen, not what the lamp did meanwhile', async ({
  page,
  cloud,
}) => {
  await signIn(page);
  await page.getByRole('dialog', { name: 'Tour of the tabs' }).getByRole('button', { name: 'Close' }).click();
  await page.goto('/landing-tabs/activities');
  await page.getByRole('button', { name: 'Create an Activity' }).click();

  await expect(button(page, 'Next')).toBeDisabled();
  await tick(page, 'Floor Lamp');
  await device(page, 'Floor Lamp').getByRole('slider').press('ArrowRight');
  await expect(device(page, 'Floor Lamp')).toContainText('41%');
  // The lamp goes to 80 in the cloud after 41 was chosen in the wizard. The saved action must
  // still say 41, which fails if the wizard takes the live value when saving.
  await cloud.change('IotSwitch', 1, { brightness: 80 });
  await tick(page, 'Reading Light');
  await button(page, 'Next').click();
  await expect(page.locator('app-icon-picker-grid .icon-grid > button')).toHaveCount(12);
  await expect(button(page, 'Next')).toBeDisabled();
  await page.getByRole('button', { name: 'Movie' }).click();
  await expectAccessible(page, 'icon');
  await button(page, 'Next').click();
  // A name that is also markup: it has to turn up as plain text in the toast and in the button's
  // name, which it could not if it were inserted as HTML.
  await page.getByLabel('Activity Name').fill('<img src=x>');
  await expectAccessible(page, 'name');
  // Clears the record so that the counts below cover the save alone, which is tapped twice but may
  // create one activity.
  await cloud.forget();
  await doubleTap(button(page, 'Save & Complete'));

  await arriveAt(page, '**/landing-tabs/activities');
  expect((await cloud.writes()).filter(({ path }) => path.endsWith('/residentialActivities'))).toHaveLength(1);
  await expect(page.locator('ion-alert')).toHaveCount(0);
  const { id, customIcon } = await cloud.named('ResidentialActivity', '<img src=x>');
  expect(customIcon).toBe('movie');
  // The dimmed lamp is stored as JSON text with its brightness, the other light as a bare ON.
  expect(await actionsOf(cloud, id)).toEqual([
    [1, '{"power":"ON","brightness":41}'],
    [3, 'ON'],
  ]);
  const posts = (await cloud.writes()).filter(({ method }) => method === 'POST');
  // The order matters: the activity is created first, because the address of the second request
  // has its id. The actions of both devices travel in that one request.
  expect(posts.map(({ path }) => path)).toEqual([
    '/api/Residences/1/residentialActivities',
    `/api/ResidentialActivities/${id}/residentialActions`,
  ]);

  await cloud.forget();
  await doubleTap(page.getByRole('button', { name: 'Run <img src=x>' }));
  await expect(page.locator('ion-toast')).toContainText(['<img src=x> has run successfully.']);
  expect(await cloud.writes()).toHaveLength(1);
  await page.goto('/landing-tabs/devices');
  // The lamp stood at 80 before the run, so 41% here shows that the activity reached the device.
  await expect(page.locator('app-iot-device-card', { hasText: 'Floor Lamp' })).toContainText('On, 41%');
});

test('an activity gets another name by leaving the field, and is gone after its deletion', async ({ page, cloud }) => {
  await storeSignIn(page);
  await page.goto('/landing-tabs/activities');
  await page.getByRole('button', { name: 'Dinner, details' }).click();
  await expect(page.getByLabel('Activity Name')).toHaveValue('Dinner');
  await page.getByLabel('Activity Name').fill('Supper');
  await page.getByLabel('Activity Name').press('Enter');
  await expect(page.locator('ion-toast')).toContainText('Activity Name has been saved successfully!');
  await cloud.named('ResidentialActivity', 'Supper');

  await page.getByRole('button', { name: 'Delete Activity' }).click();
  await answerAlert(page, 'Delete', 'Delete');
  await arriveAt(page, '**/landing-tabs/activities');
  // The remaining activity is awaited first. On a list that has not loaded yet, a count of 0 for
  // the deleted one would pass without meaning anything.
  await expect(page.getByRole('button', { name: 'Run Goodnight' })).toBeVisible();
  await expect(page.getByRole('button', { name: 'Run Supper' })).toHaveCount(0);
  expect((await cloud.records('ResidentialActivity')).map(({ name }) => name)).not.toContain('Supper');
});

test('an activity that somebody else deletes closes its page', async ({ page, cloud }) => {
  const { id: token } = await storeSignIn(page);
  const { id } = await cloud.named('ResidentialActivity', 'Dinner');
  await page.goto(`/activities/activity-details/${id}`);
  await expect(page.getByLabel('Activity Name')).toHaveValue('Dinner');
  // Leaves an unsaved edit in the field. When the page closes, that edit must not be sent for an
  // activity that no longer exists, which the empty list of PUT requests confirms.
  await page.getByLabel('Activity Name').press('x');
  // The page learns of the deletion through its subscription, so this has to stand before the
  // delete is sent; otherwise the change could pass unheard and the page would stay open.
  await cloud.untilSubscribed(`ResidentialActivity/${id}`);
  await page.request.delete(`/api/Residences/1/residentialActivities/${id}`, { headers: { Authorization: token } });
  await arriveAt(page, '**/landing-tabs/activities');
  await expect(page.getByRole('button', { name: 'Run Goodnight' })).toBeVisible();
  await expect(page.getByRole('button', { name: 'Run Dinner' })).toHaveCount(0);
  expect((await cloud.writes()).filter(({ method }) => method === 'PUT')).toEqual([]);
});

test.describe('with a cloud that fails on the way', () => {
  test.use({ expectedErrors: /500/ });

  test('a new activity that was saved halfway is completed, not made twice', async ({ page, cloud }) => {
    await storeSignIn(page);
    await page.goto('/activities/setup-wizard/select-device-actions');
    await page.getByRole('checkbox', { name: 'Living Room' }).click();
    await button(page, 'Next').click();
    await page.getByRole('button', { name: 'Party' }).click();
    await button(page, 'Next').click();
    await page.getByLabel('Activity Name').fill('Popcorn');
    // The activity itself is created under /api/Residences, while its actions are posted under
    // this path. So the activity is stored and its actions are refused, once; the second save goes
    // through.
    await cloud.fail({ method: 'POST', path: '/api/ResidentialActivities', status: 500, times: 1 });
    await button(page, 'Save & Complete').click();

    await answerAlert(page, 'Failed to save activity, please try again', /^ok/i);
    await button(page, 'Save & Complete').click();
    await arriveAt(page, '**/landing-tabs/activities');

    const made = (await cloud.records('ResidentialActivity')).filter(({ name }) => name === 'Popcorn');
    // One record after two saves means that the second attempt went on with the activity already
    // made. Ticking the room chose its devices 1 to 4, and their actions are complete.
    expect(made).toHaveLength(1);
    expect((await actionsOf(cloud, made[0].id)).map(([deviceId]) => deviceId)).toEqual([1, 2, 3, 4]);
  });

  test('devices of an activity are changed after a reload; a failed save loses nothing', async ({ page, cloud }) => {
    const { id } = await cloud.named('ResidentialActivity', 'Movie Night');
    const before = await actionsOf(cloud, id);
    await storeSignIn(page);
    await page.goto(`/activities/edit-activity-wizard/${id}`);
    await expect(device(page, 'Floor Lamp')).toContainText('15%');
    await expect(device(page, 'Ceiling Fan').getByRole('checkbox')).not.toBeChecked();
    // Save stays disabled until something differs from the stored activity.
    await expect(button(page, 'Save')).toBeDisabled();
    // The helper clicks whatever state the box is in. Here it takes the Reading Light out, which
    // is why just device 1 is left after the save.
    await tick(page, 'Reading Light');
    await cloud.fail({ method: 'POST', path: '/api/ResidentialActivities', status: 500, times: 1 });
    await button(page, 'Save').click();
    await answerAlert(page, 'Save Error', 'OK');
    // Compares with the actions read before the page was opened: the failed save must not have
    // removed the old ones.
    expect(await actionsOf(cloud, id)).toEqual(before);

    await button(page, 'Save').click();
    await arriveAt(page, `**/activities/activity-details/${id}`);
    expect(await actionsOf(cloud, id)).toEqual([[1, '{"power":"ON","brightness":15}']]);
    await expect(page.locator('app-review-device-list')).toHaveCount(1);
  });
});
