/*
 * Runs two flows in the phone build on a simulated device, whose answers a test sets with
 * steerPhone and whose effects it reads with phoneState. The first turns push on and wipes the
 * notification records; the second types in a panel directory and compares the file opened on the
 * phone with what the cloud generates. Both check the screen as well as the records or bytes
 * behind it.
 */
import { expectAccessible } from './support/accessibility.ts';
import { expect, test } from './support/app.ts';
import { answerAlert, choose } from './support/dialogs.ts';
import { phoneState, steerPhone } from './support/hardware.ts';
import { consoleOf, shown } from './support/pages.ts';
import { button, cell, choice, field, grantRole, openInCabin, openTab, toggle } from './support/panel.ts';

test.use({ build: 'local-phone', expectedErrors: /status of 500/ });

test('push stores the token and logs none; "Reset All" takes every record', async ({ page, cloud }) => {
  // Taken before the first page opens, so that lines logged from the start are among those
  // searched for the token.
  const lines = consoleOf(page);
  await grantRole(cloud, 'VANTRA_SMART_ALPHA');
  // Gives "Reset All" a record to remove; otherwise the last check would hold before the button
  // was pressed.
  await cloud.change('NotificationTrigger', 7, { personId: 1, residenceId: 1, event: 'breakerFail' });
  await openInCabin(page, cloud, '/');
  await page.getByRole('button', { name: 'Manage' }).click();
  await shown(page).locator('ion-item', { hasText: 'Settings' }).click();
  await openTab(page, 'Notifications');
  await steerPhone(page, { answer: 'denied' });
  await toggle(page, 'Push').click();
  await answerAlert(page, 'Additional permissions required', 'Ok');
  await expect(toggle(page, 'Push')).not.toBeChecked();

  await steerPhone(page, { push: 'granted' });
  await toggle(page, 'Push').click();
  const subscriptions = () => cloud.records('NotificationSubscription');
  await expect.poll(subscriptions).toMatchObject([{ protocol: 'push', deviceToken: 'simulated-push-token' }]);
  // The device id is not known beforehand, so it is read from the stored record and then looked
  // for in the console lines.
  const [{ deviceId }] = await subscriptions();
  expect(lines.filter((line) => line.includes('simulated-push-token') || line.includes(deviceId))).toEqual([]);

  await button(page, 'Reset All').click();
  await answerAlert(page, 'Are You Sure?', 'Reset All');
  await expect(toggle(page, 'Push')).not.toBeChecked();
  await expect.poll(() => cloud.records('NotificationTrigger')).toEqual([]);
});

test('the directory of a typed panel becomes one file with the bytes of the cloud', async ({ page, cloud }) => {
  await openInCabin(page, cloud, '/');
  await page.getByRole('button', { name: 'Menu' }).click();
  await page.locator('ion-menu').getByText('Load Center Utility').click();
  await button(page, 'Create New').click();
  await expect(button(page, 'Next')).toBeDisabled();
  await field(page, 'Company Name (Optional)').fill('Électricité Roy');
  // The name looks like a path. The request carries it as typed, but in the file name each dot and
  // slash becomes an underscore: "../a/b" turns into "___a_b".
  await field(page, 'Panel Name').fill('../a/b');
  await expectAccessible(page, 'the details of a directory');
  await button(page, 'Next').click();
  await cell(page, /^3Not Enrolled/).click();
  const modal = page.locator('app-breaker-name-modal');
  await modal.getByRole('radio', { name: 'Dryer' }).click();
  // Two poles starting at 3 take positions 3 and 5, which is why the card then reads "35Dryer".
  await choose(choice(modal, 'Poles'), '2');
  await expectAccessible(page, 'the name of a breaker');
  await modal.getByRole('button', { name: 'Ok', exact: true }).click();
  await expect(cell(page, 'Dryer')).toHaveText('35Dryer');
  await expect(cell(page, 'Dryer').locator('.conflict')).toHaveCount(0);

  await cloud.fail({ path: '/api/Residences/generatePdf', status: 500 });
  await button(page, 'PRINT').click();
  await answerAlert(page, 'Select a template', 'Standard (8.5 x 11)');
  await answerAlert(page, 'Something went wrong.', 'OKAY');
  // Both waits are set up before the click and awaited later, so neither the reply nor the
  // download can slip by.
  const [reply, download] = [page.waitForResponse('**/generatePdf*'), page.waitForEvent('download')];
  await button(page, 'PRINT').click();
  await answerAlert(page, 'Select a template', "'Avery (#6794)'");
  const query = Object.fromEntries(new URL((await reply).url()).searchParams);
  expect(query).toMatchObject({ panelName: '../a/b', companyName: 'Électricité Roy', email: ' ', type: 'avery' });
  // The array counts from zero, so this slice covers positions 2 to 6. Dryer stands at 3, its
  // second pole at 5 is sent as "dipole", and unnamed positions get a numbered name.
  expect(JSON.parse(query['breakerNames']).slice(1, 6)).toEqual([
    'Breaker 2',
    'Dryer',
    'Breaker 4',
    'dipole',
    'Breaker 6',
  ]);
  // Asks the same address again to get bytes to compare, which relies on equal requests giving
  // equal files. Read as latin1, each byte becomes one character, so a pattern can search the
  // binary content.
  const pdf = await (await page.request.get((await reply).url())).body();
  expect(pdf.toString('latin1')).toMatch(/\(3 {2}Dryer\)[^]*\(Électricité Roy\)/);
  await expect
    .poll(async () => (await phoneState(page))['openedFiles'])
    .toEqual([{ filePath: '/DATA/___a_b.pdf', contentType: 'application/pdf', data: pdf.toString('base64') }]);
  expect((await download).suggestedFilename()).toBe('___a_b.pdf');
});
