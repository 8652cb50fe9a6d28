import { expect, Locator, Page } from '@playwright/test';

type Text = string | RegExp;

/** This very overlay, once it has come to rest: a tap can miss it before, and another one with its words may follow. */
async function opened(overlay: Locator): Promise<Locator> {
  await overlay.waitFor();
  const id = await overlay.evaluate(async (element) => {
    await Promise.allSettled(element.getAnimations({ subtree: true }).map(({ finished }) => finished));
    return element.id;
  });
  return overlay.page().locator(`#${id}`);
}

/** An overlay that fades out lets taps through to the page, while its own buttons can still be found. */
async function closeBy(overlay: Locator, control: Locator): Promise<void> {
  await control.click();
  await expect(overlay).toHaveCount(0);
}

/** The alert that holds the text, fully open. */
export const openAlert = (page: Page, text: Text) => opened(page.locator('ion-alert', { hasText: text }));

/** Answers the alert that holds the text, and waits until it has gone. An only button needs no name. */
export async function answerAlert(page: Page, text: Text, button?: Text): Promise<void> {
  const alert = await openAlert(page, text);
  await closeBy(alert, alert.getByRole('button', { name: button, exact: true }));
}

/** Ticks an option of the alert that a select has opened, confirms it, and waits until the alert has gone. */
export async function chooseInAlert(page: Page, option: string): Promise<void> {
  const alert = await openAlert(page, option);
  await alert.getByRole('radio', { name: option }).click();
  await closeBy(alert, alert.getByRole('button', { name: /^ok$/i }));
}

/** Taps an option of the action sheet, and waits until the sheet has gone. */
export async function chooseInSheet(page: Page, option: Text): Promise<void> {
  const sheet = await opened(page.locator('ion-action-sheet'));
  await closeBy(sheet, sheet.locator('button').getByText(option, { exact: true }));
}

/** Opens a select whose options come in an action sheet, and chooses one. */
export async function choose(select: Locator, option: Text): Promise<void> {
  await select.click();
  await chooseInSheet(select.page(), option);
}

/** Taps the button that closes a modal, and waits until the modal has gone. */
export const closeModal = (modal: Locator, button: string) =>
  closeBy(modal, modal.getByRole('button', { name: button, exact: true }));
