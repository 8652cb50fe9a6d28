/*
 * Checks in the web build what belongs to a signed-in person and what must end with the sign-in:
 * the stored token, the live socket, the chosen home and the data on the page. Tests play the
 * person in the browser and steer the cloud from outside, by refusing requests, revoking tokens or
 * cutting the connection. Waits for a console message or a request are set up before the act that
 * causes them. To show that something does not happen, a test first makes sure that it had its
 * chance, then looks.
 */
import { Page } from '@playwright/test';
import { device, journeysOfBothBuilds, openHome, signOut, tellApp } from './both-builds.ts';
import { expectAccessible } from './support/accessibility.ts';
import { addPerson, demo, expect, signIn, skipWelcome, storeSignIn, submitLogin, test } from './support/app.ts';
import { answerAlert, openAlert } from './support/dialogs.ts';
import { chooseHomeInMenu } from './support/homes.ts';
import { arriveAt } from './support/pages.ts';

// A page whose load was still under way at the change of person writes why it has ended.
test.use({ expectedErrors: /another person has signed in/ });

const devices = (page: Page) => page.locator('app-iot-device-card');
/**
 * Looks at the key names only, so an empty list means that nothing of the sign-in is left in the
 * browser's storage.
 */
const tokenKeys = (page: Page) =>
  page.evaluate(() => Object.keys(localStorage).filter((key) => key.startsWith('$HarlundCloud$')));

journeysOfBothBuilds();

test('a reload keeps the person signed in, with one live connection', async ({ page, cloud }) => {
  await signIn(page);
  await expect(devices(page).first()).toBeVisible();
  const visited: string[] = [];
  // Attached after the sign-in, so the login page used there is not counted. It notes each address
  // the page passes through, which also catches a login page that shows only for a moment.
  page.on('framenavigated', (frame) => visited.push(frame.url()));
  await page.goto('/');
  await arriveAt(page, '**/landing-tabs/devices');
  await expect(devices(page).first()).toBeVisible();
  expect(visited.join()).not.toContain('/login');
  // The array must match in length too: the socket of the page before the reload has to be gone,
  // not just joined by a new one.
  await expect.poll(() => cloud.sockets()).toMatchObject([{ personId: 1 }]);
});

test('the frame of the web app tells its styles of a large screen from 992 px on', async ({ page }) => {
  await openHome(page);
  // The order makes each width a change from the one before, and ends on 992 coming from below,
  // which shows that the limit itself counts as large.
  for (const [width, isLarge] of [
    [993, true],
    [991, false],
    [992, true],
  ] as const) {
    await page.setViewportSize({ width, height: 800 });
    await expect(page.locator('app-web-header[platform=browser][large-screen=true]')).toHaveCount(isLarge ? 1 : 0);
  }
});

test.describe('a sign-out that the cloud refuses', () => {
  test.use({ expectedErrors: /500.*Person\/logout|ERR_.*apiversion/ });

  test('holds here, also when the cloud comes back, and the next person sees nothing of the former one', async ({
    page,
    cloud,
  }) => {
    const guest = await addPerson(cloud, 'guest@harlund.test');
    await skipWelcome(page);
    await signIn(page);
    await expect.poll(() => cloud.sockets()).toHaveLength(1);
    await cloud.fail({ path: '/api/Person/logout', status: 500 });
    await signOut(page);
    // The address stays filled in for the next sign-in, the password does not.
    await expect(page.getByLabel('Email')).toHaveValue(demo.email);
    await expect(page.getByLabel('Password', { exact: true })).toHaveValue('');
    // The cloud refused the logout, so the app has to close the socket and drop the token by
    // itself.
    await expect.poll(() => cloud.sockets()).toEqual([]);
    expect(await tokenKeys(page)).toEqual([]);

    const noticed = (state: RegExp) => page.waitForEvent('console', (message) => state.test(message.text()));
    const opened: string[] = [];
    // Listening starts after the sign-out, so each address collected here would be an attempt to
    // connect for somebody who has left.
    page.on('request', (request) => request.url().includes('/socket') && opened.push(request.url()));
    // The wait for the message stands first in the array and so is listening before the connection
    // is cut. Without it, the cloud could be back before the app had noticed the loss.
    await Promise.all([noticed(/onCoarseConnectionChange.*hcs\W+false/), cloud.reachable(false)]);
    await Promise.all([noticed(/onCoarseConnectionChange.*hcs\W+true/), cloud.reachable(true)]);
    // Coming back to the foreground is one more occasion to reconnect, after the return of the
    // cloud.
    await tellApp(page, 'resume');
    await page.waitForTimeout(1000); // a socket would follow by now
    expect(opened).toEqual([]);

    await submitLogin(page, guest);
    await expect(page).not.toHaveURL(/login/);
    // The guest has no devices, and a count of zero would also hold before anything is loaded.
    // Waiting for the loading sign to go gives the check its meaning.
    await expect(page.locator('ion-loading')).toHaveCount(0);
    await expect(devices(page)).toHaveCount(0);
  });
});

test("replies that arrive after the next person has signed in put nothing of the former one's on the page", async ({
  page,
  cloud,
}) => {
  const guest = await addPerson(cloud, 'guest@harlund.test');
  // The last permission belongs to the person just added, so nothing may be created between these
  // two lines.
  const { residentialAccountId } = (await cloud.records('ResidentialPermission')).at(-1);
  // Gives the guest a home with a name of its own, whose appearance later tells that the new
  // person's page is drawn.
  await cloud.change('Residence', 900, { name: 'Guest House', residentialAccountId });
  await page.setViewportSize({ width: 1200, height: 800 });
  await openHome(page);

  // The cloud has answered, but the answers are still on their way.
  const held: (() => Promise<void>)[] = [];
  // Set up after the home has opened, so that its first load is not held up. Requests directly
  // below this home are answered by the cloud and then kept in the list.
  await page.route('**/api/Residences/1/*', async (route) => {
    const response = await route.fetch();
    held.push(() => route.fulfill({ response }));
  });
  await page.evaluate(() => {
    // However long the change of person takes on this machine, no request is given up meanwhile.
    const start = window.setInterval;
    // An interval of 5000 ms becomes 60 000, one of 1000 stays as it is. The replacement lives in
    // the loaded document and would be lost with a reload.
    Object.assign(window, { setInterval: (run: () => void, ms: number) => start(run, ms >= 5000 ? 60_000 : ms) });
  });
  // Pausing and resuming makes the app fetch the home's contents again, which fills the list of
  // held replies before the sign-out.
  await tellApp(page, 'pause', 400, 'resume');
  await expect.poll(() => held.length).toBeGreaterThanOrEqual(5);
  await signOut(page);
  await expect(devices(page)).toHaveCount(0);
  // A handle leaves the set in the page, where the observer goes on adding to it until it is read
  // at the end.
  const seen = await page.evaluateHandle(() => {
    const texts = new Set<string>();
    const look = () =>
      document.body.textContent!.match(/Maple Street|Floor Lamp|Living Room/g)?.forEach((text) => texts.add(text));
    // Texts count only once a token is stored again, that is, from the next sign-in on.
    const hasToken = () => localStorage.getItem('$HarlundCloud$id');
    // An observer also catches a text that is drawn and removed at once, which a look at the end
    // would miss.
    new MutationObserver(() => hasToken() && look()).observe(document.body, {
      subtree: true,
      childList: true,
      characterData: true,
    });
    return texts;
  });
  await submitLogin(page, guest);
  await expect(page.locator('app-landing-tab-devices')).toContainText('Guest House');
  // The replies are let go only when the guest's home is on the page, so anything they draw would
  // be drawn for the wrong person.
  await Promise.all(held.map((deliver) => deliver()));
  await page.waitForTimeout(1000); // they would be drawn by now
  // A set does not come out of the page as such, so it is spread into an array there.
  expect(await seen.evaluate((texts) => [...texts])).toEqual([]);
});

test.describe(() => {
  // The start asks for the remembered home's contents before it knows that the home is gone.
  test.use({ expectedErrors: /404.*Residences\/2/ });

  test('the chosen home is kept with the person; when it is gone, the first one takes its place', async ({
    page,
    cloud,
  }) => {
    await page.setViewportSize({ width: 1200, height: 800 });
    const { id } = await storeSignIn(page);
    await page.goto('/landing-tabs/devices');
    await chooseHomeInMenu(page, 'Maple Street', 'Lake Cabin');
    await expect(device(page, 'Deck Lights')).toBeVisible();
    await expect(device(page, 'Floor Lamp')).toHaveCount(0);
    // The values are ids kept as text. Comparing the whole list also shows that a new choice
    // replaces the stored one and is not added beside it.
    const storedHomes = async () =>
      (await cloud.records('Preference')).filter(({ name }) => /lastSelected/.test(name)).map(({ value }) => value);
    await expect.poll(storedHomes).toEqual(['2']);

    await page.reload();
    await expect(device(page, 'Deck Lights')).toBeVisible();
    // Deleted past the app, with the person's own token, so the page learns of it only at the next
    // start.
    await page.request.delete('/api/Residences/2', { headers: { authorization: id } });
    await page.reload();
    await expect(device(page, 'Floor Lamp')).toBeVisible();
    await expect.poll(storedHomes).toEqual(['1']);
  });
});

test('testers who know the code choose another cloud, and go back with one tap', async ({ page }) => {
  await page.goto('/login');

  // The seven clicks are repeated for each try, as a wrong code ends in an alert and the prompt
  // has to be opened anew.
  const enter = async (code: string) => {
    await page.locator('app-login app-harlund-logo').click({ clickCount: 7 });
    await (await openAlert(page, 'Confirm Code')).getByPlaceholder('Enter Auth Code').fill(code);
    await answerAlert(page, 'Confirm Code', 'Confirm Code');
  };
  await enter('open sesame');
  await answerAlert(page, 'Cloud Change Failed', /^ok/i);
  await enter('TQBZWM4K');
  await (await openAlert(page, 'Select Cloud')).getByRole('radio', { name: 'QA' }).click();
  await answerAlert(page, 'Select Cloud', 'Switch Cloud');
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
    // The page still stores its token and cannot know that it is void until the next start uses
    // it.
    await cloud.revokeTokens(demo.email);
    await page.goto('/');
    await arriveAt(page, '**/wa/landing-page');
    expect(await tokenKeys(page)).toEqual([]);
  });
});

test.describe('without a connection', () => {
  /** What tells of a lost connection is fetched a second after the first page, sooner than anybody has typed. */
  const openWhollyFetched = async (page: Page, address: string) => {
    // Compares requests begun with those ended. With 12 ended before the pause and one more begun
    // during it, 13 is not 12 and the round is repeated. Once the page is offline, a script not
    // yet fetched could no longer be loaded.
    let [begun, ended] = [0, 0];
    page
      .on('request', () => begun++)
      .on('requestfinished', () => ended++)
      .on('requestfailed', () => ended++);
    await Promise.all([page.waitForRequest(/communication-error\.svg/), page.goto(address)]);
    await expect(async () => {
      const before = ended;
      await page.waitForTimeout(500); // a script that has arrived asks for those that it needs
      expect(begun).toBe(before);
    }).toPass();
  };

  test.use({ expectedErrors: /ERR_|WebSocket|Failed to load|LoginPage|AccountManager|AppErrorHandler/ });

  test('the login page says so until the internet is back', async ({ page, context }) => {
    await openWhollyFetched(page, '/login');
    await expect(page.getByLabel('Email')).toBeVisible();
    await context.setOffline(true);
    await submitLogin(page);
    const modal = page.locator('app-connection-down-modal');
    await expect(modal.getByText('Cannot Connect')).toBeVisible();
    for (const name of ['Try Again', 'Back to Login']) await expect(modal.getByRole('button', { name })).toBeVisible();
    await expectAccessible(page, 'no connection');
    await context.setOffline(false);
    // Nothing is pressed: the notice has to go by itself when the connection returns.
    await expect(modal).toHaveCount(0);
  });

  test('a cloud that is down is told apart from missing internet', async ({ page, cloud }) => {
    // Installed before the page loads, as only then do the app's timers follow the fast-forward
    // below.
    await page.clock.install();
    await page.goto('/login');
    await expect(page.getByLabel('Email')).toBeVisible();
    const isNoticed = page.waitForEvent('console', (message) =>
      /onCoarseConnectionChange.*hcs\W+false/.test(message.text()),
    );
    await cloud.reachable(false);
    await page.clock.fastForward(10_000); // the app looks after the cloud every few seconds
    // Signing in before the app has noticed the outage would not test what it says about a cloud
    // known to be down.
    await isNoticed;
    await submitLogin(page);
    const modal = page.locator('app-connection-down-modal');
    await expect(modal.getByText("We're on the case!")).toBeVisible();
    await modal.getByRole('button', { name: 'Contact Support' }).click();
    await arriveAt(page, '**/support/contact-us');
    await expect(modal).toHaveCount(0);
    await expect(page.locator('app-support-contact-us').getByText('support@harlund.example')).toBeVisible();
    await expect(page.locator('ion-alert')).toHaveCount(0);
  });

  test('who signs out offline comes to the login page and is told', async ({ page }) => {
    await page.setViewportSize({ width: 1200, height: 800 });
    await storeSignIn(page);
    await openWhollyFetched(page, '/landing-tabs/devices');
    await expect(device(page, 'Floor Lamp')).toBeVisible();
    await page.context().setOffline(true);
    await page.getByText('Logout', { exact: true }).click();
    await expect(page.locator('app-connection-down-modal').getByText('Cannot Connect')).toBeVisible();
    await expect(page).toHaveURL(/login$/);
  });
});
