/*
 * Feeds address components through the whole path from raw place to address, varying only the
 * street parts.
 */
import { expect, it } from 'vitest';
import { parseResidenceLocationOptionsFromRawPlace } from './places';

it.each([
  [
    '12 Main Street',
    [
      ['street_number', '12'],
      ['route', 'Main Street', 'Main St'],
    ],
  ],
  ['12', [['street_number', '12']]],
  ['', [['route', 'Main Street', 'Main St']]],
])('reads the street "%s" of a place', (street, parts) => {
  // A part without a short name reuses its long one. Only the first type counts as the key, so
  // "political" is ignored.
  const address_components = [
    ...parts,
    ['country', 'Canada', 'CA'],
    ['administrative_area_level_1', 'Québec', 'QC'],
  ].map(([type, long_name, short_name = long_name]) => ({ types: [type, 'political'], long_name, short_name }));
  // `toEqual` skips undefined properties, which is why the absent locality and postcode need no
  // mention.
  expect(parseResidenceLocationOptionsFromRawPlace({ address_components })).toEqual({
    street,
    country: 'Canada',
    region: 'QC',
  });
});
