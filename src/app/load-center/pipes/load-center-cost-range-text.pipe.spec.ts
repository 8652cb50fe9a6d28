/*
 * Checks the cost range text for both forms of input and for its defaults.
 */
import { LoadCenterCostRangeTextPipe } from './load-center-cost-range-text.pipe';

/**
 * Date counts months from 0, so 2 is March and 4 is May.
 */
const [start, end] = [new Date(2025, 2, 1), new Date(2025, 4, 31)];

it.each<[string, Parameters<LoadCenterCostRangeTextPipe['transform']>, string]>([
  ['a range outranks an end date', [{ start, end }, start], 'Mar 1 - May 31'],
  ['two dates in a form of their own', [start, end, 'MMMM dd, y', ' to '], 'March 01, 2025 to May 31, 2025'],
  ['an empty form and separator count as none', [start, end, '', ''], 'Mar 1 - May 31'],
])('the text of a cost range: %s', (_, given, text) => {
  expect(new LoadCenterCostRangeTextPipe().transform(...given)).toBe(text);
});
