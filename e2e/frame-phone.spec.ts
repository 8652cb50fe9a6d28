/*
 * Drives the phone build through what surrounds its pages: the welcome, the tour of the tabs, the
 * menu, alerts, the back key and the sign-out. Stored sign-ins and record changes come before the
 * load of '/', since they decide what the app shows first: without a sign-in the welcome, after
 * storeSignIn alone the tour, and after skipWelcome as well a home whose menu can be used at once.
 * Checks of focus also serve as waits, so that a key reaches the part that has just opened.
 */
import { Page } from '@playwright/test';
import { expect, skipWelcome, storeSignIn, test } from './support/app.ts';
import { arriveAt } from './support/pages.ts';

test.use({ build: 'local-phone' });

/**
 * dispatchEvent calls the listeners before it returns, but what they close may take longer to go.
 * A press is therefore followed by a step that retries or waits.
 */
const pressBack = (page: Page) => page.evaluate(() => document.dispatchEvent(new Event('backbutton')));

test('new people get a tour of the tabs, once', async ({ page }) => {
  await storeSignIn(page);
  await page.goto('/');
  await arriveAt(page, '**/landing-tabs/devices');
  const tour = page.getByRole('dialog', { name: 'Tour of the tabs' });
  // Three steps have a Next button. The fourth, Menu, has Done in its place and is checked after
  // the loop.
  for (const title of ['Your Residence', 'Activities', 'Schedules']) {
    await expect(tour.getByRole('heading', { name: title })).toBeVisible();
    await tour.getByRole('button', { name: 'Next' }).click();
  }
  await expect(tour.getByRole('heading', { name: 'Menu' })).toBeVisible();
  await tour.getByRole('button', { name: 'Done' }).click();
  await expect(tour).toBeHidden();

  await page.reload();
  // The device has to show first: toBeHidden also holds for an element that does not exist, so on
  // a page still loading the next check would prove nothing.
  await expect(page.getByText('Floor Lamp')).toBeVisible();
  await expect(tour).toBeHidden();
});

test('the welcome works by keyboard', async ({ page }) => {
  await page.goto('/');
  await expect(page.locator('ion-modal')).toBeFocused();
  await page.keyboard.press('Tab');
  const slides = page.getByRole('region', { name: 'Welcome' });
  await expect(slides).toBeFocused();
  for (const name of ['Schedules & Activities', 'Advanced Lighting Control']) {
    // The listener must be in place before the key is pressed, or the end of a quick scroll could
    // be missed. The promise is wrapped in an object because evaluateHandle would await a bare
    // one, and the press that settles it would never come.
    const hasStopped = await slides.evaluateHandle((track) => ({
      promise: new Promise((resolve) => track.addEventListener('scrollend', resolve, { once: true })),
    }));
    await page.keyboard.press('ArrowRight');
    await hasStopped.evaluate(({ promise }) => promise.then(() => true));
    // A ratio of 1 asks for the whole heading, so a slide that stopped halfway fails.
    await expect(page.getByRole('heading', { name })).toBeInViewport({ ratio: 1 });
  }
  await page.keyboard.press('Tab');
  await expect(page.getByRole('button', { name: 'Next' })).toBeFocused();
  await page.keyboard.press('Enter');
  await expect(page.locator('ion-modal')).toHaveCount(0);
});

test('the back key closes the welcome and the menu, and keeps the page behind them', async ({ page }) => {
  await page.goto('/');
  await expect(page.locator('ion-modal')).toBeFocused();
  await pressBack(page);
  await expect(page.locator('ion-modal')).toHaveCount(0);
  // One press must not do two things, close the welcome and ask whether to leave.
  await expect(page.locator('ion-alert')).toHaveCount(0);

  await skipWelcome(page);
  await storeSignIn(page);
  await page.goto('/');
  await page.getByRole('button', { name: 'Menu' }).click();
  const menu = page.getByRole('navigation', { name: 'Menu' });
  // The menu has the focus once it is open; a press before that could go to the page behind it.
  await expect(menu).toBeFocused();
  await pressBack(page);
  await expect(menu).toBeHidden();
  await expect(page.locator('ion-alert')).toHaveCount(0); // at home the next press would ask whether to leave
});

test('the tour takes the keyboard, and leaves it at the top of the home', async ({ page }) => {
  await storeSignIn(page);
  await page.goto('/');
  const tour = page.getByRole('dialog', { name: 'Tour of the tabs' });
  await expect(page.getByText('Floor Lamp')).toBeVisible();
  await expect(tour).toBeFocused();
  for (const name of ['Close', 'Next']) {
    await page.keyboard.press('Tab');
    await expect(tour.getByRole('button', { name })).toBeFocused();
  }
  // The focus stays on Next from the loop above, so Enter alone goes through the steps. Waiting
  // for each heading keeps the presses from overtaking the tour, and the fourth Enter, on Menu,
  // closes it.
  for (const name of ['Your Residence', 'Activities', 'Schedules', 'Menu']) {
    await expect(tour.getByRole('heading', { name })).toBeVisible();
    await page.keyboard.press('Enter');
  }
  await expect(tour).toBeHidden();
  await page.keyboard.press('Tab');
  await expect(page.getByRole('button', { name: 'Maple Street' })).toBeFocused();
});

test('who has not verified the address yet is asked to, before anything else', async ({ page, cloud }) => {
  // The record is changed before the app loads, so the very first navigation already has to end at
  // the verification.
  const [person] = await cloud.records('Person');
  await cloud.change('Person', person.id, { emailVerified: false });
  await storeSignIn(page);
  await page.goto('/');
  await page.waitForURL('**/registration/verify-email');
});

test('the back key at home asks whether to leave; a second press takes the question back', async ({ page }) => {
  await storeSignIn(page);
  await page.goto('/');
  await page.getByRole('dialog', { name: 'Tour of the tabs' }).getByRole('button', { name: 'Close' }).click();
  // A device's control takes the key for itself, also while it opens.
  await page.getByRole('button', { name: 'Floor Lamp, details' }).click();
  await expect(page.locator('ion-modal')).toBeVisible();
  await pressBack(page);
  await expect(page.locator('ion-modal')).toHaveCount(0);
  // Nothing covers the home any more, so this press brings up the question.
  await pressBack(page);
  const question = page.locator('ion-alert', { hasText: 'Exit My Harlund 3.0?' });
  // The focus may be on a button in the alert or on the alert itself. question.locator looks among
  // descendants alone, hence the second half with and().
  await expect(question.locator(':focus').or(question.and(page.locator(':focus')))).toHaveCount(1); // fully open
  await pressBack(page);
  await expect(question).toHaveCount(0);

  // So does one in front of another page.
  await page.getByRole('button', { name: 'Living Room' }).click();
  await arriveAt(page, '**/room-details/*');
  await page.locator('app-room-details').getByRole('button', { name: 'Floor Lamp' }).click();
  await expect(page.locator('ion-modal')).toBeVisible();
  await pressBack(page);
  await expect(page.locator('ion-modal')).toHaveCount(0);
  // And a question.
  await page.getByRole('button', { name: 'Delete Room' }).click();
  await expect(page.locator('ion-alert:focus-within, ion-alert:focus')).toHaveCount(1); // fully open
  await pressBack(page);
  await expect(page.locator('ion-alert')).toHaveCount(0);
  expect(page.url()).toContain('/room-details/');
  await pressBack(page);
  // page.url() is read once, without retries, so the room's page has to be gone before the address
  // is compared.
  await expect(page.locator('app-room-details')).toHaveCount(0);
  expect(page.url()).toContain('/landing-tabs/devices');

  await pressBack(page);
  // A browser can't close the app and says so when it is told to.
  const exit = page.waitForEvent('console', (message) => message.text().includes('Not implemented on web'));
  // The wait for the console message was begun before this click, so a message that comes at once
  // is not missed.
  await question.getByRole('button', { name: 'Yes' }).click();
  await exit;
});

test('tabs, menu and its dialog work by keyboard, and closing them leads back', async ({ page }) => {
  await storeSignIn(page);
  await page.goto('/');
  await page.getByRole('button', { name: 'Close' }).press('Enter');
  // As long as the tour is open, nothing behind it takes the focus.
  await expect(page.getByRole('dialog', { name: 'Tour of the tabs' })).toHaveCount(0);
  await page.locator('ion-tab-bar').getByRole('tab', { name: 'Home' }).focus();
  await page.keyboard.press('Tab');
  await page.keyboard.press('Enter');
  await arriveAt(page, '**/landing-tabs/activities');

  await page.keyboard.press('Tab');
  await page.keyboard.press('Tab');
  const menuButton = page.getByRole('button', { name: 'Menu' });
  await expect(menuButton).toBeFocused();
  await page.keyboard.press('Enter');
  await expect(page.getByRole('navigation', { name: 'Menu' })).toBeFocused();
  await page.keyboard.press('Tab');
  await page.keyboard.press('Tab');
  const change = page.getByRole('button', { name: 'Change' });
  await expect(change).toBeFocused();
  await page.keyboard.press('Enter');
  await expect(page.getByRole('dialog', { name: 'Residences' })).toBeFocused();
  // Escape closes one layer at a time: first the dialog, which gives the focus back to Change,
  // then the menu, which gives it back to its button.
  await page.keyboard.press('Escape');
  await expect(change).toBeFocused();
  await page.keyboard.press('Escape');
  await expect(menuButton).toBeFocused();
});

test('an entry that is tapped while the menu still slides in closes the menu too', async ({ page }) => {
  await storeSignIn(page);
  await page.goto('/');
  await page.getByRole('dialog', { name: 'Tour of the tabs' }).getByRole('button', { name: 'Close' }).click();
  // ionWillOpen fires before the menu slides in. The entry is clicked in the page itself, because
  // Playwright's own click would wait until the entry stands still and so miss the moment under
  // test.
  await page
    .locator('ion-menu ion-item', { hasText: 'Users' })
    .evaluate((entry: HTMLElement) => document.addEventListener('ionWillOpen', () => entry.click()));
  await page.getByRole('button', { name: 'Menu' }).click();
  await expect(page).toHaveURL(/\/user-list$/);
  await expect(page.locator('ion-menu')).toBeHidden();
});

// The const assertion keeps the type of status at 500 or 'hang', where a plain array would widen
// it to string or number.
for (const status of [500, 'hang'] as const) {
  test.describe(`when the cloud meets the sign-out with ${status}`, () => {
    test.use({ expectedErrors: /500.*Person\/logout/ });

    test('the person is signed out all the same, and no way leads back', async ({ page, cloud }) => {
      await storeSignIn(page);
      await page.goto('/');
      await page.getByRole('dialog', { name: 'Tour of the tabs' }).getByRole('button', { name: 'Close' }).click();
      // Set after the home has loaded and for this one request, so the start itself runs
      // undisturbed.
      await cloud.fail({ method: 'POST', path: '/api/Person/logout', status });
      await page.getByRole('button', { name: 'Menu' }).click();
      await expect(page.getByRole('navigation', { name: 'Menu' })).toBeFocused();
      await page.getByRole('button', { name: 'Logout' }).click();
      await arriveAt(page, '**/login');
      await expect(page.locator('ion-loading')).toHaveCount(0);
      // getItem gives null for a missing key, so an id that was merely emptied would fail here.
      expect(await page.evaluate(() => localStorage.getItem('CapacitorStorage.$HarlundCloud$id'))).toBeNull();

      // The wait starts before going back. Without the message, the address could be checked
      // before the refused navigation was even tried, and would still be that of the login.
      const isRefused = page.waitForEvent('console', (message) => message.text().includes('email not verified'));
      await page.goBack();
      await isRefused;
      await expect(page).toHaveURL(/\/login$/);
      await expect(page.locator('app-landing-tabs')).toHaveCount(0);
    });
  });
}

test('Tab goes round in the open menu', async ({ page }) => {
  await skipWelcome(page);
  await storeSignIn(page);
  await page.goto('/');
  await page.getByRole('button', { name: 'Menu' }).click();
  const menu = page.locator('ion-menu');
  await expect(menu).toBeFocused();
  const [first, last] = [menu.getByRole('button').first(), menu.getByRole('button').last()];
  // press() focuses the element before it sends the key, so both directions start at a known end
  // of the menu.
  await last.press('Tab');
  await expect(first).toBeFocused();
  await first.press('Shift+Tab');
  await expect(last).toBeFocused();
});
