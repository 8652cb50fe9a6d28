/*
 * Covers two things that depend on the phone around the app: finding a home's address by location,
 * and catching up after a return from the background. The phone's state is simulated in a page
 * global that the test changes midway, as a person would in the settings. The second test cuts the
 * cloud off just as the app resumes, to show that it recovers once the line is back.
 */
import { tellApp } from './both-builds.ts';
import { addPerson, expect, signIn, skipWelcome, storeSignIn, test } from './support/app.ts';
import { answerAlert } from './support/dialogs.ts';
import { doubleTap } from './support/double-tap.ts';
import { arriveAt } from './support/pages.ts';

test.use({ build: 'local-phone', geolocation: { latitude: 40.39, longitude: -111.85 }, permissions: ['geolocation'] });

test('the phone tells where a home is, once the person lets it', async ({ page }) => {
  await storeSignIn(page);
  await page.addInitScript(() => {
    window.simulatedPhone = { isLocationOn: false };
  });
  await page.goto('/');
  await page.getByRole('dialog', { name: 'Tour' }).getByRole('button', { name: 'Close' }).click();
  await page.locator('app-landing-tab-devices ion-title button').click();
  await doubleTap(page.getByRole('button', { name: 'Lake Cabin, Residence Settings' }));
  await page.getByText('Location & Time Zone').click();
  const locate = page.getByRole('button', { name: 'Get My Location', exact: true });

  await locate.click();
  await answerAlert(page, 'we require the location service on your mobile device to be enabled', 'Settings');
  // Comparing the whole list also shows that the settings were opened just once.
  await expect.poll(() => page.evaluate(() => window.simulatedPhone!.shown)).toEqual(['settings location']);

  // The object is extended and not replaced, so whatever the simulation has recorded in it stays.
  // With permission still to be asked for, the app has to explain its use of location first.
  await page.evaluate(() => Object.assign(window.simulatedPhone!, { isLocationOn: true, location: 'prompt' }));
  await locate.click();
  await answerAlert(page, 'My Harlund uses location data in the background', 'Continue');
  await answerAlert(page, 'Is this address correct?', 'Yes');
  await expect(page.getByLabel('Full Address')).toHaveValue('12 Maple Street Lehi, UT 84043');
});

test.describe('an invitation that is accepted in the browser', () => {
  // The failed requests and the broken socket are caused by the test itself, so they must not fail
  // it.
  test.use({ expectedErrors: /Failed to load resource|WebSocket/ });

  test('brings its home when the person returns to the app, and the line after them', async ({ page, cloud }) => {
    await skipWelcome(page);
    // The guest has no home yet and therefore starts in the wizard that creates one.
    await signIn(page, await addPerson(cloud, 'guest@harlund.test'), '/residence-setup-wizard/residence-name');
    // The person added last is the guest, whose id the permission needs.
    const { id: personId } = (await cloud.records('Person')).at(-1);
    await cloud.change('ResidentialPermission', 900, { personId, residenceId: 1, access: 'admin', status: 'active' });
    await tellApp(page, 'pause');
    await cloud.reachable(false);
    await tellApp(page, 400, 'resume');
    await page.waitForTimeout(1200); // the gap in the line
    // While the line is down the app must stay where it is, without an error page or a premature
    // move.
    await expect(page.getByRole('heading', { name: 'Create Your Residence' })).toBeVisible();
    await cloud.reachable(true);
    // No tap leads here: the app has to notice by itself that the guest now has a home.
    await arriveAt(page, '**/landing-tabs/devices');
    await expect(page.locator('app-landing-tab-devices ion-title')).toContainText('Maple Street');
  });
});
