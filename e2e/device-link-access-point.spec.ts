/*
 * Exercises the app's own device-link services inside the page, against simulated hardware, to
 * check that a phone can leave the internet for a device's access point and come back. State such
 * as the installed callbacks lives on objects in the page, and the tests reach it through the link
 * handle. Order matters: goOffline installs the connection test that startLoop's process relies
 * on, and startLoop opens the Wi-Fi settings in which chooseWifi then picks a network. Each wait
 * for the loop is started first and read later, so a test can act as the person holding the phone
 * in between.
 */
import { Page } from '@playwright/test';
import { expect, signIn, skipWelcome, test } from './support/app.ts';
import { CloudControls } from './support/cloud-controls.ts';
import { Link, linkOf, openDeveloperDashboard, openHome, sitOut } from './support/device-link.ts';
import { boxed, chooseWifi, passTime } from './support/hardware.ts';

test.use({ build: 'local-phone' });

const lampCard = (page: Page) => page.locator('app-iot-device-card', { hasText: 'Floor Lamp' });

/** Changes the lamp in the cloud until a change shows: the socket may still be opening. */
async function expectLiveUpdates(page: Page, cloud: CloudControls): Promise<void> {
  // The whole block is retried, so each try reads the lamp again and sends a new value. A single
  // change sent before the socket is open would never show, however long the wait.
  await expect(async () => {
    const lamp = await cloud.named('IotSwitch', 'Floor Lamp');
    // The result stays within 1 to 90 and always differs from the current value, so old text on
    // the card cannot pass for an update: 45 gives 46, 90 gives 1 and 100 gives 11.
    const brightness = (lamp.brightness % 90) + 1;
    await cloud.change('IotSwitch', lamp.id, { power: 'ON', brightness });
    await expect(lampCard(page)).toContainText(`On, ${brightness}%`, { timeout: 1000 });
  }).toPass();
}

/** Switches the services off, and lets the loop ask a switch's access point for its serial. */
async function goOffline(page: Page): Promise<Link> {
  const link = await linkOf(page);
  await link.evaluate(async ({ wifiDirect, httpMask, networkManager, accessPointApi, map }) => {
    await wifiDirect.disableInternetConnectionServicesAndInitialize();
    httpMask.setUseNativeMask(true, 'utf8');
    networkManager.onRequest = (request) => httpMask.request(request).pipe(map(({ data }) => data));
    // An empty serial counts as not connected. A rejected request is not caught here, so it
    // reaches the loop as a rejection and not as false.
    wifiDirect.onTestForWifiDirectConnection = async () =>
      !!(await accessPointApi.getSerialNumberWithValidityAssertion());
  });
  return link;
}

/** Opens the phone's Wi-Fi settings and starts the loop. Gives the wait for its result. */
async function startLoop(link: Link): Promise<() => Promise<boolean>> {
  const run = await link.evaluateHandle(async ({ wifiDirect }) => {
    await wifiDirect.openWifiSettingsDynamic();
    // The promise is wrapped in an object because evaluateHandle would wait for a bare one, and
    // the test must choose a network while the loop is still running.
    return { result: wifiDirect.startDirectConnectionProcess() };
  });
  return () => run.evaluate(({ result }) => result);
}

const loopOf = (link: Link) =>
  link.evaluate(({ wifiDirect: { state, showCancelOptions } }) => ({ state, showCancelOptions }));

test('the hub gives the same replies over Bluetooth and over its access point', async ({ page, hardware }) => {
  await openHome(page);
  await openDeveloperDashboard(page);
  const link = await linkOf(page);
  const panel = await link.evaluateHandle(({ LoadCenterDirectConnectionApi }) => new LoadCenterDirectConnectionApi());
  const exercise = () =>
    panel.evaluate(async (api) => ({
      panel: (await api.getPanelInfo()).id,
      update: await api.updatePanelInfo({ name: 'Cellar Panel in the Old House by the Lake' }),
      start: await api.startBreakerDiscovery(30),
      secondStart: await api.startBreakerDiscovery().catch((failure) => failure),
      breakers: await api.stopBreakerDiscovery(),
    }));

  const echo = await link.evaluate(
    async ({ find, JsonSocketTransportLayer, firstValueFrom }, { id, panel }) => {
      const job = new JsonSocketTransportLayer({ tag: 'Hub' });
      const device = await find(id);
      device.configureLoadCenterSocket();
      job.jsonSocket.bufferLayer.pipe(device.socket);
      await device.openSocketConnection();
      job.jsonSocket.maxPacketSize = device.mtu - 1;
      // Both outcomes are cut down to the body, and a failure is rejected again with it. The HTTP
      // version below does the same, which lets one expectation cover both routes.
      panel.onRequest = (request) =>
        job
          .sendRequest(() => job.http.request(request))
          .then(
            ({ body }) => body,
            ({ body }) => Promise.reject(body),
          );
      return firstValueFrom(job.jsonSocket.send({}));
    },
    { id: boxed.hub, panel },
  );
  expect(echo).toEqual({ echo: true });
  const overBluetooth = await exercise();
  expect(overBluetooth).toMatchObject({
    panel: boxed.hub,
    update: { messageType: 'ACK' },
    secondStart: { error: { code: 'BSM_DISCOVERY_IN_PROGRESS' } },
    breakers: expect.arrayContaining([expect.objectContaining({ model: 'HSBMA' })]),
  });
  // Requests without a longestWrite count as 0, since an undefined value would turn the maximum
  // into NaN. The exact match fails for packets over the limit and also for needlessly small ones.
  expect(Math.max(...(await hardware.received(boxed.hub)).map(({ longestWrite = 0 }) => longestWrite))).toBe(100);

  await link.evaluate(
    async ({ bluetooth, wifiDirect, httpMask, networkManager, firstValueFrom }, { id, panel }) => {
      // With the Bluetooth socket closed first, the second run cannot be answered over the old
      // link.
      await bluetooth.deviceCache.get(id)!.closeActiveSocketAndDisconnect();
      await wifiDirect.disableInternetConnectionServicesAndInitialize();
      httpMask.setUseNativeMask(true);
      panel.onRequest = (request) =>
        firstValueFrom(
          httpMask.request({ ...request, url: networkManager.serverConfig.getCompleteUrl(request.url) }),
        ).then(
          ({ body }) => body,
          ({ body }) => Promise.reject(body),
        );
      await wifiDirect.openWifiSettingsDynamic();
    },
    { id: boxed.hub, panel },
  );
  await chooseWifi(page, boxed.hub);
  // The record of the Bluetooth run has to go before the second run, or the check on "via" below
  // would find more than http.
  await hardware.forget(boxed.hub);
  // The reply to the update is compared by its messageType alone, while the other replies must be
  // equal in full.
  expect(await exercise()).toEqual({ ...overBluetooth, update: expect.objectContaining({ messageType: 'ACK' }) });
  expect(new Set((await hardware.received(boxed.hub)).map(({ via }) => via))).toEqual(new Set(['http']));
});

test("the phone goes to a switch's access point and comes back to live updates", async ({
  page,
  cloud,
  hardware,
  browser,
  baseURL,
}) => {
  await openHome(page);
  await expectLiveUpdates(page, cloud);
  await openDeveloperDashboard(page); // as a wizard does, it covers the devices tab, which loads anew at each resume
  const link = await goOffline(page);
  const result = await startLoop(link);
  expect(await loopOf(link)).toMatchObject({ state: 'ACTIVE' });
  await chooseWifi(page, 'Harlund Device 1E01');
  expect(await result()).toBe(true);
  expect(await hardware.phone()).toMatchObject({ ssid: 'Harlund Device 1E01', isWifiEnforced: true });

  const attempts: string[] = [];
  // Listens only from here on, once the phone has joined the access point. It notes attempts in
  // the page as well, because a request that fails on the way would not show among those the cloud
  // received.
  page.on('request', (request) => /api|socket|no-route/.test(request.url()) && attempts.push(request.url()));
  await cloud.forget();
  await passTime(page, 15_000);
  expect([...attempts, ...(await cloud.requests())]).toEqual([]);
  await expect(page.locator('app-connection-down-modal')).toHaveCount(0);

  // A second browser switches the lamp off while the phone is away. The phone has no live update
  // for this, so the "Off" on its card at the end proves that it loaded the state anew.
  const other = await browser.newPage({ baseURL });
  await skipWelcome(other);
  await signIn(other);
  await lampCard(other).locator('[aria-pressed]').click();
  await expect.poll(async () => (await cloud.named('IotSwitch', 'Floor Lamp')).power).toBe('OFF');
  await other.close();

  const timeoutOf = () => link.evaluate(({ nativeHttp }) => nativeHttp.getRequestTimeout());
  // Read before connectSecure and compared after the return, so a timeout changed for the access
  // point must have been put back.
  const usualTimeout = await timeoutOf();
  await link.evaluate(async ({ accessPointApi }) => {
    const home = (await accessPointApi.getFilteredScanResults()).find(({ ssid }) => ssid === 'Maple Street')!;
    await accessPointApi.connectSecure(Object.assign(home, { password: 'maple-syrup-12' }), 'k3y-of-this-switch');
  });
  await sitOut(
    page,
    link.evaluate(({ wifiDirect }) => wifiDirect.waitForOnlineState()),
  );
  expect(await hardware.phone()).toMatchObject({ ssid: 'Maple Street', isWifiEnforced: false });
  expect(await timeoutOf()).toBe(usualTimeout);
  await expect.poll(() => hardware.device(boxed.gen1Dimmer)).toMatchObject({ iotConnectionStatus: 'Subscribed' });
  await page.goBack();
  await expect(lampCard(page)).toContainText('Off');
  await expectLiveUpdates(page, cloud);
});

test('Android finds, joins and leaves an access point without the settings', async ({ page, hardware }) => {
  const ssid = 'Harlund Device 1E02';
  await openHome(page);
  const link = await goOffline(page);
  // The serial is read between connect and disconnect, as only then does the answer come from the
  // joined access point.
  const seen = await link.evaluate(async ({ wifiControl, accessPointApi }, ssid) => {
    const isOn = await wifiControl.isWifiEnabled();
    const isFound = (await wifiControl.scan()).some((network) => network.ssid === ssid);
    await wifiControl.connect(ssid);
    const joined = { ssid: await wifiControl.getConnectedSSID(), serial: await accessPointApi.getSerialNumber() };
    await wifiControl.disconnect(ssid);
    return { isOn, isFound, ...joined };
  }, ssid);
  expect(seen).toEqual({ isOn: true, isFound: true, ssid, serial: boxed.gen1Switch });
  await expect.poll(() => hardware.phone()).toMatchObject({ ssid: 'Maple Street' });
});

test('a person who never joins gets the cancel options and then an error; a cancelled wait does nothing more', async ({
  page,
}) => {
  await openHome(page);
  const link = await goOffline(page);
  const tests = await link.evaluateHandle(({ wifiDirect }) => {
    // Wraps the test that goOffline installed, so it must run after it. Each call is noted before
    // it is passed on, with the options flag as it stood at that moment.
    const testConnection = wifiDirect.onTestForWifiDirectConnection;
    const tests: { time: number; showsOptions: boolean }[] = [];
    wifiDirect.onTestForWifiDirectConnection = () => {
      tests.push({ time: Date.now(), showsOptions: wifiDirect.showCancelOptions });
      return testConnection();
    };
    // The handle refers to the live array, so each jsonValue call gives the tests noted up to
    // then.
    return tests;
  });

  const cancelled = await startLoop(link);
  await link.evaluate(({ wifiDirect }) => wifiDirect.resetAndCancelProcess());
  expect(await cancelled()).toBe(false);
  await chooseWifi(page, 'Back to the app');
  // Lets any timer left over from the cancelled process fire. The list of tests must still be
  // empty afterwards.
  await page.clock.runFor(90_000);
  expect(await loopOf(link)).toEqual({ state: 'IDLE', showCancelOptions: false });
  expect(await tests.jsonValue()).toEqual([]);

  const result = await startLoop(link);
  await chooseWifi(page, 'Back to the app');
  expect(await sitOut(page, result())).toBe(false);
  expect(await loopOf(link)).toEqual({ state: 'ERROR', showCancelOptions: false });
  const all = await tests.jsonValue();
  // Times count from the first test: one at 5,000 ms and one at 25,000 ms give 20,000. The last
  // test without the options and the first with them must lie on either side of about 20 s.
  const since = (shown: boolean) =>
    all.filter((each) => each.showsOptions === shown).map(({ time }) => time - all[0].time);
  expect(all).toHaveLength(30);
  expect(since(false).at(-1)).toBeLessThan(20_100);
  expect(since(true)[0]).toBeGreaterThan(19_900);
});

test('a phone that stays offline has its radio restarted, and switching back restores live updates', async ({
  page,
  cloud,
  hardware,
}) => {
  await openHome(page);
  const link = await goOffline(page);
  await hardware.changePhone({ ssid: null, staysOffline: true });
  const wait = link.evaluate(async ({ wifiDirect, outcomeOf }) => {
    // Bound to its object, because the wrapper calls it as a plain function and it would otherwise
    // lose "this".
    const check = wifiDirect.checkOnlineStateWithRecovery.bind(wifiDirect);
    let checks = 0;
    wifiDirect.checkOnlineStateWithRecovery = (index, max) => (checks++, check(index, max));
    return { ...(await outcomeOf(wifiDirect.waitForOnlineState())), checks };
  });
  expect(await sitOut(page, wait)).toMatchObject({ failure: expect.anything(), checks: 10 });
  // After the failed wait the radio must be on again, not left off by the last of the three
  // restarts.
  expect(await hardware.phone()).toMatchObject({ radioRestarts: 3, isWifiOn: true, isWifiEnforced: true });

  await hardware.changePhone({ ssid: 'Maple Street', staysOffline: false });
  await link.evaluate(({ wifiDirect }) => wifiDirect.enableInternetConnectionServicesAndReset());
  await expectLiveUpdates(page, cloud);
});
