import { recordClass } from './record-class';

/** A breaker of a panel. Members that end in 2 belong to the second pole. */
export interface ResidentialBreaker {
  id: string;
  residentialBreakerPanelId: string;
  residentialBreakerFirmwareId?: number | null;
  name: string;
  /** place in the panel; 0 when it has none yet */
  position: number;
  poles: number;
  model?: string;
  hwVersion?: string;
  branchType?: string;
  series?: string;
  serialNumber?: string;
  manufacturer?: string;
  mfgDate?: string;
  mfgPlantCode?: string;
  mfgProductionLine?: string;
  mfgTesterVersion?: string;
  pcbNumber?: string;
  /** amperes */
  currentRating?: number;
  currentState?: string;
  currentState2?: string;
  currentStatePrev?: string;
  currentStatePrev2?: string;
  operationalState?: string | null;
  operationalState2?: string | null;
  diagnostics?: number;
  blinkLED?: boolean;
  /** true trips the breaker */
  remoteTrip?: boolean;
  /** fed by solar cells or a generator */
  energyIntake?: boolean;
  /** the two metering halves of a composite breaker; empty otherwise */
  hsbmaId?: string;
  hsbmaId2?: string;
  /** the composite that a half belongs to; known in the app only */
  hsbmaVirtualRootId?: string | null;
  rmsCurrent?: number;
  rmsCurrent2?: number;
  rmsVoltage?: number;
  rmsVoltage2?: number;
  /** watts; may be negative */
  power?: number;
  power2?: number;
  /** kWh */
  energyConsumption?: number;
  energyConsumption2?: number;
  lineFrequency?: number;
  lineFrequency2?: number;
  powerFactor?: number;
  powerFactor2?: number;
  powerQuality?: number;
  powerQuality2?: number;
  reactivePower?: number;
  reactivePower2?: number;
  overCurrent?: boolean;
  overVoltage?: boolean;
  underVoltage?: boolean;
  meterChipOk?: boolean;
  /** dBm */
  bleRSSI?: number;
  firmwareVersionBLE?: string;
  firmwareVersionMeter?: string;
  firmwareVersionSiLabs?: string;
  updateAvailability?: string;
  /** "UPDATING" while an update runs, "ERROR" when it failed */
  updateStatus?: string | null;
  updateVersion?: string;
  online?: string | null;
  offline?: string | null;
  created?: string;
  lastUpdated?: string;
  status?: string | null;
}

export const ResidentialBreaker = recordClass<ResidentialBreaker>('ResidentialBreaker');
