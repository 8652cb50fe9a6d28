/*
 * Takes the support and contact pages through a browser: sending feedback, finding the help desk,
 * writing a mail, sharing logs and showing the phone line that fits the person. writeFeedback
 * leaves a filled form unsent and expectThanks takes over after sending, so each feedback test
 * decides in between how to submit and what fails. Outcomes are read from the screen and, for
 * feedback, also from the records that the cloud has kept.
 */
import { Page } from '@playwright/test';
import { expectAccessible } from './support/accessibility.ts';
import { expect, storeSignIn, test } from './support/app.ts';
import { answerAlert } from './support/dialogs.ts';
import { doubleTap } from './support/double-tap.ts';
import { arriveAt, navigate } from './support/pages.ts';

const form = (page: Page) => page.locator('app-support-submit-feedback');
const submitButton = (page: Page) => form(page).getByRole('button', { name: 'Submit Feedback' });
const entries = (page: Page) => page.locator('app-support-dashboard ion-item');
const dialog = (page: Page) => page.locator('ion-alert');

/**
 * Starts on the dashboard and stops before sending. Choosing a kind must not enable the button as
 * long as the message is empty.
 */
async function writeFeedback(page: Page, kind: string, message: string): Promise<void> {
  await entries(page).filter({ hasText: 'Submit Feedback' }).click();
  await form(page).getByRole('radio', { name: kind }).click();
  await expect(submitButton(page)).toBeDisabled();
  await form(page).getByLabel('Message').fill(message);
}

async function expectThanks(page: Page): Promise<void> {
  await expect(dialog(page)).toContainText('Thanks for your feedback');
  // The app goes back to the dashboard while the dialog is still open, so the address is checked
  // before the dialog is answered.
  await arriveAt(page, '**/support/dashboard');
  await answerAlert(page, 'Thanks for your feedback', 'Ok');
}

test('feedback from a browser arrives once, also after a double click', async ({ page, cloud }) => {
  await storeSignIn(page);
  await page.goto('/support');
  await writeFeedback(page, 'An idea for the app', 'A dark look');
  await doubleTap(submitButton(page));
  await expectThanks(page);
  const [log] = await cloud.records('AppLog');
  expect(log).toMatchObject({ comment: 'A dark look', text: '' });
  // A list has to match in length too, so one entry proves that the second tap sent no other
  // feedback. It points to the log by its dataUrl.
  expect(await cloud.records('UserFeedback')).toMatchObject([{ category: 'FeedbackReport', appLogUrl: log.dataUrl }]);
});

test.describe('with a cloud that refuses feedback', () => {
  test.use({ expectedErrors: /500|sendUserFeedback|failed to send user feedback/ });

  test('text and choices stay for another try, but not for another visit', async ({ page, cloud }) => {
    const { userId } = await storeSignIn(page);
    await page.goto('/support');
    await writeFeedback(page, 'Other', 'Hello');
    // all() doesn't wait for elements, but writeFeedback has already used the form. Both boxes
    // start checked, as the new visit below shows, so a click on each turns them off: no response
    // is allowed and no log goes along.
    for (const box of await form(page).getByRole('checkbox').all()) await box.click();
    // Fails once: the first try shows the error, and the second, with nothing typed again, gets
    // through.
    await cloud.fail({ method: 'POST', path: `/api/Person/${userId}/userFeedbacks`, status: 500, times: 1 });
    await submitButton(page).click();
    await answerAlert(page, "Couldn't submit your feedback", 'Ok');
    await submitButton(page).click();
    await expectThanks(page);
    expect(await cloud.records('AppLog')).toEqual([]);
    expect(await cloud.records('UserFeedback')).toMatchObject([
      { message: 'Hello\n\nLog Upload Status: upload option disabled', allowResponse: false, appLogUrl: '' },
    ]);

    await entries(page).filter({ hasText: 'Submit Feedback' }).click();
    await expect(form(page).getByRole('checkbox', { checked: true })).toHaveCount(2);
    await expect(form(page).getByLabel('Message')).toHaveValue('');
    await form(page).getByRole('button', { name: 'Cancel' }).click();
    await arriveAt(page, '**/support/dashboard');
    await expect(form(page)).toHaveCount(0);
    await page.locator('app-support-dashboard').getByRole('button', { name: 'Back' }).click();
    await expect(page.getByText('Floor Lamp')).toBeVisible();
  });
});

test('who is not signed in finds the help desk and the phone line, but no feedback form', async ({ page, context }) => {
  // Set on the context, since the help desk opens in a new tab, which a route on this page
  // wouldn't cover.
  await context.route('https://help.harlund.example/**', (route) => route.fulfill({ body: '' }));
  await page.goto('/support');
  await expect(entries(page)).toHaveText([/Help Desk/, /Speak with Support/]);
  const opened = context.waitForEvent('page');
  await entries(page).first().click();
  await expect(await opened).toHaveURL(/hc\/en-us\/categories/);

  await entries(page).last().click();
  await expect(page.getByRole('link', { name: '1-800-555-0142' })).toHaveAttribute('href', 'tel:1-800-555-0142');
  await expect(page.getByRole('link', { name: 'support@' })).toHaveAttribute('href', 'mailto:support@harlund.example');
});

test('the contact form hands a complete message to the mail program', async ({ page }) => {
  await page.goto('/contact');
  const contact = page.locator('app-contact');
  const submit = contact.getByRole('button', { name: 'Submit' });
  const typed = { 'First Name': 'Ann', 'Last Name': 'Lee', 'Phone Number': '12', State: 'NY', Country: 'US' };
  for (const [label, text] of Object.entries({ ...typed, Comment: 'Hi' })) await contact.getByLabel(label).fill(text);
  await expect(contact.getByRole('alert')).toHaveText('Please enter a valid phone number.');
  await expect(submit).toBeDisabled();

  // An empty phone number is accepted, an incomplete one is not.
  await contact.getByLabel('Phone Number').fill('');
  await expect(submit).toBeEnabled();
  await expectAccessible(page, '/contact');
  // The mail program is reached by a request to a mailto address; parsing that as a URL decodes
  // the body again.
  const mail = page.waitForRequest(/^mailto:/);
  await submit.click();
  const body = new URL((await mail).url()).searchParams.get('body');
  // An empty email keeps its line, while the phone number, empty as well, has none.
  expect(body).toBe('Name: Ann Lee\nEmail: \nState: NY\nCountry: US\nComment: Hi\n');
  await expect(contact.getByLabel('Comment')).toHaveValue('Hi');
});

test('back from support leads somebody who is not signed in to the login page', async ({ page }) => {
  await page.goto('/support');
  await page.locator('app-support-dashboard').getByRole('button', { name: 'Back' }).click();
  await expect(page).toHaveURL(/\/login$/);
});

test("a browser's own share sheet is not offered logs that it can't carry", async ({ page }) => {
  // This share accepts anything, so the message below can't come from a refused call.
  await page.addInitScript(() => void (navigator.share = async () => undefined));
  await page.goto('/login');
  await page.locator('app-login h1').click({ clickCount: 7 });
  await expect(dialog(page)).toContainText("Couldn't share log files: ");
});

test('a browser never asks for a rating and stores nothing about it', async ({ page }) => {
  await storeSignIn(page);
  await page.setViewportSize({ width: 1280, height: 800 });
  await page.goto('/landing-tabs/devices');
  await page.getByText('Floor Lamp').waitFor();
  await page.getByRole('link', { name: 'Schedules', exact: true }).click();
  // A trial click goes through the checks for a click without making it: if a dialog covered the
  // entry, it would wait and fail.
  await page.getByText('Porch at Dusk').click({ trial: true });
  await expect(dialog(page)).toHaveCount(0);
  // storeSignIn itself stores a key for the rating, but with "CapacitorStorage." in front, so
  // startsWith passes over it.
  expect(await page.evaluate(() => Object.keys(localStorage).filter((key) => key.startsWith('$APP_RATE')))).toEqual([]);
});

test("an installer has the installers' phone line until they sign out", async ({ page, cloud }) => {
  const { userId: personId } = await storeSignIn(page);
  const organization = { residentialOrganizationId: 90 };
  // Three records under number 90 belong together: the organization, its approved application and
  // the active permission that makes the demo person its owner. They are in place before the page
  // is opened.
  await cloud.change('ResidentialOrganization', 90, { name: 'Sparks' });
  await cloud.change('InstallerApplication', 90, { ...organization, status: 'approved' });
  await cloud.change('ResidentialOrganizationPermission', 90, {
    ...organization,
    personId,
    status: 'active',
    access: 'owner',
  });
  await page.setViewportSize({ width: 1280, height: 800 });
  await page.goto('/support/contact-us');
  await expect(page.getByRole('link', { name: '1-800-555-0177' })).toBeVisible();

  await page.getByRole('button', { name: 'Logout' }).click();
  await arriveAt(page, '**/login');
  // Without a reload, which would empty the tables.
  await navigate(page, '/support/contact-us');
  await expect(page.getByRole('link', { name: '1-800-555-0142' })).toBeVisible();
});
