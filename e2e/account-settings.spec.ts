/*
 * Works through the account pages of a signed-in person: changing the password, editing the name
 * and address, and deleting the account. Each test uses the forms first and then asks the cloud
 * for its records, writes or a fresh login, so that a friendly message alone is not taken as
 * proof. The last test opens such a page without a login.
 */
import { demo, expect, storeSignIn, test } from './support/app.ts';
import { answerAlert } from './support/dialogs.ts';
import { arriveAt } from './support/pages.ts';

test.use({ expectedErrors: /Failed to load resource|ERROR \w+(Page|Service):/ });

test('changes the password by the rule of the cloud', async ({ page, request }) => {
  await storeSignIn(page);
  await page.goto('/global-settings');
  await page.locator('app-dashboard').getByText('Password').click();
  await expect(page).toHaveURL('/global-settings/change-my-password');
  const form = page.locator('app-change-my-password');
  const submit = form.getByRole('button', { name: 'Submit' });
  // Fills all three fields anew, because a refused attempt leaves its values behind. Waiting for
  // five passed requirements before the tap means that a refusal is about a password that has met
  // the form's own list.
  const change = async (current: string, next: string) => {
    await form.getByLabel('Current Password').fill(current);
    await form.getByLabel('New Password').fill(next);
    await form.getByLabel('Confirm Password').fill(next);
    await expect(page.locator('app-chip-requirement .passed')).toHaveCount(5);
    await submit.click();
  };

  // Differs from the accepted 'Abcdefg1!' in its last character alone. It has 9 characters and so
  // is not too short, yet it must bring up the alert that states the rule.
  await change(demo.password, 'Abcdefg1?');
  await answerAlert(page, 'at least 8 characters');
  await change('wrong', 'Abcdefg1!');
  await expect(page.locator('ion-loading .loading-content')).toContainText([/password/i]);
  // A wrong current password must not cost the person the new one already typed.
  await expect(form.getByLabel('New Password')).toHaveValue('Abcdefg1!');
  await change(demo.password, 'Abcdefg1!');
  await expect(page.locator('ion-loading', { hasText: 'Password changed successfully!' })).toBeVisible();
  await arriveAt(page, '/global-settings/dashboard');

  // Logs in directly at the cloud, past the app: the old password has to give 401 and the new one
  // 200.
  const login = (password: string) => request.post('/api/Person/login', { data: { ...demo, password } });
  expect((await login(demo.password)).status()).toBe(401);
  expect((await login('Abcdefg1!')).status()).toBe(200);
  await page.locator('app-dashboard').getByText('Password').click();
  await expect(form.getByLabel('New Password')).toHaveValue('');
});

test('saves the account, and says when it could not', async ({ page, cloud }) => {
  await storeSignIn(page);
  await page.goto('/global-settings/edit-my-account');
  const firstName = page.getByLabel('First Name');
  const save = page.getByRole('button', { name: 'Save' });
  await expect(firstName).toHaveValue('Robin');
  await firstName.fill('Rowan');
  // The first save fails and the second, with nothing typed in between, goes through, so the
  // failure holds for one request.
  await cloud.fail({ method: 'PUT', path: '/api/Person', status: 500 });
  await save.click();
  await expect(page.getByText('Could not save user.')).toBeVisible();
  await expect(firstName).toHaveValue('Rowan');
  await save.click();
  await expect(page.getByText('Success!')).toBeVisible();
  await expect(save).toHaveCount(0);
  expect((await cloud.records('Person'))[0].firstName).toBe('Rowan');

  await page.getByLabel('Email').fill('nobody');
  await save.click();
  await expect(page.locator('ion-alert')).toContainText('Please enter a valid email address.');
  // The two writes are the failed save and the one that succeeded. The invalid address adds no
  // third, which shows that it is stopped before anything is sent.
  expect((await cloud.writes()).filter(({ method }) => method === 'PUT')).toHaveLength(2);
});

test('deleting the account covers the page until it is done, and leads to the login', async ({ page, cloud }) => {
  await storeSignIn(page);
  await page.goto('/user-list');
  await page.getByText('Robin Maple (Me)').click();
  // The delay of one second gives the test time to see the loading overlay, which a quick answer
  // could take away too soon. No status is set, and the deletion still takes effect.
  await cloud.fail({ method: 'DELETE', path: '/api/Person', delayMs: 1000 });
  await page.getByRole('button', { name: 'Delete Account' }).click();
  // The same warning comes twice and has to be confirmed both times.
  for (let question = 1; question <= 2; question++) await answerAlert(page, 'Warning', 'Delete');
  await expect(page.locator('ion-loading')).toBeVisible();
  await arriveAt(page, '/login');
  expect((await cloud.records('Person')).map(({ email }) => email)).not.toContain(demo.email);
});

test('the account pages lead a stranger to the login', async ({ page }) => {
  await page.goto('/global-settings/edit-my-account');
  await expect(page).toHaveURL('/login');
});
