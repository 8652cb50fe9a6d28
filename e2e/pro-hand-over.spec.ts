/*
 * Takes jobs of a pro through their hand-over to a customer: sending, resending, reopening, and
 * what the pro's page does once the customer has accepted. Invitations travel as links that
 * lastLink fetches from the cloud and accept or a second browser page then uses. Several tests
 * change the cloud behind an open page on purpose, so the order of loading the page, making the
 * change and acting matters. The last tests open the pro pages by address at two screen widths and
 * let their loads fail first.
 */
import { Page } from '@playwright/test';
import { device } from './both-builds.ts';
import { expectAccessible } from './support/accessibility.ts';
import { expect } from './support/app.ts';
import { answerAlert } from './support/dialogs.ts';
import { doubleTap } from './support/double-tap.ts';
import { passTime } from './support/hardware.ts';
import { loseReply } from './support/panel.ts';
import {
  accept,
  account,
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

test.use({ expectedErrors: /Failed to load resource|could not (load|remove)|loadOrganizationData/ });

/**
 * Enters the address in both fields; pass a different second value to test a mismatch. The exact
 * match is needed because "Customer's Email" is also part of the placeholder of the second field.
 */
async function fillCustomer(page: Page, email: string, again = email): Promise<void> {
  await page.locator('app-transfer').getByPlaceholder("Customer's Email", { exact: true }).fill(email);
  await page.getByPlaceholder("Re-enter Customer's Email").fill(again);
}

test('a finished job becomes the customer’s home and leaves the pro', async ({ page, cloud, browser }) => {
  await startAs(page, 'pro');
  await button(page, 'Oak Avenue').click();
  await chooseFromMenu(page, 'Finish Job');
  const send = button(page, 'Send to Customer');
  const customer = (await cloud.records('Person')).find(({ email }) => email === 'customer@harlund.test');
  // The plus sign in this address and the ampersand in the name below have a meaning of their own
  // in a query string. Both must arrive unchanged in the request, which is compared further down.
  const { email } = account('casey+home');
  await cloud.change('Person', customer.id, { email });
  await page.getByLabel("Customer's Name").fill('Casey & Kim');
  // The repeated address differs only in its capitals, and that already keeps the button disabled.
  await fillCustomer(page, email, email.toUpperCase());
  await expect(send).toBeDisabled();
  await button(page, 'I don’t have my customer’s info').click();
  await expect(page.getByPlaceholder("Re-enter Customer's Email")).toBeHidden();
  await expectAccessible(page, 'no info');
  await button(page, 'Back').click();
  // Only the second field is filled in again: the name and the first address have to survive the
  // detour through the page without the customer's info.
  await page.getByPlaceholder("Re-enter Customer's Email").fill(email);
  await expectAccessible(page, 'hand-over');
  // The hand-over reaches the cloud but its reply is lost. The page must still report success, and
  // the double tap must not send it twice.
  await loseReply(page, '**/transferToOwner?*');
  await doubleTap(send);
  await expect(page.getByText('Nice Job!')).toBeVisible();
  await expectAccessible(page, 'handed over');
  await button(page, 'Got it').click();
  await expect(jobs(page, 'pending')).toHaveText(['Oak Avenue', 'Harbor Flat']);
  expect(await sent(cloud, 'transferToOwner')).toMatchObject([{ query: { email, name: 'Casey & Kim' } }]);

  const second = await browser.newPage();
  await second.goto(await lastLink(cloud));
  await expect(second.getByRole('heading', { name: 'Invitation Accepted!' })).toBeVisible();
  await startAs(second, 'casey+home', '/');
  await device(second, 'Entry Light').locator('.label').click();
  // The switch in the cloud's records shows that the customer really controls the home and does
  // not merely see it.
  await expect.poll(() => cloud.named('IotSwitch', 'Entry Light')).toMatchObject({ power: 'ON' });
  await second.close();

  await button(page, 'Back').click();
  await expect(device(page, 'Garage Light')).toBeVisible();
  await expect(page.getByText('Contractor Mode')).toBeHidden();
  await chooseFromMenu(page, 'Bright Electric');
  // The customer has accepted in the meantime, so the job has left the pending list too, and
  // Harbor Flat remains.
  await expect(jobs(page, 'pending')).toHaveText(['Harbor Flat']);
  await expect(jobs(page, 'open')).toHaveText(['Pine Court']);
  await expect(page.locator('ion-menu')).not.toContainText(/Finish Job|Oak Avenue/);
});

test('the dashboard drops the chosen job once the customer has taken it', async ({ page, cloud }) => {
  const { id } = await cloud.named('Residence', 'Oak Avenue');
  // The start looks at the home once more, and nobody would tell of a change after that.
  const secondLook = page.waitForResponse(/\/api\/Residences\/\d+$/);
  await startAs(page, 'pro');
  await button(page, 'Oak Avenue').click();
  await expect(device(page, 'Entry Light')).toBeVisible();
  await secondLook;
  await callAs(cloud, 'pro', `/api/Residences/${id}/transferToOwner?email=customer@harlund.test`);
  await accept(cloud, await lastLink(cloud));
  // Using a device of the lost home is what lets the app find out that it is gone.
  await device(page, 'Entry Light').locator('.label').click();
  // The way to the next home closes the menu.
  await expect(device(page, 'Garage Light')).toBeVisible();
  await chooseFromMenu(page, 'Bright Electric');
  await expect(jobs(page, 'open')).toHaveText(['Pine Court']);
  await expect(page.locator('ion-menu')).not.toContainText(/Finish Job|Oak Avenue/);
  await button(page, 'Back').click();
  await expect(device(page, 'Garage Light')).toBeVisible();
});

test('a job that its customer has taken leads nowhere', async ({ page, cloud }) => {
  const { id } = await cloud.named('Residence', 'Oak Avenue');
  await startAs(page, 'pro');
  // The page must hold the list with both jobs before the customer takes one, or there would be no
  // outdated entry to tap.
  await expect(jobs(page, 'open')).toHaveText(['Oak Avenue', 'Pine Court']);
  await callAs(cloud, 'pro', `/api/Residences/${id}/transferToOwner?email=customer@harlund.test`);
  await accept(cloud, await lastLink(cloud));
  await button(page, 'Oak Avenue').click();
  await expect(jobs(page, 'open')).toHaveText(['Pine Court']);
  await expect(page).toHaveURL(/dashboard$/);
});

test('a hand-over that fails says so, and one to a corrected address ends the first link', async ({ page, cloud }) => {
  const { id } = await cloud.named('Residence', 'Harbor Flat');
  const path = `/api/Residences/${id}/transferToOwner`;
  // The first invitation is made directly in the cloud, so the page opens on a job that is already
  // pending.
  await callAs(cloud, 'pro', `${path}?email=customer@harlund.test`);
  const firstLink = await lastLink(cloud);
  await page.clock.install();
  await startAs(page, 'pro', `/pro-user/pending/${id}`);
  const pending = page.locator('app-pending');
  await expect(pending).toContainText(/4B 7 Harbor Lane.*customer@harlund.test.*\d+\/\d+\/\d\d.*Points Earned\s*100/);
  await expectAccessible(page, 'pending job');
  await button(page, 'Resend Invitation').click();
  await expect(page.getByRole('heading', { name: 'Resend Job' })).toBeVisible();
  await fillCustomer(page, 'demo@harlund.test');
  // A 422 is answered at once, while a request that hangs gives up only as time passes. Both must
  // end in the same alert and leave the form filled in, since the next try sends it without
  // typing.
  for (const status of [422, 'hang'] as const) {
    await cloud.fail({ path, status });
    await button(page, 'Send to Customer').click();
    await passTime(page, 60_000, page.locator('ion-alert'));
    await answerAlert(page, 'Error', /^ok/i);
  }
  await button(page, 'Send to Customer').click();
  await button(page, 'Got it').click();
  await button(page, 'Harbor Flat').click();
  await expect(pending).toContainText('demo@harlund.test');
  // The reload shows that the new address is stored in the cloud and not just remembered by the
  // page.
  await page.reload();
  await expect(pending).toContainText('demo@harlund.test');
  // Once the job was sent to another address, the first customer must not be able to take it.
  expect(await accept(cloud, firstLink)).toBe(false);
});

test('reopening revokes the customer’s invitation alone, and only then says so', async ({ page, cloud }) => {
  const { id } = await cloud.named('Residence', 'Pine Court');
  // This invitation to share the home has nothing to do with the hand-over and must outlast the
  // reopening.
  await callAs(cloud, 'pro', `/api/Residences/${id}/addPerson?email=demo@harlund.test`);
  const ordinaryLink = await lastLink(cloud);
  await startAs(page, 'pro');
  await button(page, 'Pine Court').click();
  await chooseFromMenu(page, 'Finish Job');
  await fillCustomer(page, 'customer@harlund.test');
  await button(page, 'Send to Customer').click();
  await button(page, 'Got it').click();
  await jobs(page, 'pending').getByText('Pine Court').click();
  await expect(page.locator('app-pending')).toContainText('customer@harlund.test');
  const reopen = async () => {
    await button(page, 'Reopen Job').click();
    await answerAlert(page, 'reopen this job?', 'REOPEN');
  };

  // While the revocation is refused, the page must stay on the pending job and show no message of
  // success.
  await cloud.fail({ path: `/api/Residences/${id}/removePerson`, status: 403 });
  await reopen();
  await answerAlert(page, 'Error', /^ok/i);
  await expect(page.locator('ion-toast')).toHaveCount(0);
  await expect(page).toHaveURL(`/pro-user/pending/${id}`);

  // Now the revocation works but reading the home afterwards fails, which must not hide that the
  // invitation was revoked.
  await cloud.fail({ method: 'GET', path: `/api/Residences/${id}`, status: 500 });
  // The check starts before the taps, because the message disappears by itself and could be missed
  // afterwards.
  await Promise.all([expect(page.getByText('has been revoked.')).toBeVisible(), reopen()]);
  await expect(jobs(page, 'open')).toHaveText(['Oak Avenue', 'Pine Court']);
  // The latest link is the customer's and is dead, while the earlier ordinary one still works.
  expect([await accept(cloud, await lastLink(cloud)), await accept(cloud, ordinaryLink)]).toEqual([false, true]);
  await button(page, 'Pine Court').click();
  await chooseFromMenu(page, 'Finish Job');
  // A reopened job starts with an empty form, without the address of the revoked customer.
  await expect(page.getByPlaceholder("Re-enter Customer's Email")).toHaveValue('');
});

for (const viewport of [
  { width: 390, height: 844 },
  { width: 1280, height: 800 },
]) {
  test(`every page opens by its address at ${viewport.width} px and comes back after a failed load`, async ({
    page,
    cloud,
  }) => {
    await page.setViewportSize(viewport);
    const { id } = await cloud.named('Residence', 'Harbor Flat');
    // Each entry holds an address, a text that proves the page is there, and optionally the
    // request that is made to fail first; entries without one are just opened. In the redeem entry
    // two $100 cards cost 2000 points, more than the balance of 1300, so the page has to say that
    // there are not enough points.
    const pages: [address: string, text: string, load?: string][] = [
      ['', 'Oak Avenue', `${organizationPath}/proRewardsTransactions`],
      ['/rewards', 'Welcome Bonus', `${organizationPath}/proRewardsTransactions`],
      ['/redeem/[{"value":100,"quantity":2}]', 'enough points', `${organizationPath}/getAvailable`],
      [`/pending/${id}`, 'customer@harlund.test', `/api/Residences/${id}/getRewardPointsTotal`],
      ['/users/1', 'Sam Ortiz', `${organizationPath}/listPermissions`],
      ['/users/1/invite-installer', 'Invite installers to your organization'],
      ['/organization-details/1', 'Contractor Support'],
      [`/transfer/${id}`, 'To finish a job'],
      [`/resend/${id}`, 'Resend Job'],
    ];
    await startAs(page, 'pro', '/apiversion');
    for (const [address, text, load] of pages) {
      // The trailing star also covers a query after the path.
      if (load) await page.route(`**${load}*`, (route) => route.fulfill({ status: 500, json: {} }));
      await page.goto(`/pro-user${address}`);
      if (load) {
        await button(page, 'Try Again').waitFor();
        // The route has to be removed before the button is pressed, or the second load would fail
        // like the first.
        await page.unrouteAll();
        await button(page, 'Try Again').click();
      }
      await page.getByText(text).waitFor();
      await expect(button(page, 'Try Again')).toHaveCount(0);
    }
  });
}
