/*
 * Checks the number of zones and, with three of them, that a written place wins over the last part
 * of the id.
 */
import { expect, it } from 'vitest';
import { timeZones } from './time-zones';

it('names each zone by its place unless it has a name of its own', () => {
  expect(timeZones).toHaveLength(153);
  expect(timeZones.filter(({ id }) => /Phoenix|Buenos|Cancun/.test(id))).toEqual([
    { id: 'America/Argentina/Buenos_Aires', name: '(GMT-03:00) Buenos Aires' },
    { id: 'America/Cancun', name: '(GMT-05:00) America Cancun' },
    { id: 'America/Phoenix', name: '(GMT-07:00) Mountain Time - Arizona' },
  ]);
});
