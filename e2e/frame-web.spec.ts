/*
 * Checks what surrounds the pages in a browser: the menu or the tab bar, the header and footer,
 * the Back button, changing homes and signing out. Many tests set a width of 1200 first, because
 * the menu stands beside the pages from 992 pixels up and can then be used without being opened.
 * The cloud fixture prepares people or makes single requests slow or failing, and has to do so
 * before the step that sends them. Addresses and visible text then tell where the app ended up.
 */
import { addPerson, demo, expect, signIn, storeSignIn, submitLogin, test } from './support/app.ts';
import { chooseInSheet } from './support/dialogs.ts';
import { doubleTap } from './support/double-tap.ts';
import { chooseHomeInMenu } from './support/homes.ts';
import { arriveAt, navigate } from './support/pages.ts';

test('a wide window has the menu beside the pages, a narrow one the tab bar', async ({ page }) => {
  await page.setViewportSize({ width: 1200, height: 800 });
  await signIn(page);
  await page.goto('/');
  await arriveAt(page, '**/landing-tabs/devices');

  const menu = page.getByRole('navigation', { name: 'Menu' });
  await expect(menu.getByRole('button', { name: 'Maple Street' })).toBeVisible();
  for (const name of ['Home', 'Activities', 'Schedules']) await expect(menu.getByRole('link', { name })).toBeVisible();
  for (const name of ['Integrations', 'Logout']) await expect(menu.getByRole('button', { name })).toBeVisible();
  // Present or not, the tab bar must not be seen at this width; toBeHidden accepts both.
  await expect(page.locator('ion-tab-bar')).toBeHidden();

  await menu.getByRole('link', { name: 'Schedules' }).click();
  await arriveAt(page, '**/landing-tabs/schedules');
  await menu.getByRole('button', { name: 'Support' }).click();
  await arriveAt(page, '**/support/dashboard');
  await menu.getByRole('link', { name: 'Home' }).click();
  await arriveAt(page, '**/landing-tabs/devices');
  await expect(page.getByText('Floor Lamp')).toBeVisible();

  // The narrowest window without the tab bar.
  await page.setViewportSize({ width: 992, height: 800 });
  await expect(menu.getByRole('link', { name: 'Home' })).toBeVisible();
  await expect(page.locator('app-web-header')).toBeVisible();
  await expect(page.locator('app-web-footer')).toBeVisible();
  // One pixel less crosses the limit. The page is not loaded again, so the tab bar has to appear
  // with the tab of the page that is already open, Home, selected.
  await page.setViewportSize({ width: 991, height: 800 });
  await expect(menu).toBeHidden();
  await expect(page.locator('ion-tab-bar').getByRole('tab', { name: 'Home' })).toHaveAttribute('aria-selected', 'true');
});

test.describe('on a laptop with a touch screen', () => {
  // hasTouch is needed for tap(). The width of 1366 lies well above 992, and still the tab bar is
  // there: the touch screen counts as well as the width, while the web header stays.
  test.use({ hasTouch: true, viewport: { width: 1366, height: 650 } });

  test('the tab bar leads to every tab and to the menu', async ({ page }) => {
    await storeSignIn(page);
    await page.goto('/landing-tabs/devices');
    await expect(page.getByText('Floor Lamp')).toBeVisible();
    await expect(page.locator('app-web-header')).toBeVisible();
    // The test starts on the devices, so the two other tabs come first and Home is reached through
    // the menu. The label gives the address: 'Schedules' becomes landing-tabs/schedules.
    for (const tab of ['Schedules', 'Activities']) {
      await page.getByRole('tab', { name: tab }).tap();
      await arriveAt(page, `**/landing-tabs/${tab.toLowerCase()}`);
    }
    const menu = page.getByRole('navigation', { name: 'Menu' });
    await page.getByRole('button', { name: 'Menu' }).tap();
    await menu.getByRole('link', { name: 'Home' }).tap();
    await arriveAt(page, '**/landing-tabs/devices');
    await expect(menu).toBeHidden();
    // A choice closes the menu on such a screen, so it has to be opened again for the logout.
    await page.getByRole('button', { name: 'Menu' }).tap();
    await menu.getByRole('button', { name: 'Logout' }).tap();
    await arriveAt(page, '**/login');
  });
});

test("the browser's Back closes what covers the page, one after the other, and only then turns the page", async ({
  page,
}) => {
  await storeSignIn(page);
  await page.goto('/');
  // Without exact, the name would also match as part of a longer one.
  await page.getByRole('button', { name: 'Living Room', exact: true }).click();
  await arriveAt(page, '**/room-details/*');
  const room = page.locator('app-room-details');
  const modal = page.locator('ion-modal.device-modal');
  const question = page.locator('ion-alert');

  await room.getByRole('button', { name: 'Floor Lamp' }).click();
  await expect(modal.getByRole('slider')).toBeVisible();
  await page.goBack();
  await expect(modal).toHaveCount(0);
  await room.getByRole('button', { name: 'Delete Room' }).click();
  await expect(question).toBeVisible();
  await page.goBack();
  await expect(question).toHaveCount(0);
  // Two steps back have closed the control and the question, and the room is still open. The
  // third, below, finds nothing on top and leaves the room.
  await expect(page).toHaveURL(/room-details/);
  await expect(room).toBeVisible();

  await page.goBack();
  await arriveAt(page, '**/landing-tabs/devices');
});

test('while another home loads, nothing of the former one stands under its name', async ({ page, cloud }) => {
  await page.setViewportSize({ width: 1200, height: 800 });
  await storeSignIn(page);
  await page.goto('/landing-tabs/devices');
  await expect(page.getByText('Floor Lamp')).toBeVisible();
  // Holds back the devices of the second home for three seconds. It has to be set before the home
  // is chosen, or the answer could come too soon to see the state in between.
  await cloud.fail({ path: '/api/Residences/2/iotSwitches', delayMs: 3000 });
  await chooseHomeInMenu(page, 'Maple Street', 'Lake Cabin');
  // The anchors allow the new name and white space, nothing else, so a Floor Lamp left over from
  // Maple Street fails. useInnerText leaves out text that is in the document but not rendered.
  await expect(page.locator('app-landing-tab-devices')).toHaveText(/^\s*Lake Cabin\s*$/, { useInnerText: true });
  // Once the delayed answer is in, the devices of the new home must still appear.
  await expect(page.getByText('Deck Lights')).toBeVisible();
});

test("the browser's Back leads from the home out of the app, after a login and after a start", async ({ page }) => {
  const elsewhere = '/outside/mail';
  // A single step back from the home must reach the page before the app. An entry left behind by
  // the login or by a redirect at the start would catch that step.
  const expectWayOut = async () => {
    await arriveAt(page, '**/landing-tabs/devices');
    await page.goBack();
    await expect(page).toHaveURL(new RegExp(`${elsewhere}$`));
  };
  await page.goto(elsewhere);
  // The history is now the outside page and then the login. The home has to take the place of the
  // login, or Back would lead there.
  await page.goto('/login');
  await submitLogin(page);
  await expectWayOut();
  // The way out ended on the outside page, so this load has it just behind, this time without a
  // login between.
  await page.goto('/');
  await expectWayOut();
});

test('the menu counts the updates of the chosen home, also away from its devices', async ({ page }) => {
  await page.setViewportSize({ width: 1200, height: 800 });
  await storeSignIn(page);
  // A page that shows no devices, so the menu has to come by the number without them.
  await page.goto('/user-list');
  const menu = page.getByRole('navigation', { name: 'Menu' });
  const updates = menu.locator('ion-item', { hasText: 'System Updates' });
  await expect(updates).toHaveText('System Updates 3');

  await chooseHomeInMenu(page, 'Maple Street', 'Lake Cabin');
  // A string given to toHaveText must match the whole text, so this also proves that the number
  // has gone and that no 0 takes its place.
  await expect(updates).toHaveText('System Updates');
});

test('a choice made while its sheet is still opening counts', async ({ page }) => {
  await page.setViewportSize({ width: 1200, height: 800 });
  await storeSignIn(page);
  await page.goto('/landing-tabs/devices');
  // The event comes before the sheet is shown, and click() in the page does not wait for the
  // animation as Playwright's would. Without a button of exactly this text, find gives undefined,
  // the listener throws and the address below never changes.
  await page.evaluate(() =>
    document.addEventListener('ionActionSheetWillPresent', ({ target }) =>
      [...(target as Element).querySelectorAll('button')].find((each) => each.textContent === 'Add Room')!.click(),
    ),
  );
  await page.getByRole('button', { name: 'Add to home' }).click();
  await expect(page).toHaveURL(/\/room-add$/);
});

test('a double tap in the menu asks once', async ({ page }) => {
  await page.setViewportSize({ width: 1200, height: 800 });
  await storeSignIn(page);
  await page.goto('/landing-tabs/devices');
  const menu = page.getByRole('navigation', { name: 'Menu' });
  for (const name of ['Maple Street', 'Add to home']) {
    await doubleTap(menu.getByRole('button', { name }));
    // Cancel clears the sheet away before the next button gets its double tap.
    await chooseInSheet(page, 'Cancel');
  }
});

test('who signs out in one tab is signed out in the other, and no page knows them any more', async ({ page }) => {
  await storeSignIn(page);
  await page.goto('/support/dashboard');
  // A page of the same context shares its storage, so the second tab is signed in without doing
  // anything for it.
  const other = await page.context().newPage();
  await other.setViewportSize({ width: 1200, height: 800 });
  await other.goto('/landing-tabs/devices');
  await other.getByRole('button', { name: 'Logout' }).click();
  // Nothing was clicked in this tab; it has to notice the sign-out by itself.
  await arriveAt(page, '**/login');
  // This page is also for people who are signed in, so its offer of Login shows that the former
  // person is forgotten.
  await navigate(page, '/registration/verify-email');
  await expect(page.locator('app-verify-email').getByText('Login')).toBeVisible();
});

test.describe('when the cloud refuses to sign out', () => {
  test.use({ expectedErrors: /500.*Person\/logout/ });

  test('the person is signed out all the same, and no way leads back', async ({ page, cloud }) => {
    await page.setViewportSize({ width: 1200, height: 800 });
    await signIn(page);
    // Comes after the sign-in and concerns POST alone, so nothing but the sign-out fails.
    await cloud.fail({ method: 'POST', path: '/api/Person/logout', status: 500 });
    await page.getByRole('button', { name: 'Logout' }).click();
    await arriveAt(page, '**/login');
    await expect(page.getByRole('button', { name: 'Maple Street' })).toHaveCount(0);
    // In the browser the id has no prefix before its key, unlike in the phone build.
    expect(await page.evaluate(() => localStorage.getItem('$HarlundCloud$id'))).toBeNull();

    // The page before the login was the home. Back may try it, but has to end at the login again.
    await page.goBack();
    await arriveAt(page, '**/login');
    await expect(page.getByText('Floor Lamp')).toBeHidden();
  });
});

test.describe('in a browser, somebody without a home', () => {
  test.use({ viewport: { width: 1200, height: 800 } });

  test('is led to make one from everywhere, and can log out', async ({ page, cloud }) => {
    // This person has no residence, which is what sends every start below to the wizard.
    await storeSignIn(page, await addPerson(cloud, 'robin@harlund.test'));
    const firstStep = '**/residence-setup-wizard/residence-name';
    await page.goto('/landing-tabs/devices');
    await arriveAt(page, firstStep);
    await page.reload();
    await expect(page.getByRole('button', { name: 'Logout' })).toBeVisible();
    // There is nothing to go back to, so the wizard offers Logout but no Close, even after a
    // reload.
    await expect(page.getByRole('button', { name: 'Close' })).toHaveCount(0);
    await expect(page.getByRole('navigation', { name: 'Menu' })).toBeHidden();

    // The support page stays open to people without a home; its Home button leads to the wizard
    // again.
    await page.goto('/support/dashboard');
    await page.locator('app-web-header').getByRole('button', { name: 'Home' }).click();
    await arriveAt(page, firstStep);
    await page.getByRole('button', { name: 'Logout' }).click();
    await arriveAt(page, '**/login');
  });
});

test('a new person without a home who opens the home by its address has to verify first', async ({ page }) => {
  const newcomer = { email: 'new@harlund.test', password: demo.password };
  // Created by the plain request, this person has neither a verified address nor a home. Two
  // redirects would fit, and the verification has to win over the wizard.
  await page.request.post('/api/Person', { data: newcomer });
  await storeSignIn(page, newcomer);
  await page.goto('/landing-tabs');
  await page.waitForURL('**/registration/verify-email');
});

test('everything around the page has a name and is reached by keyboard', async ({ page }) => {
  await page.setViewportSize({ width: 1200, height: 800 });
  await storeSignIn(page);
  await page.goto('/landing-tabs/devices');
  await expect(page.getByText('Floor Lamp')).toBeVisible();
  // The script puts axe on the window of the page, where the next step calls it.
  await page.addScriptTag({ path: 'node_modules/axe-core/axe.min.js' });
  const faults = await page.evaluate(async () => {
    // The page between header and footer is left out; this test is about its surroundings.
    const frame = { include: [['app-web-header'], ['ion-menu'], ['app-web-footer']] };
    const { violations } = await (window as any).axe.run(frame, { runOnly: ['wcag2a', 'wcag2aa'] });
    // Turns a violation into one line with its rule and the elements concerned, so a failing
    // comparison shows where to look.
    return violations.map((fault: any) => `${fault.id}: ${fault.nodes.map((node: any) => node.target).join(', ')}`);
  });
  expect(faults).toEqual([]);

  const walk: (string | undefined)[] = [];
  await page.getByRole('button', { name: 'My Harlund' }).focus();
  // The focus starts on My Harlund, which is itself not recorded, and nine presses give the nine
  // names below. A new button in this stretch changes both the count and the list.
  for (let step = 0; step < 9; step++) {
    await page.keyboard.press('Tab');
    walk.push(await page.locator(':focus').evaluate((it) => it.getAttribute('aria-label') ?? it.textContent?.trim()));
  }
  // The first Maple Street is the button in the header, the second the one in the menu.
  expect(walk).toEqual([
    ...['Products', 'Partners', 'Support', 'Maple Street'],
    ...['Maple Street', 'Home', 'Add to home', 'Activities', 'Add activity'],
  ]);
  const residence = page.locator('ion-menu').getByRole('button', { name: 'Maple Street' });
  await residence.press('Enter');
  await page.locator('ion-action-sheet').getByRole('button', { name: 'Lake Cabin' }).press('Enter');
  // The button has changed its name with the home, and must still get the focus back when the
  // sheet closes.
  await expect(page.locator('ion-menu').getByRole('button', { name: 'Lake Cabin' })).toBeFocused();
  await expect(
    page.getByRole('navigation', { name: 'My Harlund' }).getByRole('button', { name: 'Lake Cabin' }),
  ).toBeVisible();
});
