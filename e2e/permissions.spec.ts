/*
 * Drives the app's developer pages on a simulated phone and checks which dialogs the user sees and
 * what the phone itself is then asked to show. The state of the phone lives in
 * window.simulatedPhone, which is set before the app starts and can be steered later; the phone's
 * own prompts and settings screens are read back from its `shown` list. Two tests spell out their
 * dialogs button by button, while a table for Android and iOS drives the remaining permission
 * cases. The last two tests use the same way in for the signal bench and for a shortcut with a
 * query.
 */
import { Page } from '@playwright/test';
import { expect, storeSignIn, test } from './support/app.ts';
import { answerAlert } from './support/dialogs.ts';
import { phoneState, type SimulatedPhone, steerPhone } from './support/hardware.ts';
import { arriveAt } from './support/pages.ts';

test.use({ build: 'local-phone' });

const dialog = (page: Page) => page.locator('ion-alert');
const askedOfPhone = (page: Page) => page.evaluate(() => window.simulatedPhone!.shown);
const tap = (page: Page, name: string) => page.getByRole('button', { name, exact: true }).click();

/** Presses a button of the dialog that has just these, and waits for the dialog to go. */
async function answer(page: Page, title: string, buttons: string[], choice: string): Promise<void> {
  // Given a list, toHaveText also demands the number of elements and their order, so a second
  // title or an extra button fails here.
  await expect(dialog(page).locator('.alert-title')).toHaveText([title]);
  await expect(dialog(page).getByRole('button')).toHaveText(buttons);
  await answerAlert(page, title, choice);
}

/**
 * Signs in, starts the app on a phone in the given state and walks through the menu to the
 * developer page with that title. An empty state leaves the phone at its defaults.
 */
async function openDeveloperPage(page: Page, title: string, phone: Window['simulatedPhone'] = {}): Promise<void> {
  await storeSignIn(page);
  // An init script runs before the page's own scripts on each load, so the app finds the phone and
  // the completed tour from its first moment. The state is passed as an argument because the
  // function runs in the browser and cannot see variables of the test.
  await page.addInitScript((state) => {
    window.simulatedPhone = state;
    localStorage.setItem('CapacitorStorage.landingTabsTourCompleted', 'true');
  }, phone);
  await page.goto('/');
  await arriveAt(page, '**/landing-tabs/devices');
  await page.getByRole('button', { name: 'Menu' }).click();
  await page.locator('ion-menu').getByRole('button', { name: 'Development' }).click();
  await tap(page, title);
}

test('Bluetooth on Android explains why it needs the location before the phone asks', async ({ page }) => {
  await openDeveloperPage(page, 'Permissions Testing', { location: 'prompt' });
  await tap(page, 'requireBluetoothServices');
  await answer(page, 'Location Access', ['Cancel', 'Continue'], 'Cancel');
  await answer(page, 'Location Access', ['OKAY'], 'OKAY');
  // Cancelling the app's explanation must leave the phone's own prompt unused, so that the second
  // try can still ask.
  expect(await askedOfPhone(page)).toEqual([]);

  await tap(page, 'requireBluetoothServices');
  await answer(page, 'Location Access', ['Cancel', 'Continue'], 'Continue');
  await expect(dialog(page)).toContainText('App has access to bluetooth services!');
  expect(await askedOfPhone(page)).toEqual(['ask location']);
});

test('a location that is switched off leads to its settings', async ({ page }) => {
  await openDeveloperPage(page, 'Permissions Testing', { isLocationOn: false });
  await tap(page, 'requireLocationServices');
  await answer(page, 'Location Disabled', ['Cancel', 'Settings'], 'Cancel');
  expect(await askedOfPhone(page)).toEqual([]);

  await tap(page, 'requireBluetoothServices');
  await answer(page, 'Location Disabled', ['Cancel', 'Settings'], 'Settings');
  // This is polled because the settings may open a moment after the dialog has gone.
  await expect.poll(() => askedOfPhone(page)).toEqual(['settings location']);
});

/** What the phone is like, what the app needs, the dialogs with the button to tap, and what the phone then showed. */
type Case = [name: string, Partial<SimulatedPhone>, need: string, [title: string, button: string][], shown: string[]];

/**
 * The first text of a pair may also be part of a dialog's message, as 'has access' is. In the
 * first Android case both permissions are still open; after 'Continue' the phone grants an
 * approximate location, the app reports access, and the list holds 'ask location' without 'ask
 * bluetooth'. A permission that is 'denied' yields 'settings application' and no 'ask' entry.
 */
const cases: Record<'android' | 'ios', Case[]> = {
  android: [
    [
      'a location request asks for the location only, and an approximate one will do',
      { location: 'prompt', bluetooth: 'prompt', answer: 'approximate' },
      'Location',
      [
        ['Location Access', 'Continue'],
        ['has access', 'OK'],
      ],
      ['ask location'],
    ],
    [
      'Bluetooth asks by its name for the precise location where only an approximate one was allowed',
      { location: 'approximate' },
      'Bluetooth',
      [
        ['Precise Location', 'Continue'],
        ['has access', 'OK'],
      ],
      ['ask location'],
    ],
    [
      'nearby devices that were refused are named, and asked for only after the explanation',
      { bluetooth: 'prompt-with-rationale' },
      'Bluetooth',
      [
        ['Bluetooth Access', 'Continue'],
        ['has access', 'OK'],
      ],
      ['ask bluetooth'],
    ],
    [
      'nearby devices refused for good lead to the settings',
      { bluetooth: 'denied' },
      'Bluetooth',
      [
        ['Bluetooth Access', 'Continue'],
        ['Bluetooth Access', 'Settings'],
      ],
      ['settings application'],
    ],
    [
      'a camera refused for good leads to the settings',
      { camera: 'denied' },
      'Camera',
      [
        ['Camera', 'Continue'],
        ['Camera', 'Settings'],
      ],
      ['settings application'],
    ],
  ],
  ios: [
    [
      'a location refused for good leads to the settings without asking',
      { location: 'denied' },
      'Location',
      [['Location Access', 'Settings']],
      ['settings application'],
    ],
    [
      'Bluetooth is started once, however often it is checked',
      { bluetooth: 'prompt' },
      'Bluetooth',
      [['has access', 'OK']],
      ['ask bluetooth'],
    ],
  ],
};

for (const phone of ['android', 'ios'] as const) {
  test.describe(phone, () => {
    // The phone is an option of the test fixtures and has to be set for a whole group, hence one
    // describe block for each platform.
    test.use({ phone });
    for (const [name, state, need, dialogs, shown] of cases[phone]) {
      test(name, async ({ page }) => {
        await openDeveloperPage(page, 'Permissions Testing');
        // The state is applied after the developer page is open, so the way there is the same in
        // each case.
        await steerPhone(page, state);
        // The button's name is built from the need: 'Bluetooth' gives requireBluetoothServices.
        await tap(page, `require${need}Services`);
        // The dialogs are answered one after the other, so the order in the table is part of the
        // expectation.
        for (const [text, button] of dialogs) await answerAlert(page, text, button);
        await expect.poll(() => askedOfPhone(page)).toEqual(shown);
        // No start at all is fine, as for a camera, but a second start of Bluetooth fails the
        // case.
        expect((await phoneState(page)).bluetoothStarts).toBeLessThan(2);
      });
    }
  });
}

test('the signal bench turns dBm into a percentage between its bounds', async ({ page }) => {
  await openDeveloperPage(page, 'RSSI Testing');
  const smooth = page.getByText('Smooth RSSI');
  await expect(smooth).toHaveText('Smooth RSSI: 0');
  await page.getByRole('slider', { name: 'Raw RSSI' }).press('ArrowLeft');
  await expect(smooth).toHaveText('Smooth RSSI: 99');
  await expect(smooth.locator('img')).toHaveAttribute('src', /5bars/);
  // One step down on the raw value gave 99 percent. One step down on the upper bound brings the
  // unchanged raw value to 100, so the result follows the bounds and not the raw value alone.
  await page.getByRole('slider', { name: 'Smoothed Max' }).press('ArrowLeft');
  await expect(smooth).toHaveText('Smooth RSSI: 100');
});

test("a developer's shortcut takes its query along", async ({ page }) => {
  await openDeveloperPage(page, 'Dev Pages');
  await tap(page, 'Registration - nexara');
  await page.waitForURL('**/registration/sign-up?appId=nexara');
});
