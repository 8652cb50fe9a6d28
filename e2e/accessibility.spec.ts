/*
 * Turns tables of addresses into accessibility tests, one for each group, so that a failure names
 * the area it lies in. The tables differ in what has to come first: the login page, an opened
 * home, a wide viewport, or a cloud reset to two panels and read for its ids. Tests of their own
 * then reach what an address alone does not show, such as wizard steps, device controls and
 * dialogs, including where the keyboard focus goes. The last ones compare tiny screenshots to
 * judge autofill, forced colors and the scroll bar by what is really painted.
 */
import { Page } from '@playwright/test';
import { device, openHome } from './both-builds.ts';
import { expectAccessible, expectUsable } from './support/accessibility.ts';
import { demo, expect, storeSignIn, test } from './support/app.ts';
import { openAlert } from './support/dialogs.ts';
import { openInCabin } from './support/panel.ts';
import { startAs } from './support/pro.ts';

// The pages that an address leads to. Steps that need a wizard's state are checked by the journeys that pass them, and
// support/unchecked-pages.ts fails a whole run that has left a page out.

const desktop = { width: 1280, height: 800 };

/**
 * Puts the folder before each name, so below('/wa', ['products']) gives ['/wa/products']. A name
 * may have slashes and ids of its own, but the folder must not end in a slash, or the address gets
 * two.
 */
const below = (folder: string, names: string[]) => names.map((name) => `${folder}/${name}`);
const tabs = below('/landing-tabs', ['devices', 'activities', 'schedules']);
const webSite = below('/wa', ['landing-page', 'products', 'partners', 'marketing-support']);
const legalPages = ['/terms', '/privacy', '/thirdparty', '/open-source'];

/**
 * A key is the end of a test title, as in "everybody can read and tap the web site", so it has to
 * read on from that phrase. Titles must differ within a file, or Playwright refuses to run it.
 */
type Tours = Record<string, string[]>;

const signedOut: Tours = {
  'the web site': [...webSite, '/wwmh', '/contact'],
  'the legal pages': legalPages,
  'the way in': [
    '/login',
    '/registration/sign-up',
    '/registration/verify-email',
    '/registration-successful',
    '/forgot-password',
    '/reset-password',
  ],
  'HomeKit mode': [
    ...below('/homekit/onboarding', [
      'compatibility-info',
      'select-usage-mode',
      'usage-mode-homekit-only',
      'usage-mode-mixed',
    ]),
    ...below('/homekit/landing', ['devices', 'activities', 'schedules']),
  ],
};

const atHome: Tours = {
  'the home': [...tabs, '/devices-on', '/devices-off', '/iot-switches-without-room', '/enrollment/download-mobile-app'],
  'rooms and people': [
    '/room-add',
    '/room-details/1',
    '/add-devices-to-room/1',
    '/residence-settings/room-list/1',
    '/residence-list',
    '/user-list',
  ],
  'the settings of a residence': below('/residence-settings', [
    'dashboard/null',
    'location/1',
    'home-away/settings/1',
    'home-away/setup-wizard/select-home-activity/1',
    'home-away/setup-wizard/select-away-activity/1',
  ]),
  activities: [
    '/activities/setup-wizard/select-device-actions',
    ...below('/activities', ['activity-details/1', 'edit-activity-wizard/1', 'add-devices']),
    '/activity-select-icon/1',
    '/add-activity',
  ],
  scenes: [...below('/scenes', ['scene-details/1', 'edit-scene-wizard/1']), '/scene-select-icon/1'],
  schedules: [
    '/schedule-wizard/add-devices',
    ...below('/schedules', ['schedule-settings/1', 'set-times/1', 'manage-devices/1']),
    '/add-schedule',
  ],
  'the settings of switches': [
    '/iot-switch-settings/1',
    '/iot-switch-settings/9',
    '/iot-switch-advanced-settings/1',
    '/iot-switch-advanced-settings/9',
    '/iot-switch-select-icon/1',
    '/iot-switch-select-room/1',
  ],
  'bridges, meters and engraving': [
    '/iot-bridges',
    '/iot-bridge-settings/1',
    '/iot-mma-settings/1',
    '/four-button-controller/engraving-wizard/edit-button-names/7',
    '/enrollment/four-button-controller/button-selection/7',
  ],
  "a controller's buttons": [
    '/reconfigure-button-selection/7',
    '/button-type-selection/1',
    '/new-activity-wizard/1',
    '/new-group-wizard/1',
    '/new-toggle-wizard/1',
  ],
  'the account and help': [
    ...below('/global-settings', ['dashboard', 'edit-my-account', 'change-my-password']),
    ...below('/support', ['dashboard', 'submit-feedback', 'contact-us']),
    '/schlage/support/arriving-home',
    '/august/locks',
  ],
  "the developer's lists": below('/development', ['dashboard', 'dev-pages', 'image-roster', 'iot-switch-mock-list']),
  "the developer's benches": below('/development', [
    'permissions-testing',
    'debug-playground',
    'local-wifi-ota',
    'local-wifi-ota-homekit',
    'homekit-testing',
    'error-handler-testing',
  ]),
};

const editor = '/development/load-center-panel-editor';
/**
 * The parts :panel and :breaker are placeholders. Their ids come from the cloud's data and are
 * known only while the test runs, so the loop over this table fills them in.
 */
const inCabin: Tours = {
  'the panels of a home': [
    ...below('/load-center', ['panels', 'events', 'settings', 'panel-help-offline', 'dashboard']),
    '/load-center-utility',
    '/residence-settings/load-center/2',
  ],
  'a panel': below('/load-center', [
    'panel-dashboard/:panel',
    'panel-breakers/:panel',
    'add-breakers-wizard/breaker-discovery/:panel',
  ]),
  "the developer's pages for panels": [
    ...below(editor, ['dashboard', 'panels/:panel', 'panels/:panel/breakers', 'panels/:panel/breakers/:breaker']),
    ...below('/development', ['panel-view-tester', 'load-center-graph-testing', 'rssi-testing']),
  ],
};

/**
 * Takes groups over from the other tables under the same keys; the suffix "on a large screen" in
 * the loop keeps the titles apart. The tabs array must be passed on as it is, because the loop
 * recognizes it by identity.
 */
const largeScreen: Tours = { 'the web site': webSite, 'the legal pages': legalPages, 'the home': tabs };

for (const [title, addresses] of Object.entries(signedOut)) {
  test(`everybody can read and tap ${title}`, async ({ page }) => {
    // Set before the first navigation, so that the app already starts under the wish for less
    // motion.
    await page.emulateMedia({ reducedMotion: 'reduce' });
    await page.goto('/login');
    await expectUsable(page, addresses);
  });
}

async function tourHome(page: Page, addresses: string[]): Promise<void> {
  await openHome(page);
  await expectUsable(page, addresses);
}

for (const [title, addresses] of Object.entries(atHome)) {
  test(`everybody can read and tap ${title}`, ({ page }) => tourHome(page, addresses));
}

for (const [title, addresses] of Object.entries(largeScreen)) {
  test(`everybody can read and tap ${title} on a large screen`, async ({ page }) => {
    await page.setViewportSize(desktop);
    await page.emulateMedia({ reducedMotion: 'reduce' });
    // Compares the array itself, not its content. Just the group that holds this very tabs object
    // opens the home; the web site and the legal pages start from the login page. A copy such as
    // [...tabs] in the table would take the other branch.
    if (addresses === tabs) await openHome(page);
    else await page.goto('/login');
    await expectUsable(page, addresses);
  });
}

for (const [title, addresses] of Object.entries(inCabin)) {
  test(`everybody can read and tap ${title}`, async ({ page, cloud }) => {
    // The reset comes before the ids are read, since they have to belong to the data that the
    // pages will show. Waiting for Deck Lights then makes sure that the devices have arrived
    // before the tour begins.
    await cloud.reset('two-panels');
    const { id, residentialBreakerPanelId } = await cloud.named('ResidentialBreaker', 'Kitchen');
    await openInCabin(page, cloud, '/');
    await expect(device(page, 'Deck Lights')).toBeVisible();
    // A string pattern in replace changes the first match alone, which is enough because no
    // address has the same placeholder twice. With panel id 2 and breaker id 5,
    // 'panels/:panel/breakers/:breaker' would end as 'panels/2/breakers/5'. Addresses without
    // placeholders pass unchanged.
    await expectUsable(
      page,
      addresses.map((address) => address.replace(':panel', residentialBreakerPanelId).replace(':breaker', id)),
    );
  });
}

test('everybody can read and tap the making of a residence', async ({ page }) => {
  // The page residence-name stands last on purpose: the next step types into its field without
  // navigating, so the tour has to end there. The remaining steps are checked after Continue, once
  // the wizard has a name to work with.
  await tourHome(page, below('/residence-setup-wizard', ['all-done', 'residence-name']));
  await page.getByRole('textbox', { name: 'Residence Name' }).fill('Cedar House');
  await page.getByRole('button', { name: 'Continue' }).click();
  await expectUsable(page, below('/residence-setup-wizard', ['residence-location-services', 'enter-address']));
});

test("everybody can read and tap an installer's company", async ({ page, cloud }) => {
  await cloud.reset('pro');
  await startAs(page, 'pro');
  await expectUsable(page, below('/pro-user', ['organization-details/1', 'users/1', 'contractor-create-residence']));
});

test('everybody can read and tap dialogs and the controls of devices', async ({ page }) => {
  await storeSignIn(page);
  // An init script runs before the page's own scripts, so the flag is already there when the app
  // starts and the tour of the tabs does not lie over the devices.
  await page.addInitScript(() => localStorage.setItem('landingTabsTourCompleted', 'true'));
  await page.goto('/landing-tabs/devices');
  for (const device of ['Floor Lamp', 'Ceiling Fan', 'Reading Light', 'Door Controller']) {
    await page.getByRole('button', { name: `${device}, details` }).click();
    await expect(page.locator('ion-modal').getByText(device, { exact: true })).toBeVisible();
    // The controller's dialog gets one more wait, for its fourth button, so that the check looks
    // at the finished dialog and not at one that is still filling.
    if (device === 'Door Controller') await expect(page.getByRole('button', { name: 'Button 4' })).toBeVisible();
    await expectAccessible(page, device);
    await page.locator('ion-modal').getByRole('button', { name: 'Close' }).click();
    // The closed dialog has to be gone before the next round, because the locator for ion-modal
    // would otherwise find the leaving one as well.
    await expect(page.locator('ion-modal')).toHaveCount(0);
  }
  await page.locator('app-home-away ion-segment-button', { hasText: 'Away' }).click();
  await expect(page.locator('ion-alert')).toBeVisible();
  await expectAccessible(page, 'dialog');
});

test('screen readers get the page back after two dialogs that leave together', async ({ page }) => {
  await storeSignIn(page);
  await page.addInitScript(() => localStorage.setItem('landingTabsTourCompleted', 'true'));
  await page.goto('/landing-tabs/devices');
  await page.locator('app-home-away ion-segment-button', { hasText: 'Away' }).click();
  const first = await openAlert(page, 'Setup Home & Away');
  const card = page.getByRole('button', { name: 'Floor Lamp, details' });
  // A search by role passes over elements that are hidden from the accessibility tree. A count of
  // 0 therefore means that the open dialog keeps the page from screen readers, even if the card is
  // still painted behind it. The same locator must find the card again at the end.
  await expect(card).toHaveCount(0);
  // Runs inside the page so that both dismissals start in the same turn and overlap. Two separate
  // calls from the test could let the first dialog finish before the second begins to leave, which
  // is not the case under test.
  await first.evaluate(async (first: HTMLIonAlertElement) => {
    const second = first.parentElement!.appendChild(document.createElement('ion-alert'));
    await second.present();
    await Promise.all([first.dismiss(), second.dismiss()]);
  });
  await expect(card).toBeVisible();
});

/**
 * The name must equal the accessible name of the dialog, while the opener is looked for as a part
 * of a button's name. The two can differ: "Add to home" is opened by "Add to this home", and
 * "Time" by "AM".
 */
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
    // Without exact, a name matches as a part and in either case, so a short one like "AM" can fit
    // several buttons; first() takes the earliest in the page.
    const button = page.locator('#mainRouterOutlet').getByRole('button', { name: opener }).first();
    await expect(button).toBeAttached();
    await expect(page.locator('ion-loading')).toHaveCount(0);
    // The press focuses the button before it sends Enter. That makes the button the place to which
    // the focus has to return after Escape.
    await button.press('Enter');
    await expect(page.getByRole('dialog', { name, exact: true })).toBeVisible();
    // A count of 1 says that the focus has moved into exactly one overlay. It is awaited before
    // Escape, so that the key is pressed from inside the dialog.
    await expect(page.locator(':is(ion-modal, ion-action-sheet):focus-within')).toHaveCount(1);
    await expectAccessible(page, name);
    await page.keyboard.press('Escape');
    await expect(button).toBeFocused();
  });
}

/** What is on screen there. */
const colorAt = async (page: Page, x: number, y: number) =>
  (await page.screenshot({ clip: { x, y, width: 2, height: 2 }, scale: 'css' })).toString('base64');

/**
 * Samples a spot of 2 by 2 pixels, centered across the element's width and 8 pixels below its top
 * edge: a box at x 20, y 100 with width 300 is sampled at 170, 108. Hidden pages are left out
 * because the router can keep earlier ones in the document. The result is an encoded image, good
 * for comparing but not for reading a color, and an element without a box makes the call throw.
 */
async function colorAtopOf(page: Page, selector: string): Promise<string> {
  const element = page.locator(`.ion-page:not(.ion-page-hidden) ${selector}`).first();
  await element.scrollIntoViewIfNeeded();
  const { x, y, width } = (await element.boundingBox())!;
  return colorAt(page, x + width / 2, y + 8);
}

test('a field that the browser has filled in looks like one that was typed', async ({ page }) => {
  await page.goto('/login');
  await page.getByLabel('Email').fill(demo.email);
  // Moves the focus off the email field, so that both samples show it without a focus style and
  // differ by autofill alone.
  await page.getByLabel('Password', { exact: true }).focus();
  const typed = await colorAtopOf(page, 'input[type=email]');
  // Autofill cannot be typed, so it is forced through the DevTools protocol, which needs Chromium.
  // The DOM domain is enabled before CSS, which depends on it, and the document is fetched first
  // because the query needs its root node.
  const devTools = await page.context().newCDPSession(page);
  for (const domain of ['DOM', 'CSS'] as const) await devTools.send(`${domain}.enable`);
  const { root } = await devTools.send('DOM.getDocument');
  const field = await devTools.send('DOM.querySelector', { nodeId: root.nodeId, selector: 'input[type=email]' });
  await devTools.send('CSS.forcePseudoState', { ...field, forcedPseudoClasses: ['autofill'] });
  // Confirms that the forced state has taken hold; without this the comparison could pass on a
  // field that was never marked as filled in.
  await expect(page.locator('input:autofill')).toBeVisible();
  expect(await colorAtopOf(page, 'input[type=email]')).toBe(typed);
});

test('high contrast shows what is chosen', async ({ page }) => {
  await page.emulateMedia({ forcedColors: 'active' });
  await openHome(page);
  const segment = 'ion-segment-button';
  // Just a difference is asked for, as the colors themselves come from the forced palette. The
  // checked and the unchecked element are sampled at the same relative spot.
  expect(await colorAtopOf(page, `${segment}.segment-button-checked`)).not.toBe(
    await colorAtopOf(page, `${segment}:not(.segment-button-checked)`),
  );
  await page.goto('/schedules/set-times/1');
  await expect(page.getByRole('button', { name: 'Su', exact: true })).toBeVisible();
  expect(await colorAtopOf(page, '[aria-pressed=true]')).not.toBe(await colorAtopOf(page, '[aria-pressed=false]'));
});

test('a scroll bar stands on the wall, not on white', async ({ playwright, launchOptions, cloud }) => {
  // Playwright hides scroll bars in a headless browser by default. The test therefore starts a
  // browser of its own without that argument, and has to close it itself.
  const browser = await playwright.chromium.launch({ ...launchOptions, ignoreDefaultArgs: ['--hide-scrollbars'] });
  const page = await browser.newPage({ viewport: desktop });
  await page.goto(`${cloud.address}/privacy`);
  await expect(page.getByRole('heading', { name: 'Privacy Policy' }).first()).toBeVisible();
  // Compares x 1272, where the scroll bar stands in a window 1280 wide, with x 8 at the left edge,
  // both at height 600. Equal samples mean that the page's background shows through along the bar.
  expect(await colorAt(page, desktop.width - 8, 600)).toBe(await colorAt(page, 8, 600));
  await browser.close();
});
