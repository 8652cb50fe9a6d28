/*
 * Sets up devices that are found over Bluetooth, from the search to the finished card, and then
 * the ways in which this can fail. The page is driven through `wizard`; `hardware` makes simulated
 * devices vanish, drop replies or answer with errors, and `cloud` does the same for the server.
 * The tests then compare three views of one set-up: what the page shows, which requests the device
 * received, and which records the cloud holds. Failures are arranged before the step that runs
 * into them, so the order of these calls matters.
 */
import { device, openHome } from './both-builds.ts';
import { expectAccessible } from './support/accessibility.ts';
import { expect } from './support/app.ts';
import { openAlert } from './support/dialogs.ts';
import { test, wifiPasswords, Wizard } from './support/enrollment.ts';
import { boxed, HardwareControls, passTime, steerPhone } from './support/hardware.ts';

test.use({ build: 'local-phone' });
test.beforeEach(({ wizard }) => wizard.openHome());

/**
 * Gives the routes in the order in which `received` lists them. Comparing the whole array
 * therefore checks the sequence as well, and that nothing else was sent.
 */
const routesSent = async (hardware: HardwareControls, id: string) =>
  (await hardware.received(id)).map(({ url }) => url);

/**
 * Runs inside the page and looks for the key by its ending, whatever stands before it. The result
 * is undefined when nothing is kept for this network, which the test of the refused device relies
 * on.
 */
const storedPassword = ({ page }: Wizard) =>
  page.evaluate(() => Object.entries(localStorage).find(([key]) => key.endsWith('CREDENTIALS$Maple Street'))?.[1]);

test('a dimmer is found, gets its network, an icon, a name and a room, and obeys its card', async ({
  page,
  wizard,
  cloud,
  hardware,
  browser,
}) => {
  await wizard.start('Dimmer', 'QDM02');
  const devices = await wizard.at('select-wifi-device');
  await expect(devices.getByRole('checkbox')).toHaveCount(3);
  // Sorted, because the order in which devices are found is not what is tested.
  const names = (await devices.locator('ion-checkbox').allInnerTexts()).sort();
  expect(names).toEqual(['HARDS-Dimmer 1A01', 'HARDS-Plug 1A03', 'HARDS-Switch 1A02']);
  // The search goes on while devices are already listed, and none is ticked yet, so Next stays
  // disabled.
  await expect(devices.getByRole('progressbar')).toBeVisible();
  await expect(devices.getByRole('button', { name: 'Next' })).toBeDisabled();
  await expectAccessible(page, 'devices');
  await wizard.connect('1A01');

  const networks = await wizard.at('select-wifi-network');
  await wizard.waitFor(networks.getByRole('button', { name: "I don't see my Wi-Fi network" }));
  // One name contains tags and must appear as plain text. Given an array, `toHaveText` also checks
  // the number and the order of the rows.
  const rows = ['Maple Street', 'No Uplink', '<b>Café</b>', 'Guest', 'Lake Cabin'];
  await expect(networks.locator('ion-checkbox')).toHaveText(rows);
  await expect(networks.locator('ion-item img')).toHaveCount(rows.length);
  await expectAccessible(page, 'networks');
  await wizard.pick('select-wifi-network', 'Café');

  const form = await wizard.at('enter-wifi-password');
  // Two characters are too few for a password, so the step can't be left yet.
  await form.getByLabel('Password', { exact: true }).fill('cr');
  await expect(form.getByRole('button', { name: 'Next' })).toBeDisabled();
  // Accents and a symbol make characters and bytes differ: these 14 characters take 19 bytes in
  // UTF-8.
  await form.getByLabel('Password', { exact: true }).fill('crème brûlée ☕');
  await expectAccessible(page, 'password');
  await wizard.tap('enter-wifi-password', 'Next');

  await (await wizard.reach('select-device-icon')).getByLabel('Chandelier').click();
  await wizard.tap('select-device-icon', 'Save');
  // The label of the chosen icon is proposed as the name.
  await expect((await wizard.at('enter-device-name')).getByRole('textbox')).toHaveValue('Chandelier');
  await wizard.tap('enter-device-name', 'Next');
  await wizard.tap('select-device-room', 'Create a Room');
  await (await openAlert(page, 'Create a Room')).getByRole('textbox').fill('Library');
  await wizard.answer('Create a Room', 'Create Room');
  await expect(wizard.step('select-device-room').getByRole('radio', { name: 'Library' })).toBeChecked();
  await wizard.tap('select-device-room', 'Add to Room');
  await wizard.finish();

  // Takes the page as a parameter, so that the same card can be looked up in the second browser
  // page below.
  const card = (shown = page) =>
    shown.locator('app-iot-room-card', { hasText: 'Library' }).locator(device(shown, 'Chandelier'));
  await card().locator('.label').click();
  await expect.poll(() => cloud.named('IotSwitch', 'Chandelier')).toMatchObject({ serial: boxed.dimmer, power: 'ON' });
  // A page made by the browser gets a context of its own and shares no storage with the first. The
  // card can appear there only if the cloud has the device and its room. It is closed by hand, as
  // the `page` fixture doesn't own it.
  const second = await browser.newPage();
  await openHome(second);
  await expect(card(second)).toBeVisible();
  await second.close();

  const claim = (await cloud.writes()).find(({ path }) => path.endsWith('/registerDevice'))!;
  expect(claim.query['regKey']).toHaveLength(12);
  // The device must hold the same key that the cloud got with the claim, and must have been let go
  // at the end.
  expect(await hardware.device(boxed.dimmer)).toMatchObject({
    ssid: '<b>Café</b>',
    registerKey: claim.query['regKey'],
    environment: 'prod',
    isConfigurationFinished: true,
    isLinked: false,
  });
  // Only the two requests that set up the encryption may be readable. Anything later in the clear,
  // such as the join with its password, would lengthen this list and fail.
  const inTheClear = (await hardware.received(boxed.dimmer)).filter(({ isEncrypted }) => !isEncrypted);
  expect(inTheClear.map(({ url }) => url)).toEqual(['certificate', 'encryptionKey']);
});

test('a remembered password fills the next set-up, until its box is unticked', async ({ page, wizard, hardware }) => {
  // Locators are resolved anew at each use, so these serve all three set-ups below, even after the
  // reload.
  const form = wizard.step('enter-wifi-password');
  const [password, remember] = [form.getByLabel('Password', { exact: true }), form.getByRole('checkbox')];
  await wizard.start('Dimmer', 'QDM02');
  await wizard.connect('1A01');
  await wizard.pick('select-wifi-network', 'Maple Street');
  await expect(remember).not.toBeChecked();
  await password.fill(wifiPasswords['Maple Street']);
  await remember.click();
  await wizard.tap('enter-wifi-password', 'Next');
  await wizard.skipIcon();
  await wizard.name('Porch');
  await wizard.skipRoom();
  await wizard.tap('setup-complete', 'Add another product');
  // Something must be kept, at least 16 characters long, but the password must not be readable in
  // it.
  expect(await storedPassword(wizard)).toMatch(/.{16}/);
  expect(await storedPassword(wizard)).not.toContain('maple');

  // A device may go on advertising for a while.
  await expect.poll(() => hardware.device(boxed.dimmer)).toMatchObject({ isLinked: false, isInSetUp: false });
  // The dimmer is put into set-up once more, right after it was set up. Three devices were listed
  // at first; the list below must still come to two, without the dimmer.
  await hardware.holdButton(boxed.dimmer);
  await wizard.choose('Switch', 'QSW02');
  await wizard.letsGo();
  const devices = await wizard.at('select-wifi-device');
  await expect(devices.getByRole('checkbox', { name: '1A02' })).toBeVisible();
  // Gives a late entry time to show up. Counting at once could pass before the dimmer had a chance
  // to appear.
  await passTime(page, 3000);
  await expect(devices.getByRole('checkbox')).toHaveCount(2);
  await wizard.connect('1A02');
  await wizard.pick('select-wifi-network', 'Maple Street');
  await expect(password).toHaveValue(wifiPasswords['Maple Street']);
  await expect(remember).toBeChecked();
  // The filled-in password still serves this join, but unticking the box must remove what was
  // kept.
  await remember.click();
  await wizard.tap('enter-wifi-password', 'Next');
  await wizard.reach('select-device-icon');
  // The device must be asked for its networks once, with a fresh scan, and by no other scanning
  // route.
  const scans = (await hardware.received(boxed.oldSwitch)).filter(({ url }) => /networks|Scan/.test(url));
  expect(scans).toMatchObject([{ url: 'networks', body: { cachedScanResults: false } }]);

  // The reload clears what the app holds in memory, so the empty field at the end shows that
  // nothing was left in storage.
  await page.reload();
  await wizard.atHome();
  await wizard.start('Plugin', 'QPM02');
  await wizard.connect('1A03');
  await wizard.tap('select-wifi-network-skip-check', 'Change Wi-Fi Network');
  await wizard.pick('select-wifi-network', 'Maple Street');
  await wizard.at('enter-wifi-password');
  await expect(password).toHaveValue('');
});

test('a plug that is online keeps its network, and coming back to the join repeats nothing', async ({
  page,
  wizard,
  hardware,
}) => {
  await wizard.start('Plugin', 'QPM02');
  await wizard.connect('1A03');
  await expect(await wizard.at('select-wifi-network-skip-check')).toContainText('Maple Street');
  await expectAccessible(page, 'present network');
  await wizard.tap('select-wifi-network-skip-check', 'Looks Good!');
  await wizard.reach('select-device-icon');
  // Going back to a join that has succeeded must offer Next and start nothing again. The filter
  // would catch a second cloud set-up as well as a `wifi/join`, which a plug that keeps its
  // network must not get.
  await page.goBack();
  await wizard.tap('network-join', 'Next');
  await wizard.at('select-device-icon');
  const writes = (await routesSent(hardware, boxed.plug)).filter((url) => /join|Cloud/.test(url));
  expect(writes).toEqual(['harlundCloudSetup']);
});

test('a meter ends after its name and belongs to the home', async ({ page, wizard, cloud, hardware }) => {
  await wizard.start('Load Center (HSMMA)');
  await wizard.connect('1C01');
  await wizard.giveNetwork();
  // For a meter neither an icon nor a room is asked for, so the name leads straight to the end.
  await wizard.name('Barn Meter');
  await wizard.finish();
  await expect(device(page, 'Barn Meter')).toBeVisible();
  expect(await cloud.named('IotMma', 'Barn Meter')).toMatchObject({ serial: boxed.meter });
  // A meter isn't sent this route, but the link to it must be released all the same.
  expect(await routesSent(hardware, boxed.meter)).not.toContain('configurationFinished');
  await expect.poll(() => hardware.device(boxed.meter)).toMatchObject({ isLinked: false });
});

test.describe('what goes wrong', () => {
  test.use({ expectedErrors: /404|AlertDialogManagerService/ });

  test('Bluetooth is off, then no device is near, then the key exchange fails', async ({ page, wizard, hardware }) => {
    const near = [boxed.dimmer, boxed.oldSwitch, boxed.plug];
    // With every device out of range, the search has to end in its message that nothing was found.
    for (const id of near) await hardware.change(id, { isInRange: false });
    await steerPhone(page, { isBluetoothOn: false, answer: 'denied' });
    await wizard.start('Plugin', 'QPM02');
    await wizard.answer('Bluetooth Disabled', /OK/i);
    await steerPhone(page, { isBluetoothOn: true });
    await wizard.letsGo();

    const devices = await wizard.at('select-wifi-device');
    await wizard.waitFor(devices.getByText('No Devices Found'));
    await expectAccessible(page, 'no devices');
    await wizard.tap('select-wifi-device', 'Troubleshooting');
    await expect(await wizard.at('preflight-help')).toContainText(/LED indicator/i);
    await hardware.change(boxed.dimmer, { isInRange: true });
    // The certificate is still delivered and the next request fails. The exchange must stop there:
    // the routes checked below end with `encryptionKey`.
    await hardware.fail({ device: boxed.dimmer, path: 'encryptionKey', status: 500 });
    await wizard.tap('preflight-help', 'Back');

    await wizard.connect('1A01');
    await wizard.answer('Failed to Communicate', /OK/i);
    expect(await routesSent(hardware, boxed.dimmer)).toEqual(['certificate', 'encryptionKey']);
    await expect.poll(() => hardware.device(boxed.dimmer)).toMatchObject({ isLinked: false });
    // After the failure the link is released but the tick stays, so Next can try the same device
    // again.
    await expect(devices.getByRole('checkbox')).toBeChecked();
    // Bluetooth goes off while the list is open. Next has to notice this as well, not just the
    // start of the set-up.
    await steerPhone(page, { isBluetoothOn: false });
    await wizard.tap('select-wifi-device', 'Next');
    await wizard.answer('Bluetooth Disabled', /OK/i);
    await steerPhone(page, { isBluetoothOn: true });

    // Another device takes the first place.
    await hardware.change(boxed.dimmer, { isInRange: false });
    await hardware.change(boxed.plug, { isInRange: true });
    await wizard.tap('select-wifi-device', 'I don’t see my device. Scan again.');
    // The tick belonged to the dimmer. It must not pass to the plug that now stands in its place.
    await expect(devices.getByRole('checkbox', { name: '1A03' })).not.toBeChecked();
    await expect(devices.getByRole('button', { name: 'Next' })).toBeDisabled();
  });

  test('a wrong password, a look at the support, and the right one', async ({ page, wizard, hardware }) => {
    // An empty list means that the device hears no network. Setting null further down withdraws
    // this, and `Maple Street` is found again.
    await hardware.change(boxed.dimmer, { networks: [] });
    await wizard.start('Dimmer', 'QDM02');
    await wizard.connect('1A01');
    await wizard.waitFor(page.getByText("We couldn't find any Wi-Fi networks."));
    await expectAccessible(page, 'no networks');
    await hardware.change(boxed.dimmer, { networks: null });
    await wizard.tap('select-wifi-network', 'Scan Again');
    await wizard.giveNetwork('Maple Street', 'wrong-password');

    const join = await wizard.at('network-join');
    // While the join is running there is nothing to press, so it can't be started twice or left
    // halfway.
    await expect(join.getByRole('button')).toHaveCount(0);
    await expectAccessible(page, 'join');
    await wizard.waitFor(join.getByText('Double check your Wi-Fi network name and password'));
    await expectAccessible(page, 'failed join');
    await wizard.tap('network-join', 'Contact Support');
    await page.locator('app-support-contact-us').getByRole('button', { name: 'Back' }).click();
    // The error must still be there after the visit to the support page, or the user would lose
    // the way to try again.
    await expect(await wizard.at('network-join')).toContainText('Error: WIFI_JOIN');
    await wizard.tap('network-join', 'Try Again');
    await wizard.pick('select-wifi-network', 'Maple Street');
    const password = (await wizard.at('enter-wifi-password')).getByLabel('Password', { exact: true });
    await expect(password).toHaveValue('');
    await password.fill(wifiPasswords['Maple Street']);
    await wizard.tap('enter-wifi-password', 'Next');
    await wizard.reach('select-device-icon');
    // One join with the wrong password and one with the right one. The detour to the support must
    // not have sent another.
    expect((await routesSent(hardware, boxed.dimmer)).filter((url) => url === 'wifi/join')).toHaveLength(2);
  });

  test('a device that leaves while it lists its networks is looked for again', async ({ page, wizard, hardware }) => {
    await hardware.fail({ device: boxed.dimmer, path: 'networks', status: 'drop' });
    await wizard.start('Dimmer', 'QDM02');
    await wizard.connect('1A01');
    await wizard.waitFor(page.getByText("We couldn't get the list of Wi-Fi networks"));
    // The link broke with the dropped reply, so scanning again leads back to the search for
    // devices, and the device has to be connected anew.
    await wizard.tap('select-wifi-network', 'Scan Again');
    await wizard.connect('1A01');
    await wizard.pick('select-wifi-network', 'Maple Street');
  });

  test('a network without internet is named as the reason', async ({ wizard }) => {
    await wizard.start('Dimmer', 'QDM02');
    await wizard.connect('1A01');
    await wizard.giveNetwork('No Uplink', 'no-internet-56');
    await wizard.waitFor(wizard.step('network-join').getByText("couldn't reach the internet from there"));
  });

  test('after a refused "Looks Good!" the device gets the network that is typed', async ({ wizard, hardware }) => {
    // The step must show the `joinError` from the body of the reply, although the status is a
    // plain 500.
    await hardware.fail({
      device: boxed.plug,
      path: 'harlundCloudSetup',
      status: 500,
      body: { joinError: 'NO_CLOUD' },
    });
    await wizard.start('Plugin', 'QPM02');
    await wizard.connect('1A03');
    await wizard.tap('select-wifi-network-skip-check', 'Looks Good!');
    await expect(await wizard.at('network-join')).toContainText('Error: NO_CLOUD');
    await wizard.tap('network-join', 'Try Again');
    // Back leads step by step to the beginning, and not to and fro.
    await wizard.tap('select-wifi-network', 'Back');
    await wizard.tap('select-wifi-device', 'Back');
    await wizard.letsGo();
    // Connecting again asks about the present network once more. This time it is declined, and the
    // typed network must replace the one the plug had.
    await wizard.connect('1A03');
    await wizard.tap('select-wifi-network-skip-check', 'Change Wi-Fi Network');
    await wizard.giveNetwork('Lake Cabin');
    await wizard.reach('select-device-icon');
    expect(await hardware.device(boxed.plug)).toMatchObject({ ssid: 'Lake Cabin' });
  });

  test('a link that breaks in the join is no failure, unless the cloud never hears of the device', async ({
    wizard,
    hardware,
  }) => {
    // Both joins lose their reply. With the wrong password the cloud never hears of the device,
    // and the step reports a failure after a wait. With the right one the device turns up there,
    // and the wizard goes on.
    await hardware.fail({ device: boxed.dimmer, path: 'wifi/join', status: 'drop', times: 2 });
    await wizard.start('Dimmer', 'QDM02');
    await wizard.connect('1A01');
    await wizard.giveNetwork('Maple Street', 'wrong-password');
    await wizard.waitFor(wizard.step('network-join').getByText('Hold its button until the light flashes green'));
    await wizard.tap('network-join', 'Restart Setup');
    await wizard.letsGo();
    await wizard.connect('1A01');
    await wizard.giveNetwork();
    await wizard.reach('select-device-icon');
  });

  test("another person's device is refused, and its password is not kept", async ({ wizard, cloud }) => {
    await cloud.change('Residence', 900, { name: 'Next Door', residentialAccountId: 900 });
    // A record with the dimmer's serial in another account's home makes the cloud refuse the
    // claim.
    await cloud.change('IotSwitch', 900, { name: 'Theirs', model: 'QDM02', serial: boxed.dimmer, residenceId: 900 });
    await wizard.start('Dimmer', 'QDM02');
    await wizard.connect('1A01');
    await wizard.pick('select-wifi-network', 'Maple Street');
    const form = await wizard.at('enter-wifi-password');
    await form.getByLabel('Password', { exact: true }).fill(wifiPasswords['Maple Street']);
    await form.getByRole('checkbox').click();
    await wizard.tap('enter-wifi-password', 'Next');
    await wizard.waitFor(wizard.step('network-join').getByText('Error: ALREADY_BELONGS_TO_RESIDENCE'));
    await expect(wizard.step('network-join')).toContainText("we couldn't add your Harlund device to your home");
    // The box was ticked and the password was the right one, yet a refused claim must leave
    // nothing in storage.
    expect(await storedPassword(wizard)).toBeUndefined();
  });

  test('a claim whose reply is lost brings the device, once, into the home on screen', async ({ wizard, cloud }) => {
    const [home, cabin] = [
      await cloud.named('Residence', 'Maple Street'),
      await cloud.named('Residence', 'Lake Cabin'),
    ];
    // Read anew at each call. The record exists only after the app has saved its choice, hence the
    // poll before its id is used.
    const choice = async () => (await cloud.records('Preference')).find(({ name }) => /lastSelected/.test(name));
    await expect.poll(choice).toBeTruthy();
    // The stored choice now points to the cabin while the screen still shows the home. The device
    // must go to the home on screen.
    await cloud.change('Preference', (await choice()).id, { value: String(cabin.id) });
    await cloud.fail({ path: `/api/Residences/${home.id}/registerDevice`, status: 'withhold' });
    await wizard.start('Dimmer', 'QDM02');
    await wizard.connect('1A01');
    await wizard.giveNetwork();
    await wizard.reach('select-device-icon');
    const records = (await cloud.records('IotSwitch')).filter(({ serial }) => serial === boxed.dimmer);
    // Several claims were sent, as the reply was withheld, but they may leave just one record, in
    // the home on screen.
    expect(records).toMatchObject([{ residenceId: home.id }]);
    expect((await cloud.writes()).filter(({ path }) => path.endsWith('/registerDevice')).length).toBeGreaterThan(1);
  });
});
