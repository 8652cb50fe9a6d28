import { InjectionToken } from '@angular/core';
import { PhoneAccess } from './phone-access';
import { CapacitorPhoneAccess } from './phone-access.capacitor';

/** The phone's permissions, radios and settings pages. */
export const PHONE_ACCESS = new InjectionToken<PhoneAccess>('PhoneAccess', {
  providedIn: 'root',
  factory: () => new CapacitorPhoneAccess(),
});
