import { InjectionToken } from '@angular/core';
import { registerPlugin } from '@capacitor/core';

export interface BiometricPromptOptions {
  title: string;
  subtitle?: string;
  description?: string;
  /** Lets the person use the phone's own PIN, pattern or passcode instead. */
  allowPasscodeFallback: boolean;
  /** Asks for a tap after a passive match, such as a face. */
  confirmationRequired: boolean;
}

/** The phone's fingerprint or face recognition. */
export interface BiometricSensor {
  /** "finger", "face" or "biometric". Fails when nothing is usable. */
  availability(): Promise<{ type: string }>;
  /** Ends when the person was recognised. Fails with a record whose `code` tells why. */
  prompt(options: BiometricPromptOptions): Promise<void>;
}

export const BIOMETRIC_SENSOR = new InjectionToken<BiometricSensor>('BiometricSensor', {
  providedIn: 'root',
  factory: () =>
    registerPlugin<BiometricSensor>('BiometricSensor', {
      web: () => import('./biometric-sensor.web').then((m) => new m.BiometricSensorWeb()),
    }),
});
