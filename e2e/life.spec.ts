/*
 * Follows one new person through the phone build, from sign-up to a lock that switches on the
 * light. A single page lives through all steps, so the steps can't be reordered or run alone: the
 * dimmer's on or off state, the Welcome activity and the home's setup all carry over. Screens are
 * awaited with reach before they are used, and expectDimmer compares the card with the cloud's
 * record. Before a change that comes back from the cloud, untilListening makes sure that the tab
 * will hear of it.
 */
import type { Page } from '@playwright/test';
import { device } from './both-builds.ts';
import { expect } from './support/app.ts';
import { answerAlert } from './support/dialogs.ts';
import { test } from './support/enrollment.ts';
import { boxed } from './support/hardware.ts';
import { tabOpenedBy } from './support/outside.ts';
import { arriveAt, expectAtRest } from './support/pages.ts';
import { tap, tick } from './support/wizard.ts';

test.use({ build: 'local-phone' });

/** The page or tab of this selector, once it is the one on screen. */
async function reach(page: Page, selector: string) {
  // Ionic keeps covered pages in the document and marks them with these classes. Without the
  // exclusion, the selector could also match a page beneath the current one.
  const view = page.locator(`${selector}.ion-page:not(.ion-page-hidden, .ion-page-invisible)`);
  await expect(view).toBeVisible();
  // A visible page may still be sliding in, so the test waits for it to rest before anything on it
  // is tapped.
  await expectAtRest(page);
  return view;
}

async function openTab(page: Page, name: 'devices' | 'activities' | 'schedules') {
  await page.locator(`ion-tab-button#tab-button-${name}`).click();
  return reach(page, `app-landing-tab-${name}`);
}

// No stored sign-in, no typed address, no seeded record: each step works on what the one before has left in the app.
test('a new person makes a home, adds a dimmer and automates it', async ({ page, wizard, cloud, browser, baseURL }) => {
  // A locator is looked up at each use, so it can be made here, long before the dimmer exists.
  const card = device(page, 'Chandelier');
  async function expectDimmer(status: string): Promise<void> {
    await expect(card).toContainText(status);
    // Both 'On, 100%' and 'On, 99%' stand for power ON, so the level is checked on the card alone.
    // The serial ties the record to the boxed dimmer and not just to its name.
    const power = status === 'Off' ? 'OFF' : 'ON';
    // Polled because the card and the cloud needn't change at the same moment.
    await expect.poll(() => cloud.named('IotSwitch', 'Chandelier')).toMatchObject({ serial: boxed.dimmer, power });
  }
  /** What the cloud does to the dimmer reaches the card only while the tab listens. */
  async function untilListening(): Promise<void> {
    const { id } = await cloud.named('IotSwitch', 'Chandelier');
    await cloud.untilSubscribed(`IotSwitch/${id}`);
  }
  async function switchOff(): Promise<void> {
    // The tap toggles, so the dimmer must be on when this is called. Each step that calls it
    // follows one that ended with the light on.
    await card.locator('.label').click();
    await expectDimmer('Off');
  }

  await test.step('welcome, sign-up and verification', async () => {
    // Installed before the first load, so the app's timers and dates use the controlled clock from
    // the start.
    await page.clock.install();
    await page.goto('/');
    await tap(page.locator('ion-modal', { hasText: 'The Power of Voice' }), 'Skip');
    await expect(page.locator('ion-modal')).toHaveCount(0);
    await tap(page.locator('app-login'), 'Sign Up');
    const form = await reach(page, 'app-sign-up');
    await form.getByLabel('First Name').fill('Kim');
    await form.getByLabel('Last Name').fill('Alder');
    await form.getByLabel('Email Address').fill('kim@harlund.test');
    await form.getByLabel('Password', { exact: true }).fill('Abcdefg1!');
    await form.getByLabel('Re-enter Password').fill('Abcdefg1!');
    await tick(form, 'I accept the');
    await tap(form, 'Sign Up');
    const verification = await reach(page, 'app-verify-email');
    // Stays disabled until the address is verified, so the tap on Continue at the end of this step
    // also shows that the opened link counted.
    await expect(verification.getByRole('button', { name: 'Continue' })).toBeDisabled();

    // A context of its own shares no cookies or storage with the app, as if the mail were read on
    // another device. It gets baseURL so that the relative address of the inbox resolves.
    const inbox = await (await browser.newContext({ baseURL })).newPage();
    await inbox.goto('/outside/mail');
    const mail = inbox.getByRole('article').filter({ hasText: 'kim@harlund.test' });
    const link = await tabOpenedBy(inbox, () => mail.getByRole('link').click());
    await expect(link.getByRole('heading', { name: 'Registration Successful!' })).toBeVisible();
    await inbox.context().close();
    await tap(verification, 'Continue');
  });

  await test.step('a first home', async () => {
    const name = await reach(page, 'app-residence-name');
    await name.getByLabel('Residence Name').fill('Alder House');
    await tap(name, 'Continue');
    await tap(await reach(page, 'app-residence-location-services'), 'Skip this step for now');
    await tap(await reach(page, 'app-all-done'), 'Yes, Add My First Device');
  });

  await test.step('a dimmer in a room', async () => {
    await wizard.choose('Dimmer', 'QDM02');
    await wizard.letsGo();
    await wizard.connect('1A01');
    await wizard.giveNetwork();
    await wizard.skipIcon();
    await wizard.name('Chandelier');
    await (await wizard.at('select-device-room')).getByRole('radio', { name: 'Living Room' }).click();
    await wizard.tap('select-device-room', 'Add to Room');
    await wizard.reach('setup-complete');
    await wizard.tap('setup-complete', 'Finish');
    await tap(page.getByRole('dialog', { name: 'Tour of the tabs' }), 'Close');
    // Looks for the dimmer's card inside the room's card, which proves that the room chosen in the
    // wizard was kept.
    await expect(page.locator('app-iot-room-card', { hasText: 'Living Room' }).locator(card)).toBeVisible();
    await card.locator('.label').click();
    await expectDimmer('On, 100%');
  });

  await test.step('a scene', async () => {
    await tap(await reach(page, 'app-landing-tab-devices'), 'Living Room');
    // The scene takes the room as it is now. The dimmer was left on at 100%, so running Bright
    // later must bring back that level.
    await tap(await reach(page, 'app-room-details'), 'Save Settings as Room Scene');
    const icons = await reach(page, 'app-setup-wizard-select-scene-icon');
    await tap(icons, 'Tv');
    await tap(icons, 'Next');
    const name = await reach(page, 'app-setup-wizard-enter-scene-name');
    await name.getByLabel('Scene Name').fill('Bright');
    await tap(name, 'Finish');
    await arriveAt(page, '**/landing-tabs/devices');
    // Switched off first, so that the light coming on can be due only to the scene.
    await switchOff();
    await untilListening();
    await tap(page.locator('app-landing-tab-devices'), 'Run Bright');
    await expectDimmer('On, 100%');
  });

  await test.step('an activity', async () => {
    await (await openTab(page, 'activities')).getByRole('button', { name: 'Create an Activity' }).last().click();
    const devices = await reach(page, 'app-setup-wizard-select-device-actions');
    await tick(devices, 'Chandelier');
    // One step down from 100% gives 99%. That differs from the scene's level and from a plain tap,
    // so a later 'On, 99%' shows that the activity ran.
    await devices.getByRole('slider').press('ArrowLeft');
    await expect(devices).toContainText('99%');
    await tap(devices, 'Next');
    const icons = await reach(page, 'app-setup-wizard-select-activity-icon');
    await tap(icons, 'Movie');
    await tap(icons, 'Next');
    const name = await reach(page, 'app-setup-wizard-enter-activity-name');
    await name.getByLabel('Activity Name').fill('Welcome');
    await tap(name, 'Save & Complete');
    await expect(page.getByRole('button', { name: 'Run Welcome' })).toBeVisible();
  });

  await test.step('a schedule', async () => {
    await tap(await openTab(page, 'schedules'), 'Add a Schedule');
    const devices = await reach(page, 'app-add-devices');
    await tick(devices, 'Chandelier');
    await tap(devices, 'Next');
    const times = await reach(page, 'app-set-times');
    await tap(times, 'M');
    await tap(times, 'NEXT');
    const name = await reach(page, 'app-set-name');
    await name.getByLabel('Schedule Name').fill('Mondays');
    await tap(name, 'Finish');
    // The row sums up the choices: M for the one day tapped, and one device.
    await expect(page.locator('app-landing-tab-schedules .row', { hasText: 'Mondays' })).toContainText('M | 1 Device');
    await expect(page.locator('ion-alert')).toHaveCount(0);
  });

  await test.step('coming home runs the activity', async () => {
    const status = (name: string) => page.locator('app-home-away ion-segment-button', { hasText: name });
    await openTab(page, 'devices');
    await switchOff();
    // Nothing is set up yet, so this tap brings up the setup alert. The same tap after the setup
    // changes the home's status.
    await status('Away').click();
    await answerAlert(page, 'Setup Home & Away', 'Ok');
    await tap(await reach(page, 'app-home-away-settings'), 'Setup Home & Away');
    const atHome = await reach(page, 'app-setup-wizard-select-home-activity');
    await atHome.getByRole('radio', { name: 'Welcome' }).click();
    await tap(atHome, 'Next');
    // Finished without a choice, so only coming home has an activity.
    await tap(await reach(page, 'app-setup-wizard-select-away-activity'), 'Finish');
    const settings = await reach(page, 'app-home-away-settings');
    await expect(settings).toContainText('Welcome');
    await tap(settings, 'Back');
    await arriveAt(page, '**/landing-tabs/devices');
    await status('Away').click();
    // The home must be away in the cloud before Home is tapped, or the tap would not be an
    // arrival.
    await expect.poll(() => cloud.named('Residence', 'Alder House')).toMatchObject({ status: 'AWAY' });
    await untilListening();
    await status('Home').click();
    await expectDimmer('On, 99%');
  });

  await test.step('a lock runs the activity', async () => {
    // The previous step ended at 99%, so the light goes off again to make the lock's effect
    // visible.
    await switchOff();
    await page.getByRole('button', { name: 'Menu' }).click();
    await page.locator('ion-menu').getByText('Integrations').click();
    const august = (await reach(page, 'app-connections')).getByRole('region', { name: 'August', exact: true });
    // This tab is kept: it first picks the lock account and later plays the lock itself.
    const outside = await tabOpenedBy(page, () => tap(august, 'Integrate'));
    await tap(outside.locator('body'), 'Account with one lock');
    // The choice was made in the other tab, yet it is the app's page that moves on to the
    // dashboard.
    const dashboard = await reach(page, 'app-august-dashboard');
    await dashboard.getByRole('radio', { name: 'Welcome' }).click();
    // Anchored at both ends and blind to case, so it fits a button named Submit or SUBMIT but no
    // longer name.
    await tap(dashboard, /^submit$/i);
    await arriveAt(page, '**/connections');
    await tap(await reach(page, 'app-connections'), 'Back');
    await arriveAt(page, '**/landing-tabs/devices');
    await outside.goto('/outside/locks');
    // The card must be listening again after the visit to other pages, because the unlock happens
    // outside the app and reaches it through the cloud.
    await untilListening();
    await tap(outside.locator('body'), 'Auto-unlock');
    await expectDimmer('On, 99%');
  });
});
