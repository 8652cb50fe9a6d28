import { expect, Locator, Page } from '@playwright/test';

type Text = string | RegExp;

/** This very overlay, once it has come to rest: a tap can miss it before, and another one with its words may follow. */
async function opened(overlay: Locator): Promise<Locator> {
  await expect(overlay).toBeVisible({ timeout: 20_000 });
  const id = await overlay.evaluate(async (element) => {
    await Promise.allSettled(element.getAnimations({ subtree: true }).map(({ finished }) => finished));
    return element.id;
  });
  return overlay.page().locator(`#${id}`);
}

async function closeBy(overlay: Locator, name?: Text): Promise<void> {
  await overlay.getByRole('button', { name, exact: true }).click();
  await expect(overlay).toHaveCount(0);
}

/** Answers the alert that holds the text, and waits until it has gone. An only button needs no name. */
export async function answerAlert(page: Page, text: Text, button?: Text): Promise<void> {
  await closeBy(await opened(page.locator('ion-alert', { hasText: text })), button);
}
