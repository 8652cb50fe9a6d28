/** The log files of one phone, sent to support. */
export interface AppLog {
  id: number;
  appId: string;
  appVersion: string;
  personId: number | null;
  comment: string;
  osVersion: string;
  hardwareModel: string;
  platform: string;
  hardwareManufacturer: string;
  /** address of the stored files; there once they are uploaded */
  dataUrl?: string;
}
