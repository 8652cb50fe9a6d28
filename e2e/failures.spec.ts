/*
 * Checks that the screen agrees with what the cloud holds after refused writes, failed loads, a
 * revoked sign-in and hasty or stray input. A refusal set with `cloud.fail` belongs to the cloud,
 * while `page.route` answers or holds a request inside the browser. Where `openHome` comes first,
 * the devices have arrived before the fault is set; tests about a failed first load set it before
 * the page opens. `page.unrouteAll` ends a browser-side fault, so that the recovery is watched in
 * the same page.
 */
import type { Page } from '@playwright/test';
import { device } from './both-builds.ts';
import { demo, expect, storeSignIn, test } from './support/app.ts';
import { answerAlert } from './support/dialogs.ts';
import { chooseHomeInMenu, visitOtherHome } from './support/homes.ts';
import { arriveAt, outlast } from './support/pages.ts';
import { button, openPanelPage, openTab, toggle } from './support/panel.ts';

// What the screen shows after something has gone wrong must be true.
test.use({ expectedErrors: /status of (401|422|500)|could not load|tryToLoadUserInfo/ });

const alert = (page: Page) => page.locator('ion-alert');

async function openHome(page: Page): Promise<void> {
  await storeSignIn(page);
  await page.goto('/landing-tabs/devices');
  await expect(device(page, 'Floor Lamp')).toBeVisible();
}

test('a refused "Away" goes back to the status of the home, says so, and can be tried again', async ({
  page,
  cloud,
}) => {
  const { id } = await cloud.named('Residence', 'Maple Street');
  await cloud.change('Residence', id, { isOnHomeActivityEnabled: true, isOnAwayActivityEnabled: true });
  await openHome(page);
  const away = page.locator('app-home-away ion-segment-button', { hasText: 'Away' });
  // One refusal only, so the second click needs no repair of the cloud before it.
  await cloud.fail({ method: 'PUT', path: '/api/Residences', status: 500, times: 1 });
  await away.click();
  await answerAlert(page, 'Error');
  await expect(away).not.toHaveClass(/segment-button-checked/);
  await away.click();
  await expect.poll(async () => (await cloud.named('Residence', 'Maple Street')).status).toBe('AWAY');
});

test('a change that is refused after its page was left is told', async ({ page, cloud }) => {
  await openPanelPage(page, cloud, 'panel-settings');
  await openTab(page, 'Notifications');
  // The refusal takes 1.5 seconds, which leaves time to go back and reach the dashboard. An
  // immediate answer could arrive while the settings were still open, and that is another case.
  await cloud.fail({ method: 'POST', path: '/api/Person/1/notificationTriggers', status: 422, delayMs: 1500 });
  await toggle(page, 'Breaker Trip').click();
  await button(page, 'Back').click();
  await arriveAt(page, /panel-dashboard/);
  await answerAlert(page, 'One of your last changes could not be saved.');
});

test('"Home" counts while "Away" is still on its way to the cloud', async ({ page, cloud }) => {
  const { id } = await cloud.named('Residence', 'Maple Street');
  await cloud.change('Residence', id, { isOnHomeActivityEnabled: true, isOnAwayActivityEnabled: true });
  await openHome(page);
  const part = (name: string) => page.locator('app-home-away ion-segment-button', { hasText: name });
  // The executor of a promise runs at once, so this is assigned before it is called; the `!` tells
  // the compiler so.
  let letThrough!: () => void;
  const isLetThrough = new Promise<void>((resolve) => (letThrough = resolve));
  // Requests for this home wait on one shared promise. Once resolved it stays so, and later
  // requests pass at once.
  await page.route(`**/api/Residences/${id}`, (route) => isLetThrough.then(() => route.continue()));
  // Told directly, since the held write has only five seconds.
  await part('Away').dispatchEvent('click');
  await part('Home').dispatchEvent('click');
  letThrough();
  const statusesSent = async () => (await cloud.writes()).flatMap(({ body }) => body?.status ?? []);
  // Both must arrive, in the order of the taps. A lost HOME, or one that overtook AWAY, would fail
  // here.
  await expect.poll(statusesSent).toEqual(['AWAY', 'HOME']);
  await expect(part('Home')).toHaveClass(/segment-button-checked/);
});

test('refused taps spring back with one dialog for all', async ({ page, cloud }) => {
  await openHome(page);
  await cloud.fail({ method: 'PUT', path: '/api/IotSwitches', status: 422, times: 2 });
  const lamps = page.locator('app-iot-device-card', { hasText: /Floor Lamp|Counter Lights/ });
  const before = await lamps.allInnerTexts();
  // Both clicks happen in one call inside the page, so neither refusal can come in between. With
  // separate clicks the first dialog could already cover the second lamp.
  await lamps.locator('.label').evaluateAll((labels) => labels.forEach((label) => (label as HTMLElement).click()));
  await expect(alert(page)).toContainText('Error');
  await expect.poll(() => lamps.allInnerTexts()).toEqual(before);
  await answerAlert(page, 'Error');
  // One answer must leave no dialog behind, though two writes were refused.
  await expect(alert(page)).toHaveCount(0);
});

test('a sign-in that is revoked meanwhile ends at the login, also from a modal', async ({ page, cloud }) => {
  await openHome(page);
  await page.getByRole('button', { name: 'Floor Lamp, details' }).click();
  const slider = page.locator('ion-modal').getByRole('slider');
  await slider.hover();
  await cloud.untilSubscribed('IotSwitch/1');
  await cloud.revokeTokens(demo.email);
  await slider.press('ArrowUp');
  await expect(page).toHaveURL(/\/login$/);
  // The address alone would not show a modal left lying over the login.
  await expect(page.locator('ion-modal')).toHaveCount(0);
  expect(await page.evaluate(() => localStorage.getItem('$HarlundCloud$id'))).toBeNull();
});

test('a home whose account could not be loaded is not taken for a new one', async ({ page }) => {
  await page.route('**/api/ResidentialAccounts/*', (route) => route.fulfill({ status: 500 }));
  await storeSignIn(page);
  await page.goto('/landing-tabs/devices');
  await expect(page.locator('app-landing-tab-devices app-load-failure')).toBeVisible();
  // Nothing is clicked after this, so the devices can only appear if the page tries again by
  // itself.
  await page.unrouteAll();
  await expect(device(page, 'Floor Lamp')).toBeVisible();
});

test('a chosen home shows what came of it, nothing of the former one, and the rest later', async ({ page }) => {
  await page.setViewportSize({ width: 1200, height: 800 });
  await openHome(page);
  await expect(page.getByText('Hallway Bridge')).toBeVisible();
  // Only the bridges of the new home fail. Its other devices must still show, next to the failure.
  await page.route('**/Residences/2/iotBridges', (route) => route.fulfill({ status: 500 }));
  await chooseHomeInMenu(page, 'Maple Street', 'Lake Cabin');
  const failure = page.locator('app-landing-tab-devices app-load-failure');
  await expect(failure).toBeVisible();
  await expect(device(page, 'Deck Lights')).toBeVisible();
  await expect(page.getByText('Hallway Bridge')).toHaveCount(0);
  await page.unrouteAll();
  await expect(failure).toHaveCount(0);
});

test('a schedule shows its devices after a change of home, or that they could not be loaded', async ({
  page,
  cloud,
}) => {
  await openHome(page);
  // Devices come with their home and their rooms as well.
  await page.route(/\/Residences\/1(\?|\/iotSwitches|\/residentialRooms|$)/, (route) => route.fulfill({ status: 500 }));
  // The faults are in place before the home changes. The pattern wants `?`, one of two subpaths or
  // the end after the number, so `/Residences/1` matches and `/Residences/12` does not.
  await visitOtherHome(page, cloud);

  await page.locator('app-landing-tab-schedules .name').first().click();
  const schedule = page.locator('app-schedule');
  await expect(schedule.locator('app-load-failure')).toBeVisible();
  await expect(schedule).not.toContainText('No devices attached');
  await page.unrouteAll();
  await schedule.getByRole('button', { name: 'Try Again' }).click();
  await expect(schedule.locator('.device').first()).toBeVisible();
});

test('only a key that moves the level of a dimmer sends it', async ({ page, cloud }) => {
  // Installed before the page loads, so that the app's timers run on the clock the test moves.
  await page.clock.install();
  await openHome(page);
  await page.getByRole('button', { name: 'Counter Lights, details' }).click();
  const slider = page.locator('ion-modal').getByRole('slider');
  await slider.hover();
  const level = Number(await slider.getAttribute('aria-valuenow'));
  await slider.press('Shift');
  // Gives a delayed send caused by Shift the time to come out before the next key.
  await page.clock.runFor(500);
  await slider.press('ArrowDown');
  const sent = async () => (await cloud.writes()).filter(({ path }) => path.includes('IotSwitches'));
  // The whole list is compared: from level 40 it must be [39], and a send after Shift would add a
  // second entry.
  await expect.poll(async () => (await sent()).map(({ body }) => body.brightness)).toEqual([level - 1]);
});

test("Enter on the password's eye shows the password and signs nobody in", async ({ page, cloud }) => {
  await page.goto('/login');
  const login = page.locator('app-login');
  // Without `exact` the label would match by substring and regardless of case, so an element
  // labelled "Show password" would match too.
  const password = login.getByLabel('Password', { exact: true });
  await login.getByLabel('Email').fill(demo.email);
  await password.fill(demo.password);
  await login.getByRole('button', { name: 'Show password' }).press('Enter');
  await expect(password).toHaveAttribute('type', 'text');
  // An empty list proves something only after a login request has had time to leave.
  await outlast(page, 300);
  expect((await cloud.writes()).filter(({ path }) => path.endsWith('/login'))).toEqual([]);
});

test('a page whose load failed says so, and fills at another try', async ({ page, cloud }) => {
  const controller = await cloud.named('IotSwitch', 'Door Controller');
  const [button] = await cloud.records('IotButton');
  await storeSignIn(page);
  // Pairs a page with the request its load depends on. `as const` keeps each pair a tuple, so
  // `request` is typed as a regular expression and not as a union with string.
  for (const [address, request] of [
    ['/user-list', /listPermissions/],
    [`/iot-switch-select-icon/${controller.id}`, /\/api\/IotSwitches\/\d+/],
    [`/reconfigure-button-selection/${controller.id}`, /\/api\/IotSwitches\/\d+/],
    [`/new-activity-wizard/${button.id}`, /\/api\/IotButtons\/\d+/],
  ] as const) {
    await test.step(address, async () => {
      const failure = page.locator('app-load-failure');
      await page.route(request, (route) => route.fulfill({ status: 500 }));
      await page.goto(address);
      await expect(failure).toBeVisible();
      await page.unrouteAll();
      // Starts listening before the click, since a quick answer could otherwise be missed.
      const reply = page.waitForResponse(request);
      await failure.getByRole('button').click();
      expect((await reply).ok()).toBe(true);
      await expect(failure).toHaveCount(0);
    });
  }
});
