/*
 * Drives the app's Bluetooth link against simulated devices, from the scan through connecting and
 * encrypting to joining a network and transferring firmware. The tests call the app's services in
 * the page through a link handle, and compare the outcome with what the device received or the
 * cloud recorded. Where a fault is injected, it is set just before the call it should hit, and a
 * later ordinary request often shows whether the link or the next device still works. Long waits
 * pass on the page's fake clock, so limits of a minute or more cost little real time.
 */
import { Page } from '@playwright/test';
import { hashOf, makeImage, signatureOf } from '../local-cloud/hardware/firmware.ts';
import { expectAccessible } from './support/accessibility.ts';
import { expect, signIn, skipWelcome, test } from './support/app.ts';
import { Link, linkOf, openDeveloperDashboard, openHome, sitOut } from './support/device-link.ts';
import { boxed, steerPhone } from './support/hardware.ts';
import { consoleOf } from './support/pages.ts';
import { phoneLog } from './support/phone-files.ts';

test.use({ build: 'local-phone' });

async function startLink(page: Page): Promise<Link> {
  await openHome(page);
  return linkOf(page);
}

/**
 * The id is passed as an argument because the function runs in the page and cannot see variables
 * of the test. The session is encrypted only after the link is open.
 */
const openEncrypted = (link: Link, id: string) =>
  link.evaluate(({ open, api }, id) => open(id).then(() => api.encryptSession()), id);
/**
 * Rejects when the request fails, so it suits steps where the status must arrive. Its neighbour
 * tryStatus gives the failure back as a value instead.
 */
const statusOf = (link: Link) => link.evaluate(({ api }) => api.getStatus());
const tryStatus = (link: Link) => link.evaluate(({ api, outcomeOf }) => outcomeOf(api.getStatus()));

test('in a desktop browser the BLE Device List shows each advertising device once, also in a crowd', async ({
  browser,
  baseURL,
  hardware,
}) => {
  // Overrides the phone settings of the test run, so the app sees a desktop browser without touch.
  const context = await browser.newContext({ baseURL, userAgent: undefined, isMobile: false, hasTouch: false });
  const page = await context.newPage();
  await skipWelcome(page);
  // This page is opened by hand, so it needs a fake clock of its own before endScan can jump
  // ahead.
  await page.clock.install();
  await signIn(page);
  await openDeveloperDashboard(page);
  await page.getByRole('button', { name: 'BLE Device List' }).click();
  const scan = page.getByRole('button', { name: 'Scan' });
  const rows = page.locator('app-debug-ble-device-list ion-item');
  const endScan = async () => {
    // Seeing the button disabled first proves that a scan is under way. Without that, the later
    // check for an enabled button could pass before the scan had begun.
    await expect(scan).toBeDisabled();
    await page.clock.fastForward(30_000);
    await expect(scan).toBeEnabled();
  };
  // The expected rows come from the hardware's own state, taken before the lamp enters set-up
  // mode. That is why the lamp is added as 1 in the second count.
  const advertising = (await hardware.state()).devices.filter(
    ({ isInSetUp, kind }) => isInSetUp && !/gen1|homekit/.test(kind),
  );

  await scan.click();
  await expect(rows).toHaveCount(advertising.length);
  await expect(rows.filter({ hasText: boxed.dimmer })).toContainText('HARDS-Dimmer 1A01');
  await endScan();
  await expectAccessible(page, 'the BLE Device List');

  const byHand = await context.newPage();
  await byHand.goto('/hardware');
  await byHand.getByRole('row', { name: 'Floor Lamp' }).getByRole('button', { name: 'Hold its button' }).click();
  await expect(byHand.getByRole('row', { name: 'Floor Lamp' })).toContainText('in set-up mode');
  await byHand.close();
  // Runs from 1000 to 1149, which makes 150 strangers. With 8 devices advertising at first, the
  // second scan would have to show 8 + 1 + 150 = 159 rows.
  for (let number = 1000; number < 1150; number++) {
    await hardware.add({ id: `gadget-${number}`, kind: 'stranger', model: 'X', version: '1.0.0' });
  }
  await scan.click();
  await expect(rows).toHaveCount(advertising.length + 1 + 150);
  await endScan();

  const link = await linkOf(page);
  // The result of connect is dropped, so that evaluate has nothing to serialise on its way out of
  // the page.
  await link.evaluate(({ connect }, id) => connect(id).then(() => undefined), boxed.dimmer);
  expect(await statusOf(link)).toMatchObject({ serialNumber: boxed.dimmer });
  await context.close();
});

test('a refused scan says why at once, a later one works, and two callers share one', async ({ page, hardware }) => {
  const link = await startLink(page);
  const tryTwoScans = () =>
    link.evaluate(async ({ bluetooth, outcomeOf }) => {
      // Both scans start before either has settled, so the second caller arrives during the first
      // one's attempt and must get the same reason. The scanning flag is read afterwards: left
      // true, it would show a scan that never began.
      const outcomes = await Promise.all([1, 2].map(() => outcomeOf(bluetooth.startCustomScan())));
      return [...outcomes.map(({ failure }) => failure), bluetooth.driver.scanning];
    });

  await steerPhone(page, { bluetooth: 'denied' });
  expect(await tryTwoScans()).toEqual(['LOCATION_NOT_PERMITTED', 'LOCATION_NOT_PERMITTED', false]);
  await steerPhone(page, { bluetooth: 'granted', isBluetoothOn: false });
  expect(await tryTwoScans()).toEqual(['INTERNAL_ERROR', 'INTERNAL_ERROR', false]);

  await steerPhone(page, { isBluetoothOn: true });
  const callers = await link.evaluateHandle(({ bluetooth }) =>
    Promise.all(
      [600_000, 900_000].map(async (timeoutMs) => {
        const caller = { ids: [] as string[], hasEnded: false };
        (await bluetooth.startCustomScan(timeoutMs)).subscribe({
          next: ({ id }) => caller.ids.push(id),
          complete: () => (caller.hasEnded = true),
        });
        return caller;
      }),
    ),
  );
  const both = (hasEnded: boolean) => Array(2).fill({ ids: expect.arrayContaining([boxed.dimmer]), hasEnded });
  await expect.poll(() => callers.jsonValue()).toEqual(both(false));
  await page.clock.fastForward(600_000);
  await expect.poll(() => callers.jsonValue()).toEqual(both(true));
  await expect.poll(async () => (await hardware.phone()).isScanning).toBe(false);
});

// The number is the exact size of the largest write that the dimmer must have received from that
// phone.
for (const [phone, longestWrite] of [
  ['android', 150],
  ['ios', 20],
] as const) {
  test.describe(`on ${phone}`, () => {
    test.use({ phone });

    test('a dimmer gets its network and key encrypted, is claimed with that key, and switches', async ({
      page,
      cloud,
      hardware,
    }) => {
      // The name holds markup characters and the password letters of several bytes, so a length
      // counted in characters or a wrong encoding on the way would keep the dimmer from joining.
      const join = { ssid: '<b>Café</b>', password: 'crème brûlée ☕', key: 'q7zkx2vw9jpm4hyd' };
      const lines = consoleOf(page);
      const token = await openHome(page);
      const link = await linkOf(page);

      await openEncrypted(link, boxed.dimmer);
      expect(await statusOf(link)).toMatchObject({ serialNumber: boxed.dimmer, linkStatus: 'Disconnected' });
      await link.evaluate(async ({ api }, { ssid, password, key }) => {
        const { id } = (await api.getNetworks(false)).networks!.find((network) => network.ssid === ssid)!;
        await api.setWifiCredentials(id!, ssid, password, 'psk', undefined, key);
      }, join);
      await expect.poll(() => statusOf(link)).toMatchObject({ ssid: join.ssid, iotConnectionStatus: 'Subscribed' });

      const received = await hardware.received(boxed.dimmer);
      // Only the two requests that set up the encryption may arrive in plain, in this order. A
      // network name, password or key sent too early would add a third entry.
      expect(received.filter(({ isEncrypted }) => !isEncrypted).map(({ url }) => url)).toEqual([
        'certificate',
        'encryptionKey',
      ]);
      expect(Math.max(...received.map((request) => request.longestWrite!))).toBe(longestWrite);

      const dimmer = await cloud.named('IotSwitch', 'HARDS-Dimmer 1A01');
      const { residenceId } = await cloud.named('IotSwitch', 'Floor Lamp');
      const claim = async (regKey: string) => {
        const options = { params: { deviceId: dimmer.id, regKey }, headers: { authorization: token.id } };
        return (await page.request.post(`/api/Residences/${residenceId}/registerDevice`, options)).json();
      };
      // The wrong key is tried while the dimmer is still unclaimed, so the refusal is due to the
      // key and not to an earlier claim.
      expect(await claim('another-key')).toEqual({ error: { message: 'Invalid registration key.' } });
      expect(await claim(join.key)).toMatchObject({ messages: { residenceId } });

      // Waits until the log has an entry from this session, because the search below would also
      // pass on an empty log.
      await expect.poll(() => phoneLog(page)).toContain('encryption key set');
      const log = [...lines, await phoneLog(page)].join('\n');
      // The password is searched word by word and the key in halves of 8 characters, so a value
      // that the log splits between them is still found.
      const pieces = ['crème', 'brûlée', '☕', ...join.key.match(/.{8}/g)!];
      // Each piece is looked for as text and as the hex of its UTF-8 bytes: "crème" is also sought
      // as 6372c3a86d65. The filter keeps the forms that were found, so a failure names them.
      const forms = pieces.flatMap((piece) => [piece, Buffer.from(piece.padEnd(4, '"')).toString('hex')]);
      expect(forms.filter((form) => log.includes(form))).toEqual([]);

      await page.reload();
      await page.locator('app-iot-device-card', { hasText: dimmer.name }).locator('[aria-pressed]').click();
      await expect.poll(async () => (await cloud.named('IotSwitch', dimmer.name)).power).not.toBe(dimmer.power);
    });
  });
}

test('a device that says no leaves the link usable', async ({ page, cloud, hardware }) => {
  const link = await startLink(page);
  const device = boxed.dimmer;
  const lastReceived = async () => (await hardware.received(device)).at(-1);
  await openEncrypted(link, device);

  await test.step('a refused key leaves it in plain', async () => {
    await hardware.fail({ device, path: 'encryptionKey', status: 500 });
    expect(await link.evaluate(({ api, outcomeOf }) => outcomeOf(api.encryptSession()))).toMatchObject({
      failure: 500,
    });
    await statusOf(link);
    // The app may switch to encryption only once the device has accepted the key. Switching
    // earlier would leave the two sides unable to read each other.
    expect(await lastReceived()).toMatchObject({ url: 'status', isEncrypted: false });
    await link.evaluate(({ api }) => api.encryptSession());
  });

  await hardware.set({ speed: 1 });
  const joins = await link.evaluate(async ({ api, outcomeOf }) => {
    const join = () => outcomeOf(api.setWifiCredentials(0, 'Maple Street', 'not-the-password'));
    // Both joins run in one call, the second right after the first is accepted, so it arrives
    // while the device is still busy and gets 425.
    return [await join(), await join()];
  });
  expect(joins.map(({ failure }) => failure)).toEqual([undefined, 425]);

  // An unreadable reply and a missing one must end alike, in a timeout. The next status has to
  // succeed and arrive encrypted, so the session survives both without a new key.
  for (const status of ['garble', 'hang'] as const) {
    await hardware.fail({ device, path: 'status', status });
    expect(await sitOut(page, tryStatus(link)), status).toMatchObject({ failure: 'TimeoutError' });
    expect(await statusOf(link)).toMatchObject({ serialNumber: device });
    expect(await lastReceived()).toMatchObject({ url: 'status', isEncrypted: true });
  }

  // The device takes a join again once it has given up on the last one.
  await expect
    .poll(() => link.evaluate(({ api, outcomeOf }) => outcomeOf(api.setWifiCredentials(0, 'Maple Street', 'nor-this'))))
    .not.toHaveProperty('failure');
  expect(await statusOf(link)).toMatchObject({ linkStatus: 'Disconnected' });
  expect(await cloud.records('IotSwitch')).not.toContainEqual(expect.objectContaining({ serial: device }));
});

test('half a reply from a broken link does not spoil the next device', async ({ page, hardware }) => {
  const link = await startLink(page);
  await openEncrypted(link, boxed.dimmer);
  // The link breaks after 60 bytes, which leaves an unfinished reply on the app's side. If those
  // bytes were kept, the first reply of the plug would be appended to them and could not be
  // parsed.
  await hardware.fail({ device: boxed.dimmer, path: 'status', status: 'drop', afterBytes: 60 });
  expect(await sitOut(page, tryStatus(link))).toHaveProperty('failure');
  const state = await link.evaluate(({ bluetooth }, id) => {
    const { socket, connected } = bluetooth.deviceCache.get(id)!;
    return { isOpen: socket.isOpen(), connected };
  }, boxed.dimmer);
  expect(state).toEqual({ isOpen: false, connected: false });

  await link.evaluate(({ open }, id) => open(id).then(() => undefined), boxed.plug);
  expect(await statusOf(link)).toMatchObject({ serialNumber: boxed.plug });
});

test("a connect that hangs fails after 10 s, a hub's after 70 s, and a disconnect does not wait for it", async ({
  page,
  hardware,
}) => {
  const link = await startLink(page);
  async function startHangingConnect(id: string) {
    // The device is found before the fault is set, so the hang affects only the connect. This also
    // puts it in the device cache, where the disconnect below looks it up.
    await link.evaluate(({ find }, id) => find(id).then(() => undefined), id);
    await hardware.fail({ device: id, path: 'connect', status: 'hang' });
    const attempt = await link.evaluateHandle(
      ({ connect, outcomeOf }, id) => ({ outcome: outcomeOf(connect(id)) }),
      id,
    );
    return () => attempt.evaluate(({ outcome }) => outcome);
  }

  for (const [id, limit] of [
    [boxed.dimmer, 10_000],
    [boxed.hub, 70_000],
  ] as const) {
    const outcome = await startHangingConnect(id);
    // Stops 5 s short of the limit, then lets sitOut cover the rest. For the dimmer the failure
    // must come between 9 and 19 s, for the hub between 69 and 133 s.
    await page.clock.runFor(limit - 5000);
    const { failure, ms } = await sitOut(page, outcome());
    expect(failure).toBeDefined();
    expect(ms).toBeGreaterThan(limit - 1000);
    expect(ms).toBeLessThan(limit * 1.9);
  }

  const outcome = await startHangingConnect(boxed.hub);
  // Disconnects while the connect is still pending. The attempt must end because of that, well
  // before the hub's own limit of 70 s.
  await link.evaluate(({ bluetooth }, id) => bluetooth.deviceCache.get(id)!.disconnect(), boxed.hub);
  const { failure, ms } = await outcome();
  expect(failure).toContain('Disconnected');
  expect(ms).toBeLessThan(30_000);
});

test('a dimmer pulls an image over the link and starts it, but not one with a changed byte', async ({
  page,
  cloud,
  hardware,
}) => {
  const { serial: id, version: oldVersion } = await cloud.named('IotSwitch', 'Floor Lamp');
  // Set-up mode makes the lamp advertise, without which the phone could not open a link to it.
  await hardware.holdButton(id);
  const link = await startLink(page);
  const image = makeImage('9.8.7', 10_000);
  const manifest = { version: '9.8.7', hash: hashOf(image), size: image.length };
  const signature = signatureOf(image).toString('base64');

  /** Plays the app's side of a transfer, and gives the status that the device reports at its end. */
  const transfer = (bytes: number[]) =>
    link.evaluate(
      ({ api, bluetooth, DeviceOtaJsonApi }, { id, manifest, signature, bytes }) =>
        new Promise((resolve, reject) => {
          const ota = new DeviceOtaJsonApi(api);
          const device = bluetooth.deviceCache.get(id)!;
          // The roles are reversed here: the device asks and the app answers. A signature request
          // gets the signature, a transfer status ends the transfer, and a request for a block is
          // acknowledged first and then served with data frames.
          async function answer(request: any): Promise<void> {
            const reply = (body: object) =>
              ota.jsonSocket.jsonLayer.transmit(DeviceOtaJsonApi.generateOkResponse(request, body));
            if (request.url === DeviceOtaJsonApi.routeSignature()) return reply({ signature });
            await reply(request.body);
            if (request.url === DeviceOtaJsonApi.routeTransferStatus()) {
              serving.unsubscribe();
              return resolve(request.body.status);
            }
            const end = request.body.offset + request.body.length;
            // Each frame gives 4 bytes to the offset, so mtu - 4 remain for the image. With an mtu
            // of 104, a request for 250 bytes at 1000 gives frames at 1000, 1100 and 1200, the
            // last with 50 bytes.
            for (let offset = request.body.offset; offset < end; offset += device.mtu - 4) {
              const frame = Uint8Array.from([
                0,
                0,
                0,
                0,
                ...bytes.slice(offset, Math.min(offset + device.mtu - 4, end)),
              ]);
              // The offset is written big-endian, the default of DataView: 1000 becomes 00 00 03
              // e8.
              new DataView(frame.buffer).setUint32(0, offset);
              await device.writeOtaData(frame.buffer);
            }
          }
          // Records with a code are replies to the app's own requests and are skipped. The
          // subscription must exist before setManifest, which sets off the device's first request.
          const serving = ota.jsonSocket.jsonLayer.getResponseStream().subscribe((record: any) => {
            if (!record.code) answer(record).catch(reject);
          });
          ota.setManifest(manifest).catch(reject);
        }),
      { id, manifest, signature, bytes },
    );
  const apply = () =>
    link.evaluate(({ api, DeviceOtaJsonApi, outcomeOf }) =>
      outcomeOf(new DeviceOtaJsonApi(api).setStatus('APPLYING' as never)),
    );

  await link.evaluate(({ open }, id) => open(id).then(() => undefined), id);
  // Flips the lowest bit of byte 5000. The size still fits the manifest, so only the hash or the
  // signature can give the change away.
  expect(await transfer([...image].map((byte, index) => (index === 5000 ? byte ^ 1 : byte)))).toBe('ERROR');
  expect(await apply()).toMatchObject({ failure: 412 });
  expect(await statusOf(link)).toMatchObject({ version: oldVersion });

  expect(await transfer([...image])).toBe('DOWNLOADED');
  expect(await apply()).toMatchObject({ value: { status: 'APPLYING' } });
  await expect.poll(() => cloud.named('IotSwitch', 'Floor Lamp')).toMatchObject({ version: '9.8.7', connected: true });
  // The old socket is closed and a new one opened, so the version is read over a fresh connection
  // to the restarted lamp.
  await link.evaluate(async ({ bluetooth, open }, id) => {
    await bluetooth.deviceCache.get(id)!.closeActiveSocketAndDisconnect();
    await open(id);
  }, id);
  expect(await statusOf(link)).toMatchObject({ version: '9.8.7' });
});
