/*
 * Answers the app's permission and radio questions by asking several Capacitor plugins and
 * translating their words into the app's own states. Bluetooth answers take two steps: on Android
 * a refused permission is looked up first, and only without one is the radio started and read.
 * Later changes of the radio flow into the inherited `bluetoothChanges`, which feeds watchers and
 * registered handlers.
 */
import { Capacitor, type PermissionState } from '@capacitor/core';
import { Geolocation, type PermissionStatus as LocationPermissions } from '@capacitor/geolocation';
import { startBleClient } from './ble-client';
import { BluetoothState, PermissionStatus } from './diagnostics';
import { NativeSettingsTarget, PhoneAccess } from './phone-access';

/**
 * Loaded at the first camera question, so the scanner's code stays out of the start of the app.
 */
const loadScanner = () => import('@capacitor-mlkit/barcode-scanning');

const radioState = (isOn: boolean) => (isOn ? BluetoothState.POWERED_ON : BluetoothState.POWERED_OFF);

/**
 * Android reports `prompt-with-rationale` after a refusal that still allows another prompt, hence
 * DENIED_ONCE rather than DENIED_ALWAYS.
 */
const statuses = {
  granted: PermissionStatus.GRANTED,
  limited: PermissionStatus.GRANTED,
  prompt: PermissionStatus.NOT_REQUESTED,
  'prompt-with-rationale': PermissionStatus.DENIED_ONCE,
  denied: PermissionStatus.DENIED_ALWAYS,
};

/**
 * An approximate location is enough here: `location` denied with `coarseLocation` granted gives
 * GRANTED. Without a coarse grant the precise permission decides.
 */
const bestLocationStatus = ({ location, coarseLocation }: LocationPermissions) =>
  statuses[coarseLocation === 'granted' ? coarseLocation : location];

/** Whether the person refused Android's permission for nearby devices. Asking this does not prompt. */
async function isNearbyRefused(): Promise<boolean> {
  if (Capacitor.getPlatform() !== 'android') return false;
  // Every Android plugin has this method, but this one's declarations leave it out.
  const plugin = (await import('@capacitor-community/bluetooth-le')).BluetoothLe as unknown as {
    checkPermissions(): Promise<{ BLUETOOTH_SCAN?: PermissionState }>;
  };
  const { BLUETOOTH_SCAN: state } = await plugin.checkPermissions();
  // A plain `prompt` means the person hasn't been asked yet, and a missing state is no refusal
  // either.
  return state === 'prompt-with-rationale' || state === 'denied';
}

/** The phone, asked through the Bluetooth, location, scanner and settings plugins. */
export class CapacitorPhoneAccess extends PhoneAccess {
  private isListening = false;

  /** After a refusal only `requestBluetoothAuthorization` asks again: Android takes a second one as final. */
  async getBluetoothState(): Promise<BluetoothState> {
    return (await isNearbyRefused()) ? BluetoothState.UNAUTHORIZED : this.readRadio();
  }

  async requestBluetoothAuthorization(): Promise<void> {
    // Skips the check for an earlier refusal, so the client is started even then. The result goes
    // out as a change of state, not as a return value.
    this.bluetoothChanges.next(await this.readRadio());
  }

  async hasBluetoothLESupport(): Promise<boolean> {
    try {
      // After a refusal the client isn't started and support is assumed.
      if (!(await isNearbyRefused())) await startBleClient();
      return true;
    } catch (error) {
      // Only an error whose text speaks of support or availability counts as a missing radio. One
      // about a permission, say, still gives true.
      return !/support|available/i.test(String(error));
    }
  }

  async setBluetoothState(isOn: boolean): Promise<void> {
    if (!isOn) throw new Error('unimplemented');
    await (await startBleClient()).requestEnable();
  }

  /** The location plugin refuses to answer while location is switched off. */
  async isLocationEnabled(): Promise<boolean> {
    return Geolocation.checkPermissions().then(
      () => true,
      () => false,
    );
  }

  /** The plugin tells of no changes, so an iPhone's handler hears the status whenever it is registered. */
  async registerLocationStateChangeHandler(handler: (status: PermissionStatus) => void): Promise<void> {
    // The permission can't be read while location is off, so the handler isn't called then.
    if (Capacitor.getPlatform() !== 'ios' || !(await this.isLocationEnabled())) return;
    handler(bestLocationStatus(await Geolocation.checkPermissions()));
  }

  async isLocationAuthorized(): Promise<boolean> {
    return bestLocationStatus(await Geolocation.checkPermissions()) === PermissionStatus.GRANTED;
  }

  async requestLocationAuthorization(): Promise<PermissionStatus> {
    return bestLocationStatus(await Geolocation.requestPermissions());
  }

  async getPreciseLocationStatus(): Promise<PermissionStatus> {
    // Looks at the precise permission alone. With only the approximate location granted this isn't
    // GRANTED, although `isLocationAuthorized` gives true.
    return statuses[(await Geolocation.checkPermissions()).location];
  }

  async requestPreciseLocation(): Promise<PermissionStatus> {
    return statuses[(await Geolocation.requestPermissions()).location];
  }

  async isCameraPresent(): Promise<boolean> {
    return (await (await loadScanner()).BarcodeScanner.isSupported()).supported;
  }

  async getCameraAuthorizationStatus(): Promise<PermissionStatus> {
    return statuses[(await (await loadScanner()).BarcodeScanner.checkPermissions()).camera];
  }

  async requestCameraAuthorization(): Promise<PermissionStatus> {
    return statuses[(await (await loadScanner()).BarcodeScanner.requestPermissions()).camera];
  }

  async openSettings(target: NativeSettingsTarget): Promise<void> {
    await (await import('./native-settings')).openNativeSettings(target);
  }

  private async readRadio(): Promise<BluetoothState> {
    try {
      const radio = await startBleClient();
      if (!this.isListening) {
        // Set before the await, so that a second call arriving meanwhile doesn't add another
        // listener and report each change twice.
        this.isListening = true;
        await radio.startEnabledNotifications((isOn) => this.bluetoothChanges.next(radioState(isOn)));
      }
      // Read after listening has begun, so a switch in between isn't lost.
      return radioState(await radio.isEnabled());
    } catch (error) {
      // Errors are told apart by their text alone. None is passed on: callers get a state in each
      // case.
      return /permission/i.test(String(error)) ? BluetoothState.UNAUTHORIZED : BluetoothState.UNKNOWN;
    }
  }
}
