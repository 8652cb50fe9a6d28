/*
 * Follows a request by Google's app to link an account, from the start of our app to the answer.
 * The fixture's page plays Google's side, and flip() opens our app from it in a second tab, called
 * app in the tests. There the person agrees or cancels; on Android the answer appears in the
 * status of the first page, on iOS our app opens an address with it. Sign-in and welcome are
 * prepared before flip(), since it starts the app at once.
 */
import { Page } from '@playwright/test';
import { expectAccessible } from './support/accessibility.ts';
import { addPerson, demo, expect, skipWelcome, storeSignIn, submitLogin, test } from './support/app.ts';
import { answerAlert } from './support/dialogs.ts';
import { phoneState, steerPhone } from './support/hardware.ts';
import { expectLogFileWithout, handLink, storedToken, tabOpenedBy } from './support/outside.ts';
import { arriveAt } from './support/pages.ts';

test.use({ build: 'local-phone' });

const button = (page: Page, name: string) => page.getByRole('button', { name, exact: true });
const toast = (app: Page) => app.locator('ion-toast');
/**
 * URLSearchParams encodes the return address, so that its own question mark travels as %3F and
 * does not end up as part of the outer link.
 */
const flipLink = (redirect_uri: string) =>
  `vudodezerorode://appflip?${new URLSearchParams({ client_id: '0'.repeat(32), redirect_uri })}`;

/** Google's app starts ours, in a tab of its own. */
async function flip(google: Page, platform: 'Android' | 'iOS', choices: Record<string, string> = {}): Promise<Page> {
  await google.goto('/outside/google/home-app/');
  // Keys are labels of fields on Google's page, values the options to pick: { Caller: 'none' }
  // sets the field Caller to none. With no choices the page keeps its own settings.
  for (const [label, option] of Object.entries(choices)) await google.getByLabel(label).selectOption(option);
  const app = await tabOpenedBy(google, () => button(google, `Link on ${platform}`).click());
  // The whole start of the app lies before it.
  await app.getByRole('heading', { name: 'Link My Harlund with Google' }).waitFor();
  return app;
}

/**
 * Expects a person who is signed in and has a home, since Cancel has to end at the devices. The
 * message must go with the request and not stay over the next page.
 */
async function expectRefused(app: Page): Promise<void> {
  await expect(toast(app)).toHaveText('Invalid Client Id');
  await expect(button(app, 'Agree and link')).toBeDisabled();
  await button(app, 'Cancel').click();
  await arriveAt(app, '**/landing-tabs/devices');
  await expect(toast(app)).toHaveCount(0);
}

test("Google's request wins over the first page, and outlasts an answer that was not delivered", async ({ page }) => {
  const { id: token } = await storeSignIn(page);
  const app = await flip(page, 'Android');
  await expect(app.getByText(`Signed in as ${demo.email}`)).toBeVisible();
  await expectAccessible(app, 'linking request');
  // Makes the first answer fail. The request has to stay open after the error, so that the same
  // button succeeds once the phone can answer again.
  await steerPhone(app, { canAnswerOtherApps: false });
  await button(app, 'Agree and link').click();
  await answerAlert(app, 'Error');

  await steerPhone(app, { canAnswerOtherApps: true });
  await button(app, 'Agree and link').click();
  await expect(page.getByRole('status')).toHaveText(`The code opens the account of ${demo.email}`);
  await arriveAt(app, '**/landing-tabs/devices');
  await expect(app.locator('app-google-app-flip, ion-toast')).toHaveCount(0);
  await expectLogFileWithout(app, [token], 'returnIntent()');
});

test('who is signed out signs in, may change the account, and ends at their devices', async ({ page, cloud }) => {
  const other = await addPerson(cloud, 'robin@harlund.test');
  await skipWelcome(page);
  const app = await flip(page, 'Android');
  await expect(button(app, 'Agree and link')).toBeDisabled();
  await button(app, 'Sign In').click();
  await submitLogin(app, other);
  await expect(app.getByText(`Signed in as ${other.email}`)).toBeVisible();
  await button(app, 'Change account').click();
  // The account is changed from the added person to the demo one, and the code must belong to the
  // one chosen last.
  await submitLogin(app);
  await button(app, 'Agree and link').click();
  await expect(page.getByRole('status')).toHaveText(`The code opens the account of ${demo.email}`);
  await expect(app.locator('app-iot-device-card', { hasText: 'Floor Lamp' })).toBeVisible();
  // The sign-in happened inside the app, so the token is read from there and not taken from
  // storeSignIn.
  await expectLogFileWithout(app, [await storedToken(app)], 'returnIntent()');
});

test('who has no home yet goes on to set one up, with no way back to the answered request', async ({ page, cloud }) => {
  await skipWelcome(page);
  await storeSignIn(page, await addPerson(cloud, 'robin@harlund.test'));
  const app = await flip(page, 'Android');
  await button(app, 'Agree and link').click();
  await arriveAt(app, '**/residence-setup-wizard/residence-name');
  // Ionic can keep earlier pages in the document under the current one. A count of 0 shows that
  // the request is really gone and not just covered.
  await expect(app.locator('app-google-app-flip')).toHaveCount(0);
});

for (const choice of [
  { Caller: 'other package' },
  { Caller: 'other certificate' },
  { Caller: 'none' },
  { 'Client id': 'QA' },
] as Record<string, string>[]) {
  // Each choice has one entry, which gives the title: { Caller: 'none' } becomes 'Android refuses
  // Caller: none'.
  test(`Android refuses ${Object.entries(choice)[0].join(': ')}`, async ({ page }) => {
    await skipWelcome(page);
    await storeSignIn(page);
    await expectRefused(await flip(page, 'Android', choice));
    // expectRefused has pressed Cancel by now, and Google's page gets the error as its answer.
    await expect(page.getByRole('status')).toHaveText('Not linked: ERROR_TYPE 2, ERROR_CODE 14');
  });
}

test("on Android a link takes the place of Google's intent, but not its approval", async ({ page, cloud }) => {
  await skipWelcome(page);
  await storeSignIn(page);
  const app = await flip(page, 'Android');
  // The request is good at first, which makes sure that the link that follows is what turns it
  // down.
  await expect(button(app, 'Agree and link')).toBeEnabled();
  // The same address is accepted on an iPhone. Here the link replaces the request of an approved
  // caller and brings no caller of its own, so it is refused.
  await handLink(app, flipLink(`${cloud.address}/outside/google/return?`));
  await expectRefused(app);
  await expect(page.getByRole('status')).toHaveText('Not linked: ERROR_TYPE 2, ERROR_CODE 14');
});

test.describe('on an iPhone', () => {
  test.use({ phone: 'ios' });

  test("answers go to Google's own address and to no other", async ({ page, cloud }) => {
    // Ends in a question mark because the app appends its parameters directly:
    // AUTHORIZATION_CODE=... or errorType=2&errorCode=14.
    const listed = `${cloud.address}/outside/google/return?`;
    await skipWelcome(page);
    const { id: token } = await storeSignIn(page);
    const app = await flip(page, 'iOS');
    // Arriving is not enough, as the request could still lie over the devices; the missing Cancel
    // button rules that out.
    const isHome = async () => {
      await arriveAt(app, '**/landing-tabs/devices');
      await expect(button(app, 'Cancel')).toHaveCount(0);
    };
    const answer = await tabOpenedBy(app, () => button(app, 'Agree and link').click());
    await expect(answer.getByRole('status')).toHaveText(`The code opens the account of ${demo.email}`);
    await isHome();

    await handLink(app, flipLink(listed));
    await button(app, 'Cancel').click();
    await isHome();
    // Differs from the listed address in its last part, which is enough to be refused.
    await handLink(app, flipLink(`${cloud.address}/outside/google/foreign?`));
    await expectRefused(app);

    // The whole list is compared, in order: the agreement, then the cancelled second request. The
    // third was cancelled too, but its foreign address must not have been opened.
    expect((await phoneState(app)).openedUrls).toEqual([
      `${listed}AUTHORIZATION_CODE=${token}`,
      `${listed}errorType=2&errorCode=14`,
    ]);
    expect(await cloud.records('ForeignVisit')).toEqual([]);
    await expectLogFileWithout(app, [token], 'nothing is opened');
  });
});
