import { expect, Locator, Page } from '@playwright/test';

/** A step of the device wizard. Pages that were left stay in the document, so the one on screen is meant. */
export const stepPage = (page: Page, name: string) =>
  page.locator(`app-vantra-smart-enrollment-${name}:not(.ion-page-hidden)`).last();

export const tap = (within: Locator, name: string) => within.getByRole('button', { name, exact: true }).click();

export const tick = (within: Locator, name: string) => within.getByRole('checkbox', { name }).click();

/** Answers the alert that holds the text, and waits until it has gone. */
export async function answerAlert(page: Page, text: string, button: string): Promise<void> {
  const alert = page.locator('ion-alert', { hasText: text });
  const shown = page.locator(`#${await alert.getAttribute('id')}`);
  await tap(shown, button);
  await expect(shown).toHaveCount(0);
}

/** From the list of kinds on screen to the first step, or to whatever comes instead. */
export async function chooseKind(page: Page, kind: string, generation?: string): Promise<void> {
  await tap(page.locator('app-enrollment-device-type-selection'), kind);
  if (!generation) return;
  await page.locator('app-enrollment-device-generation-selection').getByRole('button', { name: generation }).click();
}

export const passPreflight = (page: Page) => tap(stepPage(page, 'preflight-check'), "Yes, let's go!");

/** Ticks a row of a list step and goes on. */
export async function pick(page: Page, step: string, row: string): Promise<void> {
  await tick(stepPage(page, step), row);
  await tap(stepPage(page, step), 'Next');
}

/** From the list of networks to the join. */
export async function joinNetwork(page: Page, ssid = 'Maple Street', password = 'maple-syrup-12'): Promise<void> {
  await pick(page, 'select-wifi-network', ssid);
  const step = stepPage(page, 'enter-wifi-password');
  await step.locator('input[name=wifi-password]').fill(password);
  await tap(step, 'Next');
}

export async function giveName(page: Page, name: string): Promise<void> {
  const step = stepPage(page, 'enter-device-name');
  await step.getByRole('textbox').fill(name);
  await tap(step, 'Next');
}
