/**
 * Gives the vocabulary for the phone's Bluetooth, location and camera states, and the contract of
 * the plugin that reports them. The plugin answers with raw values of unknown type, and its tables
 * lead from a state's name to such a value. The enums are separate from those values, but each
 * member's text equals its name, so it can serve as a key into a table.
 */
export enum BluetoothState {
  /** Nothing was heard yet. */
  NONE = 'NONE',
  UNKNOWN = 'UNKNOWN',
  POWERED_OFF = 'POWERED_OFF',
  POWERED_ON = 'POWERED_ON',
  POWERING_OFF = 'POWERING_OFF',
  POWERING_ON = 'POWERING_ON',
  RESETTING = 'RESETTING',
  UNAUTHORIZED = 'UNAUTHORIZED',
}

export enum PermissionStatus {
  GRANTED = 'GRANTED',
  DENIED = 'DENIED',
  DENIED_ONCE = 'DENIED_ONCE',
  NOT_REQUESTED = 'NOT_REQUESTED',
  DENIED_ALWAYS = 'DENIED_ALWAYS',
  RESTRICTED = 'RESTRICTED',
  GRANTED_WHEN_IN_USE = 'GRANTED_WHEN_IN_USE',
  UNKNOWN = 'UNKNOWN',
}

/** Android's location setting. */
export enum LocationMode {
  HIGH_ACCURACY = 'HIGH_ACCURACY',
  BATTERY_SAVING = 'BATTERY_SAVING',
  DEVICE_ONLY = 'DEVICE_ONLY',
  LOCATION_OFF = 'LOCATION_OFF',
  UNKNOWN = 'UNKNOWN',
}

/** From a state's name to the plugin's own value of it. */
export type StateTable = Readonly<Record<string, unknown>>;
/**
 * Receives the raw value, to be compared with the table's entries and not with an enum member.
 */
type StateHandler = (state: unknown) => void;

/**
 * A name that a table lacks reads as undefined, which the compiler does not point out.
 */
interface StateTables {
  readonly bluetoothState: StateTable;
  readonly locationMode: StateTable;
  readonly permissionStatus: StateTable;
  readonly locationAuthorizationMode: StateTable;
}

/** Whether the phone lets the app use Bluetooth, location and the camera. States are values of the plugin's tables. */
export interface DiagnosticsPlugin extends StateTables {
  getBluetoothState(): Promise<unknown>;
  registerBluetoothStateChangeHandler(handler: StateHandler): unknown;
  requestBluetoothAuthorization(): Promise<unknown>;
  hasBluetoothLESupport(): Promise<unknown>;
  setBluetoothState(isOn: boolean): Promise<unknown>;
  isLocationEnabled(): Promise<unknown>;
  isLocationAuthorized(): Promise<unknown>;
  registerLocationStateChangeHandler(handler: StateHandler): unknown;
  requestLocationAuthorization(mode?: unknown): Promise<unknown>;
  getPreciseLocationStatus(): Promise<unknown>;
  requestPreciseLocation(): Promise<unknown>;
  isCameraPresent(): Promise<unknown>;
  isCameraAuthorized(withStorage?: boolean): Promise<unknown>;
  getCameraAuthorizationStatus(withStorage?: boolean): Promise<unknown>;
  requestCameraAuthorization(withStorage?: boolean): Promise<unknown>;
  switchToSettings(): Promise<unknown>;
  /**
   * Unlike `switchToSettings`, this and the next one promise nothing to wait for, so callers can't
   * count on learning of a failure.
   */
  switchToBluetoothSettings(): unknown;
  switchToLocationSettings(): unknown;
}
