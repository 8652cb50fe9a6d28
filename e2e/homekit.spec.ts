import type { Page } from '@playwright/test';
import { expect, storeSignIn, test } from './support/app.ts';

const button = (page: Page, name: string) => page.getByRole('button', { name, exact: true });
const card = (page: Page, name: string) => page.locator('app-iot-device-card', { hasText: name });
const names = (page: Page) => page.locator('.iot-device-card-name');

/** Sets how the simulated HomeKit behaves from the start of the app. */
const startWith = (page: Page, homeKit: object) =>
  page.addInitScript((homeKit) => Object.assign(window, { simulatedPhone: { homeKit } }), homeKit);
const steer = (page: Page, controls: object) =>
  page.evaluate((controls) => void Object.assign((window as any).simulatedPhone.homeKit, controls), controls);
const report = (page: Page, modelName: string, action: string, value: object) =>
  page.evaluate((change) => (window as any).simulatedPhone.homeKit.report(change), { modelName, action, value });

async function expectDevicesTab(page: Page): Promise<void> {
  await expect(page).toHaveURL(/\/homekit\/landing\/devices$/);
  await expect(card(page, 'Dining Room')).toBeVisible();
  await expect(page.locator('ion-loading')).toHaveCount(0);
}

async function openDevicesTab(page: Page): Promise<void> {
  await page.goto('/homekit/landing');
  await expectDevicesTab(page);
}

async function chooseUsage(page: Page, usage: string): Promise<void> {
  await page.goto('/login');
  await button(page, 'Use with HomeKit® Only').click();
  await page.locator('app-homekit-onboarding-compatibility-info').getByRole('button', { name: 'Continue' }).click();
  const choice = page.locator('app-homekit-onboarding-select-usage-mode');
  await expect(choice.getByRole('button', { name: 'Continue' })).toBeDisabled();
  await button(page, usage).click();
  await choice.getByRole('button', { name: 'Continue' }).click();
}

async function chooseHome(page: Page, name: string): Promise<void> {
  await page.locator('ion-select').click();
  await page.getByRole('radio', { name }).click();
  await page.locator('ion-alert').getByRole('button', { name: 'Ok' }).click();
  await expect(page.locator('ion-alert')).toHaveCount(0);
}

for (const viewport of [
  { width: 390, height: 844 },
  { width: 1280, height: 800 },
]) {
  test(`reloading /homekit/landing shows the devices tab and its menu, ${viewport.width} px wide`, async ({ page }) => {
    await page.setViewportSize(viewport);
    await openDevicesTab(page);
    await page.reload();
    await expectDevicesTab(page);
    await expect(names(page)).toHaveText([
      'Bedroom',
      'Dining Room',
      'Hallway',
      'Chandelier',
      'Table Lamp',
      'Coffee Maker',
      'Pantry',
      'Porch Light',
      'Garage',
    ]);

    await expect(page.locator('app-side-menu-homekit')).toBeAttached();
    await button(page, 'Menu').click();
    await page.getByText('Sign in with My Harlund').click();
    await expect(page).toHaveURL(/\/login$/);
  });
}

test('the tabs that need an account invite to sign up, and have the menu after a reload too', async ({ page }) => {
  await page.goto('/homekit/landing/schedules');
  await expect(page.getByRole('heading', { name: 'Schedules for Your Day' })).toBeVisible();
  await expect(page.getByRole('tab', { name: 'Schedules' })).toHaveAttribute('aria-selected', 'true');
  await expect(page.locator('app-side-menu-homekit')).toBeAttached();

  await page.getByRole('tab', { name: 'Home' }).click();
  await expectDevicesTab(page);
  await page.getByRole('tab', { name: 'Activities' }).click();
  await expect(page.getByText('with a single touch. Create them with a My Harlund account.')).toBeVisible();
  await button(page, 'Sign Up').click();
  await expect(page).toHaveURL(/\/registration\/sign-up$/);
});

test('the onboarding leads from the login page to the devices, and is skipped the next time', async ({ page }) => {
  await chooseUsage(page, 'Siri Only');
  await button(page, 'Yes, Continue').click();
  await expectDevicesTab(page);

  await page.locator('app-homekit-landing-devices').getByRole('button', { name: 'Back' }).click();
  await expect(page).toHaveURL(/\/login$/);
  await page.reload();
  await button(page, 'Use with HomeKit® Only').click();
  await expectDevicesTab(page);
});

test('another voice assistant needs an account; back keeps the choice, and closing ends the mode', async ({ page }) => {
  await chooseUsage(page, 'Siri + Another Voice Assistant');
  await expect(button(page, 'Create a My Harlund Account')).toBeVisible();
  await page.locator('app-homekit-onboarding-usage-mode-mixed').getByRole('button', { name: 'Back' }).click();
  await expect(button(page, 'Siri + Another Voice Assistant')).toHaveAttribute('aria-pressed', 'true');
  await expect(page.locator('app-side-menu-homekit')).toBeAttached();

  await page.locator('app-homekit-onboarding-select-usage-mode').getByRole('button', { name: 'Close' }).click();
  await expect(page).toHaveURL(/\/login$/);
  await expect(page.locator('app-side-menu-homekit')).toHaveCount(0);
});

test('a card switches its accessory, and goes back when that fails', async ({ page }) => {
  await openDevicesTab(page);
  await button(page, 'Bedroom Off').click();
  await expect(button(page, 'Bedroom On, 45%')).toHaveAttribute('aria-pressed', 'true');

  await steer(page, { failing: ['writeCharacteristic'] });
  const refusal = page.waitForEvent('console', (message) => message.text().includes('failed to set power'));
  await button(page, 'Bedroom On, 45%').click();
  await refusal;
  await expect(button(page, 'Bedroom On, 45%')).toHaveAttribute('aria-pressed', 'true');
});

test('the cards follow what happens in the home', async ({ page }) => {
  await openDevicesTab(page);
  await report(page, 'characteristic', 'saved', { id: 'home-0-accessory-0-Brightness', value: 85 });
  await expect(card(page, 'Dining Room')).toContainText('On, 85%');
  await report(page, 'accessory', 'saved', { id: 'home-0-accessory-2', isReachable: false });
  await expect(card(page, 'Porch Light')).toContainText('Offline');

  await report(page, 'accessory', 'saved', { id: 'lock', homeId: 'home-0', name: 'Door Lock', isReachable: true });
  await expect(card(page, 'Door Lock'), 'what has no power is not said to be off').toHaveText('Door Lock');

  await report(page, 'home', 'saved', { id: 'home-2', isPrimary: true });
  await report(page, 'home', 'deleted', { id: 'home-0' });
  await expect(card(page, 'Upstairs Bridge')).toContainText('Connected');
  for (const id of ['home-1', 'home-2']) await report(page, 'home', 'deleted', { id });
  await expect(page.getByText('No Homes Found')).toBeVisible();
  await expect(button(page, 'Add a Device')).toHaveCount(0);
});

test('the chosen home is remembered', async ({ page }) => {
  await openDevicesTab(page);
  await chooseHome(page, 'Home 2');
  await expect(card(page, '[Bridged] Stairs')).toBeVisible();
  await expect(card(page, 'Garage')).toHaveCount(0);
  await page.reload();
  await expect(card(page, '[Bridged] Stairs')).toBeVisible();
});

const reloads: Record<string, (page: Page) => Promise<void>> = {
  'coming back from the settings of an accessory': async (page) => {
    await button(page, 'Bedroom, details').click();
    await expect(page).toHaveURL(/\/homekit\/device-settings\/home-0-accessory-1$/);
    await expect(card(page, 'Bedroom')).toBeHidden();
    await page.goBack();
  },
  'coming back to the app': async (page) => {
    await page.evaluate(() => document.dispatchEvent(new Event('pause')));
    await page.waitForTimeout(400); // the pause
    await page.evaluate(() => document.dispatchEvent(new Event('resume')));
  },
  'pulling the list down': async (page) => {
    await page.mouse.move(195, 165);
    await page.mouse.down();
    await page.mouse.move(195, 600, { steps: 30 });
    await page.mouse.up();
  },
};

for (const [occasion, provoke] of Object.entries(reloads)) {
  test(`${occasion} shows what changed without a notice`, async ({ page }) => {
    await startWith(page, { failing: ['setAccessoryScopeNotificationsEnabled'] });
    await openDevicesTab(page);
    await report(page, 'characteristic', 'saved', { id: 'home-0-accessory-0-PowerState', value: 0 });
    await expect(card(page, 'Dining Room')).toContainText('On, 40%');
    await provoke(page);
    await expect(card(page, 'Dining Room')).toContainText('Off');
  });
}

test('without the two-wire feature only testers on another cloud find the add button', async ({ page, cloud }) => {
  await openDevicesTab(page);
  await expect(button(page, 'Add a Device')).toBeVisible();

  await cloud.change('HcsApp', 'VS_2WIRE', { releaseRestriction: 'BETA' });
  await openDevicesTab(page);
  await expect(button(page, 'Add a Device').or(page.locator('.activator'))).toHaveCount(0);

  await page.evaluate(() => localStorage.setItem('cloudBaseUrl', `http://qa.localhost:${location.port}`));
  await openDevicesTab(page);
  await page.locator('.activator').click({ clickCount: 7 });
  await button(page, 'Add a Device').click();
  await expect(page).toHaveURL(/\/homekit\/enrollment\/device-type-selection$/);
});

test.describe('when HomeKit refuses', () => {
  test.use({ expectedErrors: /could not load the homes|initialize\(\) FATAL/ });

  test('the permission can be asked again; homes that fail to load end the mode', async ({ page }) => {
    await startWith(page, { permission: 'restricted' });
    await chooseUsage(page, 'Siri Only');
    await button(page, 'Yes, Continue').click();
    await page.getByRole('alertdialog', { name: 'Home Data Access Required' }).getByRole('button').click();

    await steer(page, { permission: 'authorized', failing: ['getHomes'] });
    await button(page, 'Yes, Continue').click();
    await page.getByRole('alertdialog', { name: 'No HomeKit® Homes Found' }).getByRole('button').click();
    await expect(page).toHaveURL(/\/login$/);
    await button(page, 'Use with HomeKit® Only').click();
    await expect(page).toHaveURL(/\/homekit\/onboarding\/compatibility-info$/);
  });

  for (const [what, controls] of Object.entries({
    'the permission': { permission: 'restricted' },
    'the accessories': { failing: ['getHomeConfiguration'] },
  })) {
    test(`${what}, the home is not shown as empty, and a second try loads it`, async ({ page }) => {
      await startWith(page, controls);
      await page.goto('/homekit/landing');
      await expect(page.getByText("Couldn't Load Your Home")).toBeVisible();
      await steer(page, { permission: 'authorized', failing: [] });
      await button(page, 'Try Again').click();
      await expectDevicesTab(page);
    });
  }
});

test('somebody who goes from HomeKit mode to the cloud home by the web header sees it live', async ({
  page,
  cloud,
}) => {
  await page.setViewportSize({ width: 1280, height: 800 });
  await storeSignIn(page);
  await openDevicesTab(page);
  await page.locator('app-web-header').getByRole('button', { name: 'Maple Street' }).click();
  const { id } = await cloud.named('IotSwitch', 'Reading Light');
  await expect.poll(async () => JSON.stringify(await cloud.sockets())).toContain(`IotSwitch/${id}`);
});
