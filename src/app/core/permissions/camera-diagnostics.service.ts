/*
 * Checks whether there is a camera that the app may use, and asks for the permission. The phone's
 * answers about the status pass through remember, which parses and stores them for the getters. A
 * status query and a request differ in how far a lasting refusal is believed on Android, so the
 * order of the two decides what hasDeniedAlwaysPermissionStatus says.
 */
import { inject, Injectable, signal } from '@angular/core';
import { AppPlatform } from '../platform/app-platform';
import { DiagnosticsPlugin, PermissionStatus } from '../platform/plugins/diagnostics';
import { PHONE_ACCESS } from '../platform/plugins/phone-access.token';
import { assertPromise } from '../util/errors';
import { assertAccess, isGranted, nextAccessError, parsePermissionStatus } from './access-check';

export enum CameraDiagnosticsError {
  INVALID_PLATFORM = 'INVALID_PLATFORM',
  CAMERA_NOT_PRESENT = 'CAMERA_NOT_PRESENT',
  NOT_AUTHORIZED = 'NOT_AUTHORIZED',
  UNKNOWN = 'UNKNOWN',
  NONE = 'NONE',
}

/** Whether the app can use the camera now, and what is lacking if not. */
@Injectable({ providedIn: 'root' })
export class CameraDiagnosticsService {
  private readonly phone: DiagnosticsPlugin = inject(PHONE_ACCESS);
  private readonly status = signal(PermissionStatus.UNKNOWN);

  /** Whether using the camera on Android includes saving its pictures. */
  requireAndroidExternalStorageForAuthorization = false;

  get lastReceivedPermissionStatus(): PermissionStatus {
    return this.status();
  }

  /**
   * On Android this turns true through a request, not through a status query, and a later query
   * resets it.
   */
  get hasDeniedAlwaysPermissionStatus(): boolean {
    return this.status() === PermissionStatus.DENIED_ALWAYS;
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

  /** Android calls a permission denied for good that it has never asked for. Only the answer to a request is sure. */
  async getAuthorizationStatus(): Promise<PermissionStatus> {
    const raw = await this.phone.getCameraAuthorizationStatus(this.requireAndroidExternalStorageForAuthorization);
    const status = this.remember(raw);
    if (AppPlatform.isAndroid && status === PermissionStatus.DENIED_ALWAYS) {
      // For example, DENIED_ALWAYS from a query is stored as NOT_REQUESTED, so recoverPermission
      // would go on to explain and request. If the request then yields DENIED_ALWAYS, that stays.
      this.status.set(PermissionStatus.NOT_REQUESTED);
    }
    // Reads the signal, since the local status still holds the value from before the correction.
    return this.status();
  }

  async assertCameraIsPresent(): Promise<true> {
    return assertPromise(await this.phone.isCameraPresent(), true as const);
  }

  async assertIsAuthorized(): Promise<true> {
    // Gets a plain yes or no and leaves the remembered status alone. The storage flag must be the
    // same as in the request, or the two would speak of different permissions.
    const isAuthorized = await this.phone.isCameraAuthorized(this.requireAndroidExternalStorageForAuthorization);
    return assertPromise(isAuthorized, true as const);
  }

  async requestAuthorization(): Promise<boolean> {
    const raw = await this.phone.requestCameraAuthorization(this.requireAndroidExternalStorageForAuthorization);
    // Stores the answer uncorrected, because after a request a lasting refusal is real.
    return isGranted(this.remember(raw));
  }

  private remember(raw: unknown): PermissionStatus {
    this.status.set(parsePermissionStatus(this.phone.permissionStatus, raw));
    return this.status();
  }
}
