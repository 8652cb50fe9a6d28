/**
 * Energy reading of one breaker at one moment; `timestamp` may be text or a `Date`, so convert it
 * before comparing.
 */
export interface ResidentialBreakerSnapshot {
  id?: number;
  residentialBreakerId: string;
  timestamp: string | Date;
  /** kWh */
  energyConsumption: number;
  position: number;
}
