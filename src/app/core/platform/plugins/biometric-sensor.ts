import { InjectionToken } from '@angular/core';
import { Capacitor } from '@capacitor/core';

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

const cancelled = -108;
const unknownFailure = -100;
const failureCodes: Record<string, number> = {
  userCancel: cancelled,
  appCancel: cancelled,
  systemCancel: cancelled,
  userFallback: cancelled,
  biometryNotAvailable: -101,
  authenticationFailed: -102,
  biometryNotEnrolled: -106,
  passcodeNotSet: -110,
  noDeviceCredential: -110,
  biometryLockout: -111,
};

function toFailure(error: unknown): { code: number; message?: string } {
  const { code = '', message } = (error ?? {}) as { code?: string; message?: string };
  return { code: failureCodes[code] ?? unknownFailure, message };
}

/** Without its native side the package calls itself for ever. Once loaded it counts as available, so ask first. */
async function loadPlugin() {
  if (Capacitor.isNativePlatform() && !Capacitor.isPluginAvailable('BiometricAuthNative')) {
    throw toFailure({ code: 'biometryNotAvailable', message: 'The app was built without the biometrics plugin.' });
  }
  return import('@aparajita/capacitor-biometric-auth');
}

const phoneSensor: BiometricSensor = {
  async availability() {
    const { BiometricAuth, BiometryType } = await loadPlugin();
    const { isAvailable, biometryType, code, reason } = await BiometricAuth.checkBiometry();
    if (!isAvailable) throw toFailure({ code, message: reason });
    if (biometryType === BiometryType.faceId) return { type: 'face' };
    const isFinger = biometryType === BiometryType.touchId || biometryType === BiometryType.fingerprintAuthentication;
    return { type: isFinger ? 'finger' : 'biometric' };
  },

  async prompt({ title, subtitle, description, allowPasscodeFallback, confirmationRequired }) {
    const { BiometricAuth } = await loadPlugin();
    await BiometricAuth.authenticate({
      // An iPhone shows the reason alone.
      reason: description || subtitle || title,
      androidTitle: title,
      allowDeviceCredential: allowPasscodeFallback,
      androidConfirmationRequired: confirmationRequired,
    }).catch((error: unknown) => Promise.reject(toFailure(error)));
  },
};

export const BIOMETRIC_SENSOR = new InjectionToken<BiometricSensor>('BiometricSensor', {
  providedIn: 'root',
  factory: () => phoneSensor,
});
