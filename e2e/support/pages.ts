import { expect, Page } from '@playwright/test';

/** The page on top. Those below it stay in the document. */
export const shown = (page: Page) =>
  page.locator('ion-router-outlet > .ion-page:not(.ion-page-hidden)').filter({ visible: true }).last();

/** Until no page slides in or out. Meanwhile a locator finds the controls of both. */
export async function expectAtRest(page: Page): Promise<void> {
  const [coming, second] = ['.ion-page-invisible', '.ion-page:not(.ion-page-hidden) ~ .ion-page:not(.ion-page-hidden)'];
  await expect(page.locator(`ion-router-outlet > :is(${coming}, ${second})`)).toHaveCount(0);
}

/** The address changes first, so this also waits until the former page has left. */
export async function arriveAt(page: Page, address: string | RegExp): Promise<void> {
  await page.waitForURL(address);
  await expectAtRest(page);
}

/** Goes to an address within the running app, which keeps its state. */
export const navigate = (page: Page, address: string) =>
  page.evaluate((address) => {
    history.pushState({}, '', address);
    dispatchEvent(new PopStateEvent('popstate', { state: {} }));
  }, address);

/** In a wide window the menu stands open. */
export async function openMenu(page: Page): Promise<void> {
  if (page.viewportSize()!.width < 992) await page.getByRole('button', { name: 'Menu' }).click();
}

/**
 * Until all that the app sends after a pause of less than so many ms has reached the cloud. The page counts them itself:
 * on a busy machine its timers come late.
 */
export const outlast = (page: Page, ms: number) =>
  page.evaluate(async (ms) => {
    await new Promise((resolve) => setTimeout(resolve, ms));
    await fetch('/apiversion');
  }, ms);

/** Everything that the page writes to the console from now on, the app's log included. */
export function consoleOf(page: Page): string[] {
  const lines: string[] = [];
  page.on('console', (message) => lines.push(message.text()));
  return lines;
}
