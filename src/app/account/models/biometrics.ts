import type { Translate } from '../../core/util/language';

/** The kinds of biometrics a phone reports. */
export enum BiometricType {
  NONE = 'none',
  GENERIC = 'biometric',
  FINGERPRINT = 'finger',
  FACE = 'face',
}

export const isBiometricTypeSupported = (type: unknown): boolean =>
  [BiometricType.GENERIC, BiometricType.FINGERPRINT, BiometricType.FACE].includes(type as BiometricType);

export function biometricTypeDisplayName(type: unknown, translate: Translate): string {
  if (type === BiometricType.FACE) return 'Face ID';
  return translate(type === BiometricType.FINGERPRINT ? 'FINGERPRINT' : 'BIOMETRICS');
}

/** Failures of the phone's biometric prompt. */
export enum BiometricErrorCode {
  BIOMETRIC_UNKNOWN_ERROR = -100,
  BIOMETRIC_UNAVAILABLE = -101,
  BIOMETRIC_AUTHENTICATION_FAILED = -102,
  BIOMETRIC_SDK_NOT_SUPPORTED = -103,
  BIOMETRIC_HARDWARE_NOT_SUPPORTED = -104,
  BIOMETRIC_PERMISSION_NOT_GRANTED = -105,
  BIOMETRIC_NOT_ENROLLED = -106,
  BIOMETRIC_INTERNAL_PLUGIN_ERROR = -107,
  BIOMETRIC_DISMISSED = -108,
  BIOMETRIC_PIN_OR_PATTERN_DISMISSED = -109,
  BIOMETRIC_SCREEN_GUARD_UNSECURED = -110,
  BIOMETRIC_LOCKED_OUT = -111,
  BIOMETRIC_LOCKED_OUT_PERMANENT = -112,
  BIOMETRIC_SECRET_NOT_FOUND = -113,
}

/** Codes with a message of their own; all others share the general one. */
const messageNames: Partial<Record<number, string>> = {
  [BiometricErrorCode.BIOMETRIC_UNAVAILABLE]: 'BIOMETRIC_UNAVAILABLE',
  [BiometricErrorCode.BIOMETRIC_HARDWARE_NOT_SUPPORTED]: 'BIOMETRIC_UNAVAILABLE',
  [BiometricErrorCode.BIOMETRIC_NOT_ENROLLED]: 'BIOMETRIC_NOT_ENROLLED',
  [BiometricErrorCode.BIOMETRIC_SCREEN_GUARD_UNSECURED]: 'BIOMETRIC_SCREEN_GUARD_UNSECURED',
  [BiometricErrorCode.BIOMETRIC_LOCKED_OUT]: 'BIOMETRIC_LOCKED_OUT',
  [BiometricErrorCode.BIOMETRIC_LOCKED_OUT_PERMANENT]: 'BIOMETRIC_LOCKED_OUT_PERMANENT',
};

/** Text key of the message that tells a person why the prompt failed. */
export const biometricErrorMessageKey = (code?: unknown): string =>
  `BIOMETRICS_VERIFICATION_ERROR_MESSAGE.${messageNames[code as number] ?? 'BIOMETRIC_AUTH_FAILED'}`;
