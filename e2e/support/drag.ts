import type { Locator, Page } from '@playwright/test';

/** Drags the row by its handle to the place of another row. */
export async function drag(page: Page, row: Locator, target: Locator): Promise<void> {
  const handle = row.locator('ion-reorder');
  await handle.hover(); // waits until the page and its rows stand still
  const from = (await handle.boundingBox())!;
  const to = (await target.boundingBox())!;
  await page.mouse.move(from.x + 20, from.y + 20);
  await page.mouse.down();
  await page.mouse.move(from.x + 20, to.y + to.height / 2, { steps: 10 });
  await page.mouse.up();
}
