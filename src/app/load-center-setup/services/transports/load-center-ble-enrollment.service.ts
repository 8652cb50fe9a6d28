import { inject, Injectable, signal } from '@angular/core';
import { filter, Observable } from 'rxjs';
import { PermissionsPrimingService } from '../../../core/permissions/permissions-priming.service';
import { regardless } from '../../../core/util/async';
import { runProfiledWithTimeout } from '../../../core/util/async-action-profiler';
import { getLoggerForName } from '../../../core/util/logging';
import { retryLoop } from '../../../core/util/retry';
import { RxSubscriptionContext } from '../../../core/util/subscriptions';
import { optObject } from '../../../core/util/values';
import { VantraBleDeviceManagerService } from '../../../device-link/ble/vantra-ble-device-manager.service';
import { VantraSmartBleDevice } from '../../../device-link/ble/vantra-smart-ble-device';
import { JsonSocketTransportLayer } from '../../../device-link/device-api/json-socket-transport-layer';
import { PanelRequest } from '../../../device-link/panel-api/load-center-direct-connection-api';
import { LoadCenterEnrollmentUtilityService } from '../load-center-enrollment-utility.service';
import { LoadCenterEnrollmentTransport, PanelResponse } from './load-center-enrollment-transport';

const logger = getLoggerForName('LoadCenterBleEnrollmentService');

/** A hub that was just switched on takes up to this long to show. */
export const LOAD_CENTER_SCAN_MS = 5 * 60_000;
const ECHO_ATTEMPTS = { max: 5, delay: 1000 };
const ECHO_TIMEOUT_MS = 5000;

/** The way to a hub over Bluetooth. Hubs speak without encryption. */
@Injectable({ providedIn: 'root' })
export class LoadCenterBleEnrollmentService implements LoadCenterEnrollmentTransport {
  private readonly setup = inject(LoadCenterEnrollmentUtilityService);
  protected readonly devices = inject(VantraBleDeviceManagerService);
  private readonly permissions = inject(PermissionsPrimingService);

  protected readonly bleApi = new JsonSocketTransportLayer({ tag: 'LoadCenterBleApi' });
  private readonly scanned = signal<readonly VantraSmartBleDevice[]>([]);
  private readonly scan = new RxSubscriptionContext();
  private targetDevice?: VantraSmartBleDevice;

  /** The hubs that the scan has heard, in that order. */
  get scannedDevices(): readonly VantraSmartBleDevice[] {
    return this.scanned();
  }

  get isBleScanActive(): boolean {
    return this.devices.driver.scanning;
  }

  async initializeForFullEnrollmentFlow(): Promise<void> {
    // The hub is linked when it is chosen.
  }

  sendTransportRequest(request: PanelRequest): Observable<PanelResponse> {
    logger.debug(`${request.method} ${request.url}`);
    return this.bleApi.http.request(request);
  }

  async determineBluetoothAvailability(): Promise<boolean> {
    return this.permissions.requireBluetoothServices();
  }

  /** Joins a scan that is running. */
  async scanForLoadCenterBleDevices(): Promise<void> {
    if (!this.isBleScanActive) this.scanned.set([]);
    const heard = (await this.startScan()).pipe(
      filter((device) => device.isLoadCenter && !this.scanned().some(({ id }) => id === device.id)),
    );
    this.scan.set(
      heard.subscribe({
        next: (device) => this.scanned.update((devices) => [...devices, device]),
        error: (error) => logger.warn('the scan failed: ', error),
      }),
    );
  }

  async stopScan(): Promise<void> {
    this.scan.clear();
    await this.devices.stopScanSafe();
  }

  /** After a failure the hub stays the target, and the next opening closes it first. */
  async openSocketConnection(device: VantraSmartBleDevice): Promise<void> {
    await this.closeActiveSocketConnection();
    await this.stopScan();
    this.devices.focus = this.targetDevice = device;
    device.configureLoadCenterSocket();
    this.bleApi.jsonSocket.bufferLayer.pipe(device.socket);
    await this.link(device);
  }

  /** After a link that broke, the same hub is linked again. */
  async restoreSocketConnection(): Promise<void> {
    const device = this.targetDevice;
    if (device && !device.socket.isOpen()) await this.openSocketConnection(device);
  }

  async closeActiveSocketConnection(): Promise<void> {
    const device = this.targetDevice;
    this.targetDevice = undefined;
    if (device) await regardless(device.closeActiveSocketAndDisconnect());
  }

  protected startScan(): Promise<Observable<VantraSmartBleDevice>> {
    return this.devices.startCustomScan(LOAD_CENTER_SCAN_MS);
  }

  protected async link(device: VantraSmartBleDevice): Promise<void> {
    const socket = this.bleApi.jsonSocket;
    await device.openSocketConnection();
    socket.maxPacketSize = device.mtu - 1;
    logger.info(`updated JSON socket max packet size to ${socket.maxPacketSize}`);
    await retryLoop(() => this.assertBleSocketIsActive(), ECHO_ATTEMPTS, this.setup.flowEnded);
  }

  private async assertBleSocketIsActive(): Promise<void> {
    const reply = await runProfiledWithTimeout(() => this.bleApi.jsonSocket.send({}), ECHO_TIMEOUT_MS);
    if (optObject(reply).echo !== true) throw reply;
  }
}
