import { inject, Injectable } from '@angular/core';
import { from, map, Observable, of } from 'rxjs';
import type { IotSwitch } from '../../../cloud/models/iot-switch';
import {
  LocationDiagnosticsError,
  LocationDiagnosticsService,
} from '../../../core/permissions/location-diagnostics.service';
import { PermissionsPrimingService } from '../../../core/permissions/permissions-priming.service';
import { AppPlatform } from '../../../core/platform/app-platform';
import { NativeHttpSerializer } from '../../../core/platform/plugins/native-http-client';
import { WifiControl } from '../../../core/platform/plugins/wifi-control';
import { mapAsync, regardless, sleep } from '../../../core/util/async';
import { assert, assertPromise } from '../../../core/util/errors';
import { getLoggerForName } from '../../../core/util/logging';
import { retryLoop } from '../../../core/util/retry';
import { Semver } from '../../../core/util/semver';
import { NgVantraSmartIotDeviceApi } from '../../../device-link/device-api/vantra-smart-iot-device-api';
import { annotateDeviceAccessPointNetwork } from '../../../device-link/wifi/device-access-point-names';
import { NgIotNetworkManager } from '../../../device-link/wifi/iot-network-manager';
import { WifiDirectConnectionStateMachineService } from '../../../device-link/wifi/wifi-direct-connection-state-machine.service';
import { WiFiNetworkInfo } from '../../../device-link/wifi/wifi-network-info';
import { WiFiNetworkSecurityType } from '../../../device-link/wifi/wifi-network-security';
import { DeviceFirmwareThreshold } from '../../../devices/models/ota';
import { IotSwitchManagerService } from '../../../devices/services/iot-switch-manager.service';
import { AppSessionService } from '../../../session/app-session.service';
import { HttpClientMaskService } from '../../../session/connection/http-client-mask.service';
import { toHex4 } from '../../models/fake-serial';
import { getSerialSuffix } from '../../models/serial-suffix';
import { CompositeIotDeviceEnrollmentUtilityService } from '../device-enrollment-utility.service';
import { EnrolledDevice } from '../device-kinds';
import { VantraSmartEnrollmentContextService } from '../vantra-smart-enrollment-context.service';
import { EnrollmentTargetApi } from './enrollment-target-api';

const logger = getLoggerForName('VantraSmartWifiEnrollmentApiService');

const CONNECT_RETRIES = { max: 3, delay: 1000 };
const BACK_ONLINE_WAIT = { max: 30, delay: 2000 };
const MOCK_WAIT_MS = 1000;

/** Name after "Network_", and dBm. */
// prettier-ignore
const mockNetworks: [string, number][] = [
  ['A', -60], ['B', -50], ['C', -20], ['A1', -60], ['B1', -50], ['C1', -20], ['B2', -60], ['B2', -50], ['C2', -20],
  ['A3', -60], ['B3', -50], ['C3', -20], ['no_pw', -60], ['with_a_rather_long_name', -25],
];

/**
 * Sets up first-generation devices through their own access point. The person joins it in the phone's settings; only
 * on Android can the app look for it and join it by itself.
 */
@Injectable({ providedIn: 'root' })
export class VantraSmartWifiEnrollmentApiService implements EnrollmentTargetApi {
  /** For developers, in mocked flows. */
  static simulateWifiDirectConnectionError = false;
  static simulateEmptyWifiNetworkList = false;

  private readonly context = inject(VantraSmartEnrollmentContextService);
  private readonly utility = inject(CompositeIotDeviceEnrollmentUtilityService);
  private readonly session = inject(AppSessionService);
  private readonly switches = inject(IotSwitchManagerService);
  private readonly wifi = inject(WifiControl);
  private readonly networkManager = inject(NgIotNetworkManager);
  private readonly device = inject(NgVantraSmartIotDeviceApi);
  private readonly permissions = inject(PermissionsPrimingService);
  private readonly location = inject(LocationDiagnosticsService);
  private readonly http = inject(HttpClientMaskService);
  private readonly directConnection = inject(WifiDirectConnectionStateMachineService);

  async vsEnrollmentInitializeForFlow(): Promise<void> {
    await this.directConnection.disableInternetConnectionServicesAndInitialize();
    this.networkManager.resetDirectConnectionState();
    this.directConnection.onTestForWifiDirectConnection = async () =>
      !!(await this.device.getSerialNumberWithValidityAssertion());
    this.http.preventNativeResponseCachingForHost(this.networkManager.serverConfig.getBaseUrl());
  }

  async vsEnrollmentSupportsP2pConnections(): Promise<boolean> {
    return false;
  }

  /** True once the person has joined an access point and its device has told its serial and version. */
  async waitForDirectConnection(): Promise<boolean> {
    if (this.context.isMocked) {
      this.networkManager.onRequest = ({ url }) => of(url);
      await this.connectToMockDevice('0000', '1.2.3', MOCK_WAIT_MS);
      return true;
    }
    // An earlier try has switched the services back on, or has left its short time-out behind.
    await this.directConnection.disableInternetConnectionServicesAndInitialize();
    this.http.revertTemporaryNativeTimeout();
    this.configureNativeHttp();
    const isConnected = await this.directConnection.startDirectConnectionProcess();
    if (isConnected) await this.initializeDirectConnection();
    return isConnected;
  }

  async vsEnrollmentLoadRemoteConnections(): Promise<Observable<WiFiNetworkInfo>> {
    if (!this.context.isMocked) return from(await this.device.getFilteredScanResults());
    await sleep(MOCK_WAIT_MS);
    return from(createDummyNetworks());
  }

  /** The device closes its access point then. Whether it joined shows only in the cloud. */
  async vsEnrollmentAssignRemoteConnection(network: WiFiNetworkInfo | undefined, stop: AbortSignal): Promise<void> {
    const { isMocked, deviceVersion } = this.context;
    if (isMocked) return sleep(MOCK_WAIT_MS);
    assert(network, 'no_network');
    this.context.mayHaveKeptFormerNetwork =
      !!this.findRecord()?.connected && (await regardless(this.device.getConnectedSsid())) !== network.ssid;
    this.device.setConnectionTypeFromCurrentDomain();
    logger.info('diagnosing firmware version to determine connection process: ', deviceVersion);
    if (Semver.lt(deviceVersion, DeviceFirmwareThreshold.secureConnectThreshold)) {
      this.utility.clearRegistrationKeyForCachedDeviceSerial();
      await this.device.connect(network, null);
    } else {
      await this.device.connectSecure(network, this.utility.regenerateRegistrationKeyForCachedDeviceSerial());
    }
    await this.directConnection.waitForOnlineState(undefined, stop);
  }

  /** Fails, without a reason as for any wrong password, when the device stays offline or waits for a network again. */
  async vsEnrollmentConfirmRemoteConnection(stop: AbortSignal): Promise<void> {
    const id = this.findRecord()?.id;
    if (id === undefined || this.context.isMocked) return;
    const expectOnline = async () => {
      await regardless(this.switches.loadById(id));
      await assertPromise(this.session.iotSwitches.get(id)?.connected !== false);
    };
    await retryLoop(expectOnline, BACK_ONLINE_WAIT, stop);
    if (this.context.mayHaveKeptFormerNetwork) await assertPromise(!(await this.seesAccessPointOfDevice()));
  }

  /** An access point that the person joined is theirs to leave. */
  async vsEnrollmentP2pDisconnect(): Promise<void> {
    this.directConnection.resetAndCancelProcess();
    const { directConnection: accessPoint, isMocked } = this.context;
    this.context.directConnection = null;
    if (!accessPoint || isMocked) return;
    assertAndroid();
    await this.wifi.disconnect(accessPoint.ssid);
  }

  // The phone's own scan and join

  /** Whether the app may scan and join by itself. Asks for the location, without which Android shows no networks. */
  async tryToEnableWifiWizardApi(): Promise<boolean> {
    if (!AppPlatform.isAndroid || this.context.forceShowWifiSettings) return false;
    try {
      if (!(await this.permissions.requireLocationServices())) return false;
      await this.assertWifiWizardEnabled();
      return true;
    } catch (error) {
      logger.warn("the phone's Wi-Fi can't be steered: ", error);
      return false;
    }
  }

  async vsEnrollmentLoadP2pConnections(): Promise<Observable<WiFiNetworkInfo>> {
    return from((await this.loadNativeWifiScanList()).filter(({ extras }) => extras.isHarlundDevice));
  }

  async loadNativeWifiScanList(): Promise<WiFiNetworkInfo[]> {
    if (this.context.isMocked) return [...createMockEnrollableDevices(), ...createDummyNetworks()];
    assertAndroid();
    await this.assertWifiWizardEnabled();
    return (await this.wifi.scan()).map(({ ssid, rssi }, id) =>
      annotateDeviceAccessPointNetwork(new WiFiNetworkInfo({ id, ssid, signalStrength: rssi })),
    );
  }

  async vsEnrollmentP2pConnect(accessPoint: WiFiNetworkInfo): Promise<void> {
    this.context.directConnection = accessPoint;
    if (this.context.isMocked) return this.connectToMockDevice(accessPoint.extras.serialNumber ?? '', '0.0.0', 500);
    assertAndroid();
    await retryLoop(() => this.wifi.connect(accessPoint.ssid), CONNECT_RETRIES, this.context.flowEnded);
    this.configureNativeHttp();
    await this.initializeDirectConnection();
  }

  /** Gives the device of the access point the chosen network and claims it, with no page in between. */
  async performOneShotEnrollment(accessPoint: WiFiNetworkInfo): Promise<EnrolledDevice> {
    // The device before this one has switched the services back on.
    await this.vsEnrollmentInitializeForFlow();
    await this.vsEnrollmentP2pConnect(accessPoint);
    await this.utility.joinTargetNetwork();
    await this.vsEnrollmentP2pDisconnect();
    return this.utility.claimDevice();
  }

  /** One after the other: the phone is on one access point at a time. */
  enrollManyWifiDevices(accessPoints: readonly WiFiNetworkInfo[]): Promise<EnrolledDevice[]> {
    return mapAsync(accessPoints, (accessPoint) => this.performOneShotEnrollment(accessPoint));
  }

  /** The record of the device that got the network, which need not be the one that the flow began with. */
  private findRecord(): IotSwitch | undefined {
    return this.session.iotSwitches.find(({ serial }) => serial === this.context.deviceSerial);
  }

  /** A device opens its access point again when it could not join. Only Android looks for one, given the location. */
  private async seesAccessPointOfDevice(): Promise<boolean> {
    if (!AppPlatform.isAndroid) return false;
    if ((await this.location.getNextAuthorizationError()) !== LocationDiagnosticsError.NONE) return false;
    const suffix = getSerialSuffix(this.context.deviceSerial);
    const seen = await regardless(this.loadNativeWifiScanList(), []);
    return seen.some(({ extras }) => extras.serialNumber === suffix);
  }

  private async assertWifiWizardEnabled(): Promise<void> {
    if (!(await this.wifi.isWifiEnabled())) await this.wifi.setWifiEnabled(true);
  }

  private configureNativeHttp(): void {
    this.http.setUseNativeMask(true, NativeHttpSerializer.utf8);
    this.networkManager.onRequest = (request) => {
      logger.debug('httpClientMask consuming IotNetworkManagerRequest: ', request.method, request.url);
      return this.http.request(request).pipe(map((reply): unknown => reply.data ?? reply));
    };
  }

  private async initializeDirectConnection(): Promise<void> {
    const { flowEnded } = this.context;
    const serial = await this.device.getSerialNumber();
    const { output: version } = await this.device.getFirmwareVersionGuarded();
    flowEnded.throwIfAborted();
    this.context.deviceSerial = serial;
    this.context.deviceVersion = version;
  }

  private async connectToMockDevice(serialSuffix: string, version: string, waitMs: number): Promise<void> {
    this.context.deviceSerial = `0000_0000_${serialSuffix}`;
    this.context.deviceVersion = version;
    await sleep(waitMs);
    assert(!VantraSmartWifiEnrollmentApiService.simulateWifiDirectConnectionError, 'simulated wifi connection error');
  }
}

function assertAndroid(): void {
  if (!AppPlatform.isAndroid) logger.warn('Non android platform! bombing out');
  assert(AppPlatform.isAndroid, 'unsupported operation');
}

function createMockEnrollableDevices(): WiFiNetworkInfo[] {
  return [0, 1, 2, 3, 4].map((id) =>
    annotateDeviceAccessPointNetwork(
      new WiFiNetworkInfo({ id, ssid: `Harlund Device ${toHex4(id + 1)}`, signalStrength: -50 }),
    ),
  );
}

function createDummyNetworks(): WiFiNetworkInfo[] {
  if (VantraSmartWifiEnrollmentApiService.simulateEmptyWifiNetworkList) return [];
  return mockNetworks.map(([name, signalStrength], id) => {
    const securityType = name === 'no_pw' ? WiFiNetworkSecurityType.OPEN : undefined;
    return new WiFiNetworkInfo({ id, ssid: `Network_${name}`, signalStrength, securityType });
  });
}
