import { Page } from '@playwright/test';
import { expect, storeSignIn, test } from './support/app.ts';

test.use({ build: 'local-phone' });

const pressBack = (page: Page) => page.evaluate(() => document.dispatchEvent(new Event('backbutton')));

test('new people get a tour of the tabs, once', async ({ page }) => {
  await storeSignIn(page);
  await page.goto('/');
  await page.waitForURL('**/landing-tabs/devices');
  const tour = page.getByRole('dialog', { name: 'Tour of the tabs' });
  for (const title of ['Your Residence', 'Activities', 'Schedules']) {
    await expect(tour.getByRole('heading', { name: title })).toBeVisible();
    await tour.getByRole('button', { name: 'Next' }).click();
  }
  await expect(tour.getByRole('heading', { name: 'Menu' })).toBeVisible();
  await tour.getByRole('button', { name: 'Done' }).click();
  await expect(tour).toBeHidden();

  await page.reload();
  await expect(page.getByText('Floor Lamp')).toBeVisible();
  await expect(tour).toBeHidden();
});

test('who has not verified the address yet is asked to, before anything else', async ({ page, cloud }) => {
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
  await pressBack(page);
  const question = page.locator('ion-alert', { hasText: 'Exit My Harlund 3.0?' });
  await expect(question.locator(':focus').or(question.and(page.locator(':focus')))).toHaveCount(1); // fully open
  await pressBack(page);
  await expect(question).toHaveCount(0);

  // A device's control in front of a page takes the key for itself.
  await page.getByRole('button', { name: 'Living Room' }).click();
  await page.waitForURL('**/room-details/*');
  await page.locator('app-room-details').getByRole('button', { name: 'Floor Lamp' }).click();
  await expect(page.locator('ion-modal')).toBeVisible();
  await pressBack(page);
  await expect(page.locator('ion-modal')).toHaveCount(0);
  // So does a question.
  await page.getByRole('button', { name: 'Delete Room' }).click();
  await expect(page.locator('ion-alert:focus-within, ion-alert:focus')).toHaveCount(1); // fully open
  await pressBack(page);
  await expect(page.locator('ion-alert')).toHaveCount(0);
  expect(page.url()).toContain('/room-details/');
  await pressBack(page);
  await expect(page.locator('app-room-details')).toHaveCount(0);
  expect(page.url()).toContain('/landing-tabs/devices');

  await pressBack(page);
  // A browser can't close the app and says so when it is told to.
  const exit = page.waitForEvent('console', (message) => message.text().includes('Not implemented on web'));
  await question.getByRole('button', { name: 'Yes' }).click();
  await exit;
});

test('tabs, menu and its dialog work by keyboard, and closing them leads back', async ({ page }) => {
  await storeSignIn(page);
  await page.goto('/');
  await page.getByRole('button', { name: 'Close' }).press('Enter');
  await page.locator('ion-tab-bar').getByRole('tab', { name: 'Home' }).focus();
  await page.keyboard.press('Tab');
  await page.keyboard.press('Enter');
  await page.waitForURL('**/landing-tabs/activities');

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
  const sheet = page.locator('ion-action-sheet');
  await expect(sheet).toBeFocused();
  await page.keyboard.press('Escape');
  await expect(change).toBeFocused();
  await page.keyboard.press('Escape');
  await expect(menuButton).toBeFocused();
});
