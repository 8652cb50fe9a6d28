/*
 * Plays a contractor through the phone build, from the company's dashboard to new jobs and the
 * points earned in them. The tests sign in, open the company from the menu and go on from its
 * dashboard, and the later two compare what was done on screen with the records in the test cloud.
 * In the test of new jobs, one helper starts a job and another checks it and returns to the
 * dashboard, so each case begins where the last one stopped.
 */
import { Page } from '@playwright/test';
import { device, signOut } from './both-builds.ts';
import { expectAccessible } from './support/accessibility.ts';
import { expect, signIn, skipWelcome, submitLogin } from './support/app.ts';
import { answerAlert } from './support/dialogs.ts';
import { doubleTap } from './support/double-tap.ts';
import { passTime } from './support/hardware.ts';
import { arriveAt } from './support/pages.ts';
import { account, button, chooseFromMenu, jobs, startAs, test } from './support/pro.ts';

test.use({ build: 'local-phone', geolocation: { latitude: 40.39, longitude: -111.85 }, permissions: ['geolocation'] });

/**
 * The wait for the devices tab comes before the menu is used, since the company is chosen from a
 * menu that belongs to the signed-in app.
 */
async function openDashboard(page: Page): Promise<void> {
  await startAs(page, 'pro', '/');
  await arriveAt(page, '**/landing-tabs/devices');
  await chooseFromMenu(page, 'Bright Electric');
}

test('a pro sees the company after signing in, and the next person sees nothing of it', async ({ page }) => {
  await skipWelcome(page);
  await signIn(page, account('pro'));
  const menu = page.locator('ion-menu');
  await expect(menu.locator('.pro-menu-item')).toHaveText('1300');
  await chooseFromMenu(page, 'Bright Electric');
  await expect(page.locator('.member-card')).toContainText(/1300.*Bright Electric.*Member Since\s*\w{3} \d{4}/);
  await expect(jobs(page, 'open')).toHaveText(['Oak Avenue', 'Pine Court']);
  await expect(jobs(page, 'pending')).toHaveText(['Harbor Flat']);
  await expectAccessible(page, 'dashboard');

  await button(page, 'Oak Avenue').click();
  await expect(device(page, 'Entry Light')).toBeVisible();
  await expect(page.getByText('Contractor Mode')).toBeVisible();
  await expect(menu).toContainText('Finish Job');

  await signOut(page);
  // Going back is asynchronous, so the promise settles on popstate, and the listener is in place
  // before the step is taken. Two entries back, the signed-out app must still end at the login
  // page and not show the company again.
  await page.evaluate(
    () =>
      new Promise<void>((gone) => {
        addEventListener('popstate', () => gone());
        history.go(-2);
      }),
  );
  await arriveAt(page, '/login');
  await submitLogin(page, account('applicant'));
  await expect(device(page, 'Garage Light')).toBeVisible();
  // The garage light was awaited first because a menu that is still empty would also pass this
  // negative check.
  await expect(menu).not.toContainText(/Bright Electric|1300|Newcomer|Finish Job/);
});

test('each new job is made once and has what was entered for it', async ({ page, cloud }) => {
  // Init scripts run before the page's own, so the app finds location switched on and granted from
  // its first moment.
  await page.addInitScript(() => (window.simulatedPhone = { isLocationOn: true, location: 'granted' }));
  // The clock is replaced before the app loads, so that the timers it starts can be moved forward
  // in the last case.
  await page.clock.install();
  await openDashboard(page);
  // The suggested name is awaited before it is overwritten, or a late suggestion could replace the
  // typed one. It stays number 1 in every round because each job made here is given another name.
  const begin = async (name: string) => {
    await button(page, 'Start New Job').click();
    await expect(page.getByLabel('Residence Name')).toHaveValue("Lee's Residence 1");
    await page.getByLabel('Residence Name').fill(name);
    await button(page, 'Continue').click();
    await expect(page.getByLabel('Residence Name')).toBeHidden();
  };
  // Expects the page that reports the new residence and leaves the dashboard open for the next
  // round. The result joins six fields with bars, a missing one as empty text, so a job without
  // any address gives five bars.
  const end = async (name: string) => {
    await expect(page.getByText('Residence Created!')).toBeVisible();
    await button(page, 'Back').click();
    await arriveAt(page, '**/landing-tabs/devices');
    await chooseFromMenu(page, 'Bright Electric');
    const made = (await cloud.records('Residence')).filter((job) => job.name === name);
    // Matching against an array also compares its length, so a second job of the same name fails
    // here.
    expect(made).toMatchObject([{ residentialOrganizationId: 1 }]);
    return ['subpremise', 'street', 'locality', 'region', 'postcode', 'geopoint']
      .map((field) => made[0][field] ?? '')
      .join('|');
  };
  const address = page.getByLabel('Full Address');
  const save = button(page, 'Save & Complete');

  await begin('Located');
  await expectAccessible(page, 'job location');
  await button(page, 'Get My Location').click();
  await answerAlert(page, 'Is this address correct?', 'Yes');
  // Two quick taps must still make one job, which the count in the helper proves.
  await doubleTap(save);
  expect(await end('Located')).toBe('|12 Maple Street|Lehi|UT|84043|');

  await begin('Picked');
  await button(page, 'I’ll Enter The Address').click();
  await expect(save).toBeDisabled();
  // The list attribute links the field to its suggestions, so the address is filled in once there
  // is something to pick from.
  await expect(address).toHaveAttribute('list');
  await address.fill('480 Lakeview Drive, Austin, TX 78701');
  await save.click();
  expect(await end('Picked')).toBe('|480 Lakeview Drive|Austin|TX|78701|');

  await begin('Typed');
  await button(page, 'I’ll Enter The Address').click();
  await expect(address).toHaveAttribute('list');
  await address.fill('480 Lakeview Drive, Austin, TX 78701');
  // Replaces a full address that was just recognised. Street, town, state and postcode of the
  // first entry must not survive, so the expected text holds the unit and the mill with the other
  // parts empty.
  await address.fill('The old mill');
  await page.getByLabel('Unit, Ste, Apt').fill('2A');
  await save.click();
  expect(await end('Typed')).toBe('2A||The old mill|||');

  await begin('Skipped');
  // Set before the tap that sends the request. The next check finds the record in the cloud all
  // the same, so it is the answer that is held back and not the job.
  await cloud.fail({ method: 'POST', path: '/api/ResidentialAccounts', status: 'withhold' });
  await button(page, 'Skip this step for now').click();
  // Time may move on once the record exists, because the app has to find that job rather than make
  // a second.
  await expect.poll(async () => (await cloud.records('Residence')).at(-1).name).toBe('Skipped');
  // Without an answer the app looks for the job before it would make another.
  await passTime(page, 10_000, page.getByText('Residence Created!'));
  expect(await end('Skipped')).toBe('|||||');
});

test('the first device lands in the new job and earns its points', async ({ page, cloud, wizard }) => {
  await page.clock.install();
  await openDashboard(page);
  await button(page, 'Start New Job').click();
  await expect(page.getByLabel('Residence Name')).toHaveValue("Lee's Residence 1");
  for (const name of ['Continue', 'Skip this step for now', 'Yes, Add First Device']) await button(page, name).click();
  await wizard.choose('Dimmer', 'QDM02');
  await wizard.letsGo();
  await wizard.connect('1A01');
  await wizard.giveNetwork();
  await wizard.skipIcon();
  await wizard.name('First Light');
  // The suggested name was kept in this test, so the new residence can be found by it.
  const { id: residenceId } = await cloud.named('Residence', "Lee's Residence 1");
  // The switch reaches the cloud some time after the wizard's last step, so the newest record is
  // polled until it is the right one.
  await expect
    .poll(async () => (await cloud.records('IotSwitch')).at(-1))
    .toMatchObject({ residenceId, name: 'First Light' });
  // Filtering by the new residence leaves out points from other jobs, and the one-element array
  // demands a single reward of 50.
  const earned = (await cloud.records('ProRewardsTransaction')).filter((each) => each.residenceId === residenceId);
  expect(earned).toMatchObject([{ points: 50, deviceModel: 'QDM02', residentialOrganizationId: 1 }]);
});
