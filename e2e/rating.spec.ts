/*
 * Follows the app's request for a rating through its answers and the counter it keeps in local
 * storage. The tests read and set that counter directly, which lets them start from chosen states
 * instead of many real starts. Where no prompt may appear, they wait for the app's logged
 * decision, since an alert that is merely late would look the same as none.
 */
import { Page } from '@playwright/test';
import { expectAccessible } from './support/accessibility.ts';
import { expect, skipWelcome, storeSignIn, test } from './support/app.ts';
import { answerAlert, openAlert } from './support/dialogs.ts';
import { phoneState } from './support/hardware.ts';
import { openInCabin } from './support/panel.ts';

test.use({ build: 'local-phone', asksForRating: true });

const counterKey = 'CapacitorStorage.$APP_RATE_EXPIRY$';
const prompt = (page: Page) => page.locator('ion-alert');
const counter = (page: Page) => page.evaluate((key) => localStorage.getItem(key), counterKey);
/**
 * The page function takes a single argument, so key and value travel as one array.
 */
const setCounter = (page: Page, value: string) =>
  page.evaluate(([key, value]) => localStorage.setItem(key, value), [counterKey, value]);
const logged = (page: Page, line: RegExp) => page.waitForEvent('console', (message) => line.test(message.text()));

/** Waits until the app has decided, so that the prompt would be on its way. */
async function expectNoPrompt(page: Page, start: () => Promise<unknown> = () => page.reload()): Promise<void> {
  // Listening begins before the start is triggered, because a decision logged earlier would be
  // missed and the wait would time out.
  const [decision] = await Promise.all([logged(page, /tryTriggerAppRating.*, prompt /), start()]);
  expect(decision.text()).toContain('prompt false');
  await expect(prompt(page)).toHaveCount(0);
}

async function openMapleStreet(page: Page): Promise<void> {
  await storeSignIn(page);
  await skipWelcome(page);
  await page.goto('/');
  await expect(prompt(page)).toContainText('Thanks for Using My Harlund!');
}

test('"Remind Me Later" holds for four starts, a visit to the store for good', async ({ page }) => {
  await openMapleStreet(page);
  await answerAlert(page, 'Are you enjoying', 'Yes');
  await expect(prompt(page)).toContainText('Would You Mind Rating My Harlund?');
  await expectAccessible(page, 'the rating prompt');
  await answerAlert(page, 'Would You Mind', 'Remind Me Later');
  await expect.poll(() => counter(page)).toBe('5');
  // With the counter at 5, starts one to four stay silent and the fifth, just below, asks again.
  for (let start = 1; start <= 4; start++) await expectNoPrompt(page);

  await page.reload();
  await answerAlert(page, 'Are you enjoying', 'Yes');
  await answerAlert(page, 'Would You Mind', 'Rate It Now');
  await expect.poll(async () => (await phoneState(page)).openedUrls).toEqual(['market://details?id=com.harlund.home']);
  // Even with the counter put to 0 the prompt stays away, so a visit to the store is remembered by
  // more than this number.
  await setCounter(page, '0');
  await expectNoPrompt(page);
});

test('"No" counts although another tab reports meanwhile, and leads to the feedback form', async ({ page, cloud }) => {
  await openMapleStreet(page);
  const secondReport = logged(page, /HOME_SCHEDULES: already asking/);
  // The open alert covers the tab bar, and an ordinary click would wait for it to go. Dispatching
  // the event reaches the tab regardless.
  await page.locator('app-landing-tab-bar [aria-label="Schedules"]').dispatchEvent('click');
  await secondReport;
  await expect(prompt(page)).toHaveCount(1);
  await answerAlert(page, 'Are you enjoying', 'No');
  await answerAlert(page, 'give us feedback', 'Yes');

  const form = page.locator('app-support-submit-feedback');
  await form.getByRole('radio', { name: 'Other' }).click();
  await form.getByLabel('Message').fill('Too dim');
  await form.getByRole('button', { name: 'Submit Feedback' }).click();
  await expect(prompt(page)).toContainText('Thanks for your feedback');
  // The app adds its own text after a line break, so just the beginning of the message is
  // compared.
  expect(await cloud.records('UserFeedback')).toMatchObject([{ message: expect.stringMatching(/^Too dim\n/) }]);
  // A "No" sets the counter to 50, ten times the 5 of "Remind Me Later".
  expect(await counter(page)).toBe('50');
});

test('a small home is asked only once its owner has a role', async ({ page, cloud }) => {
  // The helper that opens the small home takes the place of the reload, so its very first decision
  // is caught.
  await expectNoPrompt(page, () => openInCabin(page, cloud, '/'));
  await cloud.change('HcsRoleMapping', 1, { personId: 1, hcsRoleId: 1 });
  // A stored value that is not a number must not silence the prompt for good.
  await setCounter(page, 'abc');
  await page.reload();
  await openAlert(page, 'Thanks for Using My Harlund!');
  // Closing the alert without an answer counts like "Remind Me Later" and leaves 5.
  await page.keyboard.press('Escape');
  await expect.poll(() => counter(page)).toBe('5');
});
