import { inject, Injectable } from '@angular/core';
import { from, Observable } from 'rxjs';
import { sleep } from '../../core/util/async';
import { assert } from '../../core/util/errors';
import { annotateDeviceAccessPointNetwork } from '../../device-link/wifi/device-access-point-names';
import { WiFiNetworkInfo } from '../../device-link/wifi/wifi-network-info';
import { WiFiNetworkSecurityType } from '../../device-link/wifi/wifi-network-security';
import { toHex4 } from '../models/fake-serial';
import { EnrollmentTargetApi } from '../services/transports/enrollment-target-api';
import { VantraSmartEnrollmentContextService } from '../services/vantra-smart-enrollment-context.service';

const WAIT_MS = 1000;
const CONNECT_MS = 500;

/** Name after "Network_", and dBm. */
// prettier-ignore
const networks: [string, number][] = [
  ['A', -60], ['B', -50], ['C', -20], ['A1', -60], ['B1', -50], ['C1', -20], ['B2', -60], ['B2', -50], ['C2', -20],
  ['A3', -60], ['B3', -50], ['C3', -20], ['no_pw', -60], ['with_a_rather_long_name', -25],
];

/** Made-up access points of devices. The phone stays on its network, and the app online. */
@Injectable({ providedIn: 'root' })
export class MockWifiEnrollmentApiService implements EnrollmentTargetApi {
  /** For developers. */
  static simulateWifiDirectConnectionError = false;
  static simulateEmptyWifiNetworkList = false;

  private readonly context = inject(VantraSmartEnrollmentContextService);

  async vsEnrollmentInitializeForFlow(): Promise<void> {}

  async vsEnrollmentSupportsP2pConnections(): Promise<boolean> {
    return false;
  }

  async waitForDirectConnection(): Promise<boolean> {
    await this.connect('0000', '1.2.3', WAIT_MS);
    return true;
  }

  async vsEnrollmentLoadP2pConnections(): Promise<Observable<WiFiNetworkInfo>> {
    const accessPoints = [0, 1, 2, 3, 4].map(
      (id) => new WiFiNetworkInfo({ id, ssid: `Harlund Device ${toHex4(id + 1)}`, signalStrength: -50 }),
    );
    return from(accessPoints.map(annotateDeviceAccessPointNetwork));
  }

  async vsEnrollmentP2pConnect(accessPoint: WiFiNetworkInfo): Promise<void> {
    this.context.directConnection = accessPoint;
    await this.connect(accessPoint.extras.serialNumber ?? '', '0.0.0', CONNECT_MS);
  }

  async vsEnrollmentP2pDisconnect(): Promise<void> {
    this.context.directConnection = null;
  }

  async vsEnrollmentLoadRemoteConnections(): Promise<Observable<WiFiNetworkInfo>> {
    await sleep(WAIT_MS);
    const listed = MockWifiEnrollmentApiService.simulateEmptyWifiNetworkList ? [] : networks;
    return from(
      listed.map(([name, signalStrength], id) => {
        const securityType = name === 'no_pw' ? WiFiNetworkSecurityType.OPEN : undefined;
        return new WiFiNetworkInfo({ id, ssid: `Network_${name}`, signalStrength, securityType });
      }),
    );
  }

  vsEnrollmentAssignRemoteConnection(): Promise<void> {
    return sleep(WAIT_MS);
  }

  private async connect(serialSuffix: string, version: string, waitMs: number): Promise<void> {
    this.context.deviceSerial = `0000_0000_${serialSuffix}`;
    this.context.deviceVersion = version;
    await sleep(waitMs);
    assert(!MockWifiEnrollmentApiService.simulateWifiDirectConnectionError, 'simulated wifi connection error');
  }
}
