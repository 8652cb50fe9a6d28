import { inject, Injectable, InjectionToken, signal } from '@angular/core';
import type { BleClientInterface, BleDevice, ScanResult } from '@capacitor-community/bluetooth-le';
import { Observable, retry, share, Subject, Subscription, takeUntil, tap } from 'rxjs';
import { startBleClient } from '../../core/platform/plugins/ble-client';
import { PHONE_ACCESS } from '../../core/platform/plugins/phone-access.token';
import { AsyncGuard, regardless } from '../../core/util/async';
import { assert } from '../../core/util/errors';
import { getLoggerForName } from '../../core/util/logging';
import { PeripheralRecord } from './peripheral-record';

const logger = getLoggerForName('BleCentralDriver');

/** Gives the Bluetooth plugin, ready for use. */
export const BLE_CLIENT = new InjectionToken<() => Promise<BleClientInterface>>('BleClient', {
  factory: () => startBleClient,
});

export enum BleCentralPluginConnectionPriority {
  BALANCED,
  HIGH,
  LOW_POWER,
}

export interface ScanOptions {
  /** True unless it is false. */
  reportDuplicates?: boolean;
}

/** Bytes that every link takes in one write. */
export const MIN_MTU = 20;
const ATT_HEADER_BYTES = 3;
const RECONNECT_DELAY_MS = 1000;

const expand = (uuid: string) => (uuid.length === 4 ? `0000${uuid}-0000-1000-8000-00805f9b34fb` : uuid);
const toBuffer = (view: DataView) => new Uint8Array(view.buffer, view.byteOffset, view.byteLength).slice().buffer;
const toRecord = (device?: BleDevice): PeripheralRecord => ({ id: device?.deviceId ?? '', name: device?.name });

function toScanRecord(result: ScanResult): PeripheralRecord {
  const { device, rssi, rawAdvertisement, localName, manufacturerData, serviceData, uuids } = result;
  const advertising = rawAdvertisement ?? { localName, manufacturerData, serviceData, uuids };
  return { ...toRecord(device), rssi, advertising };
}

/**
 * The phone's Bluetooth LE radio. Calls run one at a time, except the wait for a connection.
 */
@Injectable({ providedIn: 'root' })
export class BleCentralDriverService extends AsyncGuard {
  static readonly debug = logger.toReadOnly();

  private readonly ble = inject(BLE_CLIENT);
  private readonly phone = inject(PHONE_ACCESS);

  private readonly hasTimedScan = signal(false);
  private readonly scanStops = new Subject<null>();
  private readonly stateNotificationStops = new Subject<void>();
  private scanTimer?: ReturnType<typeof setTimeout>;
  /** Serves every scan that starts before the next stop. */
  private scanRecords = new Subject<PeripheralRecord>();
  private isRadioScanning = false;
  /** The connections that are wanted. One has its `peripheral` once it stands. */
  private readonly links = new Map<string, { peripheral?: PeripheralRecord }>();
  private readonly autoConnections = new Map<string, Subscription>();
  private readonly staleCaches = new Set<string>();

  /** Each scan first tries to switch Bluetooth on. */
  autoEnableOperatingSystemDriver = false;
  readonly onScanStop = this.scanStops.asObservable();

  constructor() {
    super([share()]);
  }

  // Scanning

  /** A scan with a time-out runs. */
  get scanning(): boolean {
    return this.hasTimedScan();
  }

  /** Resolves once the radio scans, with the records until the next stop. The time-out counts from then. */
  async invokeBleDriverStartScan(
    services: string[],
    timeoutMs: number,
    options?: ScanOptions,
  ): Promise<Observable<PeripheralRecord>> {
    const records = this.scanRecords;
    await this.beginScan(services, timeoutMs, options);
    if (records === this.scanRecords) this.setScanTimeout(timeoutMs);
    return records.asObservable();
  }

  invokeBleDriverStopScan(): Promise<void> {
    this.emitScanStop();
    return this.stopScan();
  }

  scan(services: string[], seconds: number): Observable<PeripheralRecord> {
    return this.startScan(services, seconds * 1000);
  }

  startScan(services: string[], timeoutMs: number): Observable<PeripheralRecord> {
    return this.startScanWithOptions(services, { reportDuplicates: false }, timeoutMs);
  }

  /** Starts at once. A failure to start fails the stream. */
  startScanWithOptions(services: string[], options: ScanOptions, timeoutMs: number): Observable<PeripheralRecord> {
    const stream = this.scanRecords.asObservable();
    void regardless(this.beginScan(services, timeoutMs, options));
    return stream;
  }

  /** Leaves the plugin alone when it doesn't scan: its first use prompts. */
  stopScan(): Promise<void> {
    logger.debug('stopScan()');
    return this.run(async () => {
      if (!this.isRadioScanning) return;
      this.isRadioScanning = false;
      await (await this.ble()).stopLEScan();
    });
  }

  /** Without a whole number above 0 the scan runs until it is stopped. */
  setScanTimeout(ms: number): void {
    if (!Number.isInteger(ms) || ms <= 0) return;
    clearTimeout(this.scanTimer);
    this.hasTimedScan.set(true);
    this.scanTimer = setTimeout(() => this.onScanTimeout(), ms);
  }

  clearScanTimeout(): void {
    clearTimeout(this.scanTimer);
    this.hasTimedScan.set(false);
  }

  onScanTimeout(): void {
    void regardless(this.invokeBleDriverStopScan());
  }

  emitScanStop(): void {
    const records = this.scanRecords;
    this.scanRecords = new Subject();
    this.clearScanTimeout();
    records.complete();
    this.scanStops.next(null);
  }

  // Connections

  /** Connects when subscribed and disconnects when left. Emits the peripheral, and fails when the link drops. */
  connect(id: string, timeoutMs?: number): Observable<PeripheralRecord> {
    logger.debug('connect()', id, timeoutMs);
    const connection = new Observable<PeripheralRecord>((subscriber) => {
      const link: { peripheral?: PeripheralRecord } = {};
      const isWanted = () => this.links.get(id) === link;
      const drop = () => {
        if (isWanted()) this.links.delete(id);
        subscriber.error({ id, errorMessage: 'Peripheral Disconnected' });
      };
      const establish = async () => {
        // Behind the calls made so far, for one of them may end the previous link.
        const ble = await this.run(() => this.ble());
        if (!isWanted()) return drop();
        await ble.connect(id, drop, { timeout: timeoutMs });
        // A connection that comes when nobody waits any more would keep the device from advertising.
        if (!this.links.has(id)) await this.endLink(id, true);
        if (!isWanted()) return drop();
        if (this.staleCaches.delete(id)) await regardless(this.run(() => ble.discoverServices(id)));
        link.peripheral = await this.run(() => describe(ble, id));
        subscriber.next(link.peripheral);
      };
      this.links.set(id, link);
      establish().catch((error) => subscriber.error(error));
      return () => {
        if (!isWanted()) return;
        this.links.delete(id);
        void regardless(this.endLink(id, !!link.peripheral));
      };
    });
    return this.defer(() => connection);
  }

  /** Connects, and connects again after each drop, until `disconnect`. */
  autoConnect(
    id: string,
    onConnect: (record: PeripheralRecord) => void,
    onDisconnect: (record: unknown) => void,
  ): void {
    let isUp = false;
    const connections = this.connect(id).pipe(
      tap({
        next: () => (isUp = true),
        error: (record) => {
          if (isUp) onDisconnect(record);
          isUp = false;
        },
      }),
      retry({ delay: RECONNECT_DELAY_MS }),
    );
    this.autoConnections.get(id)?.unsubscribe();
    this.autoConnections.set(
      id,
      AsyncGuard.unwrap(() => this.call('autoConnect', [id], async () => connections)).subscribe({
        next: onConnect,
        error: (error) => logger.fatal('autoConnect() could not start: ', error),
      }),
    );
  }

  disconnect(id: string): Promise<void> {
    const hasStood = !!this.links.get(id)?.peripheral;
    this.links.delete(id);
    this.autoConnections.get(id)?.unsubscribe();
    this.autoConnections.delete(id);
    return this.endLink(id, hasStood);
  }

  /** Rejects when not. An iPhone finds its connected peripherals by their services only. */
  isConnected(id: string): Promise<void> {
    return this.call('isConnected', [id], async (ble) => {
      const devices = await ble.getConnectedDevices(this.links.get(id)?.peripheral?.services ?? []);
      assert(
        devices.some(({ deviceId }) => deviceId === id),
        'Not connected.',
      );
    });
  }

  /** The plugin has negotiated by itself. Gives the bytes that one write may have, at most those asked for. */
  requestMtu(id: string, mtu: number): Promise<number> {
    return this.call('requestMtu', [id, mtu], async (ble) =>
      Math.max(MIN_MTU, Math.min(mtu, (await ble.getMtu(id)) - ATT_HEADER_BYTES)),
    );
  }

  requestConnectionPriority(id: string, priority: BleCentralPluginConnectionPriority): Promise<void> {
    return this.call('requestConnectionPriority', [id, priority], (ble) =>
      ble.requestConnectionPriority(id, priority as number),
    );
  }

  /** Android reads the services anew. That needs a link; without one it is put off to the next connection. */
  async refreshDeviceCache(id: string, timeoutMs: number): Promise<PeripheralRecord> {
    logger.debug('refreshDeviceCache()', id, timeoutMs);
    if (!this.links.get(id)?.peripheral) {
      this.staleCaches.add(id);
      return { id };
    }
    const refresh = async () => {
      const ble = await this.ble();
      await ble.discoverServices(id);
      return describe(ble, id);
    };
    return this.run(refresh, { timeout: timeoutMs });
  }

  readRSSI(id: string): Promise<number> {
    return this.call('readRSSI', [id], (ble) => ble.readRssi(id));
  }

  connectedPeripheralsWithServices(services: string[]): Promise<PeripheralRecord[]> {
    return this.call('connectedPeripheralsWithServices', [services], async (ble) =>
      (await ble.getConnectedDevices(services.map(expand))).map(toRecord),
    );
  }

  peripheralsWithIdentifiers(ids: string[]): Promise<PeripheralRecord[]> {
    return this.call('peripheralsWithIdentifiers', [ids], async (ble) => (await ble.getDevices(ids)).map(toRecord));
  }

  bondedDevices(): Promise<PeripheralRecord[]> {
    return this.call('bondedDevices', [], async (ble) => (await ble.getBondedDevices()).map(toRecord));
  }

  queueCleanup(id: string): Promise<unknown> {
    logger.debug('queueCleanup()', id);
    return this.invokeRawPluginApi('queueCleanup', id);
  }

  setPin(pin: string): Promise<unknown> {
    return this.invokeRawPluginApi('setPin', pin);
  }

  /** Calls a function of the plugin by its name. The arguments stay out of the log. */
  invokeRawPluginApi(name: string, ...args: unknown[]): Promise<unknown> {
    return this.call('invokeRawPluginApi', [{ name }], async (ble) => {
      const operation: unknown = Reflect.get(ble, name);
      if (typeof operation !== 'function') throw new Error(`invalid_api:${name}`);
      return Reflect.apply(operation, ble, args) as unknown;
    });
  }

  // Characteristics

  read(id: string, service: string, characteristic: string): Promise<ArrayBuffer> {
    return this.call('read', [id, service, characteristic], async (ble) =>
      toBuffer(await ble.read(id, expand(service), expand(characteristic))),
    );
  }

  write(id: string, service: string, characteristic: string, bytes: ArrayBuffer): Promise<void> {
    return this.writeBy('write', id, service, characteristic, bytes);
  }

  writeWithoutResponse(id: string, service: string, characteristic: string, bytes: ArrayBuffer): Promise<void> {
    return this.writeBy('writeWithoutResponse', id, service, characteristic, bytes);
  }

  /** Starts when subscribed and stops when left. Notifications are certain to arrive from `onStarted` on. */
  startNotification(
    id: string,
    service: string,
    characteristic: string,
    onStarted?: () => void,
  ): Observable<ArrayBuffer> {
    const notifications = new Observable<ArrayBuffer>((subscriber) => {
      this.call('startNotification', [id, service, characteristic], (ble) =>
        ble.startNotifications(id, expand(service), expand(characteristic), (view) => subscriber.next(toBuffer(view))),
      ).then(onStarted, (error) => subscriber.error(error));
      return () => void regardless(this.stopNotification(id, service, characteristic));
    });
    return this.defer(() => notifications);
  }

  stopNotification(id: string, service: string, characteristic: string): Promise<void> {
    return this.call('stopNotification', [id, service, characteristic], (ble) =>
      ble.stopNotifications(id, expand(service), expand(characteristic)),
    );
  }

  // The radio

  /** Rejects when it is off. */
  isEnabled(): Promise<void> {
    return this.call('isEnabled', [], assertIsOn);
  }

  isLocationEnabled(): Promise<boolean> {
    return this.call('isLocationEnabled', [], (ble) => ble.isLocationEnabled());
  }

  enable(): Promise<void> {
    return this.call('enable', [], (ble) => ble.requestEnable());
  }

  tryEnableOperatingSystemDriver(): Promise<void> {
    return this.isEnabled().catch(() => this.enable());
  }

  showBluetoothSettings(): Promise<void> {
    logger.debug('showBluetoothSettings()');
    return this.phone.switchToBluetoothSettings();
  }

  /** The plugin keeps one listener to the radio's state, and that is the phone access's. */
  startStateNotifications(): Observable<string> {
    logger.debug('startStateNotifications()');
    return this.defer(() => this.phone.watchBluetoothState().pipe(takeUntil(this.stateNotificationStops)));
  }

  async stopStateNotifications(): Promise<void> {
    logger.debug('stopStateNotifications()');
    this.stateNotificationStops.next();
  }

  private async beginScan(services: string[], timeoutMs: number, options?: ScanOptions): Promise<void> {
    const records = this.scanRecords;
    const isStopped = () => records !== this.scanRecords;
    const request = { services: services.map(expand), allowDuplicates: options?.reportDuplicates !== false };
    this.setScanTimeout(timeoutMs);
    try {
      if (this.autoEnableOperatingSystemDriver) await regardless(this.tryEnableOperatingSystemDriver());
      await this.call('startScan', [request, timeoutMs], async (ble) => {
        await assertIsOn(ble); // with the radio off, Android scans nothing and says nothing
        if (isStopped()) return;
        await ble.requestLEScan(request, (result) => records.next(toScanRecord(result)));
        this.isRadioScanning = true;
      });
    } catch (error) {
      records.error(error);
      if (!isStopped()) void regardless(this.invokeBleDriverStopScan());
      throw error;
    }
  }

  /** Of a link that never stood Android's plugin would wait 5 s for the end, and with it every later call. */
  private async endLink(id: string, hasStood: boolean): Promise<void> {
    if (hasStood) await this.call('disconnect', [id], (ble) => ble.disconnect(id));
    else void regardless(this.ble().then((ble) => ble.disconnect(id)));
  }

  /** The bytes stay out of the log: a secret that is cut over several writes could not be masked. */
  private async writeBy(
    operation: 'write' | 'writeWithoutResponse',
    id: string,
    service: string,
    characteristic: string,
    bytes: ArrayBuffer,
  ): Promise<void> {
    await this.call(operation, [id, service, characteristic, `${bytes.byteLength} bytes`], (ble) =>
      ble[operation](id, expand(service), expand(characteristic), new DataView(bytes)),
    );
  }

  private call<T>(name: string, logged: unknown[], job: (ble: BleClientInterface) => Promise<T>): Promise<T> {
    logger.debug(`${name}()`, ...logged);
    return this.run(async () => job(await this.ble()));
  }
}

async function assertIsOn(ble: BleClientInterface): Promise<void> {
  assert(await ble.isEnabled(), 'Bluetooth is off.');
}

async function describe(ble: BleClientInterface, id: string): Promise<PeripheralRecord> {
  const services = await ble.getServices(id);
  return {
    id,
    services: services.map(({ uuid }) => uuid),
    characteristics: services.flatMap(({ uuid: service, characteristics }) =>
      characteristics.map(({ uuid }) => ({ service, uuid })),
    ),
  };
}
