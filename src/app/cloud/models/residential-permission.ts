import { recordClass } from './record-class';

/** Opens either a whole account or, when shared, a single residence to a person. */
export interface ResidentialPermission {
  id: number;
  personId?: number;
  residentialAccountId?: number | null;
  residenceId?: number | null;
}

export const ResidentialPermission = recordClass<ResidentialPermission>('ResidentialPermission');
