import { inject, Injectable } from '@angular/core';
import { from, Observable } from 'rxjs';
import { sleep } from '../../core/util/async';
import { assert } from '../../core/util/errors';
import { MockVantraSmartBleServerService } from '../../developer/services/mock-vantra-smart-ble-server.service';
import { MockBleDevice } from '../../device-link/ble/mock-ble-device';
import { VantraBleDeviceManagerService } from '../../device-link/ble/vantra-ble-device-manager.service';
import { VantraSmartBleDevice } from '../../device-link/ble/vantra-smart-ble-device';
import { WiFiNetworkInfo } from '../../device-link/wifi/wifi-network-info';
import { toHex4 } from '../models/fake-serial';
import { VantraSmartBleEnrollmentApiBaseService } from '../services/transports/ble-enrollment-api.service';
import { EnrollmentTargetApi } from '../services/transports/enrollment-target-api';
import { VantraSmartEnrollmentContextService } from '../services/vantra-smart-enrollment-context.service';

const DEVICE_COUNT = 10;
const NETWORK_SCAN_MS = 5000;
const RESTART_MS = 1000;

/** Made-up devices in the place of a Bluetooth scan. Once one is chosen, the transport speaks to it as to any other. */
@Injectable({ providedIn: 'root' })
export class MockBleEnrollmentApiService implements EnrollmentTargetApi {
  /** For developers: scans find nothing. */
  simulateEmptyDeviceList = false;

  private readonly context = inject(VantraSmartEnrollmentContextService);
  private readonly manager = inject(VantraBleDeviceManagerService);
  private readonly server = inject(MockVantraSmartBleServerService);
  private readonly link = inject(VantraSmartBleEnrollmentApiBaseService);

  get connectedSsid(): string {
    return this.link.connectedSsid;
  }

  async vsEnrollmentInitializeForFlow(): Promise<void> {
    this.server.isOtaModeActive = this.context.isBluetoothOtaFlow;
  }

  async vsEnrollmentSupportsP2pConnections(): Promise<boolean> {
    return true;
  }

  async vsEnrollmentLoadP2pConnections(): Promise<Observable<WiFiNetworkInfo>> {
    const { scan } = this.context.targetApiTypeConfig;
    assert(scan, 'unsupported_type');
    await this.vsEnrollmentP2pDisconnect();
    const length = this.simulateEmptyDeviceList ? 0 : DEVICE_COUNT;
    return from(Array.from({ length }, (_, index) => this.makeUpDevice(index, scan.mockNamePrefix + toHex4(index))));
  }

  vsEnrollmentP2pConnect(device: WiFiNetworkInfo): Promise<unknown> {
    return this.link.vsEnrollmentP2pConnect(device);
  }

  vsEnrollmentP2pDisconnect(): Promise<unknown> {
    return this.link.vsEnrollmentP2pDisconnect();
  }

  async vsEnrollmentLoadRemoteConnections(): Promise<Observable<WiFiNetworkInfo>> {
    await sleep(NETWORK_SCAN_MS);
    return this.link.vsEnrollmentLoadRemoteConnections();
  }

  /** The device is on any network that it is given. */
  async vsEnrollmentAssignRemoteConnection(
    network: WiFiNetworkInfo | undefined,
    stop: AbortSignal,
    key?: string,
  ): Promise<unknown> {
    if (network) this.server.deviceStatus.ssid = network.ssid;
    return this.link.vsEnrollmentAssignRemoteConnection(network, stop, key);
  }

  hasWifiConnectedStatus(): Promise<boolean> {
    return this.link.hasWifiConnectedStatus();
  }

  cancelActiveWifiNetworkStream(): void {
    this.link.cancelActiveWifiNetworkStream();
  }

  completeConfiguration(): Promise<unknown> {
    return this.link.completeConfiguration();
  }

  async linkAgain(device: VantraSmartBleDevice): Promise<boolean> {
    await sleep(RESTART_MS);
    await this.link.openCommunicationsForDevice(device);
    return true;
  }

  private makeUpDevice(index: number, name: string): WiFiNetworkInfo {
    const id = `mock-vs-ble-${index}`;
    const rssi = -Math.round(Math.random() * 100);
    MockBleDevice.advertise(this.manager, { id, name, rssi }, this.server.responseEngine);
    return new WiFiNetworkInfo({ id: index, ssid: name, signalStrength: rssi, extras: { bluetoothId: id } });
  }
}
