import { recordClass } from './record-class';

/** Where a device's firmware lies and how it is checked. */
export interface Firmware {
  version: string;
  fileUrl: string;
  /** bytes */
  size: number;
  /** address of the signature */
  signature: string;
  hash: string;
}

export const Firmware = recordClass<Firmware>('Firmware');
