/*
 * Gives metering modules a compile-time shape and, under the same name, a runtime class that
 * copies given fields into new records.
 */
import { recordClass } from './record-class';

/** A metering module of the Load Center. */
export interface IotMma {
  id: number;
  name: string;
  serial: string;
  model?: string;
  mac?: string;
  version?: string;
  localIP?: string;
  connected?: boolean;
  residenceId?: number | null;
  identify?: number;
  apply_ota?: string | number;
  otaStatus?: string | number | null;
}

/**
 * Repeated calls with 'IotMma' return this same class, so `instanceof` holds across callers.
 */
export const IotMma = recordClass<IotMma>('IotMma');
