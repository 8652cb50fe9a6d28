import { Observable } from 'rxjs';
import type { VantraSmartBleDevice } from '../../../device-link/ble/vantra-smart-ble-device';
import { WiFiNetworkInfo } from '../../../device-link/wifi/wifi-network-info';

/**
 * A way to a device that is being set up. Devices are listed in the form of networks, so that one list and one choice
 * serve both. "P2p" is the link between phone and device, "remote" the device's own way to the cloud.
 */
export interface EnrollmentTargetApi {
  /** Prepares the transport for the flow that the context describes. */
  vsEnrollmentInitializeForFlow(): Promise<unknown>;
  /** Whether the phone can reach devices by itself now. May ask for permissions. */
  vsEnrollmentSupportsP2pConnections(): Promise<boolean>;
  vsEnrollmentLoadP2pConnections(): Promise<Observable<WiFiNetworkInfo>>;
  vsEnrollmentP2pConnect(device: WiFiNetworkInfo): Promise<unknown>;
  /** Ends the link and whatever scan or wait still runs. */
  vsEnrollmentP2pDisconnect(): Promise<unknown>;
  vsEnrollmentLoadRemoteConnections(): Promise<Observable<WiFiNetworkInfo>>;
  /**
   * Resolves when the device has joined. A device that keeps its network gets none. The cloud then gives the device
   * only to whoever knows the key.
   */
  vsEnrollmentAssignRemoteConnection(
    network: WiFiNetworkInfo | undefined,
    stop: AbortSignal,
    registrationKey?: string,
  ): Promise<unknown>;

  /** False for a device that knows no registration keys. */
  readonly takesRegistrationKey?: boolean;
  /** For a transport that can't see the join itself: asks the cloud, once that knows the device. */
  vsEnrollmentConfirmRemoteConnection?(stop: AbortSignal): Promise<unknown>;
  /** Where the person brings phone and device together: true once they have, and the device has told its serial. */
  waitForDirectConnection?(): Promise<boolean>;

  // Only a transport with a standing link to the device has these.
  readonly hasConnectedDeviceTransport?: boolean;
  readonly connectedSsid?: string;
  hasWifiConnectedStatus?(): Promise<boolean>;
  cancelActiveWifiNetworkStream?(): void;
  completeConfiguration?(): Promise<unknown>;
  /** After a restart of the device. False when it is not seen in time. */
  linkAgain?(device: VantraSmartBleDevice, stop: AbortSignal): Promise<boolean>;
}
