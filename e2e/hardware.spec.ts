/*
 * Tries out the simulated phone, Wi-Fi and devices that the local cloud provides. Requests go
 * through Capacitor's native calls in the page, by way of native() and http(), and therefore need
 * a loaded app, which openApp() gives without a sign-in. The effects are then read from the
 * hardware and cloud fixtures, often by polling, because devices and phone change their state some
 * time after the request.
 */
import { Page } from '@playwright/test';
import { makeImage } from '../local-cloud/hardware/firmware.ts';
import { demo, expect, skipWelcome, storeSignIn, test } from './support/app.ts';
import { boxed, chooseWifi, passTime, startPhoneWith } from './support/hardware.ts';

test.use({ build: 'local-phone' });

const accessPoint = 'http://10.10.0.1:13107';

/** Calls the phone's native side as a plugin would. A failure gives its text. */
const native = (page: Page, plugin: string, method: string, options: object): Promise<any> =>
  page.evaluate(
    (call) => (window as any).Capacitor.nativePromise(...call).catch((error: Error) => error.message),
    [plugin, method, options],
  );
/**
 * The result has two shapes, a response with data or, after a failure, the bare error text. That
 * is why tests match some results against a pattern and read data from others.
 */
const http = (page: Page, options: object) => native(page, 'CapacitorHttp', 'request', options);

async function openApp(page: Page): Promise<void> {
  await skipWelcome(page);
  await page.goto('/login');
  await expect(page.locator('app-login')).toBeVisible();
}

test('the hardware page shows the passwords and puts a device into set-up mode', async ({ page, hardware }) => {
  await page.goto('/hardware');
  // The name holds markup and accents on purpose: it has to appear as text, tags included, for the
  // row to be found.
  await expect(page.getByRole('row', { name: '<b>Café</b>' })).toContainText('crème brûlée ☕');
  const lamp = page.getByRole('row', { name: 'Floor Lamp' });
  await expect(lamp).toContainText('at work');
  await lamp.getByRole('button', { name: 'Hold its button' }).click();
  await expect(lamp).toContainText('in set-up mode');
  expect(await hardware.device('QD2-204-71836')).toMatchObject({ kind: 'gen2-switch', isInSetUp: true });
});

test.describe('on an access point', () => {
  test.use({ expectedErrors: /ERROR \w+/ });

  test('a phone reaches the switch alone, and the cloud gives it only for its key', async ({
    page,
    cloud,
    hardware,
  }) => {
    await openApp(page);
    await page.evaluate(() => window.dispatchEvent(new Event('simulated-wifi-settings')));
    await chooseWifi(page, 'Harlund Device 1E01');
    const status = () => http(page, { url: `${accessPoint}/status` });
    // The phone has joined the access point, but its requests do not go there until Wi-Fi use is
    // enforced on the next line.
    expect(await status()).toMatch(/^Failed to connect/);
    await native(page, 'HarlundWifiManager', 'enforceWiFiUsage', { enabled: true });
    expect((await status()).data.serialNumber).toBe(boxed.gen1Dimmer);
    // The other side of enforcing: while the phone talks to the switch, the cloud is out of reach,
    // for native requests and for fetch in the page alike.
    expect(await http(page, { url: `${cloud.address}/apiversion` })).toMatch(/^Failed to connect/);
    await expect(page.evaluate(() => fetch('/apiversion'))).rejects.toThrow('Failed to fetch');

    const data = { ssid: 'Lake Cabin', passphrase: 'loon-call-34', registerKey: 'the-right-key' };
    await http(page, { url: `${accessPoint}/wifi/join`, method: 'PUT', data });
    await expect.poll(() => hardware.device(boxed.gen1Dimmer)).toMatchObject({ iotConnectionStatus: 'Subscribed' });
    // After the join the phone has to return to the home's network by itself.
    await expect.poll(() => hardware.phone()).toMatchObject({ ssid: 'Maple Street' });
    expect(JSON.stringify(await hardware.received(boxed.gen1Dimmer))).not.toMatch(/loon-call|right-key/);

    const { id: token } = await (await page.request.post('/api/Person/login', { data: demo })).json();
    const [{ id: home }] = await cloud.records('Residence');
    const { id: deviceId } = await cloud.named('IotSwitch', 'Harlund Device 1E01');
    const claim = async (regKey: string) => {
      const options = { params: { deviceId, regKey }, headers: { authorization: token } };
      return (await page.request.post(`/api/Residences/${home}/registerDevice`, options)).json();
    };
    // Two keys that differ from the one given to the switch are refused first. They must not use
    // up the claim, which then succeeds with the right key.
    for (const key of ['', 'another-key']) expect((await claim(key)).error.message).toBe('Invalid registration key.');
    expect((await claim(data.registerKey)).messages).toMatchObject({ residenceId: home, canSetLevel: true });
  });
});

test('a first-generation switch takes the version of an image only if every byte is right', async ({
  page,
  cloud,
  hardware,
}) => {
  await openApp(page);
  const porchLight = () => cloud.named('IotSwitch', 'Porch Light');
  const { id, serial, localIP } = await porchLight();
  const image = makeImage('1.6.2', 2500);
  // Sends at most 1024 bytes from the offset. For 2500 bytes the pieces start at 0, 1024 and 2048,
  // and the last has 452 bytes, as subarray stops at the end.
  const send = (offset: number) =>
    http(page, {
      url: `http://${localIP}/wiced_ota_server/upgrade_chunk.html?offset=${offset}&filesize=2500&appindex=0`,
      method: 'POST',
      data: image.subarray(offset, offset + 1024).toString('base64'),
      dataType: 'file',
    });
  // The switch does not listen for an image until its ota flag is set.
  expect(await send(0)).toMatch(/^Failed to connect/);

  await hardware.fail({ device: serial, path: 'image', status: 'garble', afterBytes: 1500 });
  // In the first round the image is garbled after 1500 bytes, so the version stays 1.5.46 although
  // all the pieces were taken. The second round runs without the fault and ends at 1.6.2.
  for (const version of ['1.5.46', '1.6.2']) {
    // Needed in both rounds, as the flag is false again at the end of each.
    await cloud.change('IotSwitch', id, { ota: true });
    const wanted = [];
    // The answer is the offset wanted next. Starting with 1024 is out of turn and gives 0; then 0
    // gives 1024, 1024 gives 2048 and 2048 gives 2500, the full size.
    for (const offset of [1024, 0, 1024, 2048]) wanted.push((await send(offset)).data);
    expect(wanted).toEqual(['0', '1024', '2048', '2500']);
    await expect.poll(porchLight).toMatchObject({ ota: false, connected: true, version });
  }
});

test('a Wi-Fi that Android has not validated is no lost connection', async ({ page, hardware }) => {
  const lost = page.getByText('Lost Connection to the Internet');
  // The clock has to be replaced before the app loads, so that its timers follow passTime.
  await page.clock.install();
  await skipWelcome(page);
  await storeSignIn(page);
  await startPhoneWith(page, { isWifiValidated: false });
  await page.goto('/');
  await expect(page.getByText('Floor Lamp')).toBeVisible();
  await passTime(page, 35_000);
  await expect(lost).toHaveCount(0);

  // The counterpart to the check above: the same 35 seconds without any network do bring the
  // message, so its absence before was not a matter of too short a wait.
  await hardware.changePhone({ ssid: null, staysOffline: true });
  await passTime(page, 35_000);
  await expect(lost).toBeVisible();
});
