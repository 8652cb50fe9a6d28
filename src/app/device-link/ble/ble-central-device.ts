import { signal } from '@angular/core';
import { filter, firstValueFrom, map, merge, Observable, share, Subject, take, timeout } from 'rxjs';
import { ByteArrayContext, Bytes } from '../../core/util/bytes';
import { optNiceTry } from '../../core/util/errors';
import { getLoggerForName } from '../../core/util/logging';
import { PivotObservable } from '../../core/util/streams';
import { parseIntSafe } from '../../core/util/values';
import { AdvertisementMetadata, lazyParseAdvertisementMetadata } from './advertisement';
import { BleCentralDriverService, MIN_MTU } from './ble-central-driver.service';
import { CharacteristicRef, PeripheralRecord } from './peripheral-record';

const logger = getLoggerForName('BleCentralDevice');

/** Read when a device is made. */
export const BluetoothDeviceConfigDefaults = { connectTimeout: 10_000, name: 'BLE Device', mtu: MIN_MTU };

export interface ConnectionStateEvent {
  /** The peripheral, or why the link ended. */
  value: unknown;
  isError: boolean;
  isLocalError: boolean;
}

export const isLinkDown = ({ isError, isLocalError }: ConnectionStateEvent) => isError || isLocalError;

export function unwrapConnectionStateEvent(event: ConnectionStateEvent): unknown {
  if (isLinkDown(event)) throw event.value;
  return event.value;
}

/** One Bluetooth LE peripheral: what scans tell of it, its connection and its characteristics. */
export class BleCentralDevice {
  /** ms */
  connectTimeout = BluetoothDeviceConfigDefaults.connectTimeout;
  /** Bytes that one write may have. */
  mtu = BluetoothDeviceConfigDefaults.mtu;
  /** Called when the content of the advertisement changes. */
  onAdvertisingDataUpdate: (advertisement: AdvertisementMetadata) => void = () => undefined;
  connectResolver = (value: unknown) => this.isFullyFormedPeripheralData(value);

  private readonly currentName = signal(BluetoothDeviceConfigDefaults.name);
  private readonly currentRssi = signal(0);
  private readonly isLinked = signal(false);
  private readonly scan = signal({ isVisible: false, rssiSum: 0, samples: 0 });
  private advertisement: Partial<AdvertisementMetadata> = {};
  private discovered: Required<Pick<PeripheralRecord, 'services' | 'characteristics'>> = {
    services: [],
    characteristics: [],
  };
  private readonly localEvents = new Subject<ConnectionStateEvent>();
  private readonly terminalSource = new PivotObservable<unknown>();

  /** Not replayed: listen before connecting. */
  readonly connectionStateEvents: Observable<ConnectionStateEvent> = merge(
    this.localEvents,
    this.terminalSource.onNext.pipe(map((value) => ({ value, isError: false, isLocalError: false }))),
    this.terminalSource.onError.pipe(map((value) => ({ value, isError: true, isLocalError: false }))),
  );

  constructor(
    readonly driver: BleCentralDriverService,
    readonly id: string,
  ) {
    this.connectionStateEvents.pipe(filter(isLinkDown)).subscribe(() => this.isLinked.set(false));
  }

  get name(): string {
    return this.currentName();
  }

  set name(name: string) {
    this.currentName.set(String(name));
  }

  /** dBm */
  get rssi(): number {
    return this.currentRssi();
  }

  set rssi(rssi: number) {
    this.currentRssi.update((former) => parseIntSafe(rssi, 10, former));
  }

  get connected(): boolean {
    return this.isLinked();
  }

  set connected(isConnected: boolean) {
    this.isLinked.set(isConnected);
  }

  get advertisingData(): Partial<AdvertisementMetadata> {
    return this.advertisement;
  }

  get discovery() {
    return this.discovered;
  }

  get isVisibleByDriverScan(): boolean {
    return this.scan().isVisible;
  }

  /** Over the current scan. */
  get averageRssi(): number {
    const { rssiSum, samples } = this.scan();
    return samples ? Math.round(rssiSum / samples) : 0;
  }

  // Advertisements

  onSelfAdvertisementReceived(record: PeripheralRecord): void {
    const previous = this.advertisement;
    this.consumeRawDriverAdvertisement(record);
    if (this.advertisement === previous) return;
    optNiceTry(() => this.onAdvertisingDataUpdate(this.advertisement as AdvertisementMetadata));
  }

  /** The record of a connection has neither strength nor advertisement, and changes nothing. */
  consumeRawDriverAdvertisement(record: PeripheralRecord): void {
    const rssi = parseIntSafe(record.rssi);
    if (rssi !== undefined) {
      this.rssi = rssi;
      this.scan.update(({ rssiSum, samples }) => ({ isVisible: true, rssiSum: rssiSum + rssi, samples: samples + 1 }));
    }
    if (!record.advertising && !(record.name && rssi !== undefined)) return;
    this.advertisement = lazyParseAdvertisementMetadata(record, this.advertisement);
    this.name = this.advertisement.localName || this.advertisement.name || this.name;
  }

  onResetScanState(): void {
    this.scan.set({ isVisible: false, rssiSum: 0, samples: 0 });
  }

  // The connection

  hasConnectionStateSubscription(): boolean {
    return this.terminalSource.hasActiveSource();
  }

  registerTerminalConnectionState(stream: Observable<unknown>): void {
    this.terminalSource.setSource(stream);
  }

  /** Fails when the link ends. */
  getTerminalConnectionState(): Observable<unknown> {
    return this.connectionStateEvents.pipe(map(unwrapConnectionStateEvent), share());
  }

  emitConnectionStateEvent(value: unknown, isLocalError = false): void {
    this.localEvents.next({ value, isError: false, isLocalError });
  }

  createConnectEventListener(): Observable<PeripheralRecord> {
    return this.getTerminalConnectionState().pipe(
      filter((value): value is PeripheralRecord => this.connectResolver(value)),
      take(1),
      timeout(this.connectTimeout),
    );
  }

  waitForConnectEvent(): Promise<PeripheralRecord> {
    return firstValueFrom(this.createConnectEventListener());
  }

  isFullyFormedPeripheralData(value: unknown): boolean {
    const record = value as Partial<PeripheralRecord> | null | undefined;
    return record?.id === this.id && Array.isArray(record.services) && Array.isArray(record.characteristics);
  }

  setDiscovery({ services = [], characteristics = [] }: PeripheralRecord): void {
    this.discovered = { services, characteristics };
  }

  connect(): Observable<PeripheralRecord> {
    const connection = this.driver.connect(this.id, this.connectTimeout);
    this.registerTerminalConnectionState(connection);
    return connection;
  }

  async autoConnect(): Promise<void> {
    const onConnect = (record: PeripheralRecord) => {
      this.onSelfAdvertisementReceived(record);
      this.emitConnectionStateEvent(record);
    };
    this.driver.autoConnect(this.id, onConnect, (record) => this.emitConnectionStateEvent(record, true));
    if (!this.connected) await this.waitForConnectEvent();
  }

  /** Also fails a wait for a connection. */
  async disconnect(): Promise<void> {
    await this.driver.disconnect(this.id);
    this.terminalSource.clearSource();
    this.emitConnectionStateEvent({ name: this.name, id: this.id, errorMessage: 'Central Disconnected' }, true);
  }

  /** Rejects when not. */
  async isConnected(): Promise<void> {
    try {
      await this.driver.isConnected(this.id);
      this.connected = true;
    } catch (error) {
      this.connected = false;
      throw error;
    }
  }

  /** The result is smaller than the wish when the link takes no more. */
  async requestMtu(mtu: number): Promise<number> {
    const granted = await this.driver.requestMtu(this.id, mtu);
    if (Number.isInteger(mtu) && mtu > 0) this.mtu = granted;
    return this.mtu;
  }

  async refreshCache(timeoutMs = 1000): Promise<PeripheralRecord> {
    const record = await this.driver.refreshDeviceCache(this.id, timeoutMs);
    this.onSelfAdvertisementReceived(record);
    return record;
  }

  async readRSSI(): Promise<number> {
    return (this.rssi = await this.driver.readRSSI(this.id));
  }

  // Characteristics

  readBuffer({ service, uuid }: CharacteristicRef): Promise<ArrayBuffer> {
    return this.driver.read(this.id, service, uuid);
  }

  writeBuffer({ service, uuid }: CharacteristicRef, bytes: ArrayBuffer): Promise<void> {
    return this.driver.write(this.id, service, uuid, bytes);
  }

  writeBufferWithoutResponse({ service, uuid }: CharacteristicRef, bytes: ArrayBuffer): Promise<void> {
    return this.driver.writeWithoutResponse(this.id, service, uuid, bytes);
  }

  startBufferNotification({ service, uuid }: CharacteristicRef, onStarted?: () => void): Observable<ArrayBuffer> {
    return this.driver.startNotification(this.id, service, uuid, onStarted);
  }

  async read(characteristic: CharacteristicRef): Promise<ArrayBuffer> {
    const bytes = await this.readBuffer(characteristic);
    logger.trace(`read() ${bytes.byteLength} bytes`);
    return bytes;
  }

  write(characteristic: CharacteristicRef, bytes: Bytes | ArrayBuffer): Promise<void> {
    return this.writeBuffer(characteristic, ByteArrayContext.from(bytes).toArrayBuffer());
  }

  writeWithoutResponse(characteristic: CharacteristicRef, bytes: Bytes | ArrayBuffer): Promise<void> {
    return this.writeBufferWithoutResponse(characteristic, ByteArrayContext.from(bytes).toArrayBuffer());
  }

  startNotification(characteristic: CharacteristicRef): Observable<ArrayBuffer> {
    return this.startBufferNotification(characteristic);
  }

  stopNotification({ service, uuid }: CharacteristicRef): Promise<void> {
    return this.driver.stopNotification(this.id, service, uuid);
  }

  destroy(): void {
    this.localEvents.complete();
    this.terminalSource.destroy();
  }

  toJSON(): object {
    const { id, name, connected, rssi, mtu, advertisingData, discovery } = this;
    return { id, name, connected, rssi, mtu, advertisingData, discovery };
  }
}
