/*
 * Pins the edge cases of the helpers for on/off states, record ids and ratios, mostly as tables of
 * input and expected result.
 */
import { fromBoolean, isOff, isOn, OnOffState, sanitizeOnOffState, toggle } from './on-off-state';
import { ratioOf, ratioToPercent } from './ratio';
import { isPositiveInteger } from './record-id';

// Lower-case 'on' and undefined are neither on nor off, yet they clean to OFF and therefore toggle
// to ON.
it.each([
  ['ON', { clean: 'ON', on: true, off: false, toggled: 'OFF' }],
  ['OFF', { clean: 'OFF', on: false, off: true, toggled: 'ON' }],
  ['on', { clean: 'OFF', on: false, off: false, toggled: 'ON' }],
  [undefined, { clean: 'OFF', on: false, off: false, toggled: 'ON' }],
])('power %s', (value, expected) => {
  expect({ clean: sanitizeOnOffState(value), on: isOn(value), off: isOff(value), toggled: toggle(value) }).toEqual(expected);
});

it('takes any true value as on', () => expect([1, 0, undefined].map(fromBoolean)).toEqual([OnOffState.ON, OnOffState.OFF, OnOffState.OFF]));

it.each([
  [1, true],
  [0, false],
  [-1, false],
  [1.5, false],
  ['3', false],
  [null, false],
])('%s as an id', (value, valid) => expect(isPositiveInteger(value)).toBe(valid));

// With a total of 0, a positive value counts as full and 0 as empty, so no division by zero shows
// through.
it.each([
  [5, 0, 1],
  [0, 0, 0],
  [-1, 10, 0],
  [5, 10, 0.5],
])('%s of %s', (value, total, ratio) => expect(ratioOf(value, total)).toBe(ratio));

it('never shows more than 100 percent', () => expect(ratioToPercent(1.2)).toBe(100));
