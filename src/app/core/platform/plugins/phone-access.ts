import { defer, merge, type Observable, Subject } from 'rxjs';
import { BluetoothState, DiagnosticsPlugin, LocationMode, PermissionStatus } from './diagnostics';

/** Pages of the phone's settings. */
export enum NativeSettingsTarget {
  WIFI = 'wifi',
  BLUETOOTH = 'bluetooth',
  LOCATION = 'location',
  APPLICATION = 'application',
}

type BluetoothHandler = (state: BluetoothState) => void;

/** The diagnostics plugin behind the app's own permission services. Its states go by their names. */
export abstract class PhoneAccess implements DiagnosticsPlugin {
  readonly bluetoothState = BluetoothState;
  readonly locationMode = LocationMode;
  readonly permissionStatus = PermissionStatus;
  readonly locationAuthorizationMode = { ALWAYS: 'ALWAYS', WHEN_IN_USE: 'WHEN_IN_USE' };

  protected readonly bluetoothChanges = new Subject<BluetoothState>();
  private readonly bluetoothHandlers = new Set<BluetoothHandler>();

  abstract getBluetoothState(): Promise<BluetoothState>;
  /** The answer arrives as a change of state. */
  abstract requestBluetoothAuthorization(): Promise<void>;
  abstract hasBluetoothLESupport(): Promise<boolean>;
  abstract setBluetoothState(isOn: boolean): Promise<void>;
  abstract isLocationEnabled(): Promise<boolean>;
  abstract registerLocationStateChangeHandler(handler: (status: PermissionStatus) => void): Promise<void>;
  abstract isLocationAuthorized(): Promise<boolean>;
  abstract requestLocationAuthorization(): Promise<PermissionStatus>;
  /** Android 12 and later may give an app the approximate location only. */
  abstract getPreciseLocationStatus(): Promise<PermissionStatus>;
  abstract requestPreciseLocation(): Promise<PermissionStatus>;
  abstract isCameraPresent(): Promise<boolean>;
  abstract getCameraAuthorizationStatus(): Promise<PermissionStatus>;
  abstract requestCameraAuthorization(): Promise<PermissionStatus>;
  abstract openSettings(target: NativeSettingsTarget): Promise<void>;

  /** The radio's state now and at each change. */
  watchBluetoothState(): Observable<BluetoothState> {
    return merge(
      defer(() => this.getBluetoothState()),
      this.bluetoothChanges,
    );
  }

  /** The same handler may be registered again and again. */
  registerBluetoothStateChangeHandler(handler: BluetoothHandler): void {
    if (!this.bluetoothHandlers.has(handler)) this.bluetoothChanges.subscribe(handler);
    this.bluetoothHandlers.add(handler);
  }

  async isCameraAuthorized(): Promise<boolean> {
    return (await this.getCameraAuthorizationStatus()) === PermissionStatus.GRANTED;
  }

  switchToSettings(): Promise<void> {
    return this.openSettings(NativeSettingsTarget.APPLICATION);
  }

  switchToBluetoothSettings(): Promise<void> {
    return this.openSettings(NativeSettingsTarget.BLUETOOTH);
  }

  switchToLocationSettings(): Promise<void> {
    return this.openSettings(NativeSettingsTarget.LOCATION);
  }
}
