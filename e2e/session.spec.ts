import { Page } from '@playwright/test';
import { demo, expect, signIn, storeSignIn, test } from './support/app.ts';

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
  await expect.poll(() => cloud.sockets()).toEqual([]);
  await page.getByLabel('Email').fill(guest.email);
  await page.getByLabel('Password', { exact: true }).fill(guest.password);
  await page.locator('ion-content').getByRole('button', { name: 'Login', exact: true }).click();
  await expect(page).not.toHaveURL(/login/);
  await expect(page.locator('ion-loading')).toHaveCount(0);
  await expect(devices(page)).toHaveCount(0);
});

test('the chosen home is kept with the person; when it is gone, the first one takes its place', async ({
  page,
  cloud,
}) => {
  await page.setViewportSize({ width: 1200, height: 800 });
  const { id } = await storeSignIn(page);
  await page.goto('/landing-tabs/devices');
  await page.getByRole('navigation', { name: 'Menu' }).getByRole('button', { name: 'Maple Street' }).click();
  await page.locator('ion-action-sheet').getByRole('button', { name: 'Lake Cabin' }).click();
  await expect(device(page, 'Deck Lights')).toBeVisible();
  await expect(device(page, 'Floor Lamp')).toHaveCount(0);
  const storedHomes = async () =>
    (await cloud.records('Preference')).filter(({ name }) => /lastSelected/.test(name)).map(({ value }) => value);
  await expect.poll(storedHomes).toEqual(['2']);

  await page.reload();
  await expect(device(page, 'Deck Lights')).toBeVisible();
  await page.request.delete('/api/Residences/2', { headers: { authorization: id } });
  await page.reload();
  await expect(device(page, 'Floor Lamp')).toBeVisible();
  await expect.poll(storedHomes).toEqual(['1']);
});

test('what changed while the app was paused shows when it comes back', async ({ page, cloud }) => {
  await storeSignIn(page);
  await page.goto('/landing-tabs/devices');
  await expect(device(page, 'Reading Light')).toContainText('Off');
  await expect.poll(async () => (await cloud.sockets()).length).toBe(1);
  await page.evaluate(() => document.dispatchEvent(new Event('pause')));
  await expect.poll(() => cloud.sockets()).toEqual([]);
  await cloud.change('IotSwitch', (await cloud.named('IotSwitch', 'Reading Light')).id, { power: 'ON' });
  await page.evaluate(() => document.dispatchEvent(new Event('resume')));
  await expect(device(page, 'Reading Light')).toContainText('On');
});

test('each record is subscribed to once, by however many pages, also on a new connection', async ({ page, cloud }) => {
  await storeSignIn(page);
  await page.goto('/landing-tabs/devices');
  const lamp = await cloud.named('IotSwitch', 'Floor Lamp');
  /** What the only connection has said about the lamp. */
  const frames = async () => {
    const sockets: { frames: { type: string; subscription?: { modelName: string; modelId: number } }[] }[] =
      await cloud.sockets();
    return sockets.map((socket) =>
      socket.frames
        .filter(({ subscription }) => subscription?.modelName === 'IotSwitch' && subscription.modelId === lamp.id)
        .map(({ type }) => type),
    );
  };
  await expect.poll(frames).toEqual([['subscribe']]);
  await page.getByRole('button', { name: 'Living Room' }).click();
  await expect(page.locator('app-room-details')).toContainText('Floor Lamp');
  await cloud.dropSockets();
  await expect.poll(frames).toEqual([]);
  await expect.poll(frames, { timeout: 20_000 }).toEqual([['subscribe']]);
  await cloud.change('IotSwitch', lamp.id, { power: 'OFF' });
  await expect(page.getByRole('switch', { name: 'Floor Lamp, power' })).not.toBeChecked();
});

test('testers who know the code choose another cloud, and go back with one tap', async ({ page }) => {
  await page.goto('/login');
  const alert = page.locator('ion-alert');
  const enter = async (code: string) => {
    await page.locator('app-login app-harlund-logo').click({ clickCount: 7 });
    await alert.getByPlaceholder('Enter Auth Code').fill(code);
    await alert.getByRole('button', { name: 'Confirm Code' }).click();
  };
  await enter('open sesame');
  await expect(alert).toContainText('Cloud Change Failed');
  await alert.getByRole('button', { name: 'OK' }).click();
  await expect(alert).toHaveCount(0);
  await enter('TQBZWM4K');
  await expect(alert).toContainText('Select Cloud');
  await alert.getByRole('radio', { name: 'QA' }).click();
  await alert.getByRole('button', { name: 'Switch Cloud' }).click();
  const notice = page.getByText('(The QA cloud is for testers and developers)');
  await expect(notice).toBeVisible();
  await page.reload();
  await expect(notice).toBeVisible();
  await page.getByRole('button', { name: 'RESET' }).click();
  await expect(notice).toBeHidden();
});

test.describe('without a valid sign-in', () => {
  test.use({ expectedErrors: /401|AccountManagerService/ });

  test('a token that the cloud refuses is dropped', async ({ page, cloud }) => {
    await signIn(page);
    await cloud.revokeTokens(demo.email);
    await page.goto('/');
    await page.waitForURL('**/wa/landing-page');
    expect(await tokenKeys(page)).toEqual([]);
  });
});

test.describe('without a connection', () => {
  /** What tells of a lost connection is fetched a second after the first page, sooner than anybody has typed. */
  const goOffline = async (page: Page) => {
    await page.waitForTimeout(2000);
    await page.context().setOffline(true);
  };

  test.use({ expectedErrors: /ERR_|WebSocket|Failed to load|LoginPage|AccountManager|AppErrorHandler/ });

  const tryToSignIn = async (page: Page) => {
    await page.getByLabel('Email').fill(demo.email);
    await page.getByLabel('Password', { exact: true }).fill(demo.password);
    await page.getByRole('button', { name: 'Login', exact: true }).click();
  };

  test('the login page says so until the internet is back', async ({ page, context }) => {
    await page.goto('/login');
    await expect(page.getByLabel('Email')).toBeVisible();
    await goOffline(page);
    await tryToSignIn(page);
    const modal = page.locator('app-connection-down-modal');
    await expect(modal.getByText('Cannot Connect')).toBeVisible({ timeout: 20_000 });
    await expect(modal.getByText('Back to Login')).toBeVisible();
    await context.setOffline(false);
    await expect(modal).toHaveCount(0, { timeout: 20_000 });
  });

  test('a cloud that is down is told apart from missing internet', async ({ page, cloud }) => {
    await page.clock.install();
    await page.goto('/login');
    await expect(page.getByLabel('Email')).toBeVisible();
    await cloud.reachable(false);
    const isNoticed = page.waitForEvent('console', (message) =>
      /onCoarseConnectionChange.*hcs\W+false/.test(message.text()),
    );
    await page.clock.fastForward(10_000); // the app looks after the cloud every few seconds
    await isNoticed;
    await tryToSignIn(page);
    const modal = page.locator('app-connection-down-modal');
    await expect(modal.getByText("We're on the case!")).toBeVisible({ timeout: 20_000 });
    await modal.getByRole('button', { name: 'Contact Support' }).click();
    await page.waitForURL('**/support/contact-us');
    await expect(modal).toHaveCount(0);
    await expect(page.locator('app-support-contact-us').getByText('support@harlund.example')).toBeVisible();
  });

  test('who signs out offline comes to the login page and is told', async ({ page }) => {
    await page.setViewportSize({ width: 1200, height: 800 });
    await storeSignIn(page);
    await page.goto('/landing-tabs/devices');
    await expect(device(page, 'Floor Lamp')).toBeVisible();
    await goOffline(page);
    await page.getByText('Logout', { exact: true }).click();
    await expect(page.locator('app-connection-down-modal').getByText('Cannot Connect')).toBeVisible();
    await expect(page).toHaveURL(/login$/);
  });
});
