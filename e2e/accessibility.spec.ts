import { Page } from '@playwright/test';
import { expectAccessible } from './support/accessibility.ts';
import { expect, storeSignIn, test } from './support/app.ts';

const phone = { width: 390, height: 844 };
const desktop = { width: 1280, height: 800 };

/** Pages by their address, each with a text that shows once it is complete. */
const journeys: [title: string, pages: Record<string, string>, viewport?: typeof phone][] = [
  ['the home', { '/landing-tabs/devices': 'Workshop Meter', '/devices-on': 'Turn All Off' }],
  ['the home on a large screen', { '/landing-tabs/devices': 'Workshop Meter' }, desktop],
  ['activities and schedules', { '/landing-tabs/activities': 'Dinner', '/landing-tabs/schedules': 'Porch at Dusk' }],
  [
    'activities and schedules on a large screen',
    { '/landing-tabs/activities': 'Dinner', '/landing-tabs/schedules': 'Porch at Dusk' },
    desktop,
  ],
  [
    'rooms',
    {
      '/room-details/1': 'Delete Room',
      '/add-devices-to-room/1': 'Porch Light',
      '/residence-settings/room-list/null': 'Hallway',
    },
  ],
  [
    'residences',
    {
      '/residence-settings/dashboard/null': 'Delete',
      '/residence-settings/home-away/settings/1': 'Away',
      '/user-list': 'Robin Maple',
    },
  ],
  [
    'the making of activities',
    {
      '/activities/setup-wizard/select-device-actions': 'Floor Lamp',
      '/activities/activity-details/1': 'Delete Activity',
    },
  ],
  ['a scene', { '/scenes/scene-details/1': 'Show on Home Screen' }],
  [
    'the making of schedules',
    { '/schedule-wizard/add-devices': 'Floor Lamp', '/schedules/schedule-settings/1': 'Delete Schedule' },
  ],
  ['settings of devices', { '/iot-switch-settings/1': 'Delete', '/iot-switch-advanced-settings/1': 'Advanced' }],
  [
    'the account',
    {
      '/global-settings/dashboard': 'Password',
      '/global-settings/edit-my-account': 'First Name',
      '/global-settings/change-my-password': 'Current Password',
    },
  ],
];

const canBeUsed = async (page: Page, pages: Record<string, string>) => {
  for (const [address, text] of Object.entries(pages)) {
    await page.goto(address);
    await expect(page.locator('.ion-page:not(.ion-page-hidden)').getByText(text).last()).toBeVisible();
    await expectAccessible(page, address);
  }
};

for (const viewport of [phone, desktop]) {
  test(`everybody can read and tap the web site at ${viewport.width} pixels`, async ({ page }) => {
    test.slow();
    await page.setViewportSize(viewport);
    await page.emulateMedia({ reducedMotion: 'reduce' });
    await canBeUsed(page, {
      '/wa/landing-page': 'Hire a Professional',
      '/wa/products': 'Plug-in Dimmer',
      '/wa/partners': 'stand-in',
      '/wa/marketing-support': 'stand-in',
      '/thirdparty': 'Open Source Software',
      '/privacy': '11. Contact',
      '/open-source': 'QVD01',
    });
  });
}

test('everybody can read and tap the way in', async ({ page }) => {
  await canBeUsed(page, {
    '/login': 'Sign Up',
    '/registration/sign-up': 'I accept the',
    '/forgot-password': 'Reset Password',
  });
});

test('everybody can read and tap HomeKit mode', async ({ page }) => {
  await canBeUsed(page, {
    '/homekit/onboarding/compatibility-info': 'QPD02',
    '/homekit/onboarding/select-usage-mode': 'Siri Only',
    '/homekit/onboarding/usage-mode-homekit-only': 'Yes, Continue',
    '/homekit/onboarding/usage-mode-mixed': 'What generation',
    '/homekit/landing/devices': 'Home 0',
    '/homekit/landing/schedules': 'Sign Up',
  });
});

for (const [title, pages, viewport = phone] of journeys) {
  test(`everybody can read and tap ${title}`, async ({ page }) => {
    await page.setViewportSize(viewport);
    await storeSignIn(page);
    await page.addInitScript(() => localStorage.setItem('landingTabsTourCompleted', 'true'));
    await canBeUsed(page, pages);
  });
}

test('everybody can read and tap dialogs and the controls of devices', async ({ page }) => {
  await storeSignIn(page);
  await page.addInitScript(() => localStorage.setItem('landingTabsTourCompleted', 'true'));
  await page.goto('/landing-tabs/devices');
  for (const device of ['Floor Lamp', 'Ceiling Fan', 'Reading Light', 'Door Controller']) {
    await page.getByRole('button', { name: `${device}, details` }).click();
    await expect(page.locator('ion-modal').getByText(device, { exact: true })).toBeVisible();
    await expectAccessible(page, device);
    await page.locator('ion-modal').getByRole('button', { name: 'Close' }).click();
    await expect(page.locator('ion-modal')).toHaveCount(0);
  }
  await page.locator('app-home-away ion-segment-button', { hasText: 'Away' }).click();
  await expect(page.locator('ion-alert')).toBeVisible();
  await expectAccessible(page, 'dialog');
});

const dialogs: [name: string, address: string, opener: string][] = [
  ['Add to home', '/landing-tabs/devices', 'Add to this home'],
  ['Residences', '/landing-tabs/devices', 'Maple Street'],
  ['Floor Lamp', '/landing-tabs/devices', 'Floor Lamp, details'],
  ['Choose an Icon', '/iot-switch-settings/1', 'Choose an Icon'],
  ['Status LED Behavior', '/iot-switch-advanced-settings/1', 'Status LED Behavior'],
  ['Time', '/schedules/set-times/1', 'AM'],
];

for (const [name, address, opener] of dialogs) {
  test(`the dialog "${name}" says its name, takes the keyboard and gives it back`, async ({ page }) => {
    await storeSignIn(page);
    await page.addInitScript(() => localStorage.setItem('landingTabsTourCompleted', 'true'));
    await page.goto(address);
    const button = page.locator('#mainRouterOutlet').getByRole('button', { name: opener }).first();
    await expect(button).toBeAttached();
    await expect(page.locator('ion-loading')).toHaveCount(0);
    await button.press('Enter');
    await expect(page.getByRole('dialog', { name, exact: true })).toBeVisible();
    await expect(page.locator(':is(ion-modal, ion-action-sheet):focus-within')).toHaveCount(1);
    await page.keyboard.press('Escape');
    await expect(button).toBeFocused();
  });
}
