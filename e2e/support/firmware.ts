/*
 * Takes tests through the app's firmware updates: some helpers find and open the updates page,
 * others set releases and a role in the local cloud through `CloudControls`.
 */
import { expect, Locator, Page } from '@playwright/test';
import type { CloudControls } from './cloud-controls.ts';
import { passTime } from './hardware.ts';
import { openMenu } from './pages.ts';

export const updatesPage = (page: Page) => page.locator('app-system-updates');
export const updateRow = (page: Page, name: string) => page.locator('app-update-device-card', { hasText: name });
export const updateModal = (page: Page) => page.locator('app-local-wifi-ota-update-modal');

/** From a page that has the menu. */
export async function openUpdates(page: Page): Promise<void> {
  await openMenu(page);
  await page.locator('app-side-menu ion-item', { hasText: 'System Updates' }).click();
  await expect(updatesPage(page)).toBeVisible();
}

/** Runs the page's clock until the text shows. */
export async function waitForText(within: Locator, text: string): Promise<void> {
  const shown = within.getByText(text);
  // At most 600 steps of 250 ms, ending early once the text shows; the page's clock must be
  // installed beforehand.
  await passTime(within.page(), 150_000, shown);
  await expect(shown).toBeVisible();
}

export async function changeRelease(cloud: CloudControls, model: string, changes: object): Promise<void> {
  const release = (await cloud.records('FirmwareRelease')).find((each) => each.model === model);
  // Without a release of this model the change goes to id 100. A `model` within `changes` wins,
  // being spread last.
  await cloud.change('FirmwareRelease', release?.id ?? 100, { model, ...changes });
}

export async function grantSideLoading(cloud: CloudControls): Promise<void> {
  // The lookup by name fails the test if the role is absent.
  const role = await cloud.named('HcsRole', 'VANTRA_SMART_SIDELOAD');
  await cloud.change('HcsRoleMapping', 1, { personId: 1, hcsRoleId: role.id });
}
