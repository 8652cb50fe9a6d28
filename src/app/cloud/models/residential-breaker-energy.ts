import { recordClass } from './record-class';

/** One point of an energy curve. */
export interface ResidentialBreakerEnergy {
  timestamp: string;
  /** kWh */
  energyConsumption?: number;
  /** a date, or the day of the month */
  theDay?: string | number;
  /** 1 to 12 */
  theMonth?: number;
  theYear?: number;
}

export type EnergyPoint = ResidentialBreakerEnergy;

export const ResidentialBreakerEnergy = recordClass<ResidentialBreakerEnergy>('ResidentialBreakerEnergy');
