import type { Fields } from '../store.ts';

/** A request to a device, after decryption. */
export interface DeviceRequest {
  via: 'bluetooth' | 'http';
  method: string;
  url: string;
  body: any;
  isEncrypted?: boolean;
  /** The longest of the Bluetooth writes that carried it, in bytes. */
  longestWrite?: number;
}

/** `code` is 0 while there is no answer. */
export interface Received extends DeviceRequest {
  code: number;
}

export interface Answer {
  code: number;
  body?: unknown;
  /** What the device does once the answer has left. */
  afterwards?: () => void;
  /** What befalls the answer on its way. */
  fault?: Fault;
}

export interface Fault {
  device: string;
  /** A part of a route, or one of the steps "connect", "notifications", "image" and "cloud". */
  path: string;
  method?: string;
  times?: number;
  status?: number | 'hang' | 'drop' | 'garble';
  body?: unknown;
  delayMs?: number;
  afterBytes?: number;
}

export const ok = (body: unknown = {}, afterwards?: () => void): Answer => ({ code: 200, body, afterwards });

export const refusal = (code: number, error: string, message = error): Answer => ({ code, body: { error, message } });

export const never = () => new Promise<never>(() => undefined);

export const isRecord = (value: unknown): value is Fields =>
  typeof value === 'object' && value !== null && !Array.isArray(value);

export function parseJson(text: string): any {
  try {
    return JSON.parse(text);
  } catch {
    return undefined;
  }
}

/** Whether a version of dotted numbers comes before another. */
export const isOlder = (version: string, than: string) => version.localeCompare(than, 'en', { numeric: true }) < 0;
