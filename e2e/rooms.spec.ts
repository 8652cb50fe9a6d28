/*
 * Checks rooms from being added to being deleted, with their names, their order and the devices in
 * them. Changes made on one page are followed to the records behind `cloud`, to a reloaded page or
 * to a second browser context. Several tests depend on timing: they start to wait for an answer
 * before the action that causes it, or let time pass to prove that nothing more is sent.
 */
import type { Page } from '@playwright/test';
import { expect, signIn, storeSignIn, test } from './support/app.ts';
import { answerAlert, openAlert } from './support/dialogs.ts';
import { drag } from './support/drag.ts';
import { arriveAt, outlast } from './support/pages.ts';

const toast = (page: Page) => page.locator('ion-toast');
const alert = (page: Page) => page.locator('ion-alert');

test('a new room gets its devices and keeps its name to itself', async ({ page }) => {
  await storeSignIn(page);
  await page.goto('/room-add');
  await page.getByLabel('Room Name').fill('Pantry');
  await page.getByRole('button', { name: 'Next' }).click();
  await expect(page.getByText('Assign Devices', { exact: true })).toBeVisible();
  await page.getByRole('checkbox', { name: 'Porch Light' }).click();
  await page.getByRole('button', { name: 'Save & Complete' }).click();
  await expect(toast(page)).toContainText('Pantry Saved Successfully');
  await arriveAt(page, '**/landing-tabs/devices');
  await expect(page.locator('app-iot-room-card', { hasText: 'Pantry' })).toContainText('Porch Light');

  await page.goto('/room-add');
  await page.getByLabel('Room Name').fill('pantry');
  await page.getByRole('button', { name: 'Next' }).click();
  // 'pantry' differs from the stored 'Pantry' only in its capital, so names are compared without
  // regard to case.
  await expect(alert(page)).toContainText('Name Already Taken');
});

test('a room is made once, also when the answer of the cloud is lost', async ({ page, cloud }) => {
  await storeSignIn(page);
  await page.goto('/room-add');
  await page.getByLabel('Room Name').fill('Pantry');
  await page.getByRole('button', { name: 'Next' }).click();
  await page.getByRole('checkbox', { name: 'Porch Light' }).click();
  await cloud.fail({ method: 'POST', path: '/api/Residences', status: 'withhold' });
  await page.getByRole('button', { name: 'Save & Complete' }).click();
  await expect(toast(page)).toContainText('Pantry Saved Successfully');
  const rooms = (await cloud.records('ResidentialRoom')).filter(({ name }) => name === 'Pantry');
  expect(rooms).toHaveLength(1);
  // The device must point to the one room that exists, so the app has to learn the id of the room
  // although the answer that carried it was lost.
  expect(await cloud.named('IotSwitch', 'Porch Light')).toMatchObject({ residentialRoomId: rooms[0].id });
});

test('dragged rooms stay in their order', async ({ page }) => {
  await storeSignIn(page);
  await page.goto('/residence-settings/room-list/null');
  const rows = page.locator('app-reorder-row');
  await expect(rows).toHaveText(['Living Room', 'Kitchen', 'Bedroom', 'Hallway']);
  await page.getByRole('button', { name: 'Reorder' }).click();
  // The wait starts before the drag, because the answer could otherwise come too early to be seen.
  // The write is recognised by the text in its body.
  const isStored = page.waitForResponse((reply) => !!reply.request().postData()?.includes('sorting$'));
  await drag(page, rows.nth(0), rows.nth(2));
  const order = ['Kitchen', 'Bedroom', 'Living Room', 'Hallway'];
  await expect(rows).toHaveText(order);
  // The rows show the new order before it is stored. A reload without this wait could cut the
  // request off and bring the old order back.
  await isStored;
  await page.reload();
  await expect(rows).toHaveText(order);
  await page.goto('/landing-tabs/devices');
  // Given an array, this check wants the names in this order but tolerates other headers among
  // them.
  await expect(page.locator('app-iot-room-card .header')).toContainText(order);
});

test('a room looks the same to everybody who has it open', async ({ page, browser, cloud, baseURL }) => {
  await signIn(page);
  const other = await (await browser.newContext({ baseURL })).newPage();
  await signIn(other);
  const { id } = await cloud.named('ResidentialRoom', 'Living Room');
  await page.goto(`/room-details/${id}`);

  await expect(page.getByLabel('Room Name')).toHaveValue('Living Room');
  await page.getByLabel('Room Name').fill('Parlor');
  await page.getByLabel('Room Name').blur();
  await expect(toast(page)).toContainText('Room Name has been saved successfully!');
  // The card is sought by the new name, so it is found only once the change has reached the other
  // context.
  const card = other.locator('app-iot-room-card', { hasText: 'Parlor' });
  await expect(card).toBeVisible();

  const lamp = page.getByRole('switch', { name: 'Floor Lamp, power' });
  await expect(lamp).toBeChecked();
  const power = card.getByRole('switch', { name: 'Parlor, power' });
  // The switch of the room may start in either position. Turning it on first if need be makes sure
  // that the next tap turns everything off.
  if (!(await power.isChecked())) await power.click();
  await power.click();
  await expect(lamp).not.toBeChecked();
  await expect(card).toContainText(/Floor Lamp\s*Off/);
});

test('levels are sent once they are chosen, not on the way', async ({ page, cloud }) => {
  await storeSignIn(page);
  const { id } = await cloud.named('ResidentialRoom', 'Living Room');
  await page.goto(`/room-details/${id}`);
  const lamp = await cloud.named('IotSwitch', 'Floor Lamp');
  // The locator is looked up anew at each use, and the lamp is renamed during the drag. The
  // pattern therefore has to match the old name and the new one.
  const range = page.locator('app-device-row', { hasText: /Floor Lamp|Somebody/ }).locator('ion-range');
  await range.hover();
  await outlast(page, 1000); // a fan's speed is sent half a second after the last choice
  expect((await cloud.writes()).filter(({ path }) => path.includes('IotSwitches'))).toEqual([]);
  // Only writes to devices were ruled out above. Clearing the rest lets the counts below do
  // without a filter.
  await cloud.forget();
  const slider = (await range.boundingBox())!;
  const y = slider.y + slider.height / 2;
  await page.mouse.move(slider.x + slider.width * 0.4, y);
  await page.mouse.down();
  await page.mouse.move(slider.x + slider.width * 0.9, y, { steps: 8 });
  await cloud.untilSubscribed(`IotSwitch/${lamp.id}`);
  // Arrives while the mouse button is still down. The row takes over the new name, but the handle
  // must stay with the finger: above 70, and not at the 20 that somebody else has set.
  await cloud.change('IotSwitch', lamp.id, { brightness: 20, name: 'Lamp of Somebody Else' });
  await expect(page.locator('app-device-row', { hasText: 'Lamp of Somebody Else' })).toBeVisible();
  expect(await range.evaluate((element: HTMLIonRangeElement) => element.value)).toBeGreaterThan(70);
  await page.mouse.up();
  const speeds = page.locator('app-fan-speed-controls ion-segment-button');
  // Within the page, so that the second tap follows the first however slow the machine is.
  await speeds.filter({ hasText: /High|Max/ }).evaluateAll(async (buttons: HTMLElement[]) => {
    for (const button of buttons) {
      button.click();
      await new Promise(requestAnimationFrame);
    }
  });
  // Two writes are due: one for the lamp, however many steps the drag had, and one for the fan,
  // although two speeds were tapped.
  await expect.poll(async () => (await cloud.writes()).length).toBe(2);
  // The poll ends as soon as there are two. Waiting longer than the half second of the fan would
  // expose a late third write.
  await outlast(page, 1000);
  const [light, fan, ...others] = (await cloud.writes()).map(({ body }) => body);
  expect(others).toEqual([]);
  expect(light.brightness).toBeGreaterThan(70);
  // Only the last of the two taps counts. The body holds the level alone, so no other property of
  // the fan is overwritten with an older value.
  expect(fan).toEqual({ brightness: 100 });
});

test('the question before a deletion shows the name as it was typed', async ({ page, cloud }) => {
  // Read as markup, this name would lose its tags and show a bold character. It has to appear
  // letter for letter in the list, the heading and the message.
  const name = 'A <b>&</b> "B"';
  const { id } = await cloud.named('ResidentialRoom', 'Bedroom');
  await cloud.change('ResidentialRoom', id, { name });
  await storeSignIn(page);
  await page.goto('/residence-settings/room-list/null');
  await page.getByRole('button', { name: 'Reorder' }).click();
  const remove = page.locator('app-reorder-row', { hasText: name }).getByRole('button', { name: /^Remove/ });
  await remove.click();
  await expect(alert(page).getByRole('heading', { name })).toBeVisible();
  await expect(alert(page).locator('.alert-message')).toContainText(name);
  // The click goes near the corner because the middle of the backdrop lies behind the dialog.
  // Closing it this way must count as a no.
  await (await openAlert(page, name)).locator('ion-backdrop').click({ position: { x: 10, y: 10 } });
  await expect(alert(page)).toHaveCount(0);
  await cloud.named('ResidentialRoom', name);
  await remove.click();
  await answerAlert(page, 'Delete', 'Yes, Delete');
  await expect(page.locator('app-reorder-row', { hasText: name })).toHaveCount(0);
  await expect.poll(async () => (await cloud.records('ResidentialRoom')).map((room) => room.name)).not.toContain(name);
});

test('no device seems to be without a room while the rooms still load', async ({ page, cloud }) => {
  await storeSignIn(page);
  await cloud.fail({ method: 'GET', path: '/api/Residences/1/residentialRooms', delayMs: 1500 });
  await page.goto('/iot-switches-without-room');
  const rows = page.locator('app-device-row');
  await rows.first().waitFor();
  // Reads the rows once, as soon as the first appears. A check that repeats itself would wait
  // until the late rooms had loaded and miss devices that were wrongly listed before.
  expect(await rows.allInnerTexts()).toEqual(['Porch Light', 'Garden Lights']);
});

test('the devices of a deleted room are free again', async ({ page, cloud }) => {
  await storeSignIn(page);
  const { id } = await cloud.named('ResidentialRoom', 'Bedroom');
  await page.goto(`/room-details/${id}`);
  // The name has to be read before the room goes, since it is then looked for among the unassigned
  // devices.
  const name = (await page.locator('app-device-row .device').first().innerText()).trim();
  await page.getByRole('button', { name: 'Delete Room' }).click();
  await answerAlert(page, 'Delete', 'Yes, Delete');
  await arriveAt(page, '**/landing-tabs/devices');
  // Pages visited earlier can remain in the document, so the last content is taken as the one on
  // show.
  const tab = page.locator('ion-content').last();
  await expect(tab).not.toContainText('Bedroom');
  await expect(page.getByText('Unassigned Devices')).toBeVisible();
  await expect(page.getByText(name, { exact: true }).last()).toBeVisible();
});
