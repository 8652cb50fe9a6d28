/*
 * Checks the ratio helpers at their limits: 5 of 0 becomes 5 / 0.01 = 500, cut to 1.
 */
import { ratioOf, ratioToPercent } from './ratio';

it.each([
  ['part of a total', 5, 10, 0.5],
  ['total of nothing', 5, 0, 1],
  ['nothing of nothing', 0, 0, 0],
  ['below the range', -1, 10, 0],
])('%s', (_, value, total, ratio) => expect(ratioOf(value, total)).toBe(ratio));

it('never shows more than 100 percent', () => expect(ratioToPercent(1.2)).toBe(100));
