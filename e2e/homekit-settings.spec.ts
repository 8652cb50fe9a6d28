/*
 * Checks the settings and advanced settings of HomeKit accessories by acting on the page and then
 * reading back what the pretend hardware received. `writesTo` gives those writes in order, so a
 * test proves not only that a value arrived but also that nothing was sent twice or needlessly.
 * Faults and device changes are set on `hardware`, before the action they are meant to meet. Where
 * a wait has to run out, the page clock is installed before the app starts and moved by hand.
 */
import type { Locator, Page } from '@playwright/test';
import { expectAccessible } from './support/accessibility.ts';
import { expect } from './support/app.ts';
import { answerAlert, choose } from './support/dialogs.ts';
import { passTime, phoneState } from './support/hardware.ts';
import {
  button,
  card,
  dismissError,
  expectCardToSwitch,
  expectDevicesTab,
  ids,
  openDevicesTab,
  openSettings,
  preferHome,
  screen,
  startAt,
  test,
  writesTo,
} from './support/homekit.ts';

test.use({ build: 'local-phone' });

/**
 * Finds the value by the label beside it, so the order of the cells does not matter.
 */
const fact = (settings: Locator, label: string) =>
  settings.locator('app-iot-switch-settings-info-cell', { hasText: label }).locator('.value');

/**
 * Enter commits the name. A test that wants the name saved by leaving the page fills the box
 * itself and does not call this.
 */
async function rename(settings: Locator, name: string): Promise<void> {
  await settings.getByRole('textbox').fill(name);
  await settings.getByRole('textbox').press('Enter');
}

async function goBack(page: Page, settings: Locator): Promise<void> {
  await button(settings, 'Back').click();
  await expectDevicesTab(page);
}

test('an accessory is identified and renamed; a name that the home has is refused', async ({ page, hardware }) => {
  await openDevicesTab(page);
  let settings = await openSettings(page, 'Bedroom');
  await button(settings, 'Identify Device').click();
  await expect(settings.locator('.identifying-icon')).toBeVisible();
  await expectAccessible(page, 'settings');
  // No click ends the identifying: the icon has to go by itself.
  await expect(settings.locator('.identifying-icon')).toHaveCount(0);

  // Renaming to the name it already has sends nothing, as the list of writes at the end shows: it
  // holds 'Pantry' and '42' but not 'Bedroom'.
  await rename(settings, 'Bedroom');
  await rename(settings, 'Pantry');
  await dismissError(page);
  // After the refusal the box keeps what was typed. Only the way through the advanced settings and
  // back brings the real name in again.
  await expect(settings.getByRole('textbox')).toHaveValue('Pantry');
  await settings.getByText('Advanced Settings').click();
  await button(screen(page, 'device-advanced-settings'), 'Back').click();
  await expect(settings.getByRole('textbox')).toHaveValue('Bedroom');
  await goBack(page, settings);

  settings = await openSettings(page, 'Bedroom');
  // A name of digits must stay text: the list below expects the string '42', and `toEqual` would
  // not accept the number 42.
  await rename(settings, '42');
  await goBack(page, settings);
  await expect(button(page, '42, details')).toBeVisible();
  // The first look could be satisfied by the card in memory; opening the tab again shows that the
  // home has the new name too.
  await openDevicesTab(page);
  await expect(button(page, '42, details')).toBeVisible();
  expect(await writesTo(hardware, ids.bedroom)).toEqual([
    ['identify', true],
    ['rename', 'Pantry'],
    ['rename', '42'],
  ]);
});

test('a rename that fails after its page was left is told', async ({ page, hardware }) => {
  await openDevicesTab(page);
  const settings = await openSettings(page, 'Bedroom');
  // Three seconds are enough for the page to be left before the refusal arrives.
  await hardware.fail({ device: ids.bedroom, path: 'rename', status: 500, delayMs: 3000 });
  // No Enter here: leaving the page is what saves the name, and the check below allows exactly one
  // write for it.
  await settings.getByRole('textbox').fill('Study');
  await goBack(page, settings);
  await answerAlert(page, 'could not be saved');
  expect(await writesTo(hardware, ids.bedroom)).toEqual([['rename', 'Study']]);
  await expectCardToSwitch(page, hardware, 'Bedroom', ids.bedroom);
});

test('the controls are off while an accessory is out of reach, and once it is deleted', async ({ page, hardware }) => {
  await preferHome(page, 'home-1');
  await startAt(page, `/homekit/device-settings/${ids.shed}`);
  const settings = screen(page, 'device-settings');
  const warning = settings.getByRole('button', { name: 'Accessory is unreachable' });
  const controls = settings.locator('ion-content').locator('input, ion-item button, ion-button button');
  // The part of `controls` that can be used right now. Comparing both counts tells a control that
  // is off from one that is not there.
  const enabled = controls.and(page.locator(':enabled'));
  await expect(warning).toBeVisible();
  // Has to come before the count of enabled ones, since zero enabled would also be true of a page
  // that has not drawn its controls yet.
  await expect(controls).toHaveCount(6);
  await expect(enabled).toHaveCount(0);
  await expectAccessible(page, 'unreachable');

  // The warning is itself the button for another try, and once that succeeds the same six controls
  // come on.
  await warning.click();
  await expect(warning).toHaveCount(0);
  await expect(enabled).toHaveCount(6);
  // Without a home the accessory counts as deleted. The page stays open with its six controls, but
  // none of them can be used.
  await hardware.change(ids.shed, { homeId: null });
  await expect(enabled).toHaveCount(0);
  await expect(controls).toHaveCount(6);
});

test('the address is that of the accessory itself, and a silent one is given up', async ({ page, hardware }) => {
  // Installed before the app starts, so that the timers it sets run on this clock.
  await page.clock.install();
  await preferHome(page, 'home-1');
  await hardware.change(ids.lamp, { isSilent: true });
  await startAt(page, `/homekit/device-settings/${ids.lamp}`);
  const settings = screen(page, 'device-settings');
  // A function and not a value, so that each poll asks the phone again.
  const watched = async () => (await phoneState(page))['watchedServices'];

  await button(settings, 'Find IP Address').click();
  // Wait for the search to begin before moving the clock; otherwise the ten seconds could pass
  // before its timer is set.
  await expect.poll(watched).toEqual(['_hap._tcp.']);
  await passTime(page, 10_000);
  await dismissError(page);
  await expect(fact(settings, 'IP Address')).toHaveText('Unknown');
  // Giving up must also end the search on the phone, and so must success further down.
  await expect.poll(watched).toEqual([]);

  // The name in the home now differs from the one before, so an address looked up by that name
  // would not be found. The expected value is the accessory's own `localIP`.
  await hardware.change(ids.lamp, { isSilent: false, nameInHome: 'Reading' });
  await button(settings, 'Find IP Address').click();
  await expect(fact(settings, 'IP Address')).toHaveText((await hardware.device(ids.lamp)).localIP);
  await expect.poll(watched).toEqual([]);
});

test.describe('advanced settings', () => {
  const setting = (page: Page, label: string) =>
    page.locator('app-advanced-settings-device-options-select', { hasText: label }).locator('ion-select');
  const shown = (page: Page, label: string) => setting(page, label).locator('.select-text');
  const slider = (page: Page, label: string) =>
    page.locator('app-level-setting', { hasText: label }).locator('ion-range');

  /** Drags the knob past one end. */
  async function slide(page: Page, label: string, to: 'start' | 'end'): Promise<void> {
    await slider(page, label).getByRole('slider').hover();
    // The hover above has waited for the knob and put the mouse on it, so the box is there and the
    // `!` holds. Keeping to the middle of its height makes the drag level, and the eight steps
    // give the slider a movement to follow instead of one jump.
    const { y, height } = (await slider(page, label).getByRole('slider').boundingBox())!;
    await page.mouse.down();
    await page.mouse.move(to === 'start' ? 1 : 389, y + height / 2, { steps: 8 });
    await page.mouse.up();
  }

  test("show the device's values, and each reaches it once, as a number", async ({ page, hardware }) => {
    // Stored in seconds: 300 has to appear as '5 minutes' in the list below.
    await hardware.change(ids.bedroom, { autoOffTime: 300 });
    await openDevicesTab(page);
    await button(await openSettings(page, 'Bedroom'), 'Advanced Settings').click();
    await expect(page.locator('app-advanced-settings-device-options-select .select-text')).toHaveText([
      'Locator Mode',
      '5 seconds',
      '5 minutes',
      'LED',
      '2 seconds',
      '1 second',
    ]);
    await expect(page.getByText('Maximum Level 90%')).toBeVisible();
    await expectAccessible(page, 'advanced settings');

    await choose(setting(page, 'Status LED Behavior'), 'Status Mode');
    await choose(setting(page, 'LED Bar Behavior'), 'Always On');
    await choose(setting(page, 'Auto Shutoff Time'), '1 minute');
    await choose(setting(page, 'Bulb Type'), 'CFL');
    await choose(setting(page, 'Fade Off Rate'), '3 seconds');
    await choose(setting(page, 'Fade On Rate'), '0 seconds');
    // Switching this on already writes a `presetLevel` of 90. The drag to the start then writes
    // 10, where this slider ends, whereas the minimum level goes down to 0.
    await page.locator('app-checked-row', { hasText: 'Return To Specified Brightness' }).click();
    await slide(page, 'Brightness', 'start');
    await slide(page, 'Minimum Level', 'start');
    await slide(page, 'Maximum Level', 'end');
    // The units differ: '1 minute' is written as 60, but '3 seconds' as 30, so the fade rates
    // count in tenths of a second. Each drag appears as one write although the mouse moved in
    // eight steps, and the order is that of the actions above.
    await expect
      .poll(() => writesTo(hardware, ids.bedroom))
      .toEqual([
        ['statusLedMode', 254],
        ['dimLedMode', 255],
        ['autoOffTime', 60],
        ['loadType', 2],
        ['fadeOffTime', 30],
        ['fadeOnTime', 0],
        ['presetLevel', 90],
        ['presetLevel', 10],
        ['minLevel', 0],
        ['maxLevel', 100],
      ]);

    // Changed at the device and not on the page: the open select has to follow without being
    // opened again.
    await hardware.change(ids.bedroom, { loadType: 0 });
    await expect(shown(page, 'Bulb Type')).toHaveText('Incandescent');
    await hardware.fail({ device: ids.bedroom, path: 'Level', method: 'PUT', status: 500 });
    await slide(page, 'Minimum Level', 'end');
    await dismissError(page);
    // After the refused write the level returns to the last one that was accepted, the 0 from the
    // earlier drag.
    await expect(page.getByText('Minimum Level 0%')).toBeVisible();
  });

  test('are at hand although the accessory has fallen silent since it told them', async ({ page, hardware }) => {
    await openDevicesTab(page);
    await button(await openSettings(page, 'Bedroom'), 'Advanced Settings').click();
    await expect(shown(page, 'Bulb Type')).toHaveText('LED');
    await button(screen(page, 'device-advanced-settings'), 'Back').click();
    // With the next full read held back for a minute, 'LED' can only come from what the accessory
    // told at the first visit.
    await hardware.fail({ device: ids.bedroom, path: 'all', delayMs: 60_000 });
    await button(screen(page, 'device-settings'), 'Advanced Settings').click();
    await expect(shown(page, 'Bulb Type')).toHaveText('LED');
  });

  test('each model has its own, and what cannot be written goes back', async ({ page }) => {
    const basic = ['Status LED Behavior', 'Auto Shutoff Time'];
    await preferHome(page, 'home-1');
    // Each entry holds an accessory, its labels in page order and its number of sliders. The fan
    // has its LED bar between the two basic settings, which is why they are picked singly there.
    // `as const` keeps the entries as tuples, so the three parts keep their own types.
    for (const [id, labels, sliders] of [
      ['home-1-accessory-2', basic, 0],
      ['home-1-accessory-4', [...basic, 'Bulb Type', 'Fade Off Rate', 'Fade On Rate'], 2],
      [ids.fan, [basic[0], 'LED Bar Behavior', basic[1]], 2],
      [ids.lock, basic, 0],
    ] as const) {
      await startAt(page, `/homekit/device-advanced-settings/${id}`);
      await expect(page.locator('app-advanced-settings-device-options-select > .label')).toHaveText([...labels]);
      await expect(page.locator('ion-range')).toHaveCount(sliders);
    }
    // The page is still that of the lock, the last entry of the loop, so the order of the entries
    // matters to these lines.
    await choose(setting(page, 'Status LED Behavior'), 'Status Mode');
    await dismissError(page);
    await expect(shown(page, 'Status LED Behavior')).toHaveText('');
  });

  test.describe(() => {
    test.use({ expectedErrors: /could not load/ });

    test('that cannot be read are not offered', async ({ page, hardware }) => {
      await hardware.fail({ device: ids.bedroom, path: 'all', status: 500, times: 2 });
      await startAt(page, `/homekit/device-advanced-settings/${ids.bedroom}`);
      await expect(button(page, 'Try Again')).toBeVisible();
      await expect(page.locator('ion-select')).toHaveCount(0);
      // The page asks twice before it rests. Both faults have to be used up before the click, or
      // the new try would be refused as well.
      await expect.poll(async () => (await hardware.received(ids.bedroom)).length).toBe(2);
      await button(page, 'Try Again').click();
      await expect(shown(page, 'Bulb Type')).toHaveText('LED');
    });
  });
});

// The two ways to remove an accessory differ in who gets the request: the accessory itself, or the
// bridge it hangs on. The fault is therefore set on a different device and path in each case,
// while the test expects the same of the page.
for (const { what, home, id, fault, hasAddress } of [
  {
    what: 'by the phone',
    home: 'home-0',
    id: ids.bedroom,
    fault: { device: ids.bedroom, path: 'remove' },
    hasAddress: true,
  },
  {
    what: 'by its bridge',
    home: 'home-2',
    id: ids.stairs,
    fault: { device: ids.upstairs, path: 'command' },
    hasAddress: false,
  },
]) {
  test(`an accessory is removed ${what}, and works on after a refusal`, async ({ page, hardware }) => {
    // Markup characters in the name have to show as plain text in the card, the settings and the
    // alert; read as HTML, the name would no longer match.
    const name = '<i>Attic</i> & more';
    await preferHome(page, home);
    await hardware.change(id, { nameInHome: name });
    await hardware.fail({ ...fault, status: 500 });
    await openDevicesTab(page);
    let settings = await openSettings(page, name);
    // Two matches, because the label of the value and the button 'Find IP Address' both contain
    // the text.
    await expect(settings.getByText('IP Address')).toHaveCount(hasAddress ? 2 : 0);
    await expect(settings.getByText('Change Wi-Fi Bridge')).toHaveCount(hasAddress ? 0 : 1);

    await button(settings, 'Delete Device from Home').click();
    await answerAlert(page, name, 'Ok');
    await dismissError(page);
    await goBack(page, settings);
    // After a refusal the card must still be there and still work, not vanish in advance.
    await expectCardToSwitch(page, hardware, name, id);

    settings = await openSettings(page, name);
    await button(settings, 'Delete Device from Home').click();
    await answerAlert(page, name, 'Ok');
    await expectDevicesTab(page);
    await expect(card(page, name)).toHaveCount(0);
    await openDevicesTab(page);
    // Counted after opening the tab again: of nine accessories, eight are left.
    await expect(page.locator('app-iot-device-card')).toHaveCount(8);
  });
}
