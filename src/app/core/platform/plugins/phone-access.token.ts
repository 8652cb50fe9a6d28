import { InjectionToken } from '@angular/core';
import { CapacitorPhoneAccess } from './phone-access.capacitor';
import { PhoneAccess } from './phone-access';

/** The phone's permissions, radios and settings pages. */
export const PHONE_ACCESS = new InjectionToken<PhoneAccess>('PhoneAccess', {
  providedIn: 'root',
  factory: () => new CapacitorPhoneAccess(),
});
