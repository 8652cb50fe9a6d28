import { BluetoothState, PermissionStatus } from './diagnostics';
import { NativeSettingsTarget, PhoneAccess } from './phone-access';

/** A phone that a browser plays. Tests and the console set its state through `window.simulatedPhone`. */
export interface SimulatedPhone {
  bluetooth: BluetoothState;
  hasBluetooth: boolean;
  location: PermissionStatus;
  isLocationOn: boolean;
  camera: PermissionStatus;
  hasCamera: boolean;
  /** What the person answers when the phone asks for a permission. */
  answer: PermissionStatus;
  /** What the phone was made to show, the newest last: "ask location", "settings bluetooth" and the like. */
  shown: string[];
}

declare global {
  interface Window {
    simulatedPhone?: Partial<SimulatedPhone>;
  }
}

const healthyPhone = (): SimulatedPhone => ({
  bluetooth: BluetoothState.POWERED_ON,
  hasBluetooth: true,
  location: PermissionStatus.GRANTED,
  isLocationOn: true,
  camera: PermissionStatus.GRANTED,
  hasCamera: true,
  answer: PermissionStatus.GRANTED,
  shown: [],
});

const isGranted = (status: PermissionStatus) =>
  status === PermissionStatus.GRANTED || status === PermissionStatus.GRANTED_WHEN_IN_USE;

export class SimulatedPhoneAccess extends PhoneAccess {
  /** Read at each call: a test may replace it, or give a part of it. */
  private get phone(): SimulatedPhone {
    const given = (window.simulatedPhone ??= {});
    return Object.assign(given, { ...healthyPhone(), ...given });
  }

  async getBluetoothState(): Promise<BluetoothState> {
    return this.phone.bluetooth;
  }

  async requestBluetoothAuthorization(): Promise<void> {
    const phone = this.phone;
    phone.shown.push('ask bluetooth');
    phone.bluetooth = isGranted(phone.answer) ? BluetoothState.POWERED_ON : BluetoothState.UNAUTHORIZED;
    this.bluetoothChanges.next(phone.bluetooth);
  }

  async hasBluetoothLESupport(): Promise<boolean> {
    return this.phone.hasBluetooth;
  }

  async setBluetoothState(isOn: boolean): Promise<void> {
    const phone = this.phone;
    phone.shown.push('ask bluetooth power');
    if (!isGranted(phone.answer)) throw 'refused';
    phone.bluetooth = isOn ? BluetoothState.POWERED_ON : BluetoothState.POWERED_OFF;
    this.bluetoothChanges.next(phone.bluetooth);
  }

  async isLocationEnabled(): Promise<boolean> {
    return this.phone.isLocationOn;
  }

  async registerLocationStateChangeHandler(): Promise<void> {}

  async isLocationAuthorized(): Promise<boolean> {
    return isGranted(this.phone.location);
  }

  async requestLocationAuthorization(): Promise<PermissionStatus> {
    return this.ask('location');
  }

  async isCameraPresent(): Promise<boolean> {
    return this.phone.hasCamera;
  }

  async getCameraAuthorizationStatus(): Promise<PermissionStatus> {
    return this.phone.camera;
  }

  async requestCameraAuthorization(): Promise<PermissionStatus> {
    return this.ask('camera');
  }

  async openSettings(target: NativeSettingsTarget): Promise<void> {
    this.phone.shown.push(`settings ${target}`);
  }

  private ask(permission: 'location' | 'camera'): PermissionStatus {
    const phone = this.phone;
    phone.shown.push(`ask ${permission}`);
    return (phone[permission] = phone.answer);
  }
}
