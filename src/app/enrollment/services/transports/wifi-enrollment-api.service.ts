/*
 * Carries a device from its own access point to the chosen network and checks that it arrived. The
 * phone gets onto the access point either by waitForDirectConnection, after the person joined it,
 * or by vsEnrollmentP2pConnect; both end by storing the device's serial and version in the shared
 * context. vsEnrollmentAssignRemoteConnection then hands over the network and brings the phone
 * back online, and vsEnrollmentConfirmRemoteConnection judges the result. The two are linked by
 * mayHaveKeptFormerNetwork in the context, so they have to run in that order.
 * performOneShotEnrollment strings the steps together for one device.
 */
import { inject, Injectable } from '@angular/core';
import { from, map, Observable } from 'rxjs';
import {
  LocationDiagnosticsError,
  LocationDiagnosticsService,
} from '../../../core/permissions/location-diagnostics.service';
import { PermissionsPrimingService } from '../../../core/permissions/permissions-priming.service';
import { AppPlatform } from '../../../core/platform/app-platform';
import { NativeHttpSerializer } from '../../../core/platform/plugins/native-http-client';
import { WifiControl } from '../../../core/platform/plugins/wifi-control';
import { mapAsync, regardless, sleep, untilAborted } from '../../../core/util/async';
import { assert, assertPromise, rejectWith } from '../../../core/util/errors';
import { isHttpStatusCodeLikeProperty } from '../../../core/util/http-like';
import { getLoggerForName } from '../../../core/util/logging';
import { retryLoop } from '../../../core/util/retry';
import { Semver } from '../../../core/util/semver';
import { NgVantraSmartIotDeviceApi } from '../../../device-link/device-api/vantra-smart-iot-device-api';
import { annotateDeviceAccessPointNetwork } from '../../../device-link/wifi/device-access-point-names';
import { NgIotNetworkManager } from '../../../device-link/wifi/iot-network-manager';
import { WifiDirectConnectionStateMachineService } from '../../../device-link/wifi/wifi-direct-connection-state-machine.service';
import { WiFiNetworkInfo } from '../../../device-link/wifi/wifi-network-info';
import { DeviceFirmwareThreshold } from '../../../devices/models/ota';
import { HttpClientMaskService } from '../../../session/connection/http-client-mask.service';
import { DeviceJoinErrorType, NEVER_JOINED } from '../../models/join-process';
import { getSerialSuffix } from '../../models/serial-suffix';
import { CompositeIotDeviceEnrollmentUtilityService } from '../device-enrollment-utility.service';
import { EnrolledDevice } from '../device-kinds';
import { VantraSmartEnrollmentContextService } from '../vantra-smart-enrollment-context.service';
import { EnrollmentTargetApi } from './enrollment-target-api';
import { JoinedDeviceService } from './joined-device.service';

const logger = getLoggerForName('VantraSmartWifiEnrollmentApiService');

const CONNECT_RETRIES = { max: 3, delay: 1000 };
/** Android lets an app scan four times in two minutes. */
const ACCESS_POINT_LOOKS = 3;
/**
 * Three looks with two pauses span 24 seconds and use three of the four scans, which leaves one
 * for a list or another try.
 */
const ACCESS_POINT_PAUSE_MS = 12_000;

/**
 * Sets up first-generation devices through their own access point. The person joins it in the phone's settings; only
 * on Android can the app look for it and join it by itself.
 */
@Injectable({ providedIn: 'root' })
export class VantraSmartWifiEnrollmentApiService implements EnrollmentTargetApi {
  private readonly context = inject(VantraSmartEnrollmentContextService);
  private readonly utility = inject(CompositeIotDeviceEnrollmentUtilityService);
  private readonly joined = inject(JoinedDeviceService);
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
    // The test that decides whether the phone is on an access point: a device that gives a serial
    // number counts as connected, a missing one as not.
    this.directConnection.onTestForWifiDirectConnection = async () =>
      !!(await this.device.getSerialNumberWithValidityAssertion());
    // A reply from the cache could pass the test above with no device in reach. The address is
    // read after the reset, so it is the one then in force.
    this.http.preventNativeResponseCachingForHost(this.networkManager.serverConfig.getBaseUrl());
  }

  async vsEnrollmentSupportsP2pConnections(): Promise<boolean> {
    // Holds on Android too. Whether the app can join by itself there is answered by
    // tryToEnableWifiWizardApi.
    return false;
  }

  async waitForDirectConnection(): Promise<boolean> {
    // An earlier try has switched the services back on, or has left its short time-out behind.
    await this.directConnection.disableInternetConnectionServicesAndInitialize();
    this.http.revertTemporaryNativeTimeout();
    // Has to come before the process starts, so that requests made while it runs already take the
    // native path.
    this.configureNativeHttp();
    const isConnected = await this.directConnection.startDirectConnectionProcess();
    // When no connection came about, the context keeps the serial and version it had.
    if (isConnected) await this.initializeDirectConnection();
    return isConnected;
  }

  async vsEnrollmentLoadRemoteConnections(): Promise<Observable<WiFiNetworkInfo>> {
    // The device has answered before the Observable exists, so a failed request rejects the
    // promise and never shows up as an error of the stream.
    return from(await this.device.getFilteredScanResults());
  }

  /**
   * True from the threshold upwards, the threshold included: 1.1.0 takes a key, 1.0.9 doesn't. It
   * reads the version in the context, so it speaks for the present device only once
   * initializeDirectConnection is through.
   */
  get takesRegistrationKey(): boolean {
    return !Semver.lt(this.context.deviceVersion, DeviceFirmwareThreshold.secureConnectThreshold);
  }

  /** The device closes its access point then. Whether it joined shows only in the cloud. */
  async vsEnrollmentAssignRemoteConnection(
    network: WiFiNetworkInfo | undefined,
    stop: AbortSignal,
    key?: string,
  ): Promise<void> {
    assert(network, 'no_network');
    // Has to be settled before the join, while the device still answers and the record shows its
    // earlier state. Online on 'Old' with 'Home' chosen gives true, online on 'Home' gives false.
    // A device that was offline or has no record isn't asked at all.
    this.context.mayHaveKeptFormerNetwork =
      !!this.joined.record?.connected && (await regardless(this.device.getConnectedSsid())) !== network.ssid;
    this.device.setConnectionTypeFromCurrentDomain();
    try {
      await (key ? this.device.connectSecure(network, key) : this.device.connect(network, null));
    } catch (error) {
      // With an HTTP status the device did answer, and refused: a 403 ends the join here. Status 0
      // doesn't count as one and is treated as a lost reply.
      if (isHttpStatusCodeLikeProperty(error, 'status')) throw error;
      logger.warn('the access point closed before the reply, the cloud will tell: ', error);
      this.context.hasDeviceFallenSilent = true;
    }
    // The confirmation asks the cloud, so the phone needs the internet back first. A failure here
    // is reported as CLOUD_JOIN, whatever its cause.
    await rejectWith(this.directConnection.waitForOnlineState(undefined, stop), DeviceJoinErrorType.CLOUD_JOIN);
  }

  /** A device that could not join opens its access point again, after some seconds with the wrong password. */
  async vsEnrollmentConfirmRemoteConnection(stop: AbortSignal): Promise<void> {
    // A device without a record can't be watched in the cloud, so the step ends without a verdict.
    if (!this.joined.record) return;
    await this.joined.expectOnline(stop);
    // Being online proves the join if the device was offline before or was already on the chosen
    // network. Otherwise it may be online through its former network, and only its access point
    // can tell.
    if (!this.context.mayHaveKeptFormerNetwork) return;
    const suffix = getSerialSuffix(this.context.deviceSerial);
    for (let looks = 1; looks <= ACCESS_POINT_LOOKS; looks++) {
      // The first look comes at once, the others after 12 and 24 seconds. The signal keeps a flow
      // that has ended from sitting out the pause.
      if (looks > 1) await untilAborted(sleep(ACCESS_POINT_PAUSE_MS), stop);
      const accessPoints = await this.lookForAccessPoints();
      // No list means that the phone can't look, so the flag stays raised and the doubt remains.
      // An empty list is a valid look and goes on to the next.
      if (!accessPoints) return;
      // Access points carry only the end of the serial: '1000_00E1_1E01' is matched by '1E01'.
      const isOpenAgain = accessPoints.some(({ extras }) => extras.serialNumber === suffix);
      await assertPromise(!isOpenAgain, NEVER_JOINED);
    }
    // Reached only when all the looks went by without a sight of the access point.
    this.context.mayHaveKeptFormerNetwork = false;
  }

  /** An access point that the person joined is theirs to leave. */
  async vsEnrollmentP2pDisconnect(): Promise<void> {
    this.directConnection.resetAndCancelProcess();
    const { directConnection: accessPoint } = this.context;
    // Cleared before the radio is touched, so a second call finds nothing left to leave.
    this.context.directConnection = null;
    // waitForDirectConnection never fills this field, so after a join in the phone's settings the
    // method stops here, ahead of the platform check that would throw on an iPhone.
    if (!accessPoint) return;
    assertAndroid();
    await this.wifi.disconnect(accessPoint.ssid);
  }

  // The phone's own scan and join

  /** Whether the app may scan and join by itself. Asks for the location, without which Android shows no networks. */
  async tryToEnableWifiWizardApi(): Promise<boolean> {
    // Comes first so that nobody is asked for the location where the answer is no anyway.
    if (!AppPlatform.isAndroid || this.context.forceShowWifiSettings) return false;
    try {
      if (!(await this.permissions.requireLocationServices())) return false;
      // A radio that can't be switched on throws, which the catch turns into false.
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
    assertAndroid();
    await this.assertWifiWizardEnabled();
    // The id is the position in this one scan, so the same access point may get another id in the
    // next.
    return (await this.wifi.scan()).map(({ ssid, rssi }, id) =>
      annotateDeviceAccessPointNetwork(new WiFiNetworkInfo({ id, ssid, signalStrength: rssi })),
    );
  }

  async vsEnrollmentP2pConnect(accessPoint: WiFiNetworkInfo): Promise<void> {
    // Noted before the join, so that vsEnrollmentP2pDisconnect also covers one that failed
    // halfway.
    this.context.directConnection = accessPoint;
    assertAndroid();
    // Bound to the present flow: its end stops further tries.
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
    // Leaves the access point before the claim. By then joinTargetNetwork has already waited for
    // the phone to be online.
    await this.vsEnrollmentP2pDisconnect();
    return this.utility.claimDevice();
  }

  /** One after the other: the phone is on one access point at a time. */
  enrollManyWifiDevices(accessPoints: readonly WiFiNetworkInfo[]): Promise<EnrolledDevice[]> {
    // Runs side by side would also overwrite each other's serial, version and access point, since
    // all of them share the one context.
    return mapAsync(accessPoints, (accessPoint) => this.performOneShotEnrollment(accessPoint));
  }

  /** None where the phone can't look: on an iPhone, and without the location. */
  private async lookForAccessPoints(): Promise<WiFiNetworkInfo[] | void> {
    if (!AppPlatform.isAndroid) return;
    if ((await this.location.getNextAuthorizationError()) !== LocationDiagnosticsError.NONE) return;
    // A failed scan counts as unable to look, not as proof that the access point is gone.
    return regardless(this.loadNativeWifiScanList());
  }

  private async assertWifiWizardEnabled(): Promise<void> {
    if (!(await this.wifi.isWifiEnabled())) await this.wifi.setWifiEnabled(true);
  }

  private configureNativeHttp(): void {
    this.http.setUseNativeMask(true, NativeHttpSerializer.utf8);
    // Replaces the handler, so calling this again for the next device doesn't stack them up.
    this.networkManager.onRequest = (request) => {
      logger.debug('httpClientMask consuming IotNetworkManagerRequest: ', request.method, request.url);
      // Hands on the body alone. Only null or undefined falls back to the whole reply; a body of 0
      // or false is passed through.
      return this.http.request(request).pipe(map((reply): unknown => reply.data ?? reply));
    };
  }

  private async initializeDirectConnection(): Promise<void> {
    // Taken before the waits, as the getter could return the next flow's signal after them.
    const { flowEnded } = this.context;
    const serial = await this.device.getSerialNumber();
    const { output: version } = await this.device.getFirmwareVersionGuarded();
    // Both answers are in before anything is written. A flow that has ended throws here, so its
    // device can't slip into the context of the next one, and serial and version change together.
    flowEnded.throwIfAborted();
    this.context.deviceSerial = serial;
    this.context.deviceVersion = version;
  }
}

/**
 * Throws rather than returns; the callers are async, so theirs becomes a rejected promise.
 */
function assertAndroid(): void {
  if (!AppPlatform.isAndroid) logger.warn('Non android platform! bombing out');
  assert(AppPlatform.isAndroid, 'unsupported operation');
}
