/*
 * Runs the site in its phone build, where the legal pages open from the sign-up and lead back to
 * it. One test types a name, visits both pages and looks for the name again. The other asks the
 * router directly for marketing addresses that the header does not offer.
 */
import { expect, skipWelcome, test } from './support/app.ts';

test.use({ build: 'local-phone' });

test('who signs up reads the terms and the privacy policy, and comes back to what was typed', async ({ page }) => {
  await page.goto('/');
  await page.getByRole('button', { name: 'Skip' }).click();
  await expect(page.locator('ion-modal')).toHaveCount(0);
  await page.getByRole('button', { name: 'Sign Up' }).click();
  const signUp = page.locator('app-sign-up');
  await signUp.getByLabel('First Name').fill('Robin');

  await signUp.getByRole('link', { name: 'Terms' }).click();
  await expect(page.frameLocator('app-terms iframe').getByRole('heading')).toContainText('Subscription Agreement');
  await page.locator('app-terms').getByRole('button', { name: 'Back' }).click();
  await expect(page.locator('app-terms')).toHaveCount(0);

  await signUp.getByRole('link', { name: 'Privacy Policy' }).click();
  await expect(page.getByRole('heading', { name: 'MY HARLUND PRIVACY POLICY' })).toBeVisible();
  await expect(signUp).toBeHidden();
  // Ionic listens for this document event as the phone's hardware back button, so the test can
  // press it in a browser.
  await page.evaluate(() => document.dispatchEvent(new Event('backbutton')));
  await expect(page.locator('app-privacy')).toHaveCount(0);
  await expect(signUp.getByLabel('First Name')).toHaveValue('Robin');
});

test('the marketing pages are not offered, and their addresses are refused', async ({ page }) => {
  await skipWelcome(page);
  await page.goto('/login');
  await page.getByRole('button', { name: 'Sign Up' }).click();
  await page.locator('app-sign-up').getByRole('link', { name: 'Privacy Policy' }).click();
  await expect(page.locator('app-web-header button:enabled')).toHaveText(['Login']);
  for (const name of ['products', 'partners', 'marketing-support', 'landing-page']) {
    // The app's own router is fetched through Angular's debugging global and asked in place,
    // without a reload. Its promise gives false when a navigation is refused, and the name passed
    // to expect tells which address got through.
    const isOpened = await page.evaluate((path) => {
      const { ng } = window as any;
      return ng.ɵgetRouterInstance(ng.getInjector(document.querySelector('app-web-header'))).navigateByUrl(path);
    }, `/wa/${name}`);
    expect(isOpened, name).toBe(false);
  }
  await page.locator('app-privacy').getByRole('button', { name: 'Back' }).click();
  await expect(page.locator('app-sign-up')).toBeVisible();
  await expect(page.locator('app-marketing-pages-footer')).toHaveCount(0);
});
