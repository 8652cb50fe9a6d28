/*
 * Runs the published phone build in Chromium as if it were installed on a phone. A local TLS
 * server stands in front of the test cloud, and the browser's host rules send both the app's
 * address and the cloud's name to it. The startApp fixture builds this once per test and hands out
 * a function that opens a page with a simulated native side. Page errors are gathered during the
 * test and judged after the browser has closed. Other helpers find scripts by their content, to
 * delay them or to see whether they were fetched.
 */
import { once } from 'node:events';
import { readdirSync, readFileSync } from 'node:fs';
import { AddressInfo, connect } from 'node:net';
import { Transform } from 'node:stream';
import { createServer } from 'node:tls';
import { Page } from '@playwright/test';
import forge from 'node-forge';
import { findChromium } from '../tools/chromium.mjs';
import { expect, submitLogin, test as base, userAgents } from './support/app.ts';
import { Wizard } from './support/enrollment.ts';
import { installedPlugins, nativeBridge, PhonePlatform, playNativeSide } from './support/native-bridge.ts';
import { PanelSetup } from './support/panel-setup.ts';

/**
 * Subject and issuer are the same and the certificate is signed with its own key, so no authority
 * vouches for it. The browser accepts it because it is started with certificate errors ignored.
 */
function selfSigned(): { key: string; cert: string } {
  const { pki } = forge;
  const keys = pki.rsa.generateKeyPair(2048);
  const certificate = Object.assign(pki.createCertificate(), { publicKey: keys.publicKey, serialNumber: '01' });
  certificate.setSubject([{ name: 'commonName', value: 'localhost' }]);
  certificate.setIssuer(certificate.subject.attributes);
  certificate.sign(keys.privateKey, forge.md.sha256.create());
  return { key: pki.privateKeyToPem(keys.privateKey), cert: pki.certificateToPem(certificate) };
}

/** The app at https://localhost and the cloud under its real name, as on a phone. Both lead to the local cloud. */
const test = base.extend<{
  startApp: (platform: PhonePlatform, prepare?: (page: Page) => Promise<void>) => Promise<Page>;
}>({
  startApp: async ({ playwright, cloud }, use) => {
    const front = createServer(selfSigned(), (outer) => {
      // TLS ends at the outer socket, and the inner connection carries plain text to the port
      // taken from the cloud's address.
      const inner = connect(Number(new URL(cloud.address).port), '127.0.0.1');
      // The local cloud answers to no other name than this computer's.
      const rename = new Transform({
        // Latin-1 turns each byte into one character and back, so binary content passes unharmed.
        // A line such as "Host: cloud.harlund.example" leaves as "Host: localhost", and its
        // carriage return stays because the dot does not match it.
        transform: (bytes: Buffer, _, done) =>
          done(null, Buffer.from(bytes.toString('latin1').replaceAll(/^(host: ).+$/gim, '$1localhost'), 'latin1')),
      });
      // A socket error without a listener would end the whole test process. Here an error on one
      // side closes the other instead.
      outer.on('error', () => inner.destroy()).pipe(rename);
      rename.pipe(inner);
      inner.on('error', () => outer.destroy()).pipe(outer);
    }).listen(0, '127.0.0.1');
    // Port 0 lets the system choose a free port, which is known once the server is listening.
    await once(front, 'listening');
    const target = `127.0.0.1:${(front.address() as AddressInfo).port}`;
    // The last rule makes every other host name fail to resolve, so a request to the real internet
    // gets no address.
    const hosts = `--host-resolver-rules=MAP localhost ${target}, MAP cloud.harlund.example ${target}, MAP * ~NOTFOUND`;
    const browser = await playwright.chromium.launch({
      executablePath: findChromium(),
      args: ['--no-sandbox', '--no-proxy-server', '--ignore-certificate-errors', hosts],
    });
    const errors: unknown[] = [];
    // Each call opens a page with its own browser context, while the browser, the server and the
    // list of errors are shared by the calls of one test.
    await use(async (platform, prepare) => {
      const page = await browser.newPage({ userAgent: userAgents[platform], isMobile: true, hasTouch: true });
      page.on('pageerror', (error) => errors.push(error));
      page.on('console', (message) => /FATAL|not implemented/.test(message.text()) && errors.push(message.text()));
      await page.addInitScript(playNativeSide, { platform, headers: installedPlugins() });
      await page.addInitScript({ path: nativeBridge[platform] });
      // Runs before the first navigation, so routes that a test sets here catch even the earliest
      // requests.
      await prepare?.(page);
      await page.goto('https://localhost/');
      await expect(page).toHaveURL('https://localhost/login');
      return page;
    });
    await browser.close();
    front.close();
    // Comes last so that errors raised at any time in the test count, even when its own checks
    // passed.
    expect(errors).toEqual([]);
  },
});

test.use({ build: 'phone' });

/**
 * Looks inside the built files, since their names say nothing dependable about their content. A
 * text that occurs in several scripts returns them all.
 */
const scriptsWith = (text: string) =>
  readdirSync('dist/phone').filter((name) => name.endsWith('.js') && readFileSync(`dist/phone/${name}`).includes(text));

/** The script with this text arrives when it is told to. */
function heldBack(text: string) {
  // The promise runs its callback at once, so the function is assigned before it is returned.
  let deliver!: () => void;
  const delivery = new Promise<void>((resolve) => (deliver = resolve));
  // Requests for the script wait on one shared promise. After delivery, later requests pass
  // without delay.
  const hold = (page: Page) =>
    page.route(`**/${scriptsWith(text)[0]}`, (route) => delivery.then(() => route.continue()));
  return { hold, deliver };
}

/**
 * The code is sent as a string because tellApp is a global of the page, and JSON turns both
 * arguments into valid literals.
 */
const tellApp = (page: Page, event: string, data: object) =>
  page.evaluate(`tellApp(${JSON.stringify(event)}, ${JSON.stringify(data)})`);

test('the published Android app signs in, is live, offers the fingerprint, asks before it exits and follows a link', async ({
  startApp,
  cloud,
}) => {
  // A slow phone: what asks for the sensor comes after the tap on "Login", and the cipher, which it needs to store that
  // the offer was made, after the person's answer.
  const [sensor, cipher] = [heldBack('"BiometricAuthNative",{'), heldBack('RSAES-PKCS1-V1_5')];
  const page = await startApp('android', async (page) => {
    await sensor.hold(page);
    await cipher.hold(page);
  });
  const offer = page.locator('app-easy-login-info-note');
  await submitLogin(page);
  sensor.deliver();
  await expect(offer).toContainText(/fingerprint/i);
  await offer.getByRole('button').last().click();
  await expect(offer).toHaveCount(0);
  cipher.deliver();

  const lamp = await cloud.named('IotSwitch', 'Reading Light');
  const card = page.locator('app-iot-device-card', { hasText: lamp.name });
  await expect(card).toContainText('Off');
  // A change made before the app has subscribed might be missed, and the card would then stay at
  // "Off".
  await cloud.untilSubscribed(`IotSwitch/${lamp.id}`);
  await cloud.change('IotSwitch', lamp.id, { power: 'ON' });
  await expect(card).toContainText('On');

  await expect(page.locator('ion-loading')).toHaveCount(0);
  await page.evaluate(`Capacitor.triggerEvent('backbutton', 'document')`);
  const question = page.getByRole('alertdialog', { name: 'Exit My Harlund 3.0?' });
  await question.getByRole('button').first().click();
  await expect(question).toHaveCount(0);

  await tellApp(page, 'appUrlOpen', { url: 'https://cloud.harlund.example/reset?access_token=s3cr3t' });
  await expect(page.locator('app-reset-password')).toBeVisible();
});

test('the published app looks for devices and panels without fetching their mocks', async ({ startApp }) => {
  // A logger's name is all that minifying leaves of a class.
  const holding = (name: string) => scriptsWith(`"${name}"`);
  // Exactly two files must turn up. If the mocks were absent from the build, finding none of them
  // fetched would prove nothing.
  const mocks = ['MockVantraSmartBleServerService', 'MockLoadCenterBleServerService'].flatMap(holding);
  expect(mocks).toHaveLength(2);

  const page = await startApp('android');
  // The browser stops recording resources when its buffer is full, which could hide a mock that is
  // fetched late.
  await page.evaluate(() => performance.setResourceTimingBufferSize(10_000));
  await submitLogin(page);
  await page.locator('app-easy-login-info-note').getByRole('button').last().click();
  const wizard = new Wizard(page);
  await wizard.start('Dimmer', 'QDM02');
  await wizard.leave('select-wifi-device');
  const panel = new PanelSetup(page);
  await panel.startNewPanel();
  await panel.tap('preflight-setup', 'Continue');
  await panel.at('open-wifi-settings');

  const fetched = await page.evaluate(() => performance.getEntriesByType('resource').map(({ name }) => name));
  const among = (files: string[]) => files.filter((file) => fetched.includes(`https://localhost/${file}`));
  // The real driver serves as the counter-check: it is found by the same method, so an empty
  // result for the mocks is not due to a wrong address or an incomplete record.
  expect(among(holding('BleCentralDriver'))).toHaveLength(1);
  expect(among(mocks)).toEqual([]);
});

test('the published iPhone app offers Face ID, and no HomeKit mode while its plugin is missing', async ({
  startApp,
}) => {
  const login = (await startApp('ios')).locator('app-login');
  await expect(login).toContainText('Face ID');
  // An unrendered login page would lack this word as well, which is why Face ID is awaited first.
  await expect(login).not.toContainText('HomeKit');
});
