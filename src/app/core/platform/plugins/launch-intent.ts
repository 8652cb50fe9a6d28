import { registerPlugin } from '@capacitor/core';

/** How another Android app started this one. */
export interface LaunchIntent {
  action?: string;
  extras?: Record<string, unknown>;
  clipItems?: unknown[];
  flags?: number;
  component?: string;
  type?: string;
}

export interface LaunchCaller {
  packageName: string;
  /** SHA-256 of the certificate that signed the calling app: 32 pairs of capital hexadecimal digits with colons */
  signatureSha256: string;
}

export interface LaunchIntentPlugin {
  getIntent(): Promise<LaunchIntent>;
  /** The app that started this one and waits for a result; an empty record when there is none. */
  getCaller(): Promise<Partial<LaunchCaller>>;
  /** Ends the visit: the calling app gets the extras. */
  sendResult(result: { extras: Record<string, unknown> }): Promise<void>;
}

/** Every call fails where there is no such plugin. */
export const launchIntentPlugin = registerPlugin<LaunchIntentPlugin>('LaunchIntent');
