import { Firmware } from '../../cloud/models/firmware';

/** One device that takes its firmware from the phone. Once `stop` is aborted, nothing more is sent to it. */
export interface WifiLocalUpdateTarget {
  readonly kind: 'IotSwitch' | 'HomeKit';
  wifiLocalOtaGetDeviceName(): string;
  /** Known for sure only after the preparation. */
  wifiLocalOtaGetDeviceIPAddress(): string;
  /** As of the last check whether it is online. */
  wifiLocalOtaGetDeviceVersion(): string;
  wifiLocalOtaCanStartTransfer(): boolean;
  wifiLocalOtaGetDeviceFirmwareMetadata(): Promise<Firmware | undefined>;
  /** Has the device start its update server. */
  wifiLocalOtaOnPrepareDeviceForTransfer(stop: AbortSignal): Promise<void>;
  /** After a transfer that didn't succeed: the device need not wait for an image any longer. Never rejects. */
  wifiLocalOtaOnTransferGivenUp?(): Promise<void>;
  /** Never rejects. */
  wifiLocalOtaIsDeviceOnline(stop: AbortSignal): Promise<boolean>;
}
