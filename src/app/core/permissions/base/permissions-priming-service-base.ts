/*
 * Gets the app a permission in two stages: a require method tries to obtain it, and an invoke
 * method explains what is still lacking. Each stage asks the diagnostics service for the next
 * access error and branches on it. The methods ending in WithErrorHandler chain both stages
 * through accessWithErrorHandler. Talking to the user is left to the callbacks, which have to be
 * set before a path that needs them is taken. On Android the Bluetooth paths go through the
 * location ones first.
 */
import { inject, Injectable } from '@angular/core';
import { HardbPlatform } from '../../platform/hardb-platform';
import { DiagnosticsPluginGuard } from '../../platform/plugins/diagnostics';
import {
  BluetoothAccessError,
  BluetoothDiagnosticsService,
  CameraAccessError,
  CameraDiagnosticsService,
  LocationAccessError,
  LocationDiagnosticsService,
} from './diagnostics.services';
import { recoverBluetoothPermission, recoverPermission } from './recovery';

/**
 * How the app talks to the user about permissions. Requests go on when the answer is true; so do the ways to the
 * settings. The reason is what the caller gave.
 */
export interface PermissionCallbacks {
  /**
   * The boolean answers steer what happens next, while those typed as unknown are awaited and then
   * dropped.
   */
  onLocationPermissionRequest(reason: unknown): Promise<boolean>;
  onLocationPermissionErrorUnsupported(): Promise<unknown>;
  onLocationPermissionErrorInternal(): Promise<unknown>;
  onLocationPermissionErrorUnauthorized(): Promise<unknown>;
  /**
   * True opens the app's own settings page.
   */
  onLocationPermissionErrorPermanentlyUnauthorizedWithSettingsNavigation(): Promise<boolean>;
  /**
   * True opens the phone's location settings, or the app's own page on an iPhone.
   */
  onLocationPermissionErrorDisabledWithSettingsNavigation(): Promise<boolean>;
  onBluetoothPermissionRequest(reason: unknown): Promise<boolean>;
  onBluetoothPermissionErrorUnsupported(): Promise<unknown>;
  onBluetoothPermissionErrorLocationUnauthorized(): Promise<unknown>;
  onBluetoothPermissionErrorDisabled(): Promise<unknown>;
  onBluetoothPermissionErrorNotReady(): Promise<unknown>;
  onBluetoothPermissionErrorPermanentlyUnauthorizedWithSettingsNavigation(): Promise<boolean>;
  onBluetoothPermissionErrorInternal(): Promise<unknown>;
  onCameraPermissionRequest(reason: unknown): Promise<boolean>;
  onCameraPermissionErrorUnsupported(): Promise<unknown>;
  onCameraPermissionErrorUnauthorized(): Promise<unknown>;
  onCameraPermissionErrorPermanentlyUnauthorizedWithSettingsNavigation(): Promise<boolean>;
}

/** The library's own way to a permission. It fails where it has to talk to the user and has no callbacks. */
@Injectable({ providedIn: 'root' })
export class PermissionsPrimingServiceBase {
  private readonly platform = inject(HardbPlatform);
  private readonly plugin = inject(DiagnosticsPluginGuard);
  private readonly bluetooth = inject(BluetoothDiagnosticsService);
  private readonly location = inject(LocationDiagnosticsService);
  private readonly camera = inject(CameraDiagnosticsService);
  /**
   * Stays undefined until setPermissionCallbacks is called; a later call replaces the earlier set
   * as a whole.
   */
  private callbacks?: PermissionCallbacks;

  /** The requirement, and when it is not met the explanation. True unless there was something to explain. */
  static async accessWithErrorHandler(
    access: () => Promise<boolean>,
    onError: () => Promise<boolean>,
  ): Promise<boolean> {
    // The explanation runs only after a failed access. If access gives false and onError gives
    // true, something was explained and the result is false. If onError gives false, the obstacle
    // has gone in the meantime and the result is true.
    return (await access()) || !(await onError());
  }

  setPermissionCallbacks(callbacks: PermissionCallbacks): void {
    this.callbacks = callbacks;
  }

  async requireLocationServices(reason?: unknown): Promise<boolean> {
    const error = await this.location.getNextAccessError();
    // Only a missing permission can be cured by a request. NONE gives true; DISABLED, for example,
    // gives false without a dialog here and is left to invokeLocationErrorStatusApi.
    if (error !== LocationAccessError.UNAUTHORIZED) return error === LocationAccessError.NONE;
    return recoverPermission(
      this.location.lastReceivedPermissionStatus,
      () => this.host.onLocationPermissionRequest(reason),
      () => this.location.requestAccess(),
    );
  }

  async requireBluetoothServices(reason?: unknown): Promise<boolean> {
    // Without location there is no point in going on to Bluetooth on Android. The same reason is
    // handed on, so the location callback receives what the caller said about Bluetooth.
    if (this.platform.isAndroid && !(await this.requireLocationServices(reason))) return false;
    switch (await this.bluetooth.getNextAccessError()) {
      case BluetoothAccessError.NONE:
        return true;
      case BluetoothAccessError.DISABLED:
        // No callback is asked before the attempt, and its outcome is the result.
        return this.bluetooth.attemptToPowerOnBluetooth();
      case BluetoothAccessError.UNAUTHORIZED:
        // On iOS this gives false without explaining or requesting. With the error handler around
        // it, the user then gets the dialog of invokeBluetoothErrorStatusApi.
        return recoverBluetoothPermission(
          this.bluetooth,
          this.platform,
          () => this.host.onBluetoothPermissionRequest(reason),
          () => this.bluetooth.requestAccess(),
        );
      default:
        // Every other error, such as UNSUPPORTED or PLUGINS_NOT_SYNCED, is beyond what a request
        // could change.
        return false;
    }
  }

  async requireCameraServices(reason?: unknown): Promise<boolean> {
    const error = await this.camera.getNextAccessError();
    if (error !== CameraAccessError.UNAUTHORIZED) return error === CameraAccessError.NONE;
    // Loads the status anew, unlike the location path, which uses the one last received.
    return recoverPermission(
      await this.camera.getAuthorizationStatus(),
      () => this.host.onCameraPermissionRequest(reason),
      () => this.camera.requestAccess(),
    );
  }

  /** Like the two below: explains what is lacking now; false when there is nothing to explain. */
  async invokeLocationErrorStatusApi(): Promise<boolean> {
    // Asks again rather than taking over the error from the require stage, since a dialog or a
    // change in the settings may have altered it.
    const error = await this.location.getNextAccessError();
    if (error === LocationAccessError.NONE) return false;
    if (error === LocationAccessError.INVALID_PLATFORM) {
      await this.host.onLocationPermissionErrorUnsupported();
    } else if (error === LocationAccessError.DISABLED) {
      const isConfirmed = await this.host.onLocationPermissionErrorDisabledWithSettingsNavigation();
      // Opening the settings doesn't wait for a change there. The method still returns true, so
      // the error handler variant reports false and the caller has to require the access again
      // later.
      if (isConfirmed) await this.openNativeLocationSettings();
    } else if (error !== LocationAccessError.UNAUTHORIZED) {
      await this.host.onLocationPermissionErrorInternal();
    } else if (this.location.hasDeniedAlwaysPermissionStatus) {
      const isConfirmed = await this.host.onLocationPermissionErrorPermanentlyUnauthorizedWithSettingsNavigation();
      if (isConfirmed) await this.openNativeAppSettings();
    } else {
      await this.host.onLocationPermissionErrorUnauthorized();
    }
    return true;
  }

  async invokeBluetoothErrorStatusApi(): Promise<boolean> {
    // Stops after one explanation: if location was the obstacle, Bluetooth isn't looked at, and
    // the user doesn't face two dialogs in a row.
    if (this.platform.isAndroid && (await this.invokeLocationErrorStatusApi())) return true;
    switch (await this.bluetooth.getNextAccessError()) {
      case BluetoothAccessError.NONE:
        return false;
      case BluetoothAccessError.UNSUPPORTED:
      case BluetoothAccessError.INVALID_PLATFORM:
        await this.host.onBluetoothPermissionErrorUnsupported();
        break;
      case BluetoothAccessError.LOCATION_UNAUTHORIZED:
        await this.host.onBluetoothPermissionErrorLocationUnauthorized();
        break;
      case BluetoothAccessError.DISABLED:
        await this.host.onBluetoothPermissionErrorDisabled();
        break;
      // Both errors mean that the state of the radio couldn't be followed, so they share one
      // message.
      case BluetoothAccessError.REGISTER_LISTENER_ERROR:
      case BluetoothAccessError.PLUGINS_NOT_SYNCED:
        await this.host.onBluetoothPermissionErrorNotReady();
        break;
      case BluetoothAccessError.UNAUTHORIZED:
        if (await this.host.onBluetoothPermissionErrorPermanentlyUnauthorizedWithSettingsNavigation()) {
          await this.openNativeAppSettings();
        }
        break;
      default:
        await this.host.onBluetoothPermissionErrorInternal();
    }
    return true;
  }

  async invokeCameraErrorStatusApi(): Promise<boolean> {
    const error = await this.camera.getNextAccessError();
    if (error === CameraAccessError.NONE) return false;
    // A device without a camera and a platform without the plugin look alike to the user. Errors
    // other than these two are treated as a missing permission.
    if (error === CameraAccessError.CAMERA_NOT_PRESENT || error === CameraAccessError.INVALID_PLATFORM) {
      await this.host.onCameraPermissionErrorUnsupported();
    } else if (this.camera.hasDeniedAlwaysPermissionStatus) {
      const isConfirmed = await this.host.onCameraPermissionErrorPermanentlyUnauthorizedWithSettingsNavigation();
      if (isConfirmed) await this.openNativeAppSettings();
    } else {
      await this.host.onCameraPermissionErrorUnauthorized();
    }
    return true;
  }

  /**
   * True means that the service can be used now. False means that the user has already been told
   * why, so the caller needs no message of its own. A missing set of callbacks rejects the promise
   * instead.
   */
  requireLocationServicesWithErrorHandler(reason?: unknown): Promise<boolean> {
    return PermissionsPrimingServiceBase.accessWithErrorHandler(
      () => this.requireLocationServices(reason),
      () => this.invokeLocationErrorStatusApi(),
    );
  }

  requireBluetoothServicesWithErrorHandler(reason?: unknown): Promise<boolean> {
    return PermissionsPrimingServiceBase.accessWithErrorHandler(
      () => this.requireBluetoothServices(reason),
      () => this.invokeBluetoothErrorStatusApi(),
    );
  }

  requireCameraServicesWithErrorHandler(reason?: unknown): Promise<boolean> {
    return PermissionsPrimingServiceBase.accessWithErrorHandler(
      () => this.requireCameraServices(reason),
      () => this.invokeCameraErrorStatusApi(),
    );
  }

  async openNativeAppSettings(): Promise<void> {
    await this.plugin.switchToSettings();
  }

  /** An iPhone lets an app open nothing but its own settings. */
  async openNativeBluetoothSettings(): Promise<void> {
    await (this.platform.isIOS ? this.plugin.switchToSettings() : this.plugin.switchToBluetoothSettings());
  }

  async openNativeLocationSettings(): Promise<void> {
    await (this.platform.isIOS ? this.plugin.switchToSettings() : this.plugin.switchToLocationSettings());
  }

  private get host(): PermissionCallbacks {
    // Thrown inside the async methods, this surfaces as a rejected promise and not as a false
    // answer.
    if (!this.callbacks) throw new Error('no permission callbacks');
    return this.callbacks;
  }
}
