/*
 * Takes the phone build through its login with a simulated fingerprint sensor. The start helper
 * plants the sensor before the app loads and leaves the login page open; from there one test goes
 * from a password login to a start without one, and the other meets two failure codes in turn.
 */
import { Page } from '@playwright/test';
import { expectAccessible } from './support/accessibility.ts';
import { demo, expect, submitLogin, test } from './support/app.ts';
import { arriveAt, consoleOf } from './support/pages.ts';

test.use({ build: 'local-phone', expectedErrors: /ERROR \w+(Page|Service):/ });

const login = (page: Page) => page.locator('app-login');

/** Starts the app on a phone with a fingerprint sensor, whose prompts fail with the given code. */
async function start(page: Page, failure?: string): Promise<void> {
  // The function runs in the page ahead of the app's scripts and cannot see the test's variables,
  // so the sensor's settings are handed over as an argument.
  await page.addInitScript(
    (biometrics) => {
      Object.assign(window, { simulatedPhone: { biometrics } });
      localStorage.setItem('CapacitorStorage.introductoryFeaturesCarouselCompleted', 'true');
    },
    { type: 'finger', failure },
  );
  await page.goto('/login');
}

test('after one login with a fingerprint the next needs no password', async ({ page }) => {
  const written = consoleOf(page);
  await start(page);
  await submitLogin(page);
  await expect(page.locator('app-easy-login-info-note')).toBeVisible();
  await expectAccessible(page, 'offer');
  await page.getByRole('button', { name: 'Login With Fingerprint' }).click();
  await arriveAt(page, '**/landing-tabs/devices');

  const stored = await page.evaluate(() => JSON.stringify({ ...localStorage }));
  expect(stored).toContain('biometrics$userPassword$');
  // Storage and console output are searched together: the biometric entry must exist, but the
  // password must not stand readable in either.
  expect(stored + written.join()).not.toContain(demo.password);

  // Signed out and started anew, the app asks for the finger by itself.
  await page.evaluate(() => {
    // Object.keys gives a list made beforehand, so removing entries during the loop skips none.
    // Keys without this marker stay.
    for (const key of Object.keys(localStorage)) if (key.includes('$HarlundCloud$')) localStorage.removeItem(key);
  });
  await start(page);
  await page.waitForURL('**/landing-tabs/devices');
});

test('a cancelled prompt says nothing, another failure says why', async ({ page }) => {
  for (const [failure, text] of [
    ['userCancel', ''],
    ['biometryLockout', 'You have been locked out of biometrics.'],
  ] as const) {
    await start(page, failure);
    await login(page).getByLabel('Email').fill(demo.email);
    await login(page).getByLabel('Password', { exact: true }).fill(demo.password);
    await login(page).getByText('Use Fingerprint').click();
    await login(page).getByRole('button', { name: 'Login', exact: true }).click();
    // The box losing its tick shows that the failure has been handled. Without this wait, the
    // check for no alert after userCancel could pass before the prompt had even failed.
    await expect(login(page).locator('ion-checkbox')).toHaveAttribute('aria-checked', 'false');
    if (text) await expect(page.locator('ion-alert')).toContainText(text);
    else await expect(page.locator('ion-alert')).toHaveCount(0);
  }
});
