import { findChromium, withoutInternet } from '../tools/chromium.mjs';
import { expect, signIn, test } from './support/app.ts';
import { updateRow } from './support/firmware.ts';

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
  await other.goBack();
  await other.goBack();
  await here.click();
  await expect(there).toHaveAttribute('aria-pressed', 'true');
  await other.goto('/enrollment/load-center');
  await other.waitForURL('**/enrollment/download-mobile-app');
  await other.goto('/system-updates');
  await updateRow(other, 'Porch Light').getByRole('button').click();
  await expect(other.getByText('Update this device with the My Harlund Mobile App.')).toBeVisible();
  expect((await cloud.writes()).filter(({ body }) => body?.ota)).toEqual([]);
  await other.goto('/support');
  await expect(other.getByText('Submit Feedback')).toBeVisible();
});

test('the published web app has no developer buttons, and with the production cloud no developer area', async ({
  page,
  context,
  cloud,
}) => {
  await page.goto('/development/rssi-testing');
  await expect(page).not.toHaveURL(/development/);

  const other = await context.newPage();
  await other.addInitScript((address) => localStorage.setItem('cloudBaseUrl', address), cloud.address);
  await signIn(other);
  await other.goto(`/iot-bridge-settings/${(await cloud.named('IotBridge', 'Hallway Bridge')).id}`);
  await expect(other.getByLabel('Device Name')).toHaveValue('Hallway Bridge');
  await expect(other.getByText(/Real Time Diagnostics|Delete Enrolled Nodes/)).toHaveCount(0);
});
