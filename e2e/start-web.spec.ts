/*
 * Opens the web app as a visitor, with a stored sign-in or with an account that still lacks
 * something, and checks where the start ends or what it shows. The script that stores a sign-in
 * runs when a page loads, so it is prepared before the first goto. Later groups disturb the calls
 * to the cloud, through its own controls or through routes in the browser, and the app has to
 * recover by itself or, when signing out, forget the sign-in all the same.
 */
import { Page, Route } from '@playwright/test';
import { demo, expect, signIn, storeSignIn, test } from './support/app.ts';
import { chooseHomeInMenu } from './support/homes.ts';

/** Opens the address and waits until the start has led wherever it leads. */
async function start(page: Page, address: string): Promise<void> {
  // Listening begins before the page is opened: the message can come while goto is still waiting
  // for the load, and a wait that began later would miss it and run into its timeout.
  const hasDecided = page.waitForEvent('console', (message) => message.text().includes('webappDefaultEntryPage'));
  await page.goto(address);
  await hasDecided;
  // A URL check passes at the first match and doesn't notice a redirect that follows. Waiting for
  // a quiet network first gives such a redirect time to happen, which is what lets the tests say
  // that somebody stays on a page.
  await page.waitForLoadState('networkidle');
}

test('a visitor comes to the landing page and stays there', async ({ page }) => {
  await start(page, '/');
  for (const name of ['Products', 'Partners', 'Support', 'Login']) {
    await expect(page.locator('app-web-header').getByRole('button', { name })).toBeVisible();
  }
  await expect(page).toHaveURL(/\/wa\/landing-page$/);
});

test('somebody who is signed in comes home, and back to the same page after a reload', async ({ page }) => {
  await page.setViewportSize({ width: 1200, height: 800 });
  await storeSignIn(page);
  await page.goto('/');
  await expect(page).toHaveURL(/\/landing-tabs\/devices$/);
  await start(page, '/landing-tabs/schedules');
  await expect(page).toHaveURL(/\/landing-tabs\/schedules$/);
});

test("the browser's back button brings the home that is chosen now, not the one that it remembers", async ({
  page,
}) => {
  await page.setViewportSize({ width: 1200, height: 800 });
  await storeSignIn(page);
  await start(page, '/landing-tabs/devices');
  // Two full loads make two documents, so going back leaves the one in which the home is changed
  // and returns to an address that was opened with the former home.
  await start(page, '/user-list');
  await chooseHomeInMenu(page, 'Maple Street', 'Lake Cabin');
  await page.goBack();
  await expect(page.locator('app-landing-tab-devices')).toContainText('Deck Lights');
});

test('a page that is there before the cloud has accepted the sign-in gets its menu', async ({ page, cloud }) => {
  await page.setViewportSize({ width: 1200, height: 800 });
  const { userId } = await storeSignIn(page);
  await cloud.fail({ path: `/api/Person/${userId}`, delayMs: 1500, times: 1 });
  await page.goto('/user-list');
  await expect(page.getByRole('navigation', { name: 'Menu' })).toBeVisible();
});

for (const [address, end] of [
  ['/home#/terms', '/terms'],
  ['/homekit/landing/devices', '/homekit/landing/devices'],
  ['/registration/sign-up/?invitationId=7', '/registration/sign-up?invitationId=7'],
  ['/accounts/signup?invitationId=7', '/registration/sign-up?invitationId=7'],
  ['/no-such-page', '/wa/landing-page'],
  ['/landing-tabs/devices', '/login'],
  ['/global-settings/dashboard', '/login'],
]) {
  test(`${address} opens ${end} and stays there`, async ({ page, baseURL }) => {
    await start(page, address);
    // A string has to equal the whole URL, so a lost query fails here:
    // /accounts/signup?invitationId=7 must still carry invitationId=7 after it has become
    // /registration/sign-up.
    await expect(page).toHaveURL(`${baseURL}${end}`);
  });
}

test('somebody without a residence makes one, and is shown no advertising on the way', async ({ page, cloud }) => {
  const newcomer = { email: 'new@harlund.test', password: demo.password };
  await page.request.post('/api/Person', { data: newcomer });
  const { userId } = await storeSignIn(page, newcomer);
  // Without a verified address the start would lead to the verification page instead of the
  // wizard, as the next test shows.
  await cloud.change('Person', userId, { emailVerified: true });
  // The landing page might flash up and be gone before an expectation looks. The observer leaves a
  // class on the root element, which stays after that page has gone. It watches document itself,
  // because the script runs before the page has built its elements.
  await page.addInitScript(() => {
    new MutationObserver(() => {
      if (document.querySelector('app-landing-page')) document.documentElement.classList.add('saw-advertising');
    }).observe(document, { childList: true, subtree: true });
  });
  await page.goto('/');
  await expect(page).toHaveURL(/residence-setup-wizard/);
  await expect(page.locator('html')).not.toHaveClass(/saw-advertising/);
});

test('a person with an unverified address verifies it first, also with a residence', async ({ page, cloud }) => {
  const { userId } = await storeSignIn(page);
  await cloud.change('Person', userId, { emailVerified: false });
  await start(page, '/landing-tabs');
  await expect(page).toHaveURL(/\/registration\/verify-email$/);
});

test.describe('while the cloud is away', () => {
  test.use({ expectedErrors: /Failed to load resource|WebSocket|ERROR|FATAL/ });

  for (const address of ['/', '/login', '/landing-tabs/schedules']) {
    test(`somebody who is signed in and opens ${address} comes home once it is back`, async ({ page, cloud }) => {
      await storeSignIn(page);
      await cloud.reachable(false);
      await page.goto(address);
      await page.waitForTimeout(5000); // the outage
      // An absent element passes at once, so this looks only after five seconds of outage: a cloud
      // that is away must not be taken for a missing sign-in.
      await expect(page.locator('app-landing-page')).toHaveCount(0);
      await cloud.reachable(true);
      await expect(page).toHaveURL(/\/landing-tabs\/devices$/);
    });
  }

  test('a page that was opened meanwhile says so, and completes itself where it is', async ({ page, cloud }) => {
    await storeSignIn(page);
    await cloud.reachable(false);
    await page.goto('/residence-list');
    const list = page.locator('app-residence-list');
    await expect(list).toContainText('Something went wrong');
    await cloud.reachable(true);
    await expect(list).toContainText('Lake Cabin');
    await expect(page).toHaveURL(/\/residence-list$/);
  });
});

test('somebody who is signed in comes home when the cloud answers four seconds late', async ({ page, cloud }) => {
  await storeSignIn(page);
  // Holds back the first five calls by four seconds each. If they went out one after the other,
  // that would be 5 x 4 = 20 seconds, which the 50 seconds below leave room for.
  await cloud.fail({ path: '/api/', delayMs: 4000, times: 5 });
  await page.goto('/');
  await expect(page.locator('app-splash-screen').getByLabel('Loading')).toBeVisible();
  await expect(page.locator('app-landing-page')).toHaveCount(0);
  await expect(page).toHaveURL(/\/landing-tabs\/devices$/, { timeout: 50_000 });
});

// An empty handler neither answers nor aborts, so the request stays open. The other one answers
// with status 200, but with HTML where the app asks for data.
for (const [answer, reply] of [
  ['no answer', () => {}],
  ["a public Wi-Fi's own page", (route: Route) => route.fulfill({ contentType: 'text/html', body: 'Welcome' })],
] as const) {
  test(`a start whose first calls get ${answer} asks again`, async ({ page }) => {
    await storeSignIn(page);
    await page.goto('/');
    const lamp = page.locator('app-iot-device-card', { hasText: 'Floor Lamp' });
    await expect(lamp).toBeVisible();
    // What the page itself asks for, before any script of the app runs.
    const { calls } = await page.evaluate(() => JSON.parse(localStorage.getItem('firstCalls')!));
    // The route ends after as many calls as the page made at first: with three of them, the fourth
    // call would reach the cloud. So the lamp needs another try.
    await page.route('**/api/**', reply, { times: calls.length });
    await page.goto('/');
    await expect(lamp).toBeVisible();
  });
}

test('a page that is opened while the line is silent for a moment asks again', async ({ page, cloud }) => {
  await storeSignIn(page);
  await cloud.fail({ path: '/api/', status: 'hang', times: 5 });
  await page.goto('/devices-on');
  await expect(page.getByText('Floor Lamp')).toBeVisible({ timeout: 25_000 });
});

test.describe('while a part of the cloud fails', () => {
  test.use({ expectedErrors: /500|ERROR|FATAL/ });
  const fail = (route: Route) => route.fulfill({ status: 500, json: {} });

  test('somebody who is signed in comes to the login, and home by themselves once it works', async ({ page }) => {
    await storeSignIn(page);
    await page.route('**/api/**', fail);
    await page.goto('/');
    await expect(page).toHaveURL(/\/login$/);
    // Nothing is clicked or opened after this, so the way home has to start from the app itself,
    // with the sign-in kept through the failures.
    await page.unrouteAll();
    await expect(page).toHaveURL(/\/landing-tabs\/devices$/);
  });

  test('a page that was opened by its address completes itself once it works', async ({ page, cloud }) => {
    await storeSignIn(page);
    // The start and another try. By then the live connection stands, which would bring the devices, too.
    await cloud.fail({ path: '/api/Person/1/', status: 500, times: 6 });
    await page.goto('/devices-on');
    await expect(page.getByText('Floor Lamp')).toBeVisible();
  });

  test('the home is there if it needs nothing of that', async ({ page }) => {
    await storeSignIn(page);
    // The demo person's number is written into the pattern. With another number no call would
    // fail, and the test would pass without testing anything.
    await page.route(/Person\/1\/(preferences|residentialOrganizationPermissions)/, fail);
    await page.goto('/');
    await expect(page.locator('app-iot-device-card', { hasText: 'Floor Lamp' })).toBeVisible();
    await expect(page.getByText('Not everything')).toHaveCount(0);
  });
});

test.describe('signing out while the cloud fails', () => {
  test.use({ expectedErrors: /401|500|ERROR|FATAL/ });

  test('ends the sign-in here, and the former home stays closed', async ({ page, cloud }) => {
    await page.setViewportSize({ width: 1200, height: 800 });
    await signIn(page);
    await page.getByText('Users', { exact: true }).click();
    await expect(page).toHaveURL(/\/user-list$/);
    await cloud.fail({ path: '/api/Person/logout', status: 500 });
    await page.getByText('Logout', { exact: true }).click();
    await expect(page).toHaveURL(/\/login$/);
    expect(await page.evaluate(() => localStorage.getItem('$HarlundCloud$id'))).toBeNull();
    // This follows the history backwards. toBeHidden also passes for a page that isn't there yet,
    // so the loading overlay has to go first.
    for (const formerPage of ['app-user-list', 'app-landing-tabs']) {
      await page.goBack();
      await expect(page.locator('ion-loading')).toHaveCount(0);
      await expect(page.locator(formerPage)).toBeHidden();
    }
  });
});

test.describe('in a phone browser', () => {
  test.use({
    hasTouch: true,
    isMobile: true,
    userAgent: 'Mozilla/5.0 (Linux; Android 14; Phone) AppleWebKit/537.36 Chrome/141.0.0.0 Mobile Safari/537.36',
  });

  test('a strip leads to the phone app, and to the store after that', async ({ page }) => {
    const { id, userId } = await storeSignIn(page);
    await page.addInitScript(() => {
      const opened: string[] = [];
      // Nothing is really opened: the address goes into a list on window, which the test reads
      // later, and the caller gets null, as from a blocked popup.
      window.open = (address) => (opened.push(String(address)), null);
      Object.assign(window, { opened });
    });
    await page.goto('/');
    await page.getByText('Use the Mobile App to get full feature access').click();
    const opened = () => page.evaluate(() => (window as unknown as { opened: string[] }).opened);
    await expect.poll(opened).toHaveLength(2);
    expect(await opened()).toEqual([
      `vudodezerorode://webapp-native-deeplink?isNativeDeeplinkRequest=true&userId=${userId}&accessToken=${id}&cloudType=PROD`,
      'market://details?id=com.harlund.home',
    ]);
  });
});
