/*
 * Links a person to an organization by their ids, with a status and an access value; a loaded
 * `person` carries only mail address and names.
 */
import type { Person } from './person';
import { recordClass } from './record-class';

/** A person's place in an organization. */
export interface ResidentialOrganizationPermission {
  id: number;
  personId: number;
  residentialOrganizationId: number;
  status: string;
  access: string;
  created?: string;
  person?: Pick<Person, 'email' | 'firstName' | 'lastName'>;
}

export const ResidentialOrganizationPermission = recordClass<ResidentialOrganizationPermission>(
  'ResidentialOrganizationPermission',
);
