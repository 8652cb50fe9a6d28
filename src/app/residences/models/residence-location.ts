import type { Residence } from '../../cloud/models/residence';

const fields = ['street', 'subpremise', 'locality', 'country', 'region', 'postcode', 'timezone'] as const;

/** Where a residence is. */
export type ResidenceLocation = Partial<Pick<Residence, (typeof fields)[number]>>;

/** A copy of the fields that the residence has. */
export function locationOf(residence: ResidenceLocation): ResidenceLocation {
  return Object.fromEntries(fields.filter((name) => name in residence).map((name) => [name, residence[name]]));
}

/** Whether the residence has all that the location says. */
export function isLocatedAt(residence: ResidenceLocation, location: ResidenceLocation): boolean {
  const text = (value: unknown) => JSON.stringify(value) ?? '';
  return fields.every((name) => !(name in location) || text(location[name]) === text(residence[name]));
}

const join = (separator: string, ...parts: (string | undefined)[]) => parts.filter(Boolean).join(separator);

/** "12 Main Street Lehi, UT 84043", or the town where no street is known. */
export function fullAddressOf({ street, locality, region, postcode, country }: ResidenceLocation): string {
  if (!street) return locality ? shortAddressOf({ locality, region, country }) : '';
  return join(' ', street, join(', ', locality, join(' ', region, postcode)));
}

/** "Lehi, UT, United States", or the street where nothing else is known. */
export function shortAddressOf({ street, locality, region, country }: ResidenceLocation): string {
  return join(', ', locality, region, country) || (street ?? '');
}

/** A typed address needs at least a number and a street of two words. */
export function canSaveStreet(street: string | undefined): boolean {
  return !street || /^\s*\S+(?:\s+\S+){2,}/.test(street);
}
