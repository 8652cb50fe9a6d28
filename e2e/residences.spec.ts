import type { Page } from '@playwright/test';
import { addPerson, expect, signIn, test } from './support/app.ts';

const alert = (page: Page) => page.locator('ion-alert');
const answer = (page: Page, name: string) => alert(page).getByRole('button', { name, exact: true }).click();
const button = (page: Page, name: string) => page.getByRole('button', { name, exact: true });

test('a new person names a home and can start', async ({ page, cloud }) => {
  const person = await addPerson(cloud, 'robin@harlund.test');
  await signIn(page, person, '/residence-setup-wizard/residence-name');
  await expect(button(page, 'Logout')).toBeVisible();
  await button(page, 'Continue').click();
  await expect(alert(page)).toContainText('Please enter a residence name.');
  await answer(page, 'OK');
  await page.getByRole('textbox', { name: 'Residence Name' }).fill('Cedar House');
  await button(page, 'Continue').click();
  // A creation whose answer is lost is repeated without making a second home.
  await cloud.fail({ method: 'POST', path: '/api/ResidentialAccounts', delayMs: 6000 });
  await button(page, 'Skip this step for now').click();
  await expect(alert(page)).toContainText('Error while creating residence');
  await answer(page, 'OKAY');
  await button(page, 'Skip this step for now').click();
  await expect(page.getByText('Residence Created!')).toBeVisible();
  await button(page, 'Skip this step for now').last().click();
  await page.waitForURL('**/landing-tabs/devices');
  await expect(page.locator('app-landing-tab-devices ion-title')).toContainText('Cedar House');
  expect((await cloud.records('Residence')).filter(({ name }) => name === 'Cedar House')).toHaveLength(1);

  await page.goto('/residence-setup-wizard/residence-name');
  await expect(page.getByRole('textbox', { name: 'Residence Name' })).toHaveValue('');
});
