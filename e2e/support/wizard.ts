import { expect, Locator, Page } from '@playwright/test';

export const tap = (within: Locator, name: string | RegExp) =>
  within.getByRole('button', { name, exact: true }).click();

export const tick = (within: Locator, name: string) => within.getByRole('checkbox', { name }).click();

/** Answers the alert that holds the text, and waits until it has gone. */
export async function answerAlert(page: Page, text: string, button: string | RegExp): Promise<void> {
  const alert = page.locator('ion-alert', { hasText: text });
  const shown = page.locator(`#${await alert.getAttribute('id')}`);
  await tap(shown, button);
  await expect(shown).toHaveCount(0);
}
