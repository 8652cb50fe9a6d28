/*
 * Pins the borders between fan steps. The level becomes a whole number before the nearest step is
 * sought, so 12.9 counts as 12 and gives 0, while 13 gives 25.
 */
import { expect, it } from 'vitest';
import { getFanSpeedLevelTextKey, snapFanSpeedLevel } from './fan-speed';

it.each([
  [0, 0],
  [12, 0],
  [12.9, 0],
  [13, 25],
  [38, 50],
  [63, 75],
  [88, 100],
  [150, 100],
  [-20, 0],
  ['60', 50],
  ['abc', 0],
  [undefined, 0],
])('snaps %s to %s', (level, step) => expect(snapFanSpeedLevel(level)).toBe(step));

it('names a step, and nothing between two steps', () => {
  expect([100, 50, 30].map(getFanSpeedLevelTextKey)).toEqual(
    ['MAX', 'MEDIUM', 'OFF'].map((name) => `FAN_SPEED_CONTROLLER_BUTTONS.${name}`),
  );
});
