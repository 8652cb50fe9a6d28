/*
 * Checks the power helpers together on each value. Neither "on" nor a missing state is on or off,
 * yet both toggle to ON, because only the exact text ON toggles to OFF.
 */
import { expect, it } from 'vitest';
import { isOff, isOn, isPositiveInteger, sanitizeOnOffState, toggle } from './on-off-state';

it.each([
  ['ON', 'ON', true, false, 'OFF'],
  ['OFF', 'OFF', false, true, 'ON'],
  ['on', 'OFF', false, false, 'ON'],
  [undefined, 'OFF', false, false, 'ON'],
])('power %s', (value, sanitized, on, off, toggled) => {
  expect([sanitizeOnOffState(value), isOn(value), isOff(value), toggle(value)]).toEqual([sanitized, on, off, toggled]);
});

it('takes only whole numbers above 0 for a record id', () => {
  expect([1, 0, -1, 1.5, '3', null, undefined].filter(isPositiveInteger)).toEqual([1]);
});
