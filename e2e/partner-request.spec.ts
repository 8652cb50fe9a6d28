/*
 * Fills in the form at /wwmh in a browser, sends it, and compares what reaches the test cloud with
 * what was typed. Both tests take their input and their expected result from the same object, so a
 * changed field name has to agree in the page, the request and the stored record. The first test
 * covers a plain success, and the second leads one filled form through three failures to a success
 * without typing anything again.
 */
import { Page } from '@playwright/test';
import { expectAccessible } from './support/accessibility.ts';
import { expect, storeSignIn, test } from './support/app.ts';
import { answerAlert } from './support/dialogs.ts';
import { doubleTap } from './support/double-tap.ts';
import { arriveAt } from './support/pages.ts';

/**
 * The keys double as the name attributes that fillIn looks up. The outer blanks, the empty strings
 * and the line break are there on purpose: trimming ' Ann Lee ' or dropping the empty email would
 * fail the comparison.
 */
const typed = {
  fullName: ' Ann Lee ',
  email: '',
  phone: '',
  title: ' ',
  company: 'Acme Locks, Latches and Other Door Furniture',
  website: 'acme.test',
  productName: 'Latch',
  harlundProductName: 'Dimmer',
  notes: 'One\nTwo',
};

const submit = (page: Page) => page.locator('app-wwmh').getByRole('button', { name: 'Submit' });

async function fillIn(page: Page): Promise<void> {
  await page.goto('/wwmh');
  await expect(submit(page)).toBeDisabled();
  for (const [name, text] of Object.entries(typed)) await page.locator(`:is(input, textarea)[name=${name}]`).fill(text);
}

async function confirm(page: Page, message: string | RegExp): Promise<void> {
  await expect(page.locator('ion-alert .alert-message')).toHaveText(message);
  await answerAlert(page, 'Your submission', /^ok/i);
}

test("a visitor's request arrives once and as typed, also after a double click", async ({ page, cloud }) => {
  await fillIn(page);
  await expect(submit(page)).toBeEnabled();
  await expectAccessible(page, '/wwmh');
  await doubleTap(submit(page));
  await confirm(page, 'Your submission has been sent!');
  await arriveAt(page, '**/wa/products');
  // A second request from the double tap would add a second body here. The stored record below may
  // hold further fields, but there too the list must have exactly one entry.
  expect((await cloud.writes()).map(({ body }) => body)).toEqual([typed]);
  expect(await cloud.records('PartnerRequest')).toMatchObject([typed]);
});

test.describe('a request that fails', () => {
  test.use({ expectedErrors: /Submission Error|PartnerRequests/ });

  test('says why in plain text, and can be sent again', async ({ page, cloud }) => {
    // The fake clock has to be in place before the page loads, or the app's timers would not
    // follow the jump of 30 seconds below.
    await page.clock.install();
    const { id: token } = await storeSignIn(page);
    await fillIn(page);
    const address = '**/api/PartnerRequests';

    // The tags must show up as characters. If the alert rendered them as markup, they would be
    // missing from its text.
    const error = { statusCode: 422, message: 'No <b>x</b> here' };
    await page.route(address, (route) => route.fulfill({ status: 422, json: { error } }), { times: 1 });
    await submit(page).click();
    await confirm(page, 'Your submission could not be sent. No <b>x</b> here');

    await page.route(address, (route) => route.abort(), { times: 1 });
    await submit(page).click();
    await confirm(page, 'Your submission could not be sent. ');

    await cloud.fail({ path: '/api/PartnerRequests', status: 'hang' });
    await submit(page).click();
    await expect(page.locator('ion-loading')).toBeVisible();
    // The clock may jump only once the request is under way, so that the time runs out on this
    // attempt.
    await expect.poll(async () => (await cloud.writes()).map(({ path }) => path)).toContain('/api/PartnerRequests');
    await page.clock.fastForward(30_000);
    await confirm(page, /^Your submission could not be sent\. /);

    // The wait starts before the click, so a fast request cannot slip past it.
    const [request] = await Promise.all([page.waitForRequest(address), submit(page).click()]);
    expect(request.headers()['authorization']).toBe(token);
    await confirm(page, 'Your submission has been sent!');
    // One record after four attempts shows that none of the failed ones stored anything.
    expect(await cloud.records('PartnerRequest')).toMatchObject([typed]);
  });
});
