/*
 * Follows the company side of a pro account: spending reward points, inviting and removing an
 * installer, and creating a job while the company cannot be loaded. The tests act in the page and
 * then compare it with the cloud's records and the requests it received, because a payment must
 * neither be repeated nor be reported wrongly. Failures are arranged just before the step they
 * should hit. Where two people are involved, the other one acts through callAs or in a second
 * browser page. The amounts build on a starting balance of 1300 points, with ten points to the
 * dollar.
 */
import { Page, Route } from '@playwright/test';
import { expectAccessible } from './support/accessibility.ts';
import { expect } from './support/app.ts';
import { answerAlert } from './support/dialogs.ts';
import { doubleTap } from './support/double-tap.ts';
import { passTime } from './support/hardware.ts';
import { outlast } from './support/pages.ts';
import { loseReply } from './support/panel.ts';
import {
  accept,
  button,
  callAs,
  chooseFromMenu,
  jobs,
  lastLink,
  organizationPath,
  sent,
  startAs,
  test,
} from './support/pro.ts';

test.use({ expectedErrors: /Failed to load resource/ });

const history = (page: Page) => page.locator('app-rewards ion-item');
const banner = (page: Page) => page.locator('app-rewards .banner');

/**
 * Opens the redeem tab and adds one card for each value given. The five entries of the history
 * must be there first, as a sign that the account has loaded; Next stays disabled while no card is
 * chosen.
 */
async function choose(page: Page, ...values: number[]): Promise<void> {
  await history(page).first().waitFor();
  await expect(history(page)).toHaveCount(5);
  await page.locator('ion-segment-button', { hasText: 'REDEEM' }).click();
  await expect(button(page, 'Next')).toBeDisabled();
  for (const value of values) await button(page, `Add a $${value} card`).click();
}

test('gift cards are paid for once', async ({ page, cloud }) => {
  await startAs(page, 'pro');
  await page.locator('.member-card').click();
  await expect(history(page).nth(1)).toContainText('Enrollment - Qdm02');
  await expectAccessible(page, 'activity');
  await choose(page, 25, 25, 75);
  // The cards come to $125 or 1250 points, which leaves 50 of 1300. Another $25 card would take
  // 250, so it can no longer be added.
  await expect(button(page, 'Add a $25 card')).toBeDisabled();
  await expectAccessible(page, 'gift cards');
  await button(page, 'Next').click();
  // Two cards of the same value are merged into one row with a quantity.
  await expect(page.locator('app-redeem app-gift-card')).toHaveText([/2 ×\s*\$25/, /1 ×\s*\$75/]);
  await expectAccessible(page, 'review');
  await doubleTap(button(page, 'Submit'));
  await expect(page.getByText('Something fun is on its way!')).toBeVisible();
  await expectAccessible(page, 'redeemed');
  await expect(page.locator('ion-menu .pro-menu-item')).toHaveText('50');

  // Going back from the confirmation must skip the review with its Submit button, and going
  // forward again must not bring the confirmation back.
  await page.goBack();
  await expect(page).toHaveURL('/pro-user/rewards');
  await expect(history(page).nth(5)).toContainText(/-1250.*Redemption/);
  await page.goForward();
  await expect(page).toHaveURL('/pro-user/dashboard');
  // After a reload the balance comes from the cloud, so 50 is the stored figure and not one the
  // page worked out.
  await page.reload();
  await expect(page.locator('.member-card strong')).toHaveText('50');
  // One entry means that the double tap redeemed once.
  expect(await sent(cloud, 'redeemPoints')).toMatchObject([{ query: { points: '1250' } }]);
});

test('points that were spent elsewhere buy nothing', async ({ page, cloud }) => {
  await startAs(page, 'pro', '/pro-user/rewards');
  await choose(page, 100);
  await button(page, 'Next').click();
  await expect(button(page, 'Submit')).toBeEnabled();
  // The $100 card needs 1000 points and 1300 were there when the review opened. This call takes
  // 500, and the remaining 800 are too few.
  await callAs(cloud, 'installer', `${organizationPath}/redeemPoints?points=500`);
  await button(page, 'Submit').click();
  await expect(page.getByText("You don't have enough points")).toBeVisible();
  await expect(button(page, 'Submit')).toBeDisabled();
  // An alert could still come late, and a count of zero would pass at once without this wait.
  await outlast(page, 500);
  await expect(page.locator('ion-alert')).toHaveCount(0);
});

test('a redemption without an answer is neither confirmed nor repeated', async ({ page, cloud }) => {
  await page.clock.install();
  await startAs(page, 'pro', '/pro-user/rewards');
  await choose(page, 50);
  await button(page, 'Next').click();
  await cloud.fail({ path: `${organizationPath}/redeemPoints`, status: 'withhold' });
  await button(page, 'Submit').click();
  // The sixth transaction shows that the cloud has carried out the redemption although its answer
  // is held back. Time may pass only after that.
  await expect.poll(() => cloud.records('ProRewardsTransaction')).toHaveLength(6);
  await passTime(page, 60_000, page.locator('app-rewards:not(.ion-page-hidden)'));
  await answerAlert(page, "We couldn't confirm your redemption.", /^ok/i);
  // The page has to load the true balance again: 1300 less 500 for the $50 card.
  await expect(banner(page)).toContainText('800');
  await expect(history(page)).toHaveCount(6);
  await page.locator('ion-segment-button', { hasText: 'REDEEM' }).click();
  await expect(button(page, 'Next')).toBeDisabled();
  expect(await sent(cloud, 'redeemPoints')).toHaveLength(1);
});

test('an address that names nothing of the company leads away and sends nothing', async ({ page, cloud }) => {
  const { id: openJob } = await cloud.named('Residence', 'Oak Avenue');
  // A $30 card written into the address by hand must lead back to the rewards instead of a review.
  await startAs(page, 'pro', '/pro-user/redeem/[{"value":30,"quantity":1}]');
  await expect(page).toHaveURL('/pro-user/rewards');
  for (const address of ['redeemed', 'organization-details/2', 'users/99', `pending/${openJob}`, 'transfer/abc']) {
    await page.goto(`/pro-user/${address}`);
    await expect(page).toHaveURL('/pro-user/dashboard');
    // Waiting for the card lets the dashboard finish loading before the next address is opened.
    await expect(page.locator('.member-card')).toBeVisible();
  }
  expect(await sent(cloud, 'redeemPoints')).toEqual([]);
});

test('an installer is invited, joins, and loses the company when removed', async ({ page, cloud, browser }) => {
  await startAs(page, 'pro');
  await button(page, 'My Organization').click();
  await button(page, 'Installers').click();
  const rows = page.locator('app-users ion-item');
  await expect(rows).toHaveText([/Sam Ortiz.*active/]);
  await button(page, 'Invite An Installer').click();
  await expect(button(page, 'Invite')).toBeDisabled();
  await page.locator('app-invite-installer').getByLabel('Email').fill('demo@harlund.test');
  await expectAccessible(page, 'invitation');
  await cloud.fail({ path: `${organizationPath}/addPerson`, status: 500 });
  await button(page, 'Invite').click();
  await answerAlert(page, 'Error', /^ok/i);
  // The invitation goes through but its reply is lost, and the double tap adds a second press. The
  // installer must still be listed once, with a single mail sent.
  await loseReply(page, '**/addPerson?*');
  await doubleTap(button(page, 'Invite'));
  await answerAlert(page, 'Invitation Sent', 'DONE');
  await expect(rows).toHaveText([/Sam Ortiz/, /Robin Maple.*pending/]);
  await expectAccessible(page, 'installers');
  expect(await cloud.mails()).toHaveLength(1);
  // An invitation alone gives no access: until it is accepted, the company does not exist for the
  // invited person.
  expect(await callAs(cloud, 'demo', organizationPath, 'GET')).toBe(404);

  await accept(cloud, await lastLink(cloud));
  await page.reload();
  await expect(rows.nth(1)).toContainText('active');
  // A page made by the browser itself gets its own context, so the two people do not share a
  // sign-in.
  const second = await browser.newPage({ viewport: page.viewportSize() });
  await startAs(second, 'demo');
  await expect(jobs(second, 'open')).toHaveCount(2);
  await button(second, 'Back').click();

  // The first removal fails, and the installer must stay in the list, where the next step opens
  // the entry.
  await cloud.fail({ path: `${organizationPath}/removePerson`, status: 500 });
  await button(page, 'Remove, Robin Maple').click();
  await answerAlert(page, 'remove this installer?', 'Remove');
  await answerAlert(page, 'Error', /^ok/i);
  await button(page, /^Robin Maple/).click();
  await expect(page.locator('app-users app-fact')).toContainText(['demo@harlund.test', 'installer', 'active', '1300']);
  await expectAccessible(page, 'installer');
  await button(page, 'Remove User From Organization').click();
  await answerAlert(page, 'remove this installer?', 'Remove');
  await expect(rows).toHaveText([/Sam Ortiz/]);

  // The second page was not reloaded, so its menu still offers the company. Choosing it must show
  // no jobs and no points of a company the person no longer belongs to.
  await chooseFromMenu(second, 'Bright Electric');
  await expect(second.getByText('No Open Jobs')).toBeVisible();
  await expect(second.locator('.member-card')).toHaveCount(0);
  await second.close();
});

test('who goes back while a redemption is under way still hears that it is unconfirmed', async ({ page }) => {
  await startAs(page, 'pro', '/pro-user/rewards');
  await choose(page, 25);
  await button(page, 'Next').click();
  // The handler hands the route over without answering it, so the request stays open until the
  // test aborts it.
  const held = new Promise<Route>((resolve) => void page.route('**/redeemPoints*', resolve));
  await button(page, 'Submit').click();
  const request = await held;
  await page.goBack();
  // The review page has to be gone before the request fails, or the test would not show that the
  // message outlives it.
  await page.locator('app-redeem').waitFor({ state: 'detached' });
  await request.abort();
  await answerAlert(page, "We couldn't confirm your redemption.", /^ok/i);
  await expect(page).toHaveURL('/pro-user/rewards');
});

test.describe('while the company cannot be loaded', () => {
  test.use({ expectedErrors: /Failed to load resource|tryToLoadUserInfo|could not load/ });

  test('a new job waits for it instead of becoming a home of the pro', async ({ page, cloud }) => {
    // Calls for the company fail from the start, so the app does not know to whom the new job
    // belongs.
    await page.route('**/api/ResidentialOrganizations/**', (route) => route.fulfill({ status: 500, json: {} }));
    await startAs(page, 'pro', '/pro-user/contractor-create-residence');
    await page.getByLabel('Residence Name').fill('Elm Road');
    await button(page, 'Continue').click();
    await button(page, 'Skip this step for now').click();
    await answerAlert(page, 'Error', /^ok/i);

    await page.unrouteAll();
    await button(page, 'Skip this step for now').click();
    await page.getByText('Residence Created!').waitFor();
    // Exactly one residence may exist, and it must belong to the company; one made by the failed
    // first try would show up here as well.
    const made = (await cloud.records('Residence')).filter(({ name }) => name === 'Elm Road');
    expect(made).toMatchObject([{ residentialOrganizationId: 1 }]);
  });
});
