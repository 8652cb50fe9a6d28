/*
 * Takes a voice dimmer through the login with Amazon, from the device's settings through the
 * enrollment wizard to the question in Amazon's frame. startLogin has to run before answerAmazon,
 * and secretsOfLogin after both, when the values of that login can be read. The tests cover a
 * cancelled try followed by an allowed one, an Alexa outage, and a log-out without an answer. Two
 * of them also check that the login's secrets stay out of the log file.
 */
import { Page } from '@playwright/test';
import { demo, expect } from './support/app.ts';
import type { CloudControls } from './support/cloud-controls.ts';
import { test, Wizard } from './support/enrollment.ts';
import { HardwareControls, phoneState } from './support/hardware.ts';
import { expectLogFileWithout, handLink, storedToken } from './support/outside.ts';

test.use({ build: 'local-phone' });

/**
 * Expects the devices page to be open. The pattern accepts the words of the button's name in
 * either order.
 */
async function openAlexaSettings(page: Page): Promise<void> {
  await page.getByRole('button', { name: /details.*Hall Light|Hall Light.*details/i }).click();
  await page.locator('ion-modal').getByRole('button', { name: 'Settings' }).click();
  await page.getByText('Amazon Alexa Settings').click();
}

async function secretsOfLogin(page: Page, hardware: HardwareControls, serial: string): Promise<string[]> {
  const { accessToken, codeChallenge, authorizationCode } = await hardware.device(serial);
  return [await storedToken(page), accessToken, codeChallenge, authorizationCode];
}

/** From the devices tab to Amazon's question. Resolves with the id of the dimmer's hardware. */
async function startLogin(wizard: Wizard, cloud: CloudControls, hardware: HardwareControls): Promise<string> {
  // The cloud's record gives the serial, and the serial finds the simulated hardware, whose name
  // ends in the characters that the wizard shows. A name ending in 1A2B would be listed as Voice
  // Dimmer 1A2B.
  const { serial } = await cloud.named('IotSwitch', 'Hall Light');
  const { name } = await hardware.device(serial);
  await hardware.holdButton(serial);
  await wizard.openHome();
  await openAlexaSettings(wizard.page);
  await wizard.page.getByRole('button', { name: 'Login with Amazon' }).click();
  await wizard.letsGo();
  await wizard.connect(`Voice Dimmer ${name.slice(-4)}`);
  await wizard.reach('login-with-amazon');
  await wizard.tap('login-with-amazon', 'Login with Amazon');
  return serial;
}

async function answerAmazon(wizard: Wizard, answer: 'Allow' | 'Cancel'): Promise<void> {
  // Amazon's question sits in a frame inside a dialog, and the page's ordinary locators don't
  // reach into frames.
  const button = wizard.page.frameLocator('dialog iframe').getByRole('button', { name: answer });
  await wizard.waitFor(button);
  await button.click();
}

test("after a cancelled try, a voice dimmer signs in to Amazon and the skill is enabled in the account's region", async ({
  page,
  wizard,
  cloud,
  hardware,
}) => {
  // The region is set before the login, because the skill is expected to be enabled in that same
  // region, eu, further down.
  await page.request.get('/outside/alexa/account?region=eu&endpointAnswer=503');
  const serial = await startLogin(wizard, cloud, hardware);
  await answerAmazon(wizard, 'Cancel');
  await expect(wizard.step('alexa-join')).toContainText('Failed to send login token to Amazon');
  // After a cancelled login the phone must no longer keep links for Amazon. The link handed over
  // next has to turn up in the app's console as proof.
  expect((await phoneState(page)).isAmazonCapturingLinks).toBe(false);
  // Starts listening before the link is handed over, since an event that came earlier would be
  // missed.
  const heard = page.waitForEvent('console', (line) => line.text().includes('vudodezerorode://nowhere'));
  await handLink(page, 'vudodezerorode://nowhere');
  await heard;

  await wizard.tap('alexa-join', 'Retry');
  await answerAmazon(wizard, 'Allow');
  await expect(await wizard.reach('alexa-setup-complete')).toContainText('Things to try');
  expect(await (await page.request.get('/outside/alexa')).text()).toContain(
    `${demo.email} has amzn1.ask.skill.prod in eu`,
  );

  await wizard.tap('alexa-setup-complete', 'DONE');
  await wizard.finish();
  await openAlexaSettings(page);
  await expect(page.getByRole('button', { name: 'Log out of Amazon' })).toBeVisible();

  // A new login must not repeat the dimmer's network setup or its registration. Comparing the
  // filtered list with an empty one makes a failure show the unwanted requests themselves.
  expect((await hardware.received(serial)).filter(({ url }) => /wifi|Cloud/.test(url))).toEqual([]);
  expect((await cloud.writes()).filter(({ path }) => /identify|registerDevice$/.test(path))).toEqual([]);

  const secrets = await secretsOfLogin(page, hardware, serial);
  await expectLogFileWithout(page, secrets, 'POST http://localhost');
  const requests = JSON.stringify(await cloud.requests());
  expect(secrets.filter((secret) => requests.includes(secret))).toEqual([]);
});

test('with Alexa down the login still ends well', async ({ page, wizard, cloud, hardware }) => {
  // The high count keeps the outage going through repeated tries, where a single failure would let
  // the next one succeed.
  await cloud.fail({ path: '/outside/alexa', status: 503, times: 99 });
  const serial = await startLogin(wizard, cloud, hardware);
  await answerAmazon(wizard, 'Allow');
  await wizard.reach('alexa-setup-complete');
  // The two results are separate: no skill is recorded, yet the dimmer still counts as configured
  // for Amazon.
  expect(await cloud.records('AlexaSkill')).toEqual([]);
  expect(await cloud.named('IotSwitch', 'Hall Light')).toMatchObject({ configuredAmazon: true });
  await expectLogFileWithout(page, await secretsOfLogin(page, hardware, serial), 'skill enable call failed');
});

test('a log-out that the cloud has not answered does not look done', async ({ page, wizard, cloud }) => {
  const { id } = await cloud.named('IotSwitch', 'Hall Light');
  // Changed before the app opens, so that its settings offer the log-out from the start.
  await cloud.change('IotSwitch', id, { configuredAmazon: true });
  await wizard.openHome();
  await openAlexaSettings(page);
  await cloud.fail({ method: 'PUT', path: `/api/IotSwitches/${id}`, status: 'hang' });
  const logOut = page.getByRole('button', { name: 'Log out of Amazon' });
  await logOut.click();
  // While the PUT hangs, the button is disabled but stays in place. The login button may not
  // appear, as it would claim that the log-out was done.
  await expect(logOut).toBeDisabled();
  await expect(page.getByRole('button', { name: 'Login with Amazon' })).toHaveCount(0);
});
