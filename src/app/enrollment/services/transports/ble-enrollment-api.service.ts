import { inject, Injectable, signal } from '@angular/core';
import { defer, filter, firstValueFrom, map, Observable, switchAll } from 'rxjs';
import { PermissionsPrimingService } from '../../../core/permissions/permissions-priming.service';
import { regardless, untilAborted } from '../../../core/util/async';
import { assert, assertPromise, rejectWith } from '../../../core/util/errors';
import { isHttpStatusCodeLikeProperty } from '../../../core/util/http-like';
import { getLoggerForName } from '../../../core/util/logging';
import { retryLoop, RetryOptions } from '../../../core/util/retry';
import { VantraBleDeviceManagerService } from '../../../device-link/ble/vantra-ble-device-manager.service';
import { VantraSmartBleDevice } from '../../../device-link/ble/vantra-smart-ble-device';
import { DeviceStatus } from '../../../device-link/device-api/device-requests';
import { VantraVoiceBleApi } from '../../../device-link/device-api/vantra-voice-ble-api';
import { WiFiNetworkInfo } from '../../../device-link/wifi/wifi-network-info';
import { BaseUrlManagerService } from '../../../session/connection/base-url-manager.service';
import { DeviceJoinErrorType, NEVER_JOINED } from '../../models/join-process';
import { VantraSmartEnrollmentContextService } from '../vantra-smart-enrollment-context.service';
import { BleNetworkScan } from './ble-network-scan';
import { EnrollmentTargetApi } from './enrollment-target-api';
import { JoinedDeviceService } from './joined-device.service';

const logger = getLoggerForName('VantraSmartBleEnrollmentApiBaseService');

const WIFI_WAIT = { max: 10, delay: 5000 };
const CLOUD_WAIT = { max: 3, delay: 5000 };
const RESTART_SCAN_MS = 60_000;
const ONCE = { max: 1, delay: 0 };

const isSubscribed = (status: DeviceStatus) => status.iotConnectionStatus === 'Subscribed';
const isConnected = (status: DeviceStatus) => status.iotConnectionStatus === 'Connected';

/** Sets up second-generation devices, bridges, meters and voice dimmers over Bluetooth. It holds one link at a time. */
@Injectable({ providedIn: 'root' })
export class VantraSmartBleEnrollmentApiBaseService implements EnrollmentTargetApi {
  /** Speaks to whichever device is open. */
  readonly api = new VantraVoiceBleApi();

  private readonly context = inject(VantraSmartEnrollmentContextService);
  private readonly manager = inject(VantraBleDeviceManagerService);
  private readonly baseUrls = inject(BaseUrlManagerService);
  private readonly permissions = inject(PermissionsPrimingService);
  private readonly joined = inject(JoinedDeviceService);
  private readonly networkScan = new BleNetworkScan(this.api, () => this.hasConnectedDeviceTransport);
  private readonly device = signal<VantraSmartBleDevice | undefined>(undefined);
  private readonly status = signal<DeviceStatus | undefined>(undefined);
  private closing: Promise<unknown> = Promise.resolve();
  private completing?: Promise<void>;

  get cachedDevice(): VantraSmartBleDevice | undefined {
    return this.device();
  }

  get hasConnectedDeviceTransport(): boolean {
    return !!this.cachedDevice?.socket.isOpen();
  }

  get connectedSsid(): string {
    return this.status()?.ssid ?? '';
  }

  async vsEnrollmentInitializeForFlow(): Promise<void> {
    // Each device is linked when it is chosen.
  }

  vsEnrollmentSupportsP2pConnections(): Promise<boolean> {
    return this.permissions.requireBluetoothServices();
  }

  // Finding a device

  /** The ids count up from 0 in the order in which devices are first seen. */
  async vsEnrollmentLoadP2pConnections(): Promise<Observable<WiFiNetworkInfo>> {
    const { scan } = this.context.targetApiTypeConfig;
    assert(scan, 'unsupported_type');
    // A device doesn't advertise while it is linked, and an earlier scan would end this one at its own time.
    await this.vsEnrollmentP2pDisconnect();
    const listed = new Map<string, WiFiNetworkInfo>();
    return defer(() => this.scan()).pipe(
      switchAll(),
      filter((device) => scan.offers(device)),
      map(({ id: bluetoothId, displayName: ssid, rssi }) => {
        const known = listed.get(bluetoothId);
        // Signals come several times a second and show nowhere, so only a new name makes a new entry.
        const entry =
          known?.ssid === ssid
            ? known
            : new WiFiNetworkInfo({ id: known?.id ?? listed.size, ssid, extras: { bluetoothId } });
        if (Number.isFinite(rssi)) entry.signalStrength = Math.trunc(rssi);
        listed.set(bluetoothId, entry);
        return entry;
      }),
    );
  }

  // The link

  async vsEnrollmentP2pConnect(entry: WiFiNetworkInfo): Promise<DeviceStatus> {
    const device = this.manager.deviceCache.get(entry.extras.bluetoothId);
    assert(device, 'unknown_device');
    await this.openCommunicationsForDevice(device);
    return this.getStatus();
  }

  /** The link is encrypted, except for a firmware update. */
  async openCommunicationsForDevice(device: VantraSmartBleDevice): Promise<void> {
    const { flowEnded, isBluetoothOtaFlow } = this.context;
    await this.manager.stopScanSafe();
    await (device === this.cachedDevice ? this.closing : this.clearCachedDeviceSocket());
    flowEnded.throwIfAborted();
    this.device.set(device);
    this.manager.focus = device;
    device.configureVantraVoiceSocket();
    this.api.jsonSocket.bufferLayer.pipe(device.socket);
    await device.openSocketConnection();
    if (device !== this.cachedDevice) {
      // It was closed while it was still connecting.
      await regardless(device.closeActiveSocketAndDisconnect());
      throw new Error('terminated');
    }
    this.api.jsonSocket.maxPacketSize = device.mtu;
    this.api.resetEncryptionLayer();
    if (!device.hasCertificate) return;
    if (isBluetoothOtaFlow) return logger.info('**** skipping session encryption for OTA flow ****');
    try {
      await this.api.encryptSession();
    } catch (error) {
      await this.close(device);
      throw error;
    }
  }

  async linkAgain(device: VantraSmartBleDevice, stop: AbortSignal): Promise<boolean> {
    try {
      const sightings = (await this.manager.startCustomScan(RESTART_SCAN_MS)).pipe(
        filter(({ id }) => id === device.id),
      );
      logger.info(`scanning for device with id: ${device.id}, timeout = ${RESTART_SCAN_MS}`);
      if (!(await untilAborted(firstValueFrom(sightings, { defaultValue: undefined }), stop))) return false;
    } finally {
      await this.manager.stopScanSafe();
    }
    stop.throwIfAborted();
    await this.openCommunicationsForDevice(device);
    return true;
  }

  /** Also tells the context the device's serial and version. */
  async getStatus(): Promise<DeviceStatus> {
    const device = this.cachedDevice;
    const status = await this.api.getStatus();
    assert(device === this.cachedDevice, 'terminated');
    this.context.deviceSerial = status.serialNumber ?? '';
    this.context.deviceVersion = status.version ?? '';
    this.status.set(status);
    return status;
  }

  async hasWifiConnectedStatus(): Promise<boolean> {
    return (await this.getStatus()).linkStatus === 'Connected';
  }

  /** Ends the set-up mode of the device that is open now. Its link is closed, whatever it answers. */
  async completeConfiguration(): Promise<void> {
    const device = this.cachedDevice;
    const complete = async () => {
      await this.api.setConfigurationFinished(true);
      await device?.markAsEnrolled();
    };
    if (device) {
      this.completing ??= complete()
        .finally(() => this.close(device))
        .finally(() => (this.completing = undefined));
    }
    await this.completing;
  }

  async vsEnrollmentP2pDisconnect(): Promise<void> {
    await this.manager.stopScanSafe();
    if (this.completing) await regardless(this.completing);
    await this.clearCachedDeviceSocket();
  }

  clearCachedDeviceSocket(): Promise<unknown> {
    return this.close(this.cachedDevice);
  }

  // The home's network

  vsEnrollmentLoadRemoteConnections(): Promise<Observable<WiFiNetworkInfo>> {
    return this.networkScan.load(this.cachedDevice?.harlundAdvertisingType, this.status()?.version);
  }

  cancelActiveWifiNetworkStream(): void {
    this.networkScan.cancel();
  }

  async vsEnrollmentAssignRemoteConnection(
    network: WiFiNetworkInfo | undefined,
    stop: AbortSignal,
    key?: string,
  ): Promise<void> {
    this.networkScan.cancel();
    const cloud = this.baseUrls.selectedCloudType;
    const waitForSubscription = () => this.waitUntil(isSubscribed, CLOUD_WAIT, stop);
    if (this.context.skipWifiCredentialsForJoinProcedure) {
      await this.sendJoin(this.api.setHarlundCloudSetup(cloud, key));
      return rejectWith(waitForSubscription(), DeviceJoinErrorType.CLOUD_JOIN);
    }

    assert(network, 'no_network');
    const former = await untilAborted(this.getStatus(), stop).catch((error) => {
      this.context.hasDeviceFallenSilent = !this.hasConnectedDeviceTransport;
      throw error;
    });
    const { id, ssid, password = '', securityType, securityTypeOptions } = network;
    const security = securityType || (securityTypeOptions[0] ?? '');
    await this.sendJoin(this.api.setWifiCredentials(id, ssid, password, security, cloud, key));
    const hadOtherNetwork = !!former.ssid && former.ssid !== ssid;
    // A device that can't join goes on reporting the network that it had.
    const hasJoined = (status: DeviceStatus) =>
      status.linkStatus === 'Connected' && !(hadOtherNetwork && status.ssid === former.ssid);
    await this.waitUntil(hasJoined, WIFI_WAIT, stop);
    if (!this.context.hasDeviceFallenSilent) {
      const reachCloud = waitForSubscription().catch(() => {
        stop.throwIfAborted();
        logger.warn('the device has not subscribed to the cloud, a connection will do');
        return this.waitUntil(isConnected, ONCE, stop);
      });
      // One that was online by that network, and no longer is, says "Connected" with a wrong password too.
      const wasOnline = former.ssid === ssid && (isSubscribed(former) || isConnected(former));
      await (wasOnline ? reachCloud : rejectWith(reachCloud, DeviceJoinErrorType.CLOUD_JOIN));
    }
    this.context.mayHaveKeptFormerNetwork = this.context.hasDeviceFallenSilent && hadOtherNetwork;
  }

  async vsEnrollmentConfirmRemoteConnection(stop: AbortSignal): Promise<void> {
    if (this.context.hasDeviceFallenSilent) await this.joined.expectOnline(stop);
  }

  /** Fails only when the device refuses: one that doesn't answer may be joining, also when it was asked before. */
  private async sendJoin(request: Promise<unknown>): Promise<void> {
    try {
      await request;
    } catch (error) {
      if (isHttpStatusCodeLikeProperty(error, 'code') && !this.api.isWifiJoinInProgressError(error)) throw error;
      logger.warn('the device gave no answer to the join: ', error);
    }
  }

  /**
   * Asks the device until it is that far. Fails when it answers but never is. Ends also when the device has fallen
   * silent, for then the cloud will tell.
   */
  private async waitUntil(
    isDone: (status: DeviceStatus) => boolean,
    wait: RetryOptions,
    stop: AbortSignal,
  ): Promise<void> {
    let hasAnswered = false;
    const ask = async () => {
      hasAnswered = false;
      if (!this.hasConnectedDeviceTransport) return;
      const status = await this.getStatus();
      hasAnswered = true;
      await assertPromise(isDone(status), NEVER_JOINED);
    };
    await retryLoop(ask, wait, stop).catch((error) => {
      stop.throwIfAborted();
      if (hasAnswered) throw error;
    });
    this.context.hasDeviceFallenSilent = !hasAnswered;
  }

  private async scan(): Promise<Observable<VantraSmartBleDevice>> {
    const { flowEnded } = this.context;
    const devices = await this.manager.startCustomScan();
    if (flowEnded.aborted) await this.manager.stopScanSafe();
    return devices;
  }

  private close(device: VantraSmartBleDevice | undefined): Promise<unknown> {
    if (device && device === this.cachedDevice) {
      this.networkScan.cancel();
      this.device.set(undefined);
      this.status.set(undefined);
      this.closing = regardless(device.closeActiveSocketAndDisconnect());
    }
    return this.closing;
  }
}
