/*
 * Checks that a change which the cloud carries out, but whose answer never arrives, isn't reported
 * as a failure. Each deed signs in, opens its page, calls loseReply before the tap and then waits
 * for the page's own sign of success. The loop below makes one test of each deed and adds the
 * checks they share. Running an activity is tested apart, since there the page says that it
 * couldn't confirm the result.
 */
import type { Page } from '@playwright/test';
import { demo, expect, storeSignIn } from './support/app.ts';
import type { CloudControls } from './support/cloud-controls.ts';
import { answerAlert } from './support/dialogs.ts';
import { test } from './support/enrollment.ts';
import { openUpdates, updateRow } from './support/firmware.ts';
import { arriveAt, outlast, shown } from './support/pages.ts';
import { button, cell, loseReply, openInCabin, openPanelPage, waitUntilLive } from './support/panel.ts';

test.use({ viewport: { width: 1280, height: 800 }, expectedErrors: /ERR_FAILED|could not load/ });

/** What the person does, with the request whose answer is lost, and how the page shows that it was done. */
const deeds: Record<string, (page: Page, cloud: CloudControls) => Promise<void>> = {
  'the order to install an update': async (page) => {
    await storeSignIn(page);
    await page.goto('/landing-tabs/devices');
    // Opening the updates sends a change to this same address. Its answer has to be in before
    // loseReply is set, or that one would be lost instead of the answer to the install order. The
    // wait begins before the page opens, so a quick reply isn't missed.
    const ownCheck = page.waitForResponse(
      (reply) => reply.url().endsWith('/api/IotSwitches/1') && reply.request().method() !== 'GET',
    );
    await openUpdates(page);
    await ownCheck;
    await loseReply(page, '**/api/IotSwitches/1');
    await updateRow(page, 'Floor Lamp').locator('ion-button').click();
    await answerAlert(page, 'allow up to 10 minutes', 'Ok');
    await expect(updateRow(page, 'Floor Lamp')).toHaveCount(0);
  },
  'an invitation': async (page) => {
    await storeSignIn(page);
    await page.goto('/user-list');
    await button(page, 'Invite a User').click();
    await page.getByLabel('Email').fill('guest@harlund.test');
    await page.getByRole('checkbox', { name: 'Maple Street' }).click();
    await loseReply(page, '**/addPerson?*');
    await button(page, 'Invite').click();
    await answerAlert(page, 'invite this user to your residence?', 'Ok');
    await answerAlert(page, 'Invitation sent to guest@harlund.test successfully!', 'OK');
  },
  'an invitation that is sent again': async (page, cloud) => {
    // The invitation is in the cloud before the page loads, so the list has the guest's row to
    // open. Sending it again uses the same addPerson request as a first invitation.
    await cloud.change('Invitation', 900, { email: 'guest@harlund.test', residenceId: 1 });
    await storeSignIn(page);
    await page.goto('/user-list');
    await page.locator('app-user-list ion-item', { hasText: 'guest@harlund.test' }).click();
    await loseReply(page, '**/addPerson?*');
    await button(page, 'Resend').click();
    await answerAlert(page, 'invite this user to your residence?', 'Ok');
    await answerAlert(page, 'Invitation sent to guest@harlund.test successfully!', 'OK');
  },
  "the end of a guest's access": async (page, cloud) => {
    await cloud.change('Invitation', 900, { email: 'guest@harlund.test', residenceId: 1 });
    await storeSignIn(page);
    await page.goto('/user-list');
    await page.locator('app-user-list ion-item', { hasText: 'guest@harlund.test' }).click();
    // The reply is lost for removePerson, and the page must still reach its message of success
    // after the confirmation.
    await loseReply(page, '**/removePerson?*');
    await button(page, 'Delete, Maple Street').click();
    await answerAlert(page, 'Delete User', 'Delete');
    await answerAlert(page, 'successfully removed', 'OK');
  },
  'a target cost': async (page, cloud) => {
    await openPanelPage(page, cloud, 'panel-settings');
    await loseReply(page, '**/Person/1/preferences');
    const cost = shown(page).getByLabel('Target Energy Cost');
    await cost.fill('150');
    // The value is saved when the field loses focus, so the lost reply has to be set up before
    // this.
    await cost.blur();
    // A function rather than a value, because the poll must read the records afresh at each try.
    const stored = async () => (await cloud.records('Preference')).map(({ value }) => value);
    await expect.poll(stored).toContain('150');
    // The field is looked at again after a while, to catch a page that puts the old value back
    // late.
    await outlast(page, 3500);
    await expect(cost).toHaveValue('150');
  },
  'a new password': async (page) => {
    await storeSignIn(page);
    await page.goto('/global-settings/change-my-password');
    await page.getByLabel('Current Password').fill(demo.password);
    for (const label of ['New Password', 'Confirm Password']) await page.getByLabel(label).fill('Abcdefg1!');
    await loseReply(page, '**/change-password');
    await button(page, 'Submit').click();
    await arriveAt(page, '**/global-settings/dashboard');
  },
  'the trip of a breaker': async (page, cloud) => {
    const { id, residentialBreakerPanelId: panelId } = await cloud.named('ResidentialBreaker', 'Kitchen');
    await openInCabin(page, cloud, `/load-center/panel-breakers/${panelId}/breaker-settings/${id}`);
    // Comes before the tap, because without an answer the new status has to reach the page in
    // another way.
    await waitUntilLive(cloud);
    await loseReply(page, `**/ResidentialBreakers/${id}`);
    await button(page, 'Trip Breaker').click();
    await answerAlert(page, 'Do you want to trip this breaker?', 'TRIP');
    await expect(shown(page).locator('.status[role=status]')).toContainText('Software Trip');
  },
  'a plain breaker': async (page, cloud) => {
    await openPanelPage(page, cloud, 'panel-breakers');
    // The position and the state follow each other directly in the cell's text. After the save the
    // same place is called Breaker 17.
    await cell(page, /^17Not Enrolled/).click();
    await loseReply(page, '**/residentialBreakers');
    await button(page, 'Save').click();
    await expect(cell(page, 'Breaker 17')).toBeVisible();
  },
};

for (const [name, deed] of Object.entries(deeds)) {
  test(`${name} whose answer was lost is no failure`, async ({ page, cloud }) => {
    // Listens before the deed starts and is awaited after it, which proves that a changing request
    // really did fail. Failed reads don't count, so they can't stand in for it.
    const lost = page.waitForEvent('requestfailed', (request) => request.method() !== 'GET');
    await deed(page, cloud);
    await lost;
    // An error would leave an alert open, and an endless wait would leave the loading overlay.
    await expect(page.locator('ion-loading, ion-alert')).toHaveCount(0);
  });
}

test('an activity whose answer was lost is said to have run perhaps', async ({ page }) => {
  await storeSignIn(page);
  await page.goto('/landing-tabs/activities');
  // Set after the page has opened, so only the run itself loses its answer.
  await loseReply(page, '**/ResidentialActivities/execute*');
  await button(page, 'Run Movie Night').click();
  await answerAlert(page, "couldn't confirm that this has run", 'OK');
  await expect(page.locator('ion-loading, ion-alert')).toHaveCount(0);
});
