/*
 * Runs HomeKit mode in the browser without choosing the `local-phone` build, so the homes and
 * accessories come from a mock. The tests enter pages by address or reload them, since that
 * discards whatever earlier pages had in memory. They then check that the menu, the tabs and the
 * wizard still find their way, and where the mode hands over to the account and the cloud home.
 */
import { expect, storeSignIn, test } from './support/app.ts';
import { button, card, chooseHome, expectDevicesTab, openDevicesTab, screen } from './support/homekit.ts';

// Makes one test for each size. The width is part of the title because Playwright refuses two
// tests of the same title in one file.
for (const viewport of [
  { width: 390, height: 844 },
  { width: 1280, height: 800 },
]) {
  test(`reloading /homekit/landing shows the devices tab and its menu, ${viewport.width} px wide`, async ({ page }) => {
    await page.setViewportSize(viewport);
    await openDevicesTab(page);
    await page.reload();
    await expectDevicesTab(page);
    await expect(card(page, 'Accessory')).toHaveCount(9);

    // Attached and not visible, because the menu is in the DOM before it is opened by the click
    // below.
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

test("the mock's last home has two bridged accessories, and the wizard runs to its end", async ({ page }) => {
  await openDevicesTab(page);
  await chooseHome(page, 'Home 2');
  await expect(card(page, '[Bridged] ')).toHaveCount(2);
  await expect(card(page, 'Accessory')).toHaveCount(9);

  await button(page, 'Add a Device').click();
  await button(page, 'Plugin').click();
  await button(page, "Yes, let's go!").click();
  await expect(page.getByText('Communicating with HomeKit®')).toBeVisible();
  await button(page, 'Finish').click();
  await expectDevicesTab(page);
});

test('every page opens by its address; a step of the wizard that lacks its choices starts over', async ({ page }) => {
  // The first part of each key is also the name of the screen:
  // `device-settings/home-0-room-0-accessory-0` gives `device-settings`, and `system-updates`,
  // having no slash, gives itself.
  const pages = {
    'device-settings/home-0-room-0-accessory-0': 'Delete Device from Home',
    'device-advanced-settings/home-0-room-0-accessory-0': 'Auto Shutoff Time',
    'system-updates': 'All Clear!',
  };
  for (const [path, text] of Object.entries(pages)) {
    await page.goto(`/homekit/${path}`);
    await expect(screen(page, path.split('/')[0]).getByText(text).first()).toBeVisible();
  }
  // These steps build on choices made earlier in the wizard, which a fresh page load does not
  // have, so the address has to change to the first step.
  for (const step of ['device-generation-selection', 'device-join', 'select-wifi-bridge', 'bridge-peripheral-join']) {
    await page.goto(`/homekit/enrollment/${step}`);
    await expect(page).toHaveURL(/\/device-type-selection$/);
    await expect(button(page, 'Dimmer')).toBeVisible();
  }
});

test('without the two-wire feature only testers on another cloud find the add button', async ({ page, cloud }) => {
  await openDevicesTab(page);
  await expect(button(page, 'Add a Device')).toBeVisible();

  await cloud.change('HcsApp', 'VS_2WIRE', { releaseRestriction: 'BETA' });
  // Opened again so that the app starts with the changed restriction.
  await openDevicesTab(page);
  await expect(button(page, 'Add a Device').or(page.locator('.activator'))).toHaveCount(0);

  // Runs inside the page, so the value lands in the storage of the app's own origin and
  // `location.port` is the port the app is served from. It counts from the next opening on.
  await page.evaluate(() => localStorage.setItem('cloudBaseUrl', `http://qa.localhost:${location.port}`));
  await openDevicesTab(page);
  // One click is not enough here: `clickCount` sends seven in a row, after which the add button
  // can be used.
  await page.locator('.activator').click({ clickCount: 7 });
  await button(page, 'Add a Device').click();
  await expect(page).toHaveURL(/\/homekit\/enrollment\/device-type-selection$/);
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
  // Seeing the page is not proof enough of live data, so this waits for the subscription to the
  // switch itself, whose id is looked up by its name.
  await cloud.untilSubscribed(`IotSwitch/${id}`);
});
