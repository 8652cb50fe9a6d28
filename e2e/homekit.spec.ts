/*
 * Covers HomeKit mode as a whole: the onboarding, the list of devices, the choice of home, and
 * what is shown when HomeKit or an accessory fails. Three things are steered from outside: `page`
 * for what the user does, `hardware` for the homes and accessories, and the pretend HomeKit for
 * permissions and failing calls. `startWith` has to come before the app is opened, whereas `steer`
 * changes an app that is already running. After a change the tests wait for the cards to follow,
 * mostly without opening the page again.
 */
import type { Page } from '@playwright/test';
import { expectAccessible } from './support/accessibility.ts';
import { expect } from './support/app.ts';
import { answerAlert } from './support/dialogs.ts';
import { startPhoneWith, steerPhone } from './support/hardware.ts';
import {
  button,
  card,
  chooseHome,
  expectCardToSwitch,
  expectDevicesTab,
  ids,
  openDevicesTab,
  openSettings,
  startAt,
  test,
} from './support/homekit.ts';

test.use({ build: 'local-phone' });

/** Sets how the pretend HomeKit behaves: from the start of the app, and from now on. */
const startWith = (page: Page, homeKit: object) => startPhoneWith(page, { homeKit });
const steer = (page: Page, homeKit: object) => steerPhone(page, { homeKit });

/**
 * Goes from the login page up to the chosen usage and stops there, since what follows differs: a
 * button that asks for the permission, or the offer of an account.
 */
async function chooseUsage(page: Page, usage: string): Promise<void> {
  await page.goto('/login');
  await button(page, 'Use with HomeKit® Only').click();
  await page.locator('app-homekit-onboarding-compatibility-info').getByRole('button', { name: 'Continue' }).click();
  const choice = page.locator('app-homekit-onboarding-select-usage-mode');
  // There is no usage chosen in advance, so this must be off until one is picked.
  await expect(choice.getByRole('button', { name: 'Continue' })).toBeDisabled();
  await button(page, usage).click();
  await choice.getByRole('button', { name: 'Continue' }).click();
}

test('the accessories are listed by model and name', async ({ page }) => {
  await openDevicesTab(page);
  // Sorted by model first and by name only within it, which is why 'Hallway' stands before
  // 'Chandelier'.
  await expect(page.locator('.iot-device-card-name')).toHaveText([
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
  await expect(card(page, 'Pantry')).toContainText('On');
  await expectAccessible(page, 'devices');
});

test('the onboarding leads from the login page to the devices, and is skipped the next time', async ({ page }) => {
  await chooseUsage(page, 'Siri Only');
  await button(page, 'Yes, Continue').click();
  await expectDevicesTab(page);

  await page.locator('app-homekit-landing-devices').getByRole('button', { name: 'Back' }).click();
  await expect(page).toHaveURL(/\/login$/);
  // Clears what the app holds in memory, so the onboarding can only be skipped because its
  // completion was stored.
  await page.reload();
  await button(page, 'Use with HomeKit® Only').click();
  await expectDevicesTab(page);
});

test('another voice assistant needs an account; back keeps the choice, and closing ends the mode', async ({ page }) => {
  await chooseUsage(page, 'Siri + Another Voice Assistant');
  await expect(button(page, 'Create a My Harlund Account')).toBeVisible();
  await page.locator('app-homekit-onboarding-usage-mode-mixed').getByRole('button', { name: 'Back' }).click();
  await expect(button(page, 'Siri + Another Voice Assistant')).toHaveAttribute('aria-pressed', 'true');
  // Going back is not leaving: the menu that belongs to the mode is still there, and only closing
  // takes it away.
  await expect(page.locator('app-side-menu-homekit')).toBeAttached();

  await page.locator('app-homekit-onboarding-select-usage-mode').getByRole('button', { name: 'Close' }).click();
  await expect(page).toHaveURL(/\/login$/);
  await expect(page.locator('app-side-menu-homekit')).toHaveCount(0);
});

test('a card switches its accessory, and goes back when that fails', async ({ page, hardware }) => {
  await openDevicesTab(page);
  await button(page, 'Bedroom Off').click();
  await expect(button(page, 'Bedroom On, 45%')).toHaveAttribute('aria-pressed', 'true');
  // The card may change before the accessory has done so; polling gives the command time to
  // arrive.
  await expect.poll(async () => (await hardware.device(ids.bedroom))['powerState']).toBe(1);

  await hardware.fail({ device: ids.bedroom, path: 'powerState', status: 500 });
  // Listening starts before the click and is awaited after it, since the message could otherwise
  // be missed.
  const refusal = page.waitForEvent('console', (message) => message.text().includes('failed to set power'));
  await button(page, 'Bedroom On, 45%').click();
  // The button reads 'On, 45%' before the click as well. Without waiting for the refusal, the last
  // check could pass before anything had happened.
  await refusal;
  await expect(button(page, 'Bedroom On, 45%')).toHaveAttribute('aria-pressed', 'true');
});

test('an accessory that does not answer holds up no other', async ({ page, hardware }) => {
  // Set before the tab opens, so that the list has to come up although one accessory never tells
  // its state.
  await hardware.fail({ device: ids.bedroom, path: 'all', status: 'hang' });
  await openDevicesTab(page);
  await hardware.fail({ device: ids.porchLight, path: 'powerState', status: 'hang' });
  // Finds the switch by being on instead of by its name. Its command then hangs, and the pantry
  // has to switch all the same.
  await card(page, 'Porch Light').getByRole('button', { pressed: true }).click();
  await expectCardToSwitch(page, hardware, 'Pantry', ids.pantry);
});

test('the cards follow what happens in the home', async ({ page, hardware }) => {
  await openDevicesTab(page);
  await expect(card(page, 'Dining Room')).toContainText('On, 40%');
  await hardware.change(ids.diningRoom, { brightness: 85 });
  await expect(card(page, 'Dining Room')).toContainText('On, 85%');
  await hardware.change(ids.porchLight, { isInRange: false });
  await expect(card(page, 'Porch Light')).toContainText('Offline');
  // Changed while out of range: the card has to fetch the state on return and not show the one
  // from before.
  await hardware.change(ids.porchLight, { powerState: 0 });
  await hardware.change(ids.porchLight, { isInRange: true });
  await expect(button(page, 'Porch Light Off')).toBeVisible();

  await hardware.add({ id: 'lock', kind: 'homekit-accessory', model: 'Lock', homeId: 'home-0', name: 'Door Lock' });
  // A plain string has to match the whole text, so an added 'Off' would fail.
  await expect(card(page, 'Door Lock'), 'what has no power is not said to be off').toHaveText('Door Lock');
  await hardware.change('lock', { homeId: null });
  await expect(card(page, 'Door Lock')).toHaveCount(0);

  // Another home is made the primary one before the shown home is deleted, so that the app has a
  // definite one to turn to; a card of 'home-2' proves that it did.
  await hardware.saveHome('home-2', { isPrimary: true });
  await hardware.deleteHome('home-0');
  await expect(card(page, 'Upstairs Bridge')).toContainText('Connected');
  for (const id of ['home-1', 'home-2']) await hardware.deleteHome(id);
  await expect(page.getByText('No Homes Found')).toBeVisible();
  // A device cannot be added without a home, so the button goes together with the last one.
  await expect(button(page, 'Add a Device')).toHaveCount(0);
});

test('the chosen home is remembered', async ({ page }) => {
  await openDevicesTab(page);
  await chooseHome(page, 'Home 2');
  await expect(card(page, '[Bridged] Stairs')).toBeVisible();
  await expect(card(page, 'Garage')).toHaveCount(0);
  // Opens the app's tab anew, so the choice has to come from what was kept and not from the page's
  // memory.
  await openDevicesTab(page);
  await expect(card(page, '[Bridged] Stairs')).toBeVisible();
});

/**
 * Maps the words used in the test title to the action that should make the app read the home
 * again. An action starts and ends on the devices tab.
 */
const reloads: Record<string, (page: Page) => Promise<void>> = {
  'coming back from the settings of an accessory': async (page) => {
    await button(page, 'Bedroom, details').click();
    await expect(page).toHaveURL(/\/homekit\/device-settings\/home-0-accessory-1$/);
    // The list must really have been left before going back, or there would be no return that
    // could cause the reload.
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
    // Moves in small steps, 435 pixels in 30 parts or 14.5 each, since the gesture is recognised
    // from a movement and not from a jump.
    await page.mouse.move(195, 600, { steps: 30 });
    await page.mouse.up();
  },
};

for (const [occasion, provoke] of Object.entries(reloads)) {
  test(`${occasion} shows what changed without a notice`, async ({ page, hardware }) => {
    // With notices working, the card would follow the change by itself, as tested above, and the
    // reload would prove nothing. The call therefore has to fail from the start.
    await startWith(page, { failing: ['setAccessoryScopeNotificationsEnabled'] });
    await openDevicesTab(page);
    await expect(card(page, 'Dining Room')).toContainText('On, 40%');
    await hardware.change(ids.diningRoom, { powerState: 0 });
    await provoke(page);
    await expect(card(page, 'Dining Room')).toContainText('Off');
  });
}

test.describe('when HomeKit refuses', () => {
  test.use({ expectedErrors: /could not load/ });

  test('the permission can be asked again; homes that fail to load end the mode', async ({ page }) => {
    await startWith(page, { permission: 'restricted' });
    await chooseUsage(page, 'Siri Only');
    await button(page, 'Yes, Continue').click();
    await answerAlert(page, 'Home Data Access Required');

    // The permission is there now, but the next call fails, so the second try gets one step
    // further than the first.
    await steer(page, { permission: 'authorized', failing: ['getHomes'] });
    await button(page, 'Yes, Continue').click();
    await answerAlert(page, 'No HomeKit® Homes Found');
    await expect(page).toHaveURL(/\/login$/);
    await button(page, 'Use with HomeKit® Only').click();
    // Shows that the mode was ended: a finished onboarding would have led straight to the devices.
    await expect(page).toHaveURL(/\/homekit\/onboarding\/compatibility-info$/);
  });

  test('a reload, the cards stay and the failure is told', async ({ page }) => {
    await openDevicesTab(page);
    // Broken only after the list has loaded, so there are cards that must survive the reload
    // caused by coming back from the settings.
    await steer(page, { failing: ['getHomeConfiguration'] });
    await button(await openSettings(page, 'Bedroom'), 'Back').click();
    await expect(page.getByText("Couldn't Load Your Home")).toBeVisible();
    // The failure is told beside the cards and not in place of them.
    await expectDevicesTab(page);
    await steer(page, { failing: [] });
    await button(page, 'Try Again').click();
    await expect(page.getByText("Couldn't Load Your Home")).toHaveCount(0);
  });

  for (const [what, controls] of Object.entries({
    'the permission': { permission: 'restricted' },
    'the accessories': { failing: ['getHomeConfiguration'] },
  })) {
    test(`${what}, the home is not shown as empty, and a second try loads it`, async ({ page }) => {
      await startWith(page, controls);
      await startAt(page, '/homekit/landing');
      await expect(page.getByText("Couldn't Load Your Home")).toBeVisible();
      // Sets both controls, whichever the case had spoiled, so one line repairs either of them.
      await steer(page, { permission: 'authorized', failing: [] });
      await button(page, 'Try Again').click();
      await expectDevicesTab(page);
    });
  }
});

test.describe('on an Android phone', () => {
  test.use({ phone: 'android' });

  test('the login page does not offer HomeKit', async ({ page }) => {
    await page.goto('/login');
    // Waits for the login page to be drawn; the count of zero below would also hold for an empty
    // page.
    await expect(page.locator('app-login').getByRole('button', { name: 'Sign Up' })).toBeVisible();
    await expect(button(page, 'Use with HomeKit® Only')).toHaveCount(0);
  });
});
