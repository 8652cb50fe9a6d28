import { expect, Page, Request, test } from '@playwright/test';
import { findCutTexts } from './cut-texts.ts';
import { expectAtRest } from './pages.ts';

const controls =
  'a[href], button, input, textarea, ion-button, ion-toggle, ion-checkbox, ion-radio, ion-range, ion-segment-button, ' +
  'ion-tab-button, ion-select, ion-item[button], [role=button], [role=switch], [role=checkbox], [role=link]';

/** Controls that a fingertip misses: the area that takes their taps is less than 44 pixels high or wide. */
function findSmallTargets(selector: string): string[] {
  const fingertip = 44;
  return [...document.querySelectorAll<HTMLElement>(selector)].flatMap((control) => {
    if (control.parentElement!.closest(selector)) return [];
    control.scrollIntoView({ block: 'center', behavior: 'instant' });
    const { left, top, width, height } = control.getBoundingClientRect();
    const takesTap = (x: number, y: number) => {
      const hit = document.elementFromPoint(left + width / 2 + x, top + height / 2 + y);
      return !!hit && (control.contains(hit) || !!hit.closest('label, ion-item')?.contains(control));
    };
    const reach = (x: number, y: number) => {
      let distance = 0;
      while (distance < fingertip && takesTap(x * (distance + 1), y * (distance + 1))) distance++;
      return distance;
    };
    const area = [reach(-1, 0) + reach(1, 0), reach(0, -1) + reach(0, 1)];
    // Half a pixel is lost at either end. Without any area the control is disabled or covered.
    if (!takesTap(0, 0) || Math.min(...area) >= fingertip - 2) return [];
    return [
      `${control.localName} "${control.ariaLabel ?? control.textContent?.trim()}" takes taps on ${area.join(' x ')}`,
    ];
  });
}

async function findBrokenRules(): Promise<string[]> {
  /** What axe takes for a fault because it can't see into Ionic's fields, by the component that holds the element. */
  const mistakes: Record<string, string> = {
    'scrollable-region-focusable': 'ion-content:has(input:enabled, textarea:enabled)',
    'color-contrast': 'ion-select.select-disabled',
  };
  const runOnly = ['wcag2a', 'wcag2aa', 'wcag21a', 'wcag21aa', 'wcag22aa'];
  const options = { runOnly, resultTypes: ['violations'], elementRef: true };
  const { violations } = await (window as any).axe.run(document, options);
  return violations.flatMap(({ id, nodes }: any) =>
    nodes
      .filter(({ element }: any) => !(id in mistakes && element.getRootNode().host?.matches(mistakes[id])))
      .map(({ target }: any) => `${id}: ${target}`),
  );
}

/** The source files of the pages on screen; under a modal only its own. */
function findPages(): string[] {
  const top = [...document.querySelectorAll('ion-modal.show-modal')].at(-1) ?? document;
  return [...top.querySelectorAll('*')]
    .filter((element) => element.localName.startsWith('app-') && !element.closest('.ion-page-hidden'))
    .map((element) => (window as any).ng.getComponent(element)?.constructor.ɵcmp.debugInfo?.filePath)
    .filter((file) => file?.endsWith('.page.ts'));
}

/** Checks the screen as it is: axe's rules, the size of touch areas, and that French and Spanish would fit. */
export async function expectAccessible(page: Page, place: string): Promise<void> {
  await expectAtRest(page);
  // A modal that is on its way out would be checked in place of the page.
  await expect(page.locator('ion-modal[style*="pointer-events: none"]')).toHaveCount(0);
  await page.evaluate(async () => {
    // The end of one transition can start the next, in a child that inherits the property.
    for (let round = 0; round < 5; round++) {
      const passing = document.getAnimations().filter(({ effect }) => effect?.getComputedTiming().endTime !== Infinity);
      await Promise.allSettled(passing.map(({ finished }) => finished));
    }
  });
  for (const file of await page.evaluate(findPages))
    test.info().annotations.push({ type: 'checked', description: file });
  if (await page.evaluate(() => !('axe' in window)))
    await page.addScriptTag({ path: 'node_modules/axe-core/axe.min.js' });
  const faults = await page.evaluate(findBrokenRules);
  faults.push(...(await page.evaluate(findSmallTargets, controls)), ...(await findCutTexts(page)));
  expect.soft(faults, place).toEqual([]);
}

/** Opens one address after the other in the running app, and checks each page once it has all that it asked for. */
export async function expectUsable(page: Page, addresses: string[]): Promise<void> {
  const running = new Set<Request>();
  page.on('request', (request) => request.url().includes('/api/') && running.add(request));
  page.on('requestfinished', (request) => running.delete(request));
  page.on('requestfailed', (request) => running.delete(request));
  const unfinished = page.locator(
    '.ion-page-invisible, ion-loading, app-list-spinner:visible, app-load-failure:visible',
  );
  await expect(page.locator('ion-router-outlet > .ion-page:not(app-splash-screen)').last()).toBeVisible();
  for (const address of addresses) {
    await expect(unfinished).toHaveCount(0);
    await page.evaluate(async (address) => {
      const app = (window as any).ng.getComponent(document.querySelector('app-root'));
      await app.session.waitForBootstrap();
      await app.navController.navigateRoot(address, { animated: false });
    }, address);
    await expect.poll(async () => (await unfinished.count()) + running.size, address).toBe(0);
    await expectAccessible(page, address);
    expect.soft(decodeURIComponent(page.url())).toContain(address);
  }
}
