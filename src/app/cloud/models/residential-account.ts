import { recordClass } from './record-class';

/** Owns residences. A person reaches it through a permission. */
export interface ResidentialAccount {
  id: number;
}

export const ResidentialAccount = recordClass<ResidentialAccount>('ResidentialAccount');
