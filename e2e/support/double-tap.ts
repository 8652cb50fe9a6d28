import { Locator } from '@playwright/test';

/** Two taps so quick that nothing is drawn between them: neither an overlay nor a disabled button stops the second. */
export async function doubleTap(button: Locator): Promise<void> {
  await button.click({ trial: true });
  await button.evaluate((element: HTMLElement) => {
    element.click();
    element.click();
  });
}
