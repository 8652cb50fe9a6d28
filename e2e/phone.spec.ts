/*
 * Runs the phone build and checks what it keeps on the device between starts: the stored sign-in
 * and the log files. A restart is played by loading the app's address again, often by way of
 * /apiversion, where files and tokens can be changed while the app is not running. The logs are
 * read through phoneLog, which reads the first file unless another is named. Most checks wait for
 * a known late line in the log before they look at the rest.
 */
import { Page } from '@playwright/test';
import { device, journeysOfBothBuilds, openHome } from './both-builds.ts';
import { demo, expect, signIn, skipWelcome, storeSignIn, submitLogin, test } from './support/app.ts';
import { answerAlert } from './support/dialogs.ts';
import { arriveAt } from './support/pages.ts';
import { phoneLog } from './support/phone-files.ts';

test.use({ build: 'local-phone' });

/**
 * Returns the names of the stored sign-in entries, not their values; an empty list means that
 * nothing is left of the sign-in.
 */
const storedToken = (page: Page) =>
  page.evaluate(() => Object.keys(localStorage).filter((key) => key.startsWith('CapacitorStorage.$HarlundCloud$')));

// Registers the shared journeys in this file, so they run with the build chosen above.
journeysOfBothBuilds();

test('the phone app starts with the stored sign-in and logs to files, without secrets', async ({ page }) => {
  const token = await storeSignIn(page);
  await page.goto('/');
  await arriveAt(page, '**/landing-tabs/devices');
  // Lines reach the file with a delay, so the start has to be in the log before the checks below
  // mean anything.
  await expect.poll(() => phoneLog(page)).toContain('APPLICATION START');
  const installation = await page.evaluate(() => localStorage.getItem('CapacitorStorage.MyHarlundAppInstanceUUID'));
  expect(await phoneLog(page)).toContain(installation);
  expect(await phoneLog(page)).not.toContain(token.id);
});

test('the log goes on in the second file when the first is full, and then begins the first anew', async ({ page }) => {
  const limit = 2_000_000;
  const lastLine = 'IotSwitch table load result END';
  /** Closes the app, leaves room for a few lines in the file, and starts the app again. */
  const restartWithAlmostFull = async (name: string) => {
    await page.goto('/apiversion');
    // This leaves the file at 1,999,500 of 2,000,000 characters, so a start that logs more than
    // 500 has to move on to the other file.
    await phoneLog(page, name, limit - 500);
    await page.goto('/');
  };
  await openHome(page);
  await expect.poll(() => phoneLog(page)).toContain(lastLine);
  expect(await phoneLog(page, 'debug-b.log')).toBe('');

  await restartWithAlmostFull('debug-a.log');
  await expect.poll(() => phoneLog(page, 'debug-b.log')).toContain(lastLine);
  const full = (await phoneLog(page)).length;
  // A length above 1,999,500 shows that the old file was still written to, and one of at most
  // 2,000,000 that it stopped in time.
  expect([full > limit - 500, full <= limit]).toEqual([true, true]);

  await restartWithAlmostFull('debug-b.log');
  // The filler begins with 'old', so a text that no longer does has been replaced and not appended
  // to.
  const isBegunAnew = (text: string) => !text.startsWith('old') && text.includes(lastLine);
  await expect.poll(async () => isBegunAnew(await phoneLog(page))).toBe(true);
  const kept = (await phoneLog(page, 'debug-b.log')).length;
  expect([kept > limit - 500, kept <= limit]).toEqual([true, true]);
});

test.describe('with a refused sign-in', () => {
  test.use({ expectedErrors: /401|LoginPage|AccountManager|FATAL|ERROR/ });

  test('the phone app keeps a sign-in over a restart; a revoked one it tries once and forgets', async ({
    page,
    cloud,
  }) => {
    await skipWelcome(page);
    await signIn(page);
    await page.goto('/');
    await expect(device(page, 'Floor Lamp')).toBeVisible();
    await expect(page).toHaveURL(/\/landing-tabs\/devices$/);

    await page.goto('/apiversion');
    await cloud.revokeTokens(demo.email);
    // Clears the recorded requests, so that the count below covers the next start alone.
    await cloud.forget();
    await page.goto('/');
    await arriveAt(page, '**/login');
    await expect(page.locator('ion-loading')).toHaveCount(0);
    expect(await storedToken(page)).toEqual([]);
    const refused = (await cloud.requests()).filter(({ status, path }) => status === 401 && path === '/api/Person/1');
    // A second entry would mean that the app tried the revoked token again.
    expect(refused).toHaveLength(1);
  });

  test('feedback brings support the log files, without the passwords and the token of a login', async ({
    page,
    cloud,
  }) => {
    const replies: string[] = [];
    page.on('response', async (reply) => {
      // A body that cannot be read as JSON yields an undefined id, which find(Boolean) skips
      // later.
      if (reply.url().includes('/login') && reply.ok()) replies.push((await reply.json().catch(() => ({}))).id);
    });
    await skipWelcome(page);
    await page.goto('/login');
    for (const password of ['Wr0ngOne!', demo.password]) {
      await submitLogin(page, { ...demo, password });
      // Only the wrong password brings up an alert to answer, and the right one ends the loop.
      if (password === demo.password) continue;
      await answerAlert(page, 'Login Error', /^ok/i);
    }
    await arriveAt(page, '**/landing-tabs/devices');
    await expect.poll(() => replies.find(Boolean)).toBeTruthy();
    const token = replies.find(Boolean)!;
    await expect.poll(() => phoneLog(page)).toContain('IotSwitch table load result END');

    await page.getByRole('button', { name: 'Menu' }).click();
    await page.locator('ion-menu').getByRole('button', { name: 'Support' }).click();
    await page.getByText('Send a quick message').click();
    const form = page.locator('app-support-submit-feedback');
    await form.getByRole('radio', { name: 'A problem with a device' }).click();
    await form.getByLabel('Message').fill('The lamp flickers');
    await form.getByRole('button', { name: 'Submit Feedback' }).click();
    await expect(page.locator('ion-alert')).toContainText('Thanks for your feedback');

    const logs = await cloud.records('AppLog');
    expect(logs).toMatchObject([{ fileName: 'debug.log', comment: 'The lamp flickers' }]);
    const [{ text, dataUrl }] = logs;
    // Two headers are expected, one for each log file, although both arrive as a single upload.
    expect(text.match(/^FILE_BREAK_-{38}debug-[ab]\.log-{38}_FILE_BREAK$/gm)).toHaveLength(2);
    expect(text).toContain('IotSwitch table load result END');
    for (const secret of ['Wr0ngOne!', demo.password, token]) expect(text).not.toContain(secret);
    // The message must carry the address of the very log that was stored, so that support can find
    // it.
    expect(await cloud.records('UserFeedback')).toMatchObject([
      { message: `The lamp flickers\n\nLog Upload Status: ${dataUrl}`, category: 'ProblemReport', allowResponse: true },
    ]);
  });
});
