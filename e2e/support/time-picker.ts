import { expect, type Locator, type Page } from '@playwright/test';

/** A wheel that still turns, as while its sheet opens, ends on whatever option it comes to. */
export async function pick(page: Page, column: string, option: string): Promise<void> {
  const wheel = page.locator(`ion-picker-column[aria-label="${column}"]`);
  const offCentre = async (item: Locator) => {
    const [a, b] = [await wheel.boundingBox(), await item.boundingBox()];
    return a && b ? Math.abs(a.y + a.height / 2 - (b.y + b.height / 2)) : Infinity;
  };
  await wheel.hover();
  await expect.poll(() => offCentre(wheel.locator('.option-active'))).toBeLessThan(2);
  const wanted = wheel.getByText(option, { exact: true });
  await wanted.click();
  await expect.poll(() => offCentre(wanted)).toBeLessThan(2);
}
