/*
 * Checks how reported biometric kinds and prompt error codes turn into support flags, display
 * names and message keys.
 */
import { toEnglish } from '../../ui/language/english.testing';
import { biometricErrorMessageKey, biometricTypeDisplayName, isBiometricTypeSupported } from './biometrics';

// Unsupported kinds still get a name, the general one.
it.each([
  ['finger', true, 'Fingerprint'],
  ['face', true, 'Face ID'],
  ['biometric', true, 'Biometrics'],
  ['none', false, 'Biometrics'],
  ['', false, 'Biometrics'],
])('kind "%s"', (kind, supported, name) => {
  expect([isBiometricTypeSupported(kind), biometricTypeDisplayName(kind, toEnglish)]).toEqual([supported, name]);
});

// -104 borrows the message of -101; -108, 0 and a missing code have no entry and fall back.
it.each([
  [-104, 'BIOMETRIC_UNAVAILABLE'],
  [-106, 'BIOMETRIC_NOT_ENROLLED'],
  [-108, 'BIOMETRIC_AUTH_FAILED'],
  [0, 'BIOMETRIC_AUTH_FAILED'],
  [undefined, 'BIOMETRIC_AUTH_FAILED'],
])('error code %s', (code, name) => {
  expect(biometricErrorMessageKey(code)).toBe(`BIOMETRICS_VERIFICATION_ERROR_MESSAGE.${name}`);
});
