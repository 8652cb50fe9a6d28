/*
 * Checks where the browser's Back and Forward lead once the pages in the history no longer fit:
 * after a change of home, a failed start, a new sign-in or a finished wizard. The tests first
 * build a history by navigating inside the app and waiting for each address, because an entry must
 * exist before it can be passed over. Then they change the situation, step through the history and
 * compare the address or the page shown. Many start from the support dashboard, which serves as
 * the entry that must still be found.
 */
import { expect, signIn, storeSignIn, submitLogin, test } from './support/app.ts';
import { chooseHomeInMenu } from './support/homes.ts';
import { arriveAt, expectAtRest, navigate, shown } from './support/pages.ts';

test("another home chosen beside a page ends the page, and the browser's Back passes it", async ({ page }) => {
  await page.setViewportSize({ width: 1200, height: 800 });
  await storeSignIn(page);
  await page.goto('/support/dashboard');
  await expect(page.locator('app-support-dashboard')).toBeVisible();
  // Two pages of the first home now lie above the dashboard, the location settings on top.
  for (const [address, heading] of [
    ['/devices-on', 'Devices On'],
    ['/residence-settings/location/1', 'Location & Time Zone'],
  ]) {
    await navigate(page, address);
    await expect(shown(page).getByText(heading).first()).toBeVisible();
  }
  await chooseHomeInMenu(page, 'Maple Street', 'Lake Cabin');
  await arriveAt(page, '**/landing-tabs/devices');
  await expect(page.getByText('Deck Lights')).toBeVisible();
  // One step back has to pass both the location settings and "Devices On", since both were opened
  // for Maple Street.
  await page.goBack();
  await arriveAt(page, '**/support/dashboard');
});

test.describe('after a start that could not load the home', () => {
  test.use({ expectedErrors: /ERR_FAILED|ERROR|FATAL/ });

  test('Back finds the pages of that home, and passes settings of one that has gone', async ({ page }) => {
    const { id } = await storeSignIn(page);
    await page.goto('/support/dashboard');
    await expect(page.locator('app-support-dashboard')).toBeVisible();
    // The order decides what Back meets later: from System Updates first "Devices On", then the
    // settings of home 2, then the dashboard.
    for (const address of ['/residence-settings/dashboard/2', '/devices-on', '/system-updates']) {
      await navigate(page, address);
      await arriveAt(page, `**${address}`);
    }
    await page.route('**/api/**', (route) => route.abort());
    // The wait is set up before the reload; set up after it, the message could already have gone
    // by and the test would hang.
    const hasStarted = page.waitForEvent('console', (message) => message.text().includes('webappDefaultEntryPage'));
    await page.reload();
    await hasStarted;
    // Requests made through page.request do not pass the page's routes, so this deletion reaches
    // the server while the page's own calls are aborted. The app cannot learn of it yet.
    await page.request.delete('/api/Residences/2', { headers: { authorization: id } });
    await expect(page.locator('ion-loading')).toHaveCount(0);
    // The home is still not loaded here, yet Back must open its page. The lamp appears after the
    // routes are lifted, without another reload.
    await page.goBack();
    await expect(page.locator('app-devices-on')).toBeVisible();
    await page.unrouteAll();
    await expect(page.getByText('Floor Lamp')).toBeVisible();
    // Home 2 is deleted by now, so its settings are passed and the dashboard comes next.
    await page.goBack();
    await arriveAt(page, '**/support/dashboard');
  });
});

test('where only pages of another home lie behind, Back stays in the app', async ({ page }) => {
  await storeSignIn(page);
  await page.goto('/landing-tabs/devices');
  await expect(page.getByText('Floor Lamp')).toBeVisible();
  await navigate(page, '/residence-settings/location/1');
  await expect(shown(page).getByText('Location & Time Zone')).toBeVisible();
  // The history is now devices, location settings, devices. After the change of home, Back must
  // neither show the settings of Maple Street nor bring that home back.
  await navigate(page, '/landing-tabs/devices');
  await arriveAt(page, '**/landing-tabs/devices');
  await page.locator('app-landing-tab-devices ion-title button').click();
  await page.locator('ion-modal').getByRole('button', { name: 'Lake Cabin', exact: true }).click();
  await expect(page.getByText('Deck Lights')).toBeVisible();
  await page.goBack();
  await expect(page).toHaveURL(/landing-tabs/);
  await expect(page.getByText('Deck Lights')).toBeVisible();
});

test("the browser's Forward passes pages of another home too, and never leads back", async ({ page }) => {
  await page.setViewportSize({ width: 1200, height: 800 });
  await storeSignIn(page);
  await page.goto('/support/dashboard');
  await expect(page.locator('app-support-dashboard')).toBeVisible();
  const settings = '/residence-settings/dashboard/null';
  for (const address of ['/residence-list', settings, '/devices-on', '/system-updates', '/devices-on']) {
    await navigate(page, address);
    await arriveAt(page, `**${address}`);
  }
  // Four steps back from the fifth page end on the residence list, with four entries left ahead:
  // the settings, "Devices On", System Updates and "Devices On" again.
  for (const address of ['/system-updates', '/devices-on', settings, '/residence-list']) {
    await page.goBack();
    await arriveAt(page, `**${address}`);
  }
  await chooseHomeInMenu(page, 'Maple Street', 'Lake Cabin');
  const forward = () => page.evaluate(() => history.forward());
  // The settings and the first "Devices On" are passed. System Updates is shown, as it can serve
  // the new home too.
  await forward();
  await arriveAt(page, '**/system-updates');
  await forward();
  // The last entry is another "Devices On" of the former home. The step has to reach the end of
  // the history and still leave System Updates in view. The cast is there because navigation is
  // not taken for granted in the window's type.
  await expect.poll(() => page.evaluate(() => (window as any).navigation.canGoForward)).toBe(false);
  await expect(shown(page)).toContainText('System Updates');
  // Going back from the end must again pass "Devices On" and the settings, down to the residence
  // list.
  await page.goBack();
  await arriveAt(page, '**/residence-list');
});

test('who looks at the settings of another home goes back within them, and chooses it by entering a room', async ({
  page,
}) => {
  await storeSignIn(page);
  await page.goto('/landing-tabs/devices');
  const tab = page.locator('app-landing-tab-devices');
  await tab.locator('ion-title button').click();
  // This opens the settings of Lake Cabin from the list of homes without choosing that home.
  await page.getByRole('button', { name: 'Lake Cabin, Residence Settings' }).click();
  await page.getByText('Rooms', { exact: true }).click();
  await arriveAt(page, '**/room-list/2');
  await page.goBack();
  await arriveAt(page, '**/dashboard/2');
  await page.getByText('Rooms', { exact: true }).click();
  // Entering a room, unlike looking at the list of rooms, makes Lake Cabin the chosen home; the
  // title at the end shows it.
  await page.locator('app-reorder-row').first().getByRole('button').first().click();
  for (const address of ['**/room-details/*', '**/room-list/2', '**/dashboard/2', '**/landing-tabs/devices']) {
    await arriveAt(page, address);
    // The landing page ends the walk. Going back from there too would leave the page that the last
    // check needs.
    if (!address.includes('landing')) await page.goBack();
  }
  await expect(tab.locator('ion-title')).toContainText('Lake Cabin');
});

test('who has signed in anew goes back to none of the pages seen while signed out', async ({ page }) => {
  await page.setViewportSize({ width: 1200, height: 800 });
  await signIn(page);
  await page.getByText('Logout').click();
  await arriveAt(page, '**/login');
  // Neither Back nor Forward may bring up a page from before the logout, so both end on the login.
  await page.goBack();
  await arriveAt(page, '**/login');
  await page.goForward();
  await arriveAt(page, '**/login');
  for (const address of ['/registration/sign-up', '/forgot-password']) {
    await navigate(page, address);
    await arriveAt(page, `**${address}`);
  }
  // While signed out, Back still works between the public pages: from the forgotten password to
  // the sign-up.
  await page.goBack();
  await arriveAt(page, '**/sign-up');
  await navigate(page, '/login');
  await arriveAt(page, '**/login');
  await submitLogin(page);
  await arriveAt(page, '**/landing-tabs/devices');
  await page.goBack();
  // Nothing may lie behind any more, and the address must still be a landing tab. The poll allows
  // for steps the app takes after goBack has returned.
  await expect.poll(() => page.evaluate(() => (window as any).navigation.canGoBack)).toBe(false);
  await expect(page).toHaveURL(/landing-tabs/);
});

test("the browser's Back passes a wizard that is over", async ({ page }) => {
  await storeSignIn(page);
  await page.goto('/support/dashboard');
  await expect(page.locator('app-support-dashboard')).toBeVisible();
  const skip = 'Skip this step for now';
  // Each row holds the first step, the names to fill in or press in order, and the end of the
  // final address. For '/room-add' that means filling "Room Name", pressing "Next", then skipping,
  // which ends on the devices tab.
  for (const [firstStep, steps, end] of [
    ['/schedule-wizard', ['Floor Lamp', 'Next', 'NEXT', 'Schedule Name', 'Finish'], '/landing-tabs/schedules'],
    [
      '/activities/setup-wizard/select-device-actions',
      ['Floor Lamp', 'Next', 'Movie', 'Next', 'Activity Name', 'Save & Complete'],
      '/landing-tabs/activities',
    ],
    ['/room-add', ['Room Name', 'Next', skip], '/landing-tabs/devices'],
    ['/residence-settings/home-away/setup-wizard/select-home-activity/1', ['Next', 'Finish'], '/settings/1'],
    ['/residence-setup-wizard', ['Residence Name', 'Continue', skip], '/all-done'],
  ] as const) {
    await navigate(page, firstStep);
    for (const name of steps) {
      // The same name can occur on successive steps. Without this wait a press could hit the page
      // that is just leaving.
      await expectAtRest(page);
      const field = shown(page).getByRole('textbox', { name });
      // Exact names respect case, so "Next" and "NEXT" in the schedule row are two different
      // buttons. Checkboxes match on part of their name.
      const control = shown(page)
        .getByRole('checkbox', { name })
        .or(shown(page).getByRole('button', { name, exact: true }));
      // The ending "Name" marks a text field in these lists; a button or checkbox with such a name
      // would wrongly be filled.
      if (name.endsWith('Name')) await field.fill('Attic');
      else await control.click();
    }
    await arriveAt(page, `**${end}`);
    await expect(page.locator('ion-alert')).toHaveCount(0);
    // A single step must pass all the wizard's pages. It also puts the dashboard back in place for
    // the next row.
    await page.goBack();
    await arriveAt(page, '**/support/dashboard');
  }
});

test('a later step of a wizard that was opened by itself leads to the first, and Back leads out', async ({ page }) => {
  await storeSignIn(page);
  await page.goto('/support/dashboard');
  await expect(page.locator('app-support-dashboard')).toBeVisible();
  for (const [laterStep, firstStep] of [
    ['/activities/setup-wizard/enter-activity-name', '/activities/setup-wizard/select-device-actions'],
    ['/schedule-wizard/set-name', '/schedule-wizard/add-devices'],
    ['/residence-setup-wizard/enter-address', '/residence-setup-wizard/residence-name'],
  ]) {
    await navigate(page, laterStep);
    await arriveAt(page, `**${firstStep}`);
    // Back reaches the dashboard at once, so the redirect may not leave the later step in the
    // history: it would lead straight to the first step again.
    await page.goBack();
    await arriveAt(page, '**/support/dashboard');
  }
});

test('who goes back while a new schedule is being saved, and saves again, makes one', async ({ page, cloud }) => {
  await storeSignIn(page);
  await page.goto('/landing-tabs/schedules');
  await expect(page.getByText('Morning Lights')).toBeVisible();
  const tap = async (name: string) => {
    await expectAtRest(page);
    await shown(page).getByRole('button', { name, exact: true }).click();
  };
  const finish = async () => {
    await tap('NEXT');
    await shown(page).getByLabel('Schedule Name').fill('Attic');
    await tap('Finish');
  };
  await navigate(page, '/schedule-wizard');
  await page.getByRole('checkbox', { name: 'Floor Lamp' }).click();
  await tap('Next');
  // The answer is held for eight seconds, so the first save is still pending when the test goes
  // back and finishes a second time.
  await cloud.fail({ method: 'POST', path: '/api/Residences/1/residentialSchedules', delayMs: 8000 });
  await finish();
  // This returns to the step with "NEXT", where finish can begin anew.
  await page.goBack();
  await finish();
  await arriveAt(page, '**/landing-tabs/schedules');
  const schedules = await cloud.records('ResidentialSchedule');
  // Both attempts use the name "Attic", so a second record would make the length 2.
  expect(schedules.filter(({ name }) => name === 'Attic')).toHaveLength(1);
});
