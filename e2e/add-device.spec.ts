/*
 * Covers the ways into a device wizard from the home page: the list of kinds, the list of
 * generations and the barcode on a box. Each test signs in through `start` and opens the list
 * through `openList`, after arranging in the simulated cloud or phone whatever the app should
 * find. The ways in end at the same preflight step, which the tests recognise by its URL.
 */
import { Page } from '@playwright/test';
import { DeviceSkuUpc } from '../src/app/enrollment/models/device-sku-upc.ts';
import { expectAccessible } from './support/accessibility.ts';
import { expect, storeSignIn, test } from './support/app.ts';
import { answerAlert, chooseInSheet } from './support/dialogs.ts';
import { doubleTap } from './support/double-tap.ts';
import { phoneState, startPhoneWith, steerPhone } from './support/hardware.ts';
import { arriveAt } from './support/pages.ts';

test.use({ build: 'local-phone' });

const wizard = '**/enrollment/vantra-smart/preflight-check';
const kinds = (page: Page) => page.locator('app-enrollment-device-type-selection');
const generations = (page: Page) => page.locator('app-enrollment-device-generation-selection');

/**
 * Signs in before the first page load and closes the tour that greets the account. The returned id
 * lets a test tie cloud records to this person.
 */
async function start(page: Page): Promise<number> {
  const { userId } = await storeSignIn(page);
  await page.goto('/');
  await page.getByRole('dialog', { name: 'Tour' }).getByRole('button', { name: 'Close' }).click();
  return userId;
}

/**
 * Waits for a device card first, so the menu is opened on a home whose devices are showing. It can
 * be called again after a fresh load, but doesn't close the tour, so `start` has to come first.
 */
async function openList(page: Page): Promise<void> {
  await expect(page.locator('app-iot-device-card').first()).toBeVisible();
  await page.locator('app-landing-tab-devices').getByRole('button', { name: 'Add to this home' }).click();
  await chooseInSheet(page, 'Add Device');
  await expect(kinds(page)).toBeVisible();
}

test('a bridge in beta is released to those with the role only', async ({ page, cloud }) => {
  await cloud.change('HcsApp', 'SMART_BRIDGE', { releaseRestriction: 'BETA' });
  const personId = await start(page);
  await openList(page);
  // A locator is looked up anew at each use, so this one still serves after the page is loaded
  // again below.
  const bridge = kinds(page).locator('ion-item', { hasText: 'Wi-Fi Bridge' });
  await expect(bridge).toContainText('Not released to this account');

  const role = await cloud.named('HcsRole', 'VANTRA_SMART_BETA');
  // Points an existing mapping at this person; the load that follows lets the app read the new
  // role.
  await cloud.change('HcsRoleMapping', 1, { personId, hcsRoleId: role.id });
  await page.goto('/');
  await openList(page);
  // Compares the full text, so the note about the release must be gone; a check for contained text
  // would pass with it still there.
  await expect(bridge).toHaveText('Wi-Fi Bridge');
  await bridge.click();
  await page.waitForURL(wizard);
});

test('a no-neutral switch needs a bridge, and leaving the set-up needs a yes', async ({ page, cloud }) => {
  const [bridge] = await cloud.records('IotBridge');
  const cabin = await cloud.named('Residence', 'Lake Cabin');
  // Moves the bridge to another home before the app loads, so that the home on screen lacks the
  // one a no-neutral switch needs.
  await cloud.change('IotBridge', bridge.id, { residenceId: cabin.id });
  await start(page);
  await openList(page);
  // Closing before a kind is chosen asks nothing, in contrast to the 'Cancel Setup?' at the end of
  // this test.
  await kinds(page).getByRole('button', { name: 'Close' }).click();
  await arriveAt(page, '**/landing-tabs/devices');

  await openList(page);
  await kinds(page).getByRole('button', { name: 'Switch' }).click();
  const noNeutral = generations(page).getByRole('button', { name: 'Switch : No-Neutral QSW04' });
  const modal = page.locator('app-wifi-bridge-required-modal');
  await expect(noNeutral).toBeVisible();
  await expectAccessible(page, 'generations');
  await noNeutral.click();
  await expect(modal).toBeVisible();
  await expectAccessible(page, 'bridge required');
  await modal.getByRole('button', { name: 'Learn More' }).click();
  await expect(modal).toHaveCount(0);
  // 'Learn More' only closes the modal: the list stays, and the same button must open it again.
  await expect(page).toHaveURL(/generation-selection$/);
  await noNeutral.click();
  await modal.getByRole('button', { name: 'Set up WiFi Bridge' }).click();
  await arriveAt(page, wizard);

  await page.goBack();
  await generations(page).getByRole('button', { name: 'Close' }).click();
  await answerAlert(page, 'Cancel Setup?', 'Yes, Exit Setup');
  await page.waitForURL('**/landing-tabs/devices');
});

test('the barcode of a box starts its wizard, after the camera is allowed and other scans failed', async ({ page }) => {
  const box = { text: DeviceSkuUpc.SKU_QDM02_A, format: 'UPC_A' };
  const show = (...barcodes: unknown[]) => steerPhone(page, { barcodes });
  await startPhoneWith(page, { camera: 'prompt' });
  await start(page);
  await openList(page);
  const scan = kinds(page).getByRole('button', { name: 'Scan Box Barcode' });

  const failure = 'Could not determine device type';

  await doubleTap(scan);
  await answerAlert(page, 'to scan product barcodes', 'Cancel');
  await answerAlert(page, 'Camera permission required', /^ok/i);

  // Three results for three scans: an error, the right digits under the wrong format, and null for
  // a scan closed by hand. The first two each bring the failure dialog, whose 'Try Again' starts
  // the next scan; the second shows that matching digits alone are not enough.
  await show('failure', { ...box, format: 'EAN_13' }, null);
  await scan.click();
  await answerAlert(page, 'to scan product barcodes', 'Continue');
  await answerAlert(page, failure, 'Try Again');
  // The third scan is closed by the person: a dialog after it would cover the button.
  await answerAlert(page, failure, 'Try Again');
  // An empty queue proves that the third scan took its null before new barcodes are set.
  await expect.poll(async () => (await phoneState(page)).barcodes).toEqual([]);

  await show(box);
  // Permission was granted in the round before, so this scan leads to the wizard with no question
  // between.
  await scan.click();
  await arriveAt(page, wizard);
  await expect(page.locator('ion-alert, ion-loading')).toHaveCount(0);
});
