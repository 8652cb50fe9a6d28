/*
 * Renders the bar graph for several lists of values and compares each row, as bar width and text,
 * with what is expected. The points carry no labels, so a row's text is its value alone.
 */
import { TestBed } from '@angular/core/testing';
import { provideTranslateService } from '@ngx-translate/core';
import { expect, it } from 'vitest';
import { LoadCenterBreakerConsumptionGraphComponent } from './load-center-breaker-consumption-graph.component';

// In the first case 2 of 8.004 is 24.99 percent, rounded to 25, and -1 keeps its text but gets no
// width.
it.each([
  ['currency', [8.004, 2, -1], ['100% $8.00', '25% $2.00', '0% -$1.00']],
  ['raw', [0.1 + 0.2], ['100% 0.3']],
  ['raw', [0, 0], ['0% 0', '0% 0']],
  ['raw', [], []],
])('%s values %j give the bars %j', async (valueType, values, bars) => {
  TestBed.configureTestingModule({ providers: [provideTranslateService()] });
  const fixture = TestBed.createComponent(LoadCenterBreakerConsumptionGraphComponent);
  fixture.componentRef.setInput('valueType', valueType);
  fixture.componentRef.setInput(
    'dataPoints',
    values.map((value) => ({ value })),
  );
  await fixture.whenStable();
  const graph: HTMLElement = fixture.nativeElement;
  const widthOf = (row: Element) => Math.round(parseFloat(row.querySelector<HTMLElement>('.bar')!.style.width));
  expect([...graph.querySelectorAll('li')].map((row) => `${widthOf(row)}% ${row.textContent}`)).toEqual(bars);
  // The note must show exactly when no bars are expected; without loaded translations the key
  // itself is rendered.
  expect(graph.textContent!.includes('NO_DATA_AVAILABLE')).toBe(!bars.length);
});
