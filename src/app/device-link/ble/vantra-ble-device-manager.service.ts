import { inject, Injectable } from '@angular/core';
import { EMPTY, filter, isObservable, map, Observable, OperatorFunction, takeUntil, timer } from 'rxjs';
import { BluetoothDiagnosticsError } from '../../core/permissions/bluetooth-diagnostics.service';
import { regardless } from '../../core/util/async';
import { optNiceTry, tagError } from '../../core/util/errors';
import { getLoggerForName } from '../../core/util/logging';
import { StringPivotMap } from '../../core/util/pivot-map';
import { PivotObservable } from '../../core/util/streams';
import { jsonStringifySafe, optInteger } from '../../core/util/values';
import { BleCentralDriverService, ScanOptions } from './ble-central-driver.service';
import { PeripheralRecord } from './peripheral-record';
import { VantraSmartBleDevice } from './vantra-smart-ble-device';

const logger = getLoggerForName('VantraBleDeviceManagerService');

const CACHE_SIZE = 100;
const DEFAULT_SCAN_MS = 30_000;
/** Android says "Permission denied.", an iPhone "BLE permission denied". */
const missingPermission = /Location permission not granted\.|permission denied/i;

type Devices = Observable<VantraSmartBleDevice>;

/** The way to every Bluetooth scan. Keeps one object for each peripheral, through all scans and connections. */
@Injectable({ providedIn: 'root' })
export class VantraBleDeviceManagerService {
  static readonly debug = logger.toReadOnly();

  readonly driver = inject(BleCentralDriverService);
  readonly deviceCache = new StringPivotMap<VantraSmartBleDevice>();
  onCreateDevice = (id: string) => new VantraSmartBleDevice(this.driver, id);

  private readonly currentScan = new PivotObservable<VantraSmartBleDevice>();
  private starting?: Promise<Devices>;

  /** A device for each advertisement, strangers' too, from scan to scan. */
  readonly scanResults: Devices = this.currentScan.onNext;
  /** The same until the scan stops. */
  readonly activeScanResults: Devices = this.scanResults.pipe(takeUntil(this.driver.onScanStop));

  /** The device that the current flow works with. */
  get focus(): VantraSmartBleDevice | undefined {
    return this.deviceCache.focus;
  }

  set focus(device: VantraSmartBleDevice | null | undefined) {
    this.deviceCache.focus = device;
  }

  /** Rejects tagged LOCATION_NOT_PERMITTED or INTERNAL_ERROR when the scan cannot start. */
  async startCustomScan(timeoutMs?: number): Promise<Devices> {
    const duration = optInteger(timeoutMs, DEFAULT_SCAN_MS);
    try {
      return (await this.obtainBleDeviceStream(duration)).pipe(takeUntil(timer(duration)));
    } catch (error) {
      const isRefused = missingPermission.test(String((error as Error | undefined)?.message ?? error));
      throw tagError(error, BluetoothDiagnosticsError[isRefused ? 'LOCATION_NOT_PERMITTED' : 'INTERNAL_ERROR']);
    }
  }

  /** Joins a running scan, which keeps its own time-out, and shares its failure to start. */
  async obtainBleDeviceStream(timeoutMs: number): Promise<Devices> {
    if (!this.driver.scanning) return this.startScan([], timeoutMs, { reportDuplicates: true });
    await this.starting;
    return this.driver.scanning ? this.activeScanResults : EMPTY;
  }

  startScan(services: string[], timeoutMs: number, options?: ScanOptions): Promise<Devices> {
    return this.triggerScan(() => this.driver.invokeBleDriverStartScan(services, timeoutMs, options));
  }

  triggerScan(start: () => Promise<Observable<PeripheralRecord>>): Promise<Devices> {
    this.resetAllDeviceScanStates();
    return (this.starting = start().then((records) => this.consumeAdvertisements(records)));
  }

  consumeAdvertisements(records: Observable<PeripheralRecord>): Devices {
    this.currentScan.setSource(isObservable(records) ? records.pipe(this.getParseOperator(), filter(Boolean)) : EMPTY);
    // A scan that was stopped while it started has no stop to come.
    return this.currentScan.hasActiveSource() ? this.activeScanResults : EMPTY;
  }

  stopScan(): Promise<void> {
    return this.driver.invokeBleDriverStopScan();
  }

  async stopScanSafe(): Promise<void> {
    await regardless(this.stopScan());
  }

  resetAllDeviceScanStates(): void {
    this.deviceCache.forEach((device) => device.onResetScanState());
  }

  parse(record: PeripheralRecord, focus = false): VantraSmartBleDevice | null {
    const device = this.findOrCreate(String(record?.id ?? ''), focus);
    if (device) device.onSelfAdvertisementReceived(record);
    else logger.warn(`WARNING: skipping wonky advertisement -> ${jsonStringifySafe(record, null, '\t')}`);
    return device ?? null;
  }

  parseMany(records: PeripheralRecord[]): (VantraSmartBleDevice | null)[] {
    return records.map((record) => this.parse(record));
  }

  getParseOperator(): OperatorFunction<PeripheralRecord, VantraSmartBleDevice | null> {
    return map((record) => this.parse(record));
  }

  findOrCreate(untrimmedId: string, focus = false): VantraSmartBleDevice | undefined {
    const id = untrimmedId.trim();
    const device = id ? (this.deviceCache.get(id) ?? this.add(id)) : undefined;
    if (device && focus) this.focus = device;
    return device;
  }

  create(id: string): VantraSmartBleDevice | null {
    return optNiceTry(() => this.onCreateDevice(id), null);
  }

  private add(id: string): VantraSmartBleDevice | undefined {
    const device = this.create(id);
    if (!device) return undefined;
    if (this.deviceCache.size() >= CACHE_SIZE) this.dropStranger();
    return this.deviceCache.set(id, device);
  }

  /** The maker's devices stay, however crowded the place: a listed one must still connect. */
  private dropStranger(): void {
    const strangers = this.deviceCache.filter((device) => !device.isVantraSmartDevice && device !== this.focus);
    const stranger = strangers.find((device) => !device.isVisibleByDriverScan) ?? strangers.at(-1);
    this.deviceCache.deleteEntry(stranger);
    stranger?.destroy();
  }
}
