import { inject, Injectable } from '@angular/core';
import { AppPlatform } from '../platform/app-platform';
import { PHONE_ACCESS } from '../platform/plugins/phone-access.token';
import { assertAccess, nextAccessError } from './base/access-check';
import { LocationDiagnosticsBase } from './base/location-diagnostics.base';

export enum LocationDiagnosticsError {
  INVALID_PLATFORM = 'INVALID_PLATFORM',
  LOCATION_NOT_ENABLED = 'LOCATION_NOT_ENABLED',
  LOCATION_NOT_PERMITTED = 'LOCATION_NOT_PERMITTED',
  INTERNAL_ERROR = 'INTERNAL_ERROR',
  UNKNOWN = 'UNKNOWN',
  NONE = 'NONE',
}

/** Whether the app can use location now, and what is lacking if not. */
@Injectable({ providedIn: 'root' })
export class LocationDiagnosticsService extends LocationDiagnosticsBase {
  constructor() {
    super(inject(PHONE_ACCESS), AppPlatform);
  }

  assertHasLocationCapabilities(): Promise<true> {
    return assertAccess([
      [LocationDiagnosticsError.INVALID_PLATFORM, () => AppPlatform.isNativeShell],
      [LocationDiagnosticsError.INTERNAL_ERROR, () => this.enableStateChangeListener()],
      [LocationDiagnosticsError.LOCATION_NOT_ENABLED, () => this.assertLocationIsEnabled()],
      [LocationDiagnosticsError.LOCATION_NOT_PERMITTED, () => this.assertLocationIsAuthorized()],
    ]);
  }

  getNextAuthorizationError(): Promise<LocationDiagnosticsError> {
    return nextAccessError(LocationDiagnosticsError, () => this.assertHasLocationCapabilities());
  }

  requestAuthorization(): Promise<boolean> {
    return this.request();
  }
}
