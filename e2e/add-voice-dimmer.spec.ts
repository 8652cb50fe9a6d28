/*
 * Takes a voice dimmer through its set-up to the Amazon login and tries the ways that login can
 * go: cancelled then allowed, skipped while still open, and begun with the device out of reach.
 * `goToAmazon` covers the stretch from the network step to the login offer, so each test connects
 * the device first. The outcome is read from the screen, and where it matters also from what the
 * device received and whether the phone still captures links.
 */
import { Page } from '@playwright/test';
import { expectAccessible } from './support/accessibility.ts';
import { expect } from './support/app.ts';
import { test, Wizard } from './support/enrollment.ts';
import { boxed, passTime, phoneState } from './support/hardware.ts';

test.use({ build: 'local-phone' });
test.beforeEach(({ wizard }) => wizard.openHome());

const answerAmazon = (page: Page, name: string) =>
  page.frameLocator('dialog iframe').getByRole('button', { name }).click();

/**
 * Expects a connected device with the wizard at its network step. The name given here returns in
 * the spoken example and in the cloud record.
 */
async function goToAmazon(wizard: Wizard): Promise<void> {
  await wizard.giveNetwork();
  await wizard.name('Study Light');
  await wizard.skipRoom();
  await wizard.at('login-with-amazon');
}

test('a voice dimmer signs in to Amazon at the second try', async ({ page, wizard, cloud, hardware }) => {
  await wizard.start('Voice Dimmer');
  await wizard.connect('Voice Dimmer 1D01');
  const networks = await wizard.at('select-wifi-network');
  // Waits for a network to be listed, since the count of zero images below would also hold for an
  // empty list.
  await expect(networks.getByRole('checkbox').first()).toBeVisible();
  await expect(networks.locator('ion-item img')).toHaveCount(0);
  await goToAmazon(wizard);
  await expectAccessible(page, 'offer');
  await wizard.tap('login-with-amazon', 'Login with Amazon');
  await answerAmazon(page, 'Cancel');
  // An array makes the check cover number and order of the buttons.
  await expect(wizard.step('alexa-join').locator('ion-button')).toHaveText(['Retry', 'Skip this step for now']);
  expect(await phoneState(page)).toMatchObject({ isAmazonCapturingLinks: false });
  await expectAccessible(page, 'failure');

  await wizard.tap('alexa-join', 'Retry');
  await answerAmazon(page, 'Allow');
  await expect(await wizard.reach('alexa-setup-complete')).toContainText('Alexa, turn Study Light on.');
  await expectAccessible(page, 'things to try');
  await wizard.tap('alexa-setup-complete', 'DONE');
  await wizard.finish();
  expect(await cloud.named('IotSwitch', 'Study Light')).toMatchObject({ configuredAmazon: true });
  const finishes = (await hardware.received(boxed.voiceDimmer)).filter(({ url }) => url === 'configurationFinished');
  // The login ran twice, yet the device may be told only once that its configuration is finished.
  expect(finishes).toHaveLength(1);
});

test('old firmware takes no open network, and a login that was skipped moves nothing when it ends', async ({
  page,
  wizard,
  hardware,
}) => {
  // Set before the wizard starts, so the version is in place when the device is connected.
  await hardware.change(boxed.voiceDimmer, { version: '1.0.1.72' });
  await wizard.start('Voice Dimmer');
  await wizard.connect('1D01');
  await wizard.pick('select-wifi-network', 'Guest');
  // 'Guest' still leads to the password step, and with nothing typed there is no going on; the
  // test returns to choose another network.
  await expect((await wizard.at('enter-wifi-password')).getByRole('button', { name: 'Next' })).toBeDisabled();
  await wizard.tap('enter-wifi-password', 'Back');
  await goToAmazon(wizard);

  await wizard.tap('login-with-amazon', 'Login with Amazon');
  await expect(page.locator('dialog iframe')).toBeVisible();
  // Amazon's page lies over the app, so the button below is told its tap directly.
  const skip = wizard.step('alexa-join').locator('ion-button', { hasText: 'Skip this step for now' });
  // The button is absent when the login opens and comes only after a wait.
  await expect(skip).toHaveCount(0);
  await wizard.waitFor(skip);
  await skip.dispatchEvent('click');
  await wizard.at('setup-complete');
  await answerAmazon(page, 'Allow');
  // Allowing comes after the skip, so ten seconds pass to let a late answer act; the step must
  // stay, and no token may reach the device.
  await passTime(page, 10_000);
  await wizard.at('setup-complete');
  expect((await hardware.received(boxed.voiceDimmer)).map(({ url }) => url)).not.toContain('amazon/token');
  expect(await phoneState(page)).toMatchObject({ isAmazonCapturingLinks: false });
});

test('a voice dimmer that has left is not tried again', async ({ wizard, hardware }) => {
  await wizard.start('Voice Dimmer');
  await wizard.connect('1D01');
  await goToAmazon(wizard);
  // Out of range only now, so the earlier steps succeed and the login is the first to miss the
  // device.
  await hardware.change(boxed.voiceDimmer, { isInRange: false });
  await wizard.tap('login-with-amazon', 'Login with Amazon');
  const login = wizard.step('alexa-join');
  await wizard.waitFor(login.getByText('Your Voice Dimmer stopped answering.'));
  // Here 'Retry' is missing, unlike after a cancelled login, where both buttons are offered.
  await expect(login.locator('ion-button')).toHaveText(['Skip this step for now']);
});
