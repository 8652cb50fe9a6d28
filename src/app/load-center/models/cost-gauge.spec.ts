/*
 * Checks a gauge's share, colour and texts at the edges of the quarters and beyond its limits.
 */
import { expect, it } from 'vitest';
import { costGauge } from './cost-gauge';

// 50 of 200 is 0.25, times 4 exactly 1, so a quarter's lower edge already takes the next colour.
it.each([
  [49.99, 200, { color: 'green' }],
  [50, 200, { color: 'yellow', share: 0.25 }],
  [100, 200, { color: 'orange' }],
  [150, 200, { color: 'red' }],
  [1234.5, 200, { color: 'red', share: 1, amount: '$1,234.50' }],
  [-3, 200, { color: 'green', share: 0, amount: '$0.00' }],
  [0.5, 0, { share: 0.5, target: '$1.00' }],
  [1e12, 200, { amount: '$999,999,999.00' }],
])('a cost of %d against a target of %d shows %o', (cost, target, shown) => {
  expect(costGauge(cost, target)).toMatchObject(shown);
});
