import { ConsoleMessage, Page } from '@playwright/test';
import { expectAccessible } from './support/accessibility.ts';
import { addPerson, demo, expect, signIn, skipWelcome, storeSignIn, test } from './support/app.ts';
import { answerAlert } from './support/dialogs.ts';
import { addNativePlugins } from './support/native-plugins.ts';
import { consoleOf } from './support/pages.ts';
import { phoneLog } from './support/phone-files.ts';

test.use({ build: 'local-phone' });

/**
 * Sends the event by which a phone hands over a link to an app that is already running; a link
 * that launches the app comes through getLaunchUrl instead.
 */
const openDeepLink = (page: Page, url: string) =>
  page.evaluate((link) => window.emitPluginEvent('App', 'appUrlOpen', { url: link }), url);

/**
 * The keys are the methods that may be called, the values what they answer. The calls land in
 * window.pluginCalls, which the wait for the end of the start reads.
 */
const splashScreen = { SplashScreen: { show: {}, hide: {} } };

/** The phone's splash screen goes last. */
const endOfStart = (page: Page) =>
  page.waitForFunction(() => window.pluginCalls.some(({ method }) => method === 'hide'));

test('the first start welcomes a person once', async ({ page }) => {
  await addNativePlugins(page, splashScreen);
  await page.goto('/');
  await expect(page.getByRole('dialog', { name: 'The Power of Voice' })).toBeVisible();
  await expectAccessible(page, 'welcome');
  await expect(page).toHaveURL(/\/login$/);
  await page.getByRole('button', { name: 'Skip' }).click();
  await expect(page.locator('ion-modal')).toHaveCount(0);
  await page.reload();
  // That no welcome shows means something only when the start is over; before that it might still
  // be to come.
  await endOfStart(page);
  await expect(page).toHaveURL(/\/login$/);
  expect(await page.locator('ion-modal').count()).toBe(0);
});

const resetLink = 'vudodezerorode://reset?access_token=s3cr3t';

for (const [when, launchUrl] of [
  ['that launches the app', resetLink],
  ['that comes while it starts', ''],
]) {
  test(`a link ${when} opens the page to reset the password, and its token is not logged`, async ({ page }) => {
    const lines = consoleOf(page);
    await addNativePlugins(page, { ...splashScreen, App: { getLaunchUrl: { url: launchUrl } } });
    if (!launchUrl) {
      // The start waits for the cloud, and the cloud for the link.
      await storeSignIn(page);
      // The start's own request for the person is held while the link is opened, so the link
      // surely falls into the middle of the start. The visible splash screen confirms that before
      // the link is sent.
      await page.route(
        /\/api\/Person\/\d+$/,
        async (route) => {
          await expect(page.locator('app-splash-screen')).toBeVisible();
          await openDeepLink(page, resetLink);
          await route.continue();
        },
        { times: 1 },
      );
    }
    await page.goto('/');
    await endOfStart(page);
    await expect(page.locator('app-reset-password')).toBeVisible();
    await expect(page.locator('app-splash-screen, app-login, ion-modal')).toHaveCount(0);
    // Waits until the phone's log has reached the reset page; searched sooner, it could lack the
    // very lines in which the token might stand.
    await expect.poll(() => phoneLog(page)).toContain('webAppViewState [/reset-password]');
    // Shows that the start gave up its own way to a first page, which would otherwise replace the
    // one opened by the link.
    expect(lines.join()).toContain('aborting bootstrap navigation');
    // The console and the log file are searched together, since the token must appear in neither.
    expect(lines.join() + (await phoneLog(page))).not.toContain('s3cr3t');
  });
}

// The second address lies inside the signed-in area, so the detour to the verification has to work
// there as well as from the root.
for (const address of ['/', '/landing-tabs']) {
  test(`a new person without a home who starts at ${address} is asked to verify the address`, async ({ page }) => {
    const newcomer = { email: 'new@harlund.test', password: demo.password };
    await page.request.post('/api/Person', { data: newcomer });
    await storeSignIn(page, newcomer);
    await addNativePlugins(page, splashScreen);
    await page.goto(address);
    await endOfStart(page);
    await expect(page).toHaveURL(/\/registration\/verify-email$/);
  });
}

test('after a sign-in the back key asks whether to leave; a second press takes it back', async ({ page }) => {
  await addNativePlugins(page, { App: { getLaunchUrl: {}, exitApp: {} } });
  await skipWelcome(page);
  await signIn(page);
  await expect(page.locator('ion-loading')).toHaveCount(0);
  // Takes the name of the event that the press should cause, and returns only when it has come.
  const pressBack = (effect: string) =>
    page.evaluate(async (event) => {
      // Listens before it presses, as the event could otherwise be missed. Waiting for it also
      // keeps the next press from falling into the alert's animation.
      const done = new Promise((resolve) => document.addEventListener(event, resolve, { once: true }));
      document.dispatchEvent(new Event('backbutton'));
      await done;
    }, effect);
  const question = page.getByRole('alertdialog', { name: 'Exit My Harlund 3.0?' });

  await pressBack('ionAlertDidPresent');
  await expect(question).toBeVisible();
  await pressBack('ionAlertDidDismiss');
  await expect(question).toHaveCount(0);
  // After being taken back, the question must be able to come again, and only Yes leads to the
  // call that ends the app.
  await pressBack('ionAlertDidPresent');
  await question.getByRole('button', { name: 'Yes' }).click();
  await expect.poll(() => page.evaluate(() => window.pluginCalls.map(({ method }) => method))).toContain('exitApp');
});

test.describe('without the cloud', () => {
  test.use({ expectedErrors: /Failed to load resource|WebSocket|ERROR|FATAL/ });

  test('one failed reply at the start does not cost the sign-in', async ({ page, cloud }) => {
    await skipWelcome(page);
    await storeSignIn(page);
    // Just one reply fails, and the home must still open with the stored sign-in.
    await cloud.fail({ path: '/api/ResidentialAccounts', status: 500, times: 1 });
    await page.goto('/');
    await expect(page).toHaveURL(/\/landing-tabs\/devices$/);
  });

  test('a start that meets a short outage still comes home', async ({ page, cloud }) => {
    await skipWelcome(page);
    await storeSignIn(page);
    await cloud.reachable(false);
    await page.goto('/');
    await page.waitForTimeout(3000); // the outage
    await cloud.reachable(true);
    await expect(page).toHaveURL(/\/landing-tabs\/devices$/);
  });

  test('a start ends at the sign-in page and comes home by itself; a later cut covers the home', async ({
    page,
    cloud,
  }) => {
    await skipWelcome(page);
    await storeSignIn(page);
    await cloud.reachable(false);
    const noticed = (message: ConsoleMessage) => /onCoarseConnectionChange.*"hcs":false/.test(message.text());
    const isNoticed = page.waitForEvent('console', noticed);
    await page.goto('/');
    await expect(page).toHaveURL(/\/login$/);
    // The cloud returns only after the app has noted the outage, so that its return is a change
    // the app can react to.
    await isNoticed;
    await cloud.reachable(true);
    // Nobody signs in here: the stored sign-in must have outlasted the stay on the login page.
    await expect(page).toHaveURL(/\/landing-tabs\/devices$/);

    const notice = page.getByText('Lost Connection to Harlund Cloud Services');
    const cut = Date.now();
    await cloud.reachable(false);
    await expect(notice).toBeVisible({ timeout: 60_000 });
    // A short cut should not alarm anybody, so the notice may come after 20 seconds but not
    // before: one after 5 fails, one after 30 passes.
    expect(Date.now() - cut).toBeGreaterThanOrEqual(20_000);
    // The notice must leave the tabs usable while the cloud is away.
    await page.getByRole('tab', { name: 'Schedules' }).click();
    await expect(page).toHaveURL(/\/landing-tabs\/schedules$/);
    await cloud.reachable(true);
    await expect(notice).toBeHidden();
  });
});

test('a start with a cloud that answers four seconds late comes home', async ({ page, cloud }) => {
  await skipWelcome(page);
  await storeSignIn(page);
  // Five replies of 4 seconds add up to 20 if they come one after the other, hence the longer wait
  // for the home below.
  await cloud.fail({ path: '/api/', delayMs: 4000, times: 5 });
  await page.goto('/');
  await expect(page).toHaveURL(/\/landing-tabs\/devices$/, { timeout: 50_000 });
});

test('a link from the web app signs in; one without a sign-in changes nothing', async ({ page }) => {
  const reply = await page.request.post('/api/Person/login', { data: demo });
  const { id, userId } = await reply.json();
  const link = (query: object) =>
    `vudodezerorode://webapp-native-deeplink?${new URLSearchParams({ isNativeDeeplinkRequest: 'true', ...query })}`;
  // Each start is a new page in the same browser context, so the storage is shared: the token that
  // the first link brings is what the later starts find.
  const start = async (url: string) => {
    const app = await page.context().newPage();
    await addNativePlugins(app, { App: { getLaunchUrl: { url } } });
    await app.goto('/');
    await expect(app).toHaveURL(/\/landing-tabs\/devices$/);
    // The token is read only when the loading sign has gone, so that a sign-in under way cannot
    // still change it.
    await expect(app.locator('ion-loading')).toHaveCount(0);
    const held = await app.evaluate(() => localStorage.getItem('CapacitorStorage.$HarlundCloud$id'));
    await app.close();
    return held;
  };
  // This call must come first, as it alone brings the sign-in. The three after it carry empty,
  // null or unusable values and have to leave the same token in place.
  expect(await start(link({ userId, accessToken: id, cloudType: 'PROD' }))).toBe(id);
  expect(await start(link({ userId: '', accessToken: '', cloudType: 'PROD' }))).toBe(id);
  expect(await start(link({ userId: 'null', accessToken: 'null', cloudType: 'PROD' }))).toBe(id);
  expect(await start(link({ userId: 1, accessToken: 'other', cloudType: 'MOON' }))).toBe(id);
});

test("a link with another person's sign-in asks first, and the own one stays when that is declined", async ({
  page,
  cloud,
}) => {
  const stranger = await addPerson(cloud, 'stranger@harlund.test');
  // The stranger's token is a valid one from a real login, so the question cannot be put down to a
  // link that would not work.
  const { id: accessToken, userId } = await (await page.request.post('/api/Person/login', { data: stranger })).json();
  const query = new URLSearchParams({ isNativeDeeplinkRequest: 'true', userId, accessToken, cloudType: 'PROD' });
  await addNativePlugins(page, { App: { getLaunchUrl: { url: `vudodezerorode://webapp-native-deeplink?${query}` } } });
  // Stored before the page opens, so the link meets a person who is already signed in.
  const own = await storeSignIn(page);
  await page.goto('/');
  await answerAlert(page, `signs you in as ${stranger.email}`, 'Cancel');
  await expect(page).toHaveURL(/\/landing-tabs\/devices$/);
  expect(await page.evaluate(() => localStorage.getItem('CapacitorStorage.$HarlundCloud$id'))).toBe(own.id);
});
