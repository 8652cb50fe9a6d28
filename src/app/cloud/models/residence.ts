import type { Person } from './person';
import { recordClass } from './record-class';

export interface GeoPoint {
  lat: number;
  lng: number;
}

export interface ResidenceTimezone {
  /** IANA name */
  id: string;
  /** label with the offset */
  name: string;
}

export interface Residence {
  id: number;
  name: string;
  street?: string;
  subpremise?: string;
  locality?: string;
  region?: string;
  postcode?: string;
  country?: string;
  timezone?: ResidenceTimezone;
  /** Chosen on the map; stays in the app. */
  geopoint?: GeoPoint;
  residentialAccountId?: number | null;
  residentialOrganizationId?: number | null;
  /** Asks the cloud to tidy the address of a new residence. */
  normalize?: boolean;
  /** "HOME" or "AWAY" */
  status?: string;
  /** price of a kWh */
  energyCost?: number;
  isRandomEnabled?: boolean;
  isOnHomeActivityEnabled?: boolean;
  isOnAwayActivityEnabled?: boolean;
  transferPending?: boolean;
}

export const Residence = recordClass<Residence>('Residence');

/** An entry of a residence's or an organization's list of people and open invitations. */
export interface PermissionEntry {
  /** "owner" for the owner's own entry */
  access?: string;
  /** "active" or "pending" */
  status?: string;
  invitationId?: number;
  invitation?: { email: string };
  person?: Pick<Person, 'email' | 'firstName' | 'lastName'>;
}
