/*
 * Checks how an address is put into words, which typed streets may be saved, and how a location is
 * compared with a residence.
 */
import { expect, it } from 'vitest';
import { canSaveStreet, fullAddressOf, isLocatedAt, shortAddressOf } from './residence-location';

const town = { locality: 'Lehi', region: 'UT', postcode: '84043', country: 'United States' };

// Empty parts leave no stray separators. Without a street the full form falls back to the short
// one, which has no postcode; with only a street the short form falls back to that.
it.each([
  ['all parts', { street: '12 Main Street', ...town }, '12 Main Street Lehi, UT 84043', 'Lehi, UT, United States'],
  ['a typed street', { street: '12 Main Street', locality: '', region: '' }, '12 Main Street', '12 Main Street'],
  ['no street', town, 'Lehi, UT, United States', 'Lehi, UT, United States'],
  ['nothing', {}, '', ''],
])('reads an address of %s', (_, location, full, short) => {
  expect([fullAddressOf(location), shortAddressOf(location)]).toEqual([full, short]);
});

// Three words parted by white space are needed, and the trailing space of "12 Main " does not add
// one. An empty or missing street passes.
it.each([
  ['Main Street', false],
  ['12 Main ', false],
  ['12 Main Street', true],
  ['', true],
  [undefined, true],
])('the street "%s" can be saved: %s', (street, answer) => expect(canSaveStreet(street)).toBe(answer));

// The zones are compared by their JSON text, so a copy counts as equal. Fields that the location
// does not name, here the town, are not compared.
it('tells a change of the time zone from the same zone in another record', () => {
  const residence = { ...town, timezone: { id: 'America/Denver', name: 'Mountain Time' } };
  expect(isLocatedAt(residence, { timezone: { ...residence.timezone } })).toBe(true);
  expect(isLocatedAt(residence, { timezone: { id: 'America/Phoenix', name: 'Arizona' } })).toBe(false);
});
