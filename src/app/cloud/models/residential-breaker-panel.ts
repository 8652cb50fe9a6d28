import { recordClass } from './record-class';
import type { ResidentialBreaker } from './residential-breaker';

/** A rule that tells the person about a breaker that draws too much for too long. */
export interface CustomNotificationRule {
  breakerId: string;
  /** "HIGH_DRAW_FOR_DURATION_WHILE_ON" or "HIGH_DRAW_FOR_DURATION_WHILE_OFF" */
  triggerType: string;
  name: string;
  comparisonType: string;
  thresholdValue: number;
  thresholdProperty: string;
  /** minutes */
  thresholdDuration: number;
  thresholdDurationTranslation: string;
  notificationsSent: number;
  alarmStatus: string;
  autoReset: number;
  enabled: boolean;
  position: number;
}

/** The data hub of one breaker box. */
export interface ResidentialBreakerPanel {
  /** "HDATA-" and three groups of five letters or digits */
  id: string;
  name: string;
  model?: string;
  manufacturer?: string;
  residenceId?: number | null;
  /** number of positions */
  panelSize: number;
  /** degrees: 0, or 180 when the hub hangs upside down */
  orientation?: number;
  breakerCount?: number;
  /** "READY", "NOT_READY" or "SYNCHRONIZING" */
  status?: string;
  /** time of the last change to online; a value means online */
  online?: string | null;
  offline?: string | null;
  created?: string;
  lastUpdated?: string;
  packageVer?: string;
  updateAvailability?: string;
  updateStatus?: string | null;
  updateVersion?: string;
  versionNCM?: string;
  versionBCM?: string;
  versionBCMRadio?: string;
  versionBSM?: string;
  versionBSMRadio?: string;
  rmsVoltage?: number;
  rmsVoltage2?: number;
  overVoltage?: boolean;
  underVoltage?: boolean;
  wifiMode?: string;
  /** dBm */
  wifiRSSI?: number;
  wifiSSID?: string;
  customNotifications?: CustomNotificationRule[];
  diagnosticData?: Record<string, unknown> | null;
  factoryResetBreaker?: boolean;
  factoryResetHSBMA?: boolean;
  factoryReset?: boolean;
  pollBreakers?: boolean;
  commissioned?: boolean;
  discoverBreakers?: boolean;
  discoverBreakersMode?: string;
  discoverBreakersStatus?: string;
  discoverBreakersTimeout?: number;
  qhbReplaced?: boolean;
  qhbReplacementData?: Record<string, unknown> | null;
  residentialBreakers?: ResidentialBreaker[];
}

export const ResidentialBreakerPanel = recordClass<ResidentialBreakerPanel>('ResidentialBreakerPanel');
