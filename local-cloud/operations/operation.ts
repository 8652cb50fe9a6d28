import { Devices } from '../devices.ts';
import { Hardware } from '../hardware/hardware.ts';
import { Call } from '../http.ts';
import { Panels } from '../panels.ts';
import { Persons } from '../persons.ts';
import { Refusal } from '../refusal.ts';
import { Fields, Row, Store } from '../store.ts';

export interface Cloud {
  store: Store;
  persons: Persons;
  devices: Devices;
  hardware: Hardware;
  panels: Panels;
}

/** `record` is the one that the call's id names, after the check that the caller may see it. */
export type Operation = (cloud: Cloud, call: Call, record: Row) => unknown;

/** The remote methods of one feature, by "Model.name". */
export interface Operations {
  withoutSession?: Record<string, Operation>;
  withSession?: Record<string, Operation>;
  /** Devices that are being added are named by their serial, before they belong to anybody. */
  bySerial?: Record<string, Operation>;
}

export const ok = { result: 'OK' };

export function record(body: unknown): Fields {
  if (typeof body !== 'object' || body === null || Array.isArray(body))
    throw new Refusal(400, 'The body has to be a record.');
  return body;
}
