import { Geolocation, type PermissionStatus as LocationPermissions } from '@capacitor/geolocation';
import { BluetoothState, PermissionStatus } from './diagnostics';
import { NativeSettingsTarget, PhoneAccess } from './phone-access';

/** Fetched when Bluetooth is first asked for: the app starts without it. */
const bluetooth = async () => (await import('@capacitor-community/bluetooth-le')).BleClient;

const radioState = (isOn: boolean) => (isOn ? BluetoothState.POWERED_ON : BluetoothState.POWERED_OFF);

const locationStatus = {
  granted: PermissionStatus.GRANTED,
  prompt: PermissionStatus.NOT_REQUESTED,
  'prompt-with-rationale': PermissionStatus.DENIED_ONCE,
  denied: PermissionStatus.DENIED_ALWAYS,
};

const bestLocationStatus = ({ location, coarseLocation }: LocationPermissions) =>
  locationStatus[coarseLocation === 'granted' ? coarseLocation : location];

/** A real phone, asked through the Bluetooth, location and settings plugins and the web view's own camera access. */
export class CapacitorPhoneAccess extends PhoneAccess {
  private isListening = false;

  async getBluetoothState(): Promise<BluetoothState> {
    try {
      await this.startBluetooth();
      return radioState(await (await bluetooth()).isEnabled());
    } catch (error) {
      return /permission/i.test(String(error)) ? BluetoothState.UNAUTHORIZED : BluetoothState.UNKNOWN;
    }
  }

  async requestBluetoothAuthorization(): Promise<void> {
    this.bluetoothChanges.next(await this.getBluetoothState());
  }

  async hasBluetoothLESupport(): Promise<boolean> {
    try {
      await this.startBluetooth();
      return true;
    } catch (error) {
      return !/support|available/i.test(String(error));
    }
  }

  async setBluetoothState(isOn: boolean): Promise<void> {
    if (!isOn) throw 'unimplemented';
    await (await bluetooth()).requestEnable();
  }

  /** The location plugin refuses to answer while location is switched off. */
  async isLocationEnabled(): Promise<boolean> {
    return Geolocation.checkPermissions().then(
      () => true,
      () => false,
    );
  }

  async isLocationAuthorized(): Promise<boolean> {
    return bestLocationStatus(await Geolocation.checkPermissions()) === PermissionStatus.GRANTED;
  }

  /** Newer Androids have a permission of its own for nearby devices. It is asked for on the same occasion. */
  async requestLocationAuthorization(): Promise<PermissionStatus> {
    const status = bestLocationStatus(await Geolocation.requestPermissions());
    if (status !== PermissionStatus.GRANTED) return status;
    return (await this.getBluetoothState()) === BluetoothState.UNAUTHORIZED ? PermissionStatus.DENIED : status;
  }

  async isCameraPresent(): Promise<boolean> {
    return (await this.listCameras()).length > 0;
  }

  /** Cameras have names only for those who may use them. */
  async getCameraAuthorizationStatus(): Promise<PermissionStatus> {
    const isNamed = (await this.listCameras()).some(({ label }) => label);
    return isNamed ? PermissionStatus.GRANTED : PermissionStatus.NOT_REQUESTED;
  }

  async requestCameraAuthorization(): Promise<PermissionStatus> {
    try {
      const stream = await navigator.mediaDevices.getUserMedia({ video: true });
      stream.getTracks().forEach((track) => track.stop());
      return PermissionStatus.GRANTED;
    } catch {
      return PermissionStatus.DENIED;
    }
  }

  async openSettings(target: NativeSettingsTarget): Promise<void> {
    await (await import('./native-settings')).openNativeSettings(target);
  }

  private async listCameras(): Promise<MediaDeviceInfo[]> {
    const devices = (await navigator.mediaDevices?.enumerateDevices()) ?? [];
    return devices.filter(({ kind }) => kind === 'videoinput');
  }

  private async startBluetooth(): Promise<void> {
    const radio = await bluetooth();
    await radio.initialize();
    if (this.isListening) return;
    this.isListening = true;
    await radio.startEnabledNotifications((isOn) => this.bluetoothChanges.next(radioState(isOn)));
  }
}
