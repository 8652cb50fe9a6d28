import type { Residence } from '../../cloud/models/residence';

/** A place as the maps service describes it. */
export interface Place {
  address_components?: { types: string[]; long_name: string; short_name: string }[];
}

/** The parts of a place's address by their type. */
export type NormalizedPlace = Partial<Record<string, string>>;

export type Address = Pick<Residence, 'street' | 'locality' | 'region' | 'postcode' | 'country'>;

const writtenOut = ['route', 'locality', 'country'];

export function normalizePlaceResult(place: Place): NormalizedPlace {
  return Object.fromEntries(
    (place.address_components ?? []).map(({ types: [type], long_name, short_name }) => [
      type,
      writtenOut.includes(type) ? long_name : short_name,
    ]),
  );
}

/** A street without a house number is no address, so it is left out. */
export function parseResidenceLocationOptionsFromNormalizedPlace(place: NormalizedPlace): Address {
  const { street_number, route } = place;
  return {
    street: street_number ? [street_number, route].filter(Boolean).join(' ') : '',
    locality: place['locality'],
    region: place['administrative_area_level_1'],
    postcode: place['postal_code'],
    country: place['country'],
  };
}

export function parseResidenceLocationOptionsFromRawPlace(place: Place): Address {
  return parseResidenceLocationOptionsFromNormalizedPlace(normalizePlaceResult(place));
}
