import { recordClass } from './record-class';
import type { Residence } from './residence';

export interface InstallerApplication {
  id?: number;
  /** "approved" once the maker has accepted the organization */
  status: string;
}

/** A company of installers. */
export interface ResidentialOrganization {
  id: number;
  name: string;
  residences?: Residence[];
  installerApplications?: InstallerApplication[];
}

export const ResidentialOrganization = recordClass<ResidentialOrganization>('ResidentialOrganization');
