/*
 * Walks the wizard that adds a HomeKit device, from the choice of kind through the preflight check
 * to the join, and also the move of a bridged device to another bridge. The `page` side drives the
 * screens by their button texts, while `hardware` sets up faults beforehand and afterwards tells
 * what the devices hold. A fault has to be set before the wizard reaches the request it is meant
 * for. The tests then compare both sides: what the page says, and which home or bridge the device
 * really ended in.
 */
import type { Page } from '@playwright/test';
import { expectAccessible } from './support/accessibility.ts';
import { expect } from './support/app.ts';
import { answerAlert } from './support/dialogs.ts';
import {
  button,
  card,
  chooseHome,
  dismissError,
  expectCardToSwitch,
  expectDevicesTab,
  ids,
  openDevicesTab,
  openSettings,
  preferHome,
  screen,
  test,
  writesTo,
} from './support/homekit.ts';
import { tap, tick } from './support/wizard.ts';

test.use({ build: 'local-phone' });

/**
 * Adds the common prefix, so `device-join` is looked up as the screen `enrollment-device-join`.
 * The result is a locator that searches anew at each use, so a step may be held in a constant
 * while the wizard leaves it and returns.
 */
const step = (page: Page, name: string) => screen(page, `enrollment-${name}`);
const passPreflight = (page: Page) => tap(step(page, 'preflight-check'), "Yes, let's go!");

/**
 * Must start on the devices tab and ends where `passPreflight` can go on. Leave out `generation`
 * for a kind that has no such step: 'Plugin' goes straight to the preflight check, while 'Dimmer'
 * and 'Switch' ask for one.
 */
async function chooseKind(page: Page, kind: string, generation?: string): Promise<void> {
  await button(page, 'Add a Device').click();
  await step(page, 'device-type-selection').getByRole('button', { name: kind }).click();
  if (generation) await step(page, 'device-generation-selection').getByRole('button', { name: generation }).click();
}

async function finish(page: Page): Promise<void> {
  await tap(step(page, 'setup-complete'), 'Finish');
  await expectDevicesTab(page);
}

test("a dimmer is added by the phone's setup, after a cancelled one", async ({ page, hardware }) => {
  // Spent by the first attempt: the later 'Try Again' gets through although nothing here lifts the
  // fault.
  await hardware.fail({
    device: 'boxed-dimmer',
    path: 'setup',
    status: 499,
    body: { message: 'Setup was cancelled.' },
  });
  await openDevicesTab(page);
  await button(page, 'Add a Device').click();
  // An array makes the match exact in number and order, so a fifth kind or a swapped pair fails
  // here.
  await expect(step(page, 'device-type-selection').locator('h2')).toHaveText([
    'Dimmer',
    'Switch',
    'Plugin',
    'Wi-Fi Bridge',
  ]);
  await expectAccessible(page, 'kinds');
  await button(page, 'Dimmer').click();
  const generations = step(page, 'device-generation-selection');
  await expect(generations.locator('ion-label')).toHaveText([/2nd Generation\s*QDM02, QMS01/, /No-Neutral\s*QDM04/]);
  await expectAccessible(page, 'generations');
  await tap(generations, 'How can I tell the difference?');
  await expect(page).toHaveURL(/preflight-help-generation\?showGeneralCatalogInfo=true$/);
  // Waits until the step has left the DOM, so that after `goBack` the same locator finds the step
  // shown on return and not a leftover of the old one.
  await expect(generations).toHaveCount(0);
  await page.goBack();
  await generations.getByRole('button', { name: '2nd Generation' }).click();

  await expect(step(page, 'preflight-check')).toBeVisible();
  await expectAccessible(page, 'preflight check');
  await tap(step(page, 'preflight-check'), "I don't see a flashing light.");
  await expect(step(page, 'preflight-help')).toContainText('The Dimmer is now in enrollment mode.');
  await expectAccessible(page, 'help');
  await tap(step(page, 'preflight-help'), 'Back');
  await passPreflight(page);
  // The failure is told twice, in a notice that has to be dismissed and in the text of the join
  // step.
  await dismissError(page);
  await expect(step(page, 'device-join')).toContainText("Error: We're sorry we couldn't add your Harlund device");
  await expectAccessible(page, 'cancelled');
  await tap(step(page, 'device-join'), 'Try Again');
  await expect(step(page, 'setup-complete')).toContainText('Setup Complete!');
  await expectAccessible(page, 'setup complete');
  await finish(page);
  await expectCardToSwitch(page, hardware, 'New Dimmer', 'boxed-dimmer');
});

test('who closes the wizard during the join stays on the devices tab', async ({ page, hardware }) => {
  // Has a delay but no status, so the setup still succeeds, only late. The ten seconds leave time
  // to close the wizard while the join is running.
  await hardware.fail({ device: 'boxed-dimmer', path: 'setup', delayMs: 10_000 });
  await openDevicesTab(page);
  await chooseKind(page, 'Plugin');
  await passPreflight(page);
  await tap(step(page, 'device-join'), 'Close');
  await answerAlert(page, 'Cancel Setup?', 'Yes, Exit Setup');
  // Leaving the wizard does not call the setup back: the device still arrives in the home, which
  // is why this polls for it.
  await expect.poll(async () => (await hardware.device('boxed-dimmer'))['homeId']).toBe('home-0');
  await expectDevicesTab(page);
  await expectCardToSwitch(page, hardware, 'New Dimmer', 'boxed-dimmer');
  // Asked a second time because the join has ended by now, and its end must not pull the user back
  // into the wizard.
  await expectDevicesTab(page);
});

test('a two-wire device needs a bridge in this home, whatever another has', async ({ page, hardware }) => {
  await hardware.change('boxed-dimmer', { isInSetUp: false });
  // The app starts in the home that has two bridges and then changes to Home 0. Bridges remembered
  // from the first home would let the wizard skip the demand for one.
  await preferHome(page, 'home-2');
  await openDevicesTab(page);
  await chooseHome(page, 'Home 0');
  await chooseKind(page, 'Dimmer', 'No-Neutral');
  await button(page, 'Set up WiFi Bridge').click();
  await expect(step(page, 'preflight-check')).toContainText('is your Wi-Fi Bridge installed');
  await passPreflight(page);
  // This leads straight to the choice of kind without passing the devices tab, so `chooseKind`,
  // which begins with 'Add a Device', cannot be used for the second product.
  await tap(step(page, 'setup-complete'), 'Add another product');
  await tap(step(page, 'device-type-selection'), 'Dimmer');
  await step(page, 'device-generation-selection').getByRole('button', { name: 'No-Neutral' }).click();
  await passPreflight(page);
  await expect(step(page, 'select-bridge-peripheral').locator('ion-checkbox')).toHaveText(['HARDNDimmer-0A01']);
});

test.describe('in a home with two bridges', () => {
  test.beforeEach(({ page }) => preferHome(page, 'home-2'));

  test('each device joins the bridge that hears it best, also at a second try', async ({ page, hardware }) => {
    await hardware.change(ids.downstairs, { reportsBeforeReply: true });
    // Two faults for two stages. Without the downstairs list the first scan shows only 0A01 and
    // 0A02, and the second adds 2B07. The upstairs fault waits for the join and makes that fail
    // once.
    await hardware.fail({ device: ids.downstairs, path: 'nodeScanList', status: 500 });
    await hardware.fail({ device: ids.upstairs, path: 'command', status: 500 });
    await openDevicesTab(page);
    await chooseKind(page, 'Switch', 'No-Neutral');
    await passPreflight(page);
    const list = step(page, 'select-bridge-peripheral');
    await expect(list.locator('ion-checkbox')).toHaveText(['HARDNDimmer-0A01', 'HARDNSwitch-0A02']);
    await tick(list, '0A01');
    await tap(list, 'I don’t see my device. Scan again.');
    await expect(list.locator('ion-checkbox')).toHaveText(['HARDNDimmer-0A01', 'HARDNSwitch-0A02', 'HARDNDimmer-2B07']);
    // A new scan drops the ticks: 0A01 was ticked before it, yet 'Next' is off again, so both
    // devices are ticked afresh below.
    await expect(button(list, 'Next')).toBeDisabled();
    await tick(list, '0A01');
    await tick(list, '0A02');
    await expectAccessible(page, 'heard devices');
    await tap(list, 'Next');

    const join = step(page, 'bridge-peripheral-join');
    await expect(join).toContainText('Could Not Connect');
    await expect(join).toContainText('Error: Unknown error occurred');
    await expectAccessible(page, 'failed join');
    await tap(join, 'Try Again');
    await finish(page);
    // The dimmer was in the list before the downstairs bridge had answered, yet it joins that
    // bridge: the choice follows the latest scan, not the first one that named the device.
    expect((await hardware.device('new-dimmer'))['bridgeId']).toBe(ids.downstairs);
    expect((await hardware.device('new-switch'))['bridgeId']).toBe(ids.upstairs);
    await expectCardToSwitch(page, hardware, '[Bridged] Dimmer', 'new-dimmer');
    await expect(card(page, '[Bridged] Switch')).toBeVisible();
  });

  test.describe('of which neither answers', () => {
    test.use({ expectedErrors: /could not load/ });

    test('the scan is said to have failed, not to have found nothing', async ({ page, hardware }) => {
      // Both have to fail. With one bridge answering, the wizard lists what that one heard, as in
      // the test above.
      for (const device of [ids.upstairs, ids.downstairs]) {
        await hardware.fail({ device, path: 'nodeScanList', status: 500 });
      }
      await openDevicesTab(page);
      await chooseKind(page, 'Switch', 'No-Neutral');
      await passPreflight(page);
      const list = step(page, 'select-bridge-peripheral');
      await expect(list).toContainText("Couldn't get an answer from your Wi-Fi Bridge.");
      await tap(list, 'Try Again');
      await expect(list.locator('ion-checkbox')).toHaveCount(3);
    });
  });

  test('a device moves to the other bridge, which then removes it', async ({ page, hardware }) => {
    await openDevicesTab(page);
    await tap(await openSettings(page, '[Bridged] Stairs'), 'Change Wi-Fi Bridge');
    await passPreflight(page);
    const list = step(page, 'select-wifi-bridge');
    // The bridge that the device already belongs to is not offered, so one entry is left of the
    // two bridges.
    await expect(list.locator('ion-checkbox')).toHaveText(['Downstairs Bridge']);
    await tick(list, 'Downstairs Bridge');
    await expectAccessible(page, 'bridges');
    await tap(list, 'Next');
    await finish(page);
    await expectCardToSwitch(page, hardware, '[Bridged] Stairs', ids.stairs);

    await tap(await openSettings(page, '[Bridged] Stairs'), 'Delete Device from Home');
    await answerAlert(page, 'Stairs', 'Ok');
    await expectDevicesTab(page);
    await expect(card(page, '[Bridged] Stairs')).toHaveCount(0);
    expect(await writesTo(hardware, ids.upstairs)).toEqual([]);
    // The first two writes come from the move and the last two from the deletion, each time the id
    // before the state. Equality covers order and number, so a repeated write would fail, and
    // switching the card in between adds nothing to this list.
    expect(await writesTo(hardware, ids.downstairs)).toEqual([
      ['nodeEnrollId', 'HARDNDimmer-2B07'],
      ['nodeEnrollState', 1],
      ['nodeEnrollId', '1000_0000_2B07'],
      ['nodeEnrollState', 2],
    ]);
  });
});
