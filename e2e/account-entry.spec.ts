/*
 * Follows people into the app: sign-up with verification by mail, login and logout, a locked
 * account, and an invitation. The tests act in the browser and then ask the simulated cloud what
 * it received, which mails it sent and what must not have arrived twice. Small helpers fill the
 * forms, and the table at the end reuses them to let one request fail at a time. Several tests
 * also search the console output for passwords and tokens.
 */
import { Page } from '@playwright/test';
import { expectAccessible } from './support/accessibility.ts';
import { demo, expect, signIn, submitLogin, test } from './support/app.ts';
import { answerAlert } from './support/dialogs.ts';
import { doubleTap } from './support/double-tap.ts';
import { arriveAt, consoleOf, expectAtRest, shown } from './support/pages.ts';

// What the browser and the app write about requests that the cloud refuses here on purpose.
test.use({ expectedErrors: /Failed to load resource|ERROR \w+(Page|Service):/ });

/**
 * Serves the sign-up and the invitation, and its password is also the new one that the demo
 * account gets in the reset tests.
 */
const newPerson = { email: 'kim@harlund.test', password: 'Abcdefg1!' };

const alert = (page: Page) => page.locator('ion-alert');

async function fillSignUp(page: Page): Promise<void> {
  await page.getByLabel('First Name').fill('Kim');
  await page.getByLabel('Last Name').fill('Alder');
  await page.getByLabel('Email Address').fill(newPerson.email);
  await page.getByLabel('Password', { exact: true }).fill(newPerson.password);
  await page.getByLabel('Re-enter Password').fill(newPerson.password);
}

test('a new person signs up, verifies the address and goes on to the first residence', async ({ page, cloud }) => {
  await page.goto('/registration');
  await expect(page).toHaveURL('/registration/sign-up');
  await fillSignUp(page);
  await page.getByText('Terms', { exact: true }).click();
  await arriveAt(page, '**/terms');
  await page.goBack();
  await arriveAt(page, '**/sign-up');
  const submit = page.getByRole('button', { name: 'Sign Up' });
  // Six passed requirements after the trip to the terms show that the typed password survived it.
  // The button still waits for the checkbox, so a valid form alone is not enough.
  await expect(page.locator('app-chip-requirement .passed')).toHaveCount(6);
  await expect(submit).toBeDisabled();
  await page.getByRole('checkbox', { name: 'I accept the' }).click();
  // Tapped twice on purpose; the count of writes below has to stay at one.
  await doubleTap(submit);

  await expect(page.getByRole('heading', { name: 'Verify Your Email' })).toBeVisible();
  await expect(page).toHaveURL('/registration/verify-email');
  const goOn = page.getByRole('button', { name: 'Continue' });
  await expect(goOn).toBeDisabled();

  // The path is compared as a whole, so the login at /api/Person/login is not counted. One entry
  // means that the double tap made one person.
  expect((await cloud.writes()).filter(({ path }) => path === '/api/Person')).toHaveLength(1);
  await expect(alert(page)).toHaveCount(0);
  await page.goBack();
  // Going back finds the form with its password emptied, so it does not linger in a page that the
  // history can bring up again.
  await expect(page.locator('app-sign-up').getByLabel('Password', { exact: true })).toHaveValue('');
  await page.goForward();
  await arriveAt(page, '**/verify-email');

  const [mail] = await cloud.mails();
  // The mail's link opens in a second tab of the same context, while the first stays on the
  // verification page. The later click on Continue waits until the button is enabled, and so until
  // the first tab has learned of the verification.
  const mailLink = await page.context().newPage();
  await mailLink.goto(mail.links[0]);
  await expect(mailLink.getByRole('heading', { name: 'Registration Successful!' })).toBeVisible();
  await mailLink.close();
  await goOn.click();
  await expect(page).toHaveURL('/residence-setup-wizard/residence-name');

  await page.getByRole('textbox', { name: 'Residence Name' }).fill('Alder House');
  // Two steps in a row offer the same skip button. Waiting for the page to rest, and searching
  // just the shown one, keeps the second click from landing on the step that is leaving.
  for (const name of ['Continue', 'Skip this step for now', 'Skip this step for now']) {
    await expectAtRest(page);
    await shown(page).getByRole('button', { name, exact: true }).click();
  }
  await arriveAt(page, '**/landing-tabs/devices');
  await page.goBack();
  // After one step back the browser must have nothing further behind it, and the address must
  // still be the home. The finished wizard is thereby out of reach of the back button. The cast is
  // there for the types, not for the running code.
  await expect.poll(() => page.evaluate(() => (window as any).navigation.canGoBack)).toBe(false);
  await expect(page).toHaveURL(/landing-tabs/);
});

test('leaving the verification page ends its questions to the cloud', async ({ page, cloud }) => {
  await page.goto('/registration/sign-up');
  await signUp(page);
  await expect(page.getByRole('heading', { name: 'Verify Your Email' })).toBeVisible();
  // Matches a single person by number, such as /api/Person/12, but not /api/Person/login, so what
  // is counted are the page's repeated questions.
  const questions = async () => (await cloud.requests()).filter(({ path }) => /^\/api\/Person\/\d+$/.test(path));
  // Clearing the record first proves that the open page goes on asking by itself; requests from
  // the sign-up cannot satisfy the poll.
  await cloud.forget();
  await expect.poll(async () => (await questions()).length).toBeGreaterThan(0);
  await page.getByRole('button', { name: 'Close' }).click();
  await expect(page.locator('app-login')).toBeVisible();
  await expect(page.locator('app-verify-email')).toBeHidden();
  // The record is cleared again once the page is hidden, since a last question may have been sent
  // before. The empty list then proves something as long as the pause between two questions is
  // shorter than the 4.5 seconds waited here.
  await cloud.forget();
  await page.waitForTimeout(4500);
  expect(await questions()).toEqual([]);
});

test('a wrong password is told and keeps the fields; after logout only the address is left', async ({ page }) => {
  await page.setViewportSize({ width: 1280, height: 800 });
  await page.goto('/login');
  await submitLogin(page, { ...demo, password: 'wrong' });
  await expect(alert(page)).toContainText('Login Error');
  await answerAlert(page, 'Please check your email and password and try again.');
  await expect(page.getByLabel('Password', { exact: true })).toHaveValue('wrong');
  await submitLogin(page, demo);
  await arriveAt(page, '**/landing-tabs/devices');
  // The login page has to be gone from the document, not just covered, so that the fields typed
  // there do not live on behind the home.
  await expect(page.locator('app-login')).toHaveCount(0);

  await page.getByText('Logout').click();
  await arriveAt(page, '**/login');
  await expect(page.locator('app-login').getByLabel('Email')).toHaveValue(demo.email);
  await expect(page.getByLabel('Password', { exact: true })).toHaveValue('');
});

test('a locked account gets a new password by mail, once a link', async ({ page, cloud }) => {
  const written = consoleOf(page);
  await page.goto('/login');
  // Five wrong passwords lock the account. The sixth attempt uses the right one and is still
  // refused, which shows that the lock counts and not the password. Each alert has to be answered
  // before the form can be used again.
  for (let failures = 0; failures < 5; failures++) {
    await submitLogin(page, { ...demo, password: 'wrong' });
    await answerAlert(page, 'Login Error');
  }
  await submitLogin(page, demo);
  await answerAlert(page, 'Too many attempts to login', 'Reset Password');
  await arriveAt(page, '/forgot-password');
  await expect(page.locator('app-forgot-password').getByLabel('Email')).toHaveValue(demo.email);
  await page.getByRole('button', { name: 'Reset Password' }).click();
  await expect(alert(page)).toContainText('Please check your email and follow the instructions.');

  const [mail] = await cloud.mails();
  await page.goto(mail.links[0]);
  await expect(page.getByLabel('Email')).toHaveCount(0);
  await choosePassword(page);
  await expect(alert(page)).toContainText('Your password has been reset!');
  await expect(page).toHaveURL('/login');
  // The same link is opened a second time after it has served. The form still appears, and the
  // refusal comes when the new password is submitted.
  await page.goto(mail.links[0]);
  await choosePassword(page);
  await expect(alert(page)).toContainText('Failed to Reset Password');
  await signIn(page, { ...demo, password: newPerson.password });
  // Filtering for the secrets that were found, and comparing with an empty list, lets a failure
  // show which one got into the console. The token is read through searchParams, which decodes it.
  const secrets = [demo.password, newPerson.password, new URL(mail.links[0]).searchParams.get('access_token')!];
  expect(secrets.filter((secret) => written.join().includes(secret))).toEqual([]);
});

test('an invitation is accepted once, and its id can name nothing else', async ({ page, cloud, request }) => {
  // The invitation is prepared over the API, apart from the page, so the browser opens the link
  // without being signed in. The order is fixed: the token and the residence are needed for the
  // invitation, and the invited person is created before it.
  const { id: token } = await (await request.post('/api/Person/login', { data: demo })).json();
  const [{ id: residenceId }] = await cloud.records('Residence');
  await request.post('/api/Person', { data: newPerson });
  const invite = `/api/Residences/${residenceId}/addPerson?email=${newPerson.email}`;
  await request.post(invite, { headers: { authorization: token } });
  const written = consoleOf(page);
  // Takes the newest mail, because creating the person can send one of its own before the
  // invitation.
  const link = (await cloud.mails()).at(-1)!.links[0];
  await cloud.fail({ method: 'POST', path: '/api/Invitations', status: 'withhold' });
  await page.goto(link);
  await expect(page.getByRole('heading', { name: 'Invitation Accepted!' })).toBeVisible();
  await expectAccessible(page, 'accepted invitation');
  await page.getByRole('button', { name: 'Get Started' }).click();
  await arriveAt(page, '**/login');
  await page.goBack();
  await expect(page.getByRole('heading', { name: 'Invitation Accepted!' })).toBeVisible();
  expect(written.join()).not.toContain(new URL(link).searchParams.get('accessTokenId'));
  // Going back still showed the accepted invitation, but a reload asks the cloud anew, and by then
  // the invitation has been used.
  await page.reload();
  await expect(page.getByRole('heading', { name: 'Invitation Acceptance Failed' })).toBeVisible();

  await signIn(page);
  await cloud.forget();
  // Decoded, this id reads ../Person/1, which would climb out of the invitations if it were put
  // into a path unescaped. The id of the second address, two dots alone, cannot be made harmless
  // by escaping, as dots stay as they are.
  await page.goto('/accept-invitation?invitationId=..%2FPerson%2F1');
  await expect(page.getByRole('heading', { name: 'Invitation Acceptance Failed' })).toBeVisible();
  await page.goto('/accept-invitation?invitationId=..');
  await expect(page.getByRole('heading', { name: 'Invitation Acceptance Failed' })).toBeVisible();
  const sent = (await cloud.writes()).map(({ path }) => path).filter((path) => path.endsWith('accept'));
  // The one entry belongs to the first id, whose slashes are still written as %2F and so stay
  // within one segment. The id of two dots led to no request at all.
  expect(sent).toEqual(['/api/Invitations/..%2FPerson%2F1/accept']);
});

async function signUp(page: Page): Promise<void> {
  await fillSignUp(page);
  await page.getByRole('checkbox', { name: 'I accept the' }).click();
  await page.getByRole('button', { name: 'Sign Up' }).click();
}

async function sendResetMail(page: Page): Promise<void> {
  await page.getByLabel('Email').fill(demo.email);
  await page.getByRole('button', { name: 'Reset Password' }).click();
}

async function choosePassword(page: Page): Promise<void> {
  await page.getByLabel('Password', { exact: true }).fill(newPerson.password);
  await page.getByLabel('Confirm Password').fill(newPerson.password);
  await page.getByRole('button', { name: 'Submit' }).click();
}

const login = (page: Page) => submitLogin(page, demo);

// A row gives the page, what the person does there, the request that fails with its status, and a
// part of the alert's text. With as const the paths and statuses keep their literal types.
for (const [step, address, act, path, status, told] of [
  ['no answer to the login', '/login', login, '/api/Person/login', 'hang', 'currently unavailable'],
  ['no person after the login', '/login', login, '/api/Person/1', 500, 'currently unavailable'],
  ['no answer to the sign-up', '/registration/sign-up', signUp, '/api/Person', 'hang', 'Failed to create user'],
  ['no login after the sign-up', '/registration/sign-up', signUp, '/api/Person/login', 500, 'Login Error'],
  ['no answer about the mail', '/forgot-password', sendResetMail, '/api/Person/reset', 'hang', 'Cannot Reset Password'],
  ['no new password', '/reset-password?access_token=1', choosePassword, '/api/Person', 500, 'Failed to Reset Password'],
] as const) {
  test(`${step}: the person is told and keeps what was typed`, async ({ page, cloud }) => {
    await page.goto(address);
    // Set after the page has loaded and before the act, so that the failure meets what the
    // person's own step sends.
    await cloud.fail({ path, status });
    await act(page);
    await expect(alert(page)).toContainText(told);
    await alert(page).getByRole('button').first().click();
    await expect(alert(page)).toHaveCount(0);
    const fields = page.locator('.ion-page input:not([type=checkbox])');
    const values = await fields.evaluateAll((inputs) => inputs.map((input) => (input as HTMLInputElement).value));
    // An empty list would pass the next check without proving anything, so at least one field must
    // have been found. Checkboxes are left out by the selector, as their value says nothing about
    // what was typed.
    expect(values.length).toBeGreaterThan(0);
    expect(values).not.toContain('');
  });
}
