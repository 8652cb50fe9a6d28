import { expect, Page } from '@playwright/test';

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

export async function expectAccessible(page: Page, place: string): Promise<void> {
  await page.evaluate(async () => {
    const passing = document.getAnimations().filter(({ effect }) => effect?.getComputedTiming().endTime !== Infinity);
    await Promise.allSettled(passing.map(({ finished }) => finished));
  });
  await page.addScriptTag({ path: 'node_modules/axe-core/axe.min.js' });
  const faults = await page.evaluate(async () => {
    const runOnly = ['wcag2a', 'wcag2aa', 'wcag21a', 'wcag21aa', 'wcag22aa'];
    const { violations } = await (window as any).axe.run(document, { runOnly, resultTypes: ['violations'] });
    return violations.flatMap(({ id, nodes }: any) => nodes.map(({ target }: any) => `${id}: ${target}`));
  });
  expect.soft([...faults, ...(await page.evaluate(findSmallTargets, controls))], place).toEqual([]);
}
