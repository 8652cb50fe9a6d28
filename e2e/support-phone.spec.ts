/*
 * Shares log files and sends feedback in the phone build, with the phone's side steered by the
 * test. The share tests read what the phone was handed or which dialog follows; the feedback tests
 * let the log upload fail or hang and expect the message to arrive without it.
 */
import { Page } from '@playwright/test';
import { expect, skipWelcome, storeSignIn, test } from './support/app.ts';
import { phoneState, steerPhone } from './support/hardware.ts';
import { phoneLog } from './support/phone-files.ts';

// The build belongs to the worker, which is why it is set for the whole file and not inside a
// describe.
test.use({ build: 'local-phone' });
test.beforeEach(({ page }) => skipWelcome(page));

const dialog = (page: Page) => page.locator('ion-alert');

test('the menu hands the log files that hold something to the share sheet', async ({ page }) => {
  await storeSignIn(page);
  await page.goto('/');
  await expect(page.getByText('Floor Lamp')).toBeVisible();
  // Only files that hold something are shared, so the log must have content before the button is
  // pressed.
  await expect.poll(() => phoneLog(page)).not.toBe('');
  await page.getByRole('button', { name: 'Menu' }).click();
  await page.getByRole('button', { name: 'Send Log Files' }).click();
  await expect(dialog(page)).toContainText('Success!');
  expect((await phoneState(page)).shared).toEqual([
    {
      title: expect.stringMatching(/^My Harlund Mobile App Logs \[[\w-]{8,}\]$/),
      text: 'Please enter any additional information for these logs below:\n\n',
      files: [expect.stringMatching(/logs\/+debug-a\.log$/)],
    },
  ]);
});

test('seven taps on the login share them too; a closed sheet is no failure', async ({ page }) => {
  await page.goto('/login');
  const tapSevenTimes = () => page.locator('app-login h1').click({ clickCount: 7 });
  await steerPhone(page, { shareFailure: 'Share canceled' });
  // The wait starts together with the taps. Its message shows that the cancelling has been
  // handled; otherwise the check for no dialog could pass before one had time to appear.
  await Promise.all([page.waitForEvent('console', (line) => line.text().includes('was canceled')), tapSevenTimes()]);
  await expect(dialog(page)).toHaveCount(0);

  await steerPhone(page, { shareFailure: { code: 'NO_APP' } });
  await tapSevenTimes();
  await expect(dialog(page)).toContainText("Couldn't share log files: NO_APP");
});

test.describe('feedback whose log does not get through', () => {
  test.use({ expectedErrors: /500.*uploadLog/ });

  for (const status of [500, 'hang'] as const) {
    test(`arrives all the same after ${status}`, async ({ page, cloud }) => {
      // Comes before the page loads, so that the app's timers run on this clock.
      await page.clock.install();
      await storeSignIn(page);
      await cloud.fail({ path: '/api/AppLogs/uploadLog', status });
      await page.goto('/');
      await page.getByRole('button', { name: 'Menu' }).click();
      await page.getByRole('button', { name: 'Support' }).click();
      await page.locator('app-support-dashboard').getByText('Submit Feedback').click();
      const form = page.locator('app-support-submit-feedback');
      await form.getByRole('radio', { name: 'A problem with a device' }).click();
      await form.getByLabel('Message').fill('It hums');
      const submit = form.getByRole('button', { name: 'Submit Feedback' });
      await Promise.all([page.waitForRequest(/uploadLog/), submit.click()]);
      // The request has gone out by now, so skipping 15 seconds ends the wait for its answer. A
      // 500 needs no skipping.
      if (status === 'hang') await page.clock.fastForward(15_000);
      await expect(dialog(page)).toContainText('Thanks for your feedback');
      expect(await cloud.records('UserFeedback')).toMatchObject([
        { message: 'It hums\n\nLog Upload Status: Log File Upload Failed', category: 'ProblemReport', appLogUrl: '' },
      ]);
    });
  }
});
