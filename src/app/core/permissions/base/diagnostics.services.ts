/*
 * Binds the shared diagnostics of Bluetooth, location and camera to the injected plugin and
 * platform. Each service lists its requirements as ordered pairs of code and test, and
 * `assertAccess` stops at the first that is not met. `getNextAccessError` runs the same list but
 * resolves with the code instead of failing. Requesting access is a separate call that doesn't run
 * the list.
 */
import { inject, Injectable } from '@angular/core';
import { HardbPlatform } from '../../platform/hardb-platform';
import { BluetoothState, DiagnosticsPluginGuard } from '../../platform/plugins/diagnostics';
import { assertAccess, nextAccessError } from './access-check';
import { BluetoothDiagnosticsBase } from './bluetooth-diagnostics.base';
import { CameraDiagnosticsBase } from './camera-diagnostics.base';
import { LocationDiagnosticsBase } from './location-diagnostics.base';

// The library's own diagnostics, over whatever diagnostics plugin the app hands to it.

export enum BluetoothAccessError {
  /**
   * `nextAccessError` needs `NONE` and `UNKNOWN` in each of these enums: the first is the answer
   * when all requirements are met, the second the fallback for an error without a code of the
   * enum.
   */
  NONE = 'NONE',
  INVALID_PLATFORM = 'INVALID_PLATFORM',
  REGISTER_LISTENER_ERROR = 'REGISTER_LISTENER_ERROR',
  UNSUPPORTED = 'UNSUPPORTED',
  UNAUTHORIZED = 'UNAUTHORIZED',
  DISABLED = 'DISABLED',
  PLUGINS_NOT_SYNCED = 'PLUGINS_NOT_SYNCED',
  LOCATION_UNAUTHORIZED = 'LOCATION_UNAUTHORIZED',
  UNKNOWN = 'UNKNOWN',
}

export enum LocationAccessError {
  NONE = 'NONE',
  INVALID_PLATFORM = 'INVALID_PLATFORM',
  REGISTER_LISTENER_ERROR = 'REGISTER_LISTENER_ERROR',
  DISABLED = 'DISABLED',
  UNAUTHORIZED = 'UNAUTHORIZED',
  UNKNOWN = 'UNKNOWN',
}

export enum CameraAccessError {
  NONE = 'NONE',
  INVALID_PLATFORM = 'INVALID_PLATFORM',
  CAMERA_NOT_PRESENT = 'CAMERA_NOT_PRESENT',
  UNAUTHORIZED = 'UNAUTHORIZED',
  UNKNOWN = 'UNKNOWN',
}

@Injectable({ providedIn: 'root' })
export class BluetoothDiagnosticsService extends BluetoothDiagnosticsBase {
  /** Awaited at the end of each check, for other plugins that follow the radio. */
  onSyncPluginStates: () => Promise<unknown> = async () => undefined;

  constructor() {
    super(inject(DiagnosticsPluginGuard), inject(HardbPlatform));
  }

  assertHasAccess(): Promise<true> {
    // The order decides which lack is told. The platform comes first because the later steps talk
    // to the plugin, and the listener is registered before the state is judged. The other plugins
    // come last: with the radio off and a sync that fails, the answer is `DISABLED`, not
    // `PLUGINS_NOT_SYNCED`.
    return assertAccess([
      [BluetoothAccessError.INVALID_PLATFORM, () => this.platform.isNativeShell],
      [BluetoothAccessError.REGISTER_LISTENER_ERROR, () => this.enableStateChangeListener()],
      [BluetoothAccessError.UNSUPPORTED, () => this.hasBluetoothLESupport()],
      [BluetoothAccessError.UNAUTHORIZED, () => this.assertHasBluetoothAuthorization()],
      [BluetoothAccessError.DISABLED, () => this.assertIsEnabled()],
      [BluetoothAccessError.PLUGINS_NOT_SYNCED, () => this.syncPluginStates()],
    ]);
  }

  getNextAccessError(): Promise<BluetoothAccessError> {
    return nextAccessError(BluetoothAccessError, () => this.assertHasAccess());
  }

  hasBluetoothLESupport(): Promise<boolean> {
    return this.isLowEnergySupported();
  }

  requestAccess(): Promise<boolean> {
    return this.request();
  }

  async assertIsEnabled(): Promise<true> {
    // A state that is still unknown gets its retries here. The line below then loads once more, so
    // it compares a fresh state and not the remembered one.
    await this.waitForKnownBluetoothState();
    return this.assertHasTargetState(BluetoothState.POWERED_ON);
  }

  async syncPluginStates(): Promise<true> {
    // Only a rejection counts as a lack; the value that the callback resolves with is dropped, so
    // even `false` passes.
    await this.onSyncPluginStates();
    return true;
  }
}

@Injectable({ providedIn: 'root' })
export class LocationDiagnosticsService extends LocationDiagnosticsBase {
  /** Whether the app wants the location also while it is in the background. */
  requireContinuousAccess = false;

  constructor() {
    super(inject(DiagnosticsPluginGuard), inject(HardbPlatform));
  }

  get preferredAccessMode(): unknown {
    // Read from the plugin's table at each call, so a change of `requireContinuousAccess` takes
    // effect with the next request.
    return this.plugin.locationAuthorizationMode[this.requireContinuousAccess ? 'ALWAYS' : 'WHEN_IN_USE'];
  }

  assertHasAccess(): Promise<true> {
    // A location service that is switched off is told before a missing permission, so
    // `UNAUTHORIZED` implies that the location was enabled when the check passed that step.
    return assertAccess([
      [LocationAccessError.INVALID_PLATFORM, () => this.platform.isNativeShell],
      [LocationAccessError.REGISTER_LISTENER_ERROR, () => this.enableStateChangeListener()],
      [LocationAccessError.DISABLED, () => this.assertLocationIsEnabled()],
      [LocationAccessError.UNAUTHORIZED, () => this.assertLocationIsAuthorized()],
    ]);
  }

  getNextAccessError(): Promise<LocationAccessError> {
    return nextAccessError(LocationAccessError, () => this.assertHasAccess());
  }

  requestAccess(): Promise<boolean> {
    return this.request(this.preferredAccessMode);
  }
}

@Injectable({ providedIn: 'root' })
export class CameraDiagnosticsService extends CameraDiagnosticsBase {
  constructor() {
    super(inject(DiagnosticsPluginGuard), inject(HardbPlatform));
  }

  assertHasAccess(): Promise<true> {
    // A phone without a camera ends here with `CAMERA_NOT_PRESENT`, before its permission is
    // looked at. Nothing is registered, as the camera's status is only ever asked for.
    return assertAccess([
      [CameraAccessError.INVALID_PLATFORM, () => this.platform.isNativeShell],
      [CameraAccessError.CAMERA_NOT_PRESENT, () => this.assertCameraIsPresent()],
      [CameraAccessError.UNAUTHORIZED, () => this.assertIsAuthorized()],
    ]);
  }

  getNextAccessError(): Promise<CameraAccessError> {
    return nextAccessError(CameraAccessError, () => this.assertHasAccess());
  }

  requestAccess(): Promise<boolean> {
    // Resolves with false on a refusal, where `assertHasAccess` would reject.
    return this.request();
  }
}
