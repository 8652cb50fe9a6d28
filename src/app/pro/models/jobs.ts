import type { Residence } from '../../cloud/models/residence';
import type { Address } from '../../residences/models/places';

/** An address in its parts, with the line that stood in the field when it was confirmed or picked. */
export interface KnownAddress {
  line: string;
  address: Address;
}

/** The address of a job from what its field holds. Text of which the parts aren't known counts as the town. */
export function jobAddress(text: string, known?: KnownAddress): Address {
  const hasParts = known?.line === text && Object.values(known.address).some(Boolean);
  const parts: Address = hasParts ? known.address : { locality: text };
  const { street = '', locality = '', region = '', postcode = '', country = '' } = parts;
  return { street, locality, region, postcode, country };
}

export function jobTitle({ name, street, subpremise }: Pick<Residence, 'name' | 'street' | 'subpremise'>): string {
  return subpremise && street ? `${subpremise} ${street}` : name;
}
