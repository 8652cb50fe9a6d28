import { inject, Injectable } from '@angular/core';
import { AppPlatform } from '../platform/app-platform';
import { PHONE_ACCESS } from '../platform/plugins/phone-access.token';
import { assertAccess, nextAccessError } from './base/access-check';
import { CameraDiagnosticsBase } from './base/camera-diagnostics.base';

export enum CameraDiagnosticsError {
  INVALID_PLATFORM = 'INVALID_PLATFORM',
  CAMERA_NOT_PRESENT = 'CAMERA_NOT_PRESENT',
  NOT_AUTHORIZED = 'NOT_AUTHORIZED',
  UNKNOWN = 'UNKNOWN',
  NONE = 'NONE',
}

/** Whether the app can use the camera now, and what is lacking if not. */
@Injectable({ providedIn: 'root' })
export class CameraDiagnosticsService extends CameraDiagnosticsBase {
  constructor() {
    super(inject(PHONE_ACCESS), AppPlatform);
  }

  requireCameraCapabilities(): Promise<true> {
    return assertAccess([
      [CameraDiagnosticsError.INVALID_PLATFORM, () => AppPlatform.isNativeShell],
      [CameraDiagnosticsError.CAMERA_NOT_PRESENT, () => this.assertCameraIsPresent()],
      [CameraDiagnosticsError.NOT_AUTHORIZED, () => this.assertIsAuthorized()],
    ]);
  }

  getNextAuthorizationError(): Promise<CameraDiagnosticsError> {
    return nextAccessError(CameraDiagnosticsError, () => this.requireCameraCapabilities());
  }

  requestAuthorization(): Promise<boolean> {
    return this.request();
  }
}
