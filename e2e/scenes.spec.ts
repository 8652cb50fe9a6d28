/*
 * Follows scenes from a room's current settings to a card on the home tab, and on to renaming them
 * and changing their devices. Unfinished drafts are a theme of their own: going back has to end at
 * a sensible page, and a draft must not take over what belongs to another. Results are read from
 * the cards and, where devices matter, from the stored actions, each of which ties one device to a
 * scene.
 */
import type { Page } from '@playwright/test';
import { expectAccessible } from './support/accessibility.ts';
import { expect, signIn, storeSignIn, test } from './support/app.ts';
import { answerAlert } from './support/dialogs.ts';
import { arriveAt, navigate } from './support/pages.ts';
import { openInCabin } from './support/panel.ts';

const card = (page: Page, name: string) => page.getByRole('button', { name: `Run ${name}`, exact: true });

test('a room is kept as a scene, whose card shows or hides for the person everywhere', async ({
  page,
  browser,
  baseURL,
  cloud,
}) => {
  await storeSignIn(page);
  const { id: roomId } = await cloud.named('ResidentialRoom', 'Living Room');
  await page.goto(`/room-details/${roomId}`);
  await page.getByRole('button', { name: 'Save Settings as Room Scene' }).click();
  await page.getByRole('button', { name: 'Tv' }).click();
  await expectAccessible(page, 'icon');
  await page.getByRole('button', { name: 'Next' }).click();
  await page.getByLabel('Scene Name').fill('Series');
  await expectAccessible(page, 'name');
  await page.getByRole('button', { name: 'Finish' }).click();
  await arriveAt(page, '**/landing-tabs/devices');
  await expect(card(page, 'Series')).toBeVisible();

  const { id } = await cloud.named('ResidentialScene', 'Series');
  const actions = (await cloud.records('ResidentialAction')).filter(
    ({ residentialSceneId }) => residentialSceneId === id,
  );
  // The test sets no levels itself, so these are the states in which the devices of the room
  // stood. Two are kept with power and brightness together as JSON, the other two as a bare OFF.
  expect(actions.map(({ targetModelId, targetValue }) => [targetModelId, targetValue])).toEqual([
    [1, '{"power":"ON","brightness":40}'],
    [2, '{"power":"ON","brightness":50}'],
    [3, 'OFF'],
    [4, 'OFF'],
  ]);

  await page.getByRole('button', { name: 'Series, details' }).click();
  await expect(page.locator('app-review-device-list')).toHaveCount(4);
  // Reading the preferences uses the same path, so GET is left out. Going back before the write is
  // answered could show the old choice.
  const isStored = page.waitForResponse(
    (reply) => reply.url().includes('/preferences') && reply.request().method() !== 'GET',
  );
  await page.getByRole('switch', { name: 'Show on Home Screen' }).click();
  await isStored;
  await page.getByRole('button', { name: 'Back' }).click();
  await arriveAt(page, '**/landing-tabs/devices');
  // Dinner comes first to prove that the cards have loaded. Without it, the absence of Series
  // would also hold for an empty page.
  await expect(card(page, 'Dinner')).toBeVisible();
  await expect(card(page, 'Series')).toHaveCount(0);

  const other = await (await browser.newContext({ baseURL })).newPage();
  await signIn(other);
  await expect(card(other, 'Dinner')).toBeVisible();
  await expect(card(other, 'Series')).toHaveCount(0);
});

test('scenes and activities that are begun one beside the other never get the devices of another', async ({
  page,
  cloud,
}) => {
  await page.setViewportSize({ width: 1280, height: 800 });
  const rooms = await cloud.records('ResidentialRoom');
  // Moves within the running app, so drafts begun earlier are still in memory when the next one
  // starts.
  const startScene = async ({ id }: { id: number }) => {
    await navigate(page, `/room-details/${id}`);
    await arriveAt(page, `**/room-details/${id}`);
    await page.getByRole('button', { name: 'Save Settings as Room Scene' }).click();
    await arriveAt(page, `**/select-scene-icon/${id}`);
  };
  const goBackTwice = async ({ id }: { id: number }) => {
    await page.goBack();
    await arriveAt(page, `**/room-details/${id}`);
    await page.goBack();
  };
  await signIn(page);
  await startScene(rooms[0]);
  await startScene(rooms[1]);
  await goBackTwice(rooms[1]);
  // The way led through room 0, its icon step, room 1 and its icon step. Two plain steps back
  // would end at the icon step of room 0; arriving at its details shows that the first draft was
  // given up.
  await arriveAt(page, `**/room-details/${rooms[0].id}`);

  await page.getByRole('button', { name: 'Add activity' }).click();
  await page.getByRole('checkbox', { name: 'Coffee Maker' }).click();
  await page.getByRole('button', { name: 'Next' }).click();
  await arriveAt(page, '**/select-activity-icon');
  await startScene(rooms[0]);
  await goBackTwice(rooms[0]);
  // The same holds for an activity: its icon step is skipped, and the person is back where its
  // devices are chosen.
  await arriveAt(page, '**/activities/setup-wizard/select-device-actions');
});

test.describe('names of scenes', () => {
  // Inside the group, so the allowance for errors with 500 doesn't extend to the other tests.
  test.use({ expectedErrors: /500/ });

  test('a new name is saved by going back at once; after a failure it can be discarded', async ({ page, cloud }) => {
    await storeSignIn(page);
    const { id } = await cloud.named('ResidentialScene', 'Dinner');
    await page.goto(`/scenes/scene-details/${id}`);
    await expect(page.getByLabel('Scene Name')).toHaveValue('Dinner');
    await page.getByLabel('Scene Name').fill('Brunch');
    // Goes back straight from the field. The app must store the pending name before the page
    // closes, without asking.
    await page.getByRole('button', { name: 'Back' }).click();
    await arriveAt(page, '**/landing-tabs/devices');
    await expect(card(page, 'Brunch')).toBeVisible();
    await expect(page.locator('ion-alert')).toHaveCount(0);

    await page.getByRole('button', { name: 'Brunch, details' }).click();
    // Fails a single save, so the question about unsaved changes appears once. Discarding must
    // leave the stored Brunch and not the typed Lunch.
    await cloud.fail({ method: 'PUT', path: '/api/ResidentialScenes', status: 500, times: 1 });
    await arriveAt(page, `**/scene-details/${id}`);
    await expect(page.getByLabel('Scene Name')).toHaveValue('Brunch');
    await page.getByLabel('Scene Name').fill('Lunch');
    await page.getByRole('button', { name: 'Back' }).click();
    await answerAlert(page, 'Unsaved Changes', 'Discard');
    await arriveAt(page, '**/landing-tabs/devices');
    await expect(card(page, 'Brunch')).toBeVisible();
  });
});

test("a scene's devices are changed under Manage Devices, also of a home that wasn't chosen", async ({
  page,
  cloud,
}) => {
  const { id } = await cloud.named('ResidentialScene', 'Dinner');
  // Reads the records anew at each call, so it serves for the state before the change and after
  // it.
  const targets = async () =>
    (await cloud.records('ResidentialAction'))
      .filter(({ residentialSceneId }) => residentialSceneId === id)
      .map(({ targetModelId }) => targetModelId);
  // The first device will be taken out and the others must stay. The count of rows is thus
  // `kept.length + 1` before and `kept.length` after.
  const [dropped, ...kept] = await targets();
  const { name } = (await cloud.records('IotSwitch')).find((device) => device.id === dropped);
  await openInCabin(page, cloud, `/scenes/scene-details/${id}`);
  await expect(page.locator('app-review-device-list')).toHaveCount(kept.length + 1);
  await page.getByRole('button', { name: 'Manage Devices' }).click();
  await page.getByRole('checkbox', { name }).click();
  await page.getByRole('button', { name: 'Save' }).click();
  await arriveAt(page, `**/scene-details/${id}`);
  await expect(page.locator('app-review-device-list')).toHaveCount(kept.length);
  // Saving may store the actions in another order, so both sides are sorted and only the set of
  // devices counts.
  expect((await targets()).sort()).toEqual(kept.sort());
});
