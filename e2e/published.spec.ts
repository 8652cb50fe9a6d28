/*
 * Checks in the published web build what could differ from a development build: live updates
 * between tabs, scripts that vanish with a new release, and controls that must be absent. The
 * tests point the app at the local cloud by storing its address before the app's scripts run. Tabs
 * of one context share that storage, so a second tab needs no set-up of its own. Names outside
 * this computer do not resolve, and the errors this causes are expected.
 */
import { findChromium, withoutInternet } from '../tools/chromium.mjs';
import { expect, signIn, skipWelcome, test } from './support/app.ts';
import { answerAlert } from './support/dialogs.ts';
import { updateRow } from './support/firmware.ts';
import { openMenu } from './support/pages.ts';

// The other journeys run in development builds, whose scripts are neither minified nor packed.
test.use({
  build: 'web',
  launchOptions: { executablePath: findChromium(), args: ['--no-sandbox', withoutInternet] },
  expectedErrors: /ERR_NAME_NOT_RESOLVED/,
});

test('in the published web app a person signs in and switches a light, and a second tab follows', async ({
  page,
  context,
  cloud,
}) => {
  await page.addInitScript((address) => localStorage.setItem('cloudBaseUrl', address), cloud.address);
  await signIn(page);
  const other = await context.newPage();
  // Opens without another sign-in, because it shares the first tab's storage and cookies.
  await other.goto('/');
  const [here, there] = [page, other].map((each) =>
    each.locator('app-iot-device-card', { hasText: 'Reading Light' }).locator('[aria-pressed]'),
  );
  await expect(there).toHaveAttribute('aria-pressed', 'false');
  // A first-generation device's wizard switches the live updates off before the guard turns it away.
  await other.getByRole('button', { name: 'Counter Lights, details' }).click();
  await other.locator('ion-modal').getByRole('button', { name: 'Settings' }).click();
  await other.getByRole('button', { name: 'Reconfigure Wireless' }).click();
  await other.waitForURL('**/enrollment/download-mobile-app');
  // Two steps back return the tab to its device cards, where the light is looked for again. It
  // must follow the change although the wizard had switched live updates off.
  await other.goBack();
  await other.goBack();
  await here.click();
  await expect(there).toHaveAttribute('aria-pressed', 'true');
  await other.goto('/enrollment/load-center');
  await other.waitForURL('**/enrollment/download-mobile-app');
  await other.goto('/system-updates');
  await updateRow(other, 'Porch Light').getByRole('button').click();
  await expect(other.getByText('Update this device with the My Harlund Mobile App.')).toBeVisible();
  // The button on the web leads to a hint about the mobile app, so no write may carry an update
  // order.
  expect((await cloud.writes()).filter(({ body }) => body?.ota)).toEqual([]);
  await other.goto('/support');
  await expect(other.getByText('Submit Feedback')).toBeVisible();
});

test.describe('a tab that stays open over a new release', () => {
  test.use({ expectedErrors: /ERR_NAME_NOT_RESOLVED|404|FATAL/ });

  test('loads the address anew when the code of a modal or a page is gone', async ({ page, cloud }) => {
    await page.addInitScript((address) => localStorage.setItem('cloudBaseUrl', address), cloud.address);
    await skipWelcome(page);
    await signIn(page);
    // Stands for the age of the open document. While it is true every script request gets a 404,
    // and the first navigation sets it to false, as loading the address anew brings the new
    // release.
    let isFormerRelease = true;
    // Added after signing in, so the app itself has loaded and just the code fetched later is
    // missing. Other requests fall back to the handlers set before.
    await page.route('**/*', (route, request) => {
      if (request.isNavigationRequest()) isFormerRelease = false;
      const isGone = isFormerRelease && request.url().endsWith('.js');
      return isGone ? route.fulfill({ status: 404 }) : route.fallback();
    });
    const details = page.getByRole('button', { name: 'Counter Lights, details' });
    await details.click();
    await answerAlert(page, 'Something went wrong', 'Try Again');
    // The app reloads on its own after the alert. Without this wait, the next click could still
    // land in the old document.
    await expect.poll(() => isFormerRelease).toBe(false);
    await details.click();
    await expect(page.locator('ion-modal')).toContainText('Counter Lights');
    await page.reload();
    await expect(details).toBeVisible();

    // Set after the reload has finished, because the navigation would have cleared it again.
    isFormerRelease = true;
    await openMenu(page);
    await page.getByText('Users', { exact: true }).click();
    await answerAlert(page, 'Something went wrong', 'Try Again');
    await expect(page.locator('app-user-list')).toContainText('Robin Maple');
    // A page, unlike the modal, has an address, so the app arrives there without a second click.
    await expect(page).toHaveURL(/\/user-list$/);
  });
});

test('the published web app has no developer buttons, and with the production cloud no developer area', async ({
  page,
  context,
  cloud,
}) => {
  // This tab goes first, while no cloud address is stored. Storage is shared, so afterwards it
  // would no longer show what the build does by default.
  await page.goto('/development/rssi-testing');
  await expect(page).not.toHaveURL(/development/);

  const other = await context.newPage();
  await other.addInitScript((address) => localStorage.setItem('cloudBaseUrl', address), cloud.address);
  await signIn(other);
  await other.goto(`/iot-bridge-settings/${(await cloud.named('IotBridge', 'Hallway Bridge')).id}`);
  // The filled-in name proves that the settings are on screen before the absence of the buttons is
  // checked.
  await expect(other.getByLabel('Device Name')).toHaveValue('Hallway Bridge');
  await expect(other.getByText(/Real Time Diagnostics|Delete Enrolled Nodes/)).toHaveCount(0);
});
