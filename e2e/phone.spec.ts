import { Page } from '@playwright/test';
import { demo, expect, storeSignIn, test } from './support/app.ts';
import { phoneLog } from './support/phone-files.ts';

test.use({ build: 'local-phone' });

const storedToken = (page: Page) =>
  page.evaluate(() => Object.keys(localStorage).filter((key) => key.startsWith('CapacitorStorage.$HarlundCloud$')));

test('the phone app starts with the stored sign-in and logs to files, without secrets', async ({ page }) => {
  const token = await storeSignIn(page);
  await page.goto('/');
  await page.waitForURL('**/landing-tabs/devices');
  await expect.poll(() => phoneLog(page), { timeout: 15_000 }).toContain('APPLICATION START');
  const installation = await page.evaluate(() => localStorage.getItem('CapacitorStorage.MyHarlundAppInstanceUUID'));
  expect(await phoneLog(page)).toContain(installation);
  expect(await phoneLog(page)).not.toContain(token.id);
});

test.describe('with a refused sign-in', () => {
  test.use({ expectedErrors: /401|LoginPage|AccountManager|FATAL|ERROR/ });

  test('the phone app asks once, forgets the token and shows the login page', async ({ page, cloud }) => {
    await storeSignIn(page);
    await cloud.revokeTokens(demo.email);
    await cloud.forget();
    await page.goto('/');
    await page.waitForURL('**/login');
    await expect(page.locator('ion-loading')).toHaveCount(0);
    expect(await storedToken(page)).toEqual([]);
    const refused = (await cloud.requests()).filter(({ status, path }) => status === 401 && path === '/api/Person/1');
    expect(refused).toHaveLength(1);
  });

  test('feedback brings support the log files, without the passwords and the token of a login', async ({
    page,
    cloud,
  }) => {
    const replies: string[] = [];
    page.on('response', async (reply) => {
      if (reply.url().includes('/login') && reply.ok()) replies.push((await reply.json().catch(() => ({}))).id);
    });
    await page.addInitScript(() =>
      localStorage.setItem('CapacitorStorage.introductoryFeaturesCarouselCompleted', 'true'),
    );
    await page.goto('/login');
    for (const password of ['Wr0ngOne!', demo.password]) {
      await page.getByLabel('Email').fill(demo.email);
      await page.getByLabel('Password', { exact: true }).fill(password);
      await page.getByRole('button', { name: 'Login', exact: true }).click();
      if (password === demo.password) continue;
      await page.locator('ion-alert').getByRole('button', { name: 'OK' }).click();
      await expect(page.locator('ion-alert')).toHaveCount(0);
    }
    await page.waitForURL('**/landing-tabs/devices');
    const [token] = replies.filter((id) => !!id);
    expect(token).toBeTruthy();
    await expect.poll(() => phoneLog(page), { timeout: 15_000 }).toContain('IotSwitch table load result END');

    await page.getByRole('dialog', { name: 'Tour of the tabs' }).getByRole('button', { name: 'Close' }).click();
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
    expect(text.match(/^FILE_BREAK_-{38}debug-[ab]\.log-{38}_FILE_BREAK$/gm)).toHaveLength(2);
    expect(text).toContain('IotSwitch table load result END');
    for (const secret of ['Wr0ngOne!', demo.password, token]) expect(text).not.toContain(secret);
    expect(await cloud.records('UserFeedback')).toMatchObject([
      { message: `The lamp flickers\n\nLog Upload Status: ${dataUrl}`, category: 'ProblemReport', allowResponse: true },
    ]);
  });
});
