import { InjectionToken } from '@angular/core';
import { CapacitorPhoneAccess } from './phone-access.capacitor';
import { PhoneAccess } from './phone-access';
import { SimulatedPhoneAccess } from './simulated-phone-access';

/** The real phone, or the simulated one in a browser that plays a phone. */
export const PHONE_ACCESS = new InjectionToken<PhoneAccess>('PhoneAccess', {
  providedIn: 'root',
  factory: () => ('CapacitorCustomPlatform' in globalThis ? new SimulatedPhoneAccess() : new CapacitorPhoneAccess()),
});
