/*
 * Works through the settings pages of switches and bridges in a browser and compares what the page
 * shows with what reached the test's cloud. Each test signs in before its first page opens, and
 * looks up records by name where it needs their id. Changes go both ways: an edit on the page must
 * turn up in cloud.writes() or in the record, and a change made in the cloud must turn up on the
 * page. Exact lists of writes also prove that nothing else was sent.
 */
import type { Page } from '@playwright/test';
import { expect, storeSignIn, test } from './support/app.ts';
import { answerAlert, choose, closeModal } from './support/dialogs.ts';
import { arriveAt, shown } from './support/pages.ts';
import { pick } from './support/time-picker.ts';

const alert = (page: Page) => page.locator('ion-alert');
const toast = (page: Page) => page.locator('ion-toast');

/**
 * The exact match matters because one label begins like another: a loose search for "Guidelight
 * Mode" would also find the row of "Guidelight Mode Begin", and with it a second select.
 */
const set = (page: Page, setting: string, option: string) =>
  choose(
    page
      .locator('app-advanced-settings-device-options-select')
      .filter({ has: page.getByText(setting, { exact: true }) })
      .locator('ion-select'),
    option,
  );

test('a device is renamed, identifies itself and is deleted', async ({ page, cloud }) => {
  await storeSignIn(page);
  const { id } = await cloud.named('IotSwitch', 'Floor Lamp');
  await page.goto(`/iot-switch-settings/${id}`);
  const name = page.getByLabel('Device Name');
  await expect(name).toHaveValue('Floor Lamp');
  // The list at the end of the test is exact, so whatever was logged while the page loaded has to
  // go before the first edit.
  await cloud.forget();

  // The markup in the name has to survive as plain text. The alert and the card are searched for
  // it literally later on, and would not contain it if it had been rendered as an element.
  await name.fill('Lamp <img src=x>');
  await name.press('Enter');
  await expect(toast(page)).toContainText('Device Name has been saved successfully!');
  // Who missed the blinking can ask for it again at once.
  for (const count of [1, 2]) {
    await page.getByRole('button', { name: 'Identify Device' }).click();
    // The count covers both rounds, so it has to reach 1 and then 2. A second click that was
    // swallowed while the icon still blinked would leave it at 1.
    await expect.poll(async () => (await cloud.writes()).filter(({ body }) => body.identify).length).toBe(count);
    await expect(page.locator('.identifying-icon')).toBeVisible();
  }
  await expect(page.locator('.identifying-icon')).toBeHidden({ timeout: 15_000 });

  await page.getByRole('button', { name: 'Delete Device' }).click();
  await answerAlert(page, 'Lamp <img src=x>', 'Ok');
  await arriveAt(page, '**/landing-tabs/devices');
  // Seeing another card first proves that the list is drawn. Without that, the absence of the lamp
  // would also hold on an empty page.
  await expect(page.locator('app-iot-device-card', { hasText: 'Ceiling Fan' })).toBeVisible();
  await expect(page.locator('app-iot-device-card', { hasText: 'Lamp <img' })).toHaveCount(0);
  // Order and number count here: one save for the name, one for each click on the identify button,
  // and a deletion that goes to a path of its own. The body of the deletion is left open.
  expect((await cloud.writes()).map(({ path, body }) => [path, body])).toEqual([
    [`/api/IotSwitches/${id}`, { name: 'Lamp <img src=x>' }],
    [`/api/IotSwitches/${id}`, { identify: 10 }],
    [`/api/IotSwitches/${id}`, { identify: 10 }],
    [`/api/IotSwitches/${id}/removeIotSwitch`, expect.anything()],
  ]);
});

test.describe('refused saves', () => {
  test.use({ expectedErrors: /500|Failed to load resource/ as any });

  test('a name that was not saved stays in its field', async ({ page, cloud }) => {
    await storeSignIn(page);
    await page.goto('/iot-switch-settings/1');
    const name = page.getByLabel('Device Name');
    await expect(name).toHaveValue('Floor Lamp');
    // Only the next save is refused. The alert below then shows that the refusal has reached the
    // page, so the field is not read too early.
    await cloud.fail({ method: 'PUT', path: '/api/IotSwitches', status: 500, times: 1 });
    await name.fill('Reading Lamp');
    await name.press('Enter');
    await expect(alert(page)).toContainText('Looks like we need to fix something');
    await expect(name).toHaveValue('Reading Lamp');
    // The lookup by the old name succeeds only if the cloud never took the new one.
    expect(await cloud.named('IotSwitch', 'Floor Lamp')).toMatchObject({ id: 1 });
  });
});

test('settings that were opened by their address follow the device, also when somebody deletes it', async ({
  page,
  cloud,
}) => {
  const lamp = await cloud.named('IotSwitch', 'Floor Lamp');
  const token = await storeSignIn(page);
  await page.goto(`/iot-switch-settings/${lamp.id}`);
  // The change below reaches the page through its subscription. Made any earlier, it could pass
  // before the page listens, and the new address might never be shown.
  await cloud.untilSubscribed(`IotSwitch/${lamp.id}`);
  await cloud.change('IotSwitch', lamp.id, { localIP: '10.0.0.7' });
  await expect(page.getByText('10.0.0.7')).toBeVisible();
  // Leaves an edit in the field without confirming it by Enter. When the deletion then closes the
  // form, this half-typed name must not be saved, which the search for PUT requests at the end
  // checks.
  await page.getByRole('textbox', { name: 'Device Name' }).press('x');
  const headers = { authorization: token.id };
  // Sent past the page with the same token, so that to the app the deletion looks like somebody
  // else's.
  await page.request.post(`/api/IotSwitches/${lamp.id}/removeIotSwitch`, { headers, data: {} });
  await expect(page.getByText('No Devices Found')).toBeVisible();
  expect((await cloud.writes()).filter(({ method }) => method === 'PUT')).toEqual([]);
});

test('another icon shows at once and is kept', async ({ page, cloud }) => {
  await storeSignIn(page);
  await page.goto('/iot-switch-settings/1');
  await page.getByRole('button', { name: 'Choose an Icon' }).click();
  const modal = page.locator('ion-modal');
  await expect(modal.getByRole('button', { name: 'Floor Lamp' })).toHaveAttribute('aria-pressed', 'true');
  await modal.getByRole('button', { name: 'Pendant' }).click();
  await modal.getByRole('button', { name: 'Save' }).click();
  await expect(modal).toHaveCount(0);
  // The modal may close before the save is done, so the record is polled instead of read once.
  await expect.poll(async () => (await cloud.named('IotSwitch', 'Floor Lamp')).customType).toBe('pendant');
});

test('only a choice that changes something is saved', async ({ page, cloud }) => {
  await storeSignIn(page);
  await cloud.change('HcsRoleMapping', 1, { personId: 1, hcsRoleId: 3 });
  const { id } = await cloud.named('IotSwitch', 'Wardrobe Light');
  const log = async () =>
    (await cloud.writes()).filter(({ path }) => path.startsWith('/api/IotSwitches')).map(({ body }) => body);
  await page.goto(`/iot-switch-advanced-settings/${id}`);
  await expect(page.getByText('Guidelight Mode Begin')).toBeVisible();
  // Filling the selects and the slider with the stored values must not count as a choice.
  expect(await log()).toEqual([]);

  await set(page, 'Status LED Behavior', 'Status Mode');
  // The same choice again; the expected list holds statusLED only once.
  await set(page, 'Status LED Behavior', 'Status Mode');
  await set(page, 'Guidelight Mode', 'ON');
  // The times in the expected list carry the hour in units of 256. Custom starts at 12:00 AM,
  // which is 0, picking hour 1 gives 1 * 256 = 256, and Sunrise is stored as hour 25, or 6400,
  // which no time of day can reach.
  await set(page, 'Guidelight Mode Begin', 'Custom');
  await page.getByRole('button', { name: '12:00 AM' }).click();
  await pick(page, 'Hour', '1');
  await closeModal(page.locator('ion-modal'), 'Set');
  await set(page, 'Guidelight Mode Begin', 'Sunrise');
  await page.getByRole('slider', { name: 'Maximum Level' }).press('ArrowLeft');
  await expect
    .poll(log)
    .toEqual([
      { statusLED: 254 },
      { motionNightMode: 1 },
      { motionNightBegin: 0 },
      { motionNightBegin: 256 },
      { motionNightBegin: 25 * 256 },
      { maxLevel: 99 },
    ]);
  // The slider has shown its new value since the key press; only a fresh load proves that the
  // cloud kept the 99.
  await page.reload();
  await expect(page.getByText('Maximum Level 99%')).toBeVisible();
});

test('devices without a room get one', async ({ page, cloud }) => {
  await storeSignIn(page);
  await page.goto('/iot-switches-without-room');
  const row = (name: string) => page.locator('.device', { hasText: name });
  await row('Porch Light').getByRole('button', { name: 'Add to Room' }).click();
  await page.getByRole('radio', { name: 'Porch' }).click();
  // The list behind this page has buttons of the same name and can stay in the document, so the
  // search is limited to the page on view.
  await shown(page).getByRole('button', { name: 'Add to Room' }).click();
  await arriveAt(page, '**/iot-switches-without-room');
  await expect(row('Porch Light')).toHaveCount(0);

  await row('Garden Lights').getByRole('button', { name: 'Add to Room' }).click();
  await page.getByRole('radio', { name: 'Kitchen' }).click();
  await shown(page).getByRole('button', { name: 'Add to Room' }).click();
  // While Garden Lights was still without a room, the first assignment led back to the list. This
  // second one ends on the devices tab instead.
  await arriveAt(page, '**/landing-tabs/devices');
  await expect(page.locator('app-iot-room-card', { hasText: 'Kitchen' })).toContainText('Garden Lights');
  await expect(page.locator('app-iot-room-card', { hasText: 'Porch' })).toContainText('Porch Light');
  const { id } = await cloud.named('ResidentialRoom', 'Porch');
  expect(await cloud.named('IotSwitch', 'Porch Light')).toMatchObject({ residentialRoomId: id });
});

test('a bridge scans, takes a device in and says what it holds', async ({ page, cloud }) => {
  await storeSignIn(page);
  const { id } = await cloud.named('IotBridge', 'Hallway Bridge');
  await page.goto(`/iot-bridge-settings/${id}`);
  await expect(page.getByLabel('Device Name')).toHaveValue('Hallway Bridge');
  // No page asks a bridge for its devices yet; a development build hands out what its pages work with.
  const ask = (operation: string, ...more: string[]) =>
    page.evaluate(
      ([name, ...values]) => {
        const { bridges } = (window as any).ng.getComponent(document.querySelector('app-iot-bridge-settings'));
        return bridges[name](...values);
      },
      [operation, id, ...more],
    );

  // The bridge is done before the app has the answer to its order.
  await cloud.fail({ method: 'PUT', path: '/api/IotBridges', delayMs: 2500, times: 2 });
  expect(await ask('loadEnrollableBridgePeripheralsById')).toMatchObject([
    { id: 'HARDN-Switch-0003', rssi: 40, rssiRaw: -74 },
  ]);
  expect(await ask('getOrphanBridgePeripheralsById')).toEqual(['D40E_33B7_0002']);
  expect(await ask('addPeripheralToBridgeById', 'HARDN-Switch-0003')).toBe(true);
  expect(await ask('removePeripheralFromBridgeById', 'D40E_33B7_0002')).toBe(true);
  // The same removal a second time: the bridge no longer holds the device, so the answer changes
  // from true to false.
  expect(await ask('removePeripheralFromBridgeById', 'D40E_33B7_0002')).toBe(false);

  await cloud.change('IotBridge', id, { connected: false });
  await expect(ask('loadEnrollableBridgePeripheralsById')).rejects.toThrow('bridge_disconnected');
});
