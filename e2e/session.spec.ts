import { Page } from '@playwright/test';
import { demo, expect, signIn, test } from './support/app.ts';

const devices = (page: Page) => page.locator('app-iot-device-card');
const device = (page: Page, name: string) => devices(page).filter({ hasText: name });
const tokenKeys = (page: Page) =>
  page.evaluate(() => Object.keys(localStorage).filter((key) => key.startsWith('$HarlundCloud$')));

test('a reload keeps the person signed in, with one live connection', async ({ page, cloud }) => {
  await signIn(page);
  await expect(devices(page).first()).toBeVisible();
  await page.goto('/');
  await page.waitForURL('**/landing-tabs/devices');
  await expect(devices(page).first()).toBeVisible();
  await expect.poll(async () => (await cloud.sockets()).length).toBe(1);
});

test('a change made elsewhere shows at once', async ({ page, cloud }) => {
  await signIn(page);
  const lamp = await cloud.named('IotSwitch', 'Reading Light');
  const state = device(page, lamp.name).locator('[aria-pressed]');
  await expect(state).toHaveAttribute('aria-pressed', 'false');
  await expect
    .poll(async () => (await cloud.sockets()).flatMap(({ subscriptions }: any) => subscriptions))
    .toContain(`IotSwitch/${lamp.id}`);
  await cloud.change('IotSwitch', lamp.id, { power: 'ON' });
  await expect(state).toHaveAttribute('aria-pressed', 'true');
});

test('the next person sees nothing of the former one', async ({ page, cloud }) => {
  const guest = { email: 'guest@harlund.test', password: 'Lights0n!' };
  const reply = await page.request.post(`${cloud.address}/api/Person`, { data: guest });
  await cloud.change('Person', (await reply.json()).id, { emailVerified: true });
  await page.setViewportSize({ width: 1200, height: 800 });
  await signIn(page);
  await expect(devices(page).first()).toBeVisible();
  await page.getByText('Logout', { exact: true }).click();
  await page.waitForURL('**/login');
  await expect(page.locator('ion-loading')).toHaveCount(0);
  await expect(page.getByLabel('Email')).toHaveValue(demo.email);
  await page.getByLabel('Email').fill(guest.email);
  await page.getByLabel('Password', { exact: true }).fill(guest.password);
  await page.locator('ion-content').getByRole('button', { name: 'Login', exact: true }).click();
  await expect(page).not.toHaveURL(/login/);
  await expect(page.locator('ion-loading')).toHaveCount(0);
  await expect(devices(page)).toHaveCount(0);
});

test.describe('without a valid sign-in', () => {
  test.use({ expectedErrors: [/401|AccountManagerService/] });

  test('a token that the cloud refuses is dropped', async ({ page, cloud }) => {
    await signIn(page);
    await cloud.revokeTokens(demo.email);
    await page.goto('/');
    await page.waitForURL('**/wa/landing-page');
    expect(await tokenKeys(page)).toEqual([]);
  });
});

test.describe('without a connection', () => {
  test.use({ expectedErrors: [/ERR_|WebSocket|Failed to load|LoginPage/] });

  const tryToSignIn = async (page: Page) => {
    await page.getByLabel('Email').fill(demo.email);
    await page.getByLabel('Password', { exact: true }).fill(demo.password);
    await page.getByRole('button', { name: 'Login', exact: true }).click();
  };

  test('the login page says so until the internet is back', async ({ page, context }) => {
    await page.goto('/login');
    await page.waitForTimeout(4000); // the notice itself is fetched ahead of time
    await context.setOffline(true);
    await tryToSignIn(page);
    const modal = page.locator('app-connection-down-modal');
    await expect(modal.getByText('Cannot Connect')).toBeVisible({ timeout: 20_000 });
    await expect(modal.getByText('Back to Login')).toBeVisible();
    await context.setOffline(false);
    await expect(modal).toHaveCount(0, { timeout: 20_000 });
  });
});
