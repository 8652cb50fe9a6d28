import { signal } from '@angular/core';
import { buildEnvironment } from '../../../environments/build';
import { AppPlatform } from '../../core/platform/app-platform';
import { regardless, sleep } from '../../core/util/async';
import { getLoggerForName, LevelFilter } from '../../core/util/logging';
import { AdvertisementMetadata } from './advertisement';
import { BleCentralDevice } from './ble-central-device';
import { BleCentralDeviceSocket } from './ble-central-device-socket';
import {
  getAdvertisedDisplayName,
  HarlundAdvertisingType,
  matchHarlundAdvertisingType,
} from './harlund-advertising-type';
import { BluetoothService, CharacteristicRef } from './peripheral-record';

const logger = getLoggerForName('VantraSmartBleDevice', { minLevel: LevelFilter.DEBUG });

const deviceService = new BluetoothService('bc00');
const panelService = new BluetoothService('66ab');

export const gattTable = {
  vantraVoiceTransmit: deviceService.create('bc01'),
  vantraVoiceReceive: deviceService.create('bc02'),
  /** Takes the raw frames of a firmware image. */
  vantraSmartOtaReceive: deviceService.create('bc04'),
  loadCenterTransmit: panelService.create('66ad'),
  loadCenterReceive: panelService.create('66ac'),
};

const PANEL_CONNECT_TIMEOUT_MS = 70_000;
/** A device may advertise a while longer after its set-up. */
const RECENT_ENROLLMENT_MS = 30_000;

/** A peripheral as the maker's flows see it: its type by its advertised name, and the socket of its local interface. */
export class VantraSmartBleDevice extends BleCentralDevice {
  private readonly match = signal({ type: HarlundAdvertisingType.UNKNOWN, matchingName: '' });
  private readonly isMeshNode = signal(false);
  private readonly transmitCharacteristic: CharacteristicRef = { service: '', uuid: '' };
  private readonly receiveCharacteristic: CharacteristicRef = { service: '', uuid: '' };
  private lastEnrollmentTime = 0;
  /** Without one its link can't be encrypted. */
  readonly hasCertificate: boolean = true;

  readonly socket = new BleCentralDeviceSocket(this, this.transmitCharacteristic, this.receiveCharacteristic);

  override onAdvertisingDataUpdate = (advertisement: AdvertisementMetadata) => this.handleAdvertData(advertisement);

  /** The advertised name that gave the type. */
  get safeName(): string {
    return this.match().matchingName;
  }

  get harlundAdvertisingType(): HarlundAdvertisingType {
    return this.match().type;
  }

  get displayName(): string {
    return getAdvertisedDisplayName(this.harlundAdvertisingType, this.safeName);
  }

  get hasMeshAdvertisingData(): boolean {
    return this.isMeshNode();
  }

  get isConnectable(): boolean {
    return this.advertisingData.isConnectable ?? false;
  }

  get isVantraSmartGen2(): boolean {
    return this.harlundAdvertisingType === HarlundAdvertisingType.GEN_2;
  }

  get isVantraSmartBridge(): boolean {
    return this.harlundAdvertisingType === HarlundAdvertisingType.BRIDGE;
  }

  get isVantraVoice(): boolean {
    return this.harlundAdvertisingType === HarlundAdvertisingType.VOICE_DIMMER;
  }

  get isLoadCenter(): boolean {
    return this.harlundAdvertisingType === HarlundAdvertisingType.LOAD_CENTER;
  }

  get isLoadCenterMma(): boolean {
    return this.harlundAdvertisingType === HarlundAdvertisingType.LOAD_CENTER_MMA;
  }

  get isVantraSmartDevice(): boolean {
    return this.harlundAdvertisingType !== HarlundAdvertisingType.UNKNOWN;
  }

  get didEnrollRecently(): boolean {
    return this.didEnrollByRecentTimeFrame(RECENT_ENROLLMENT_MS);
  }

  get isEnrollable(): boolean {
    return !this.didEnrollRecently && !this.hasMeshAdvertisingData;
  }

  handleAdvertData(advertisement: AdvertisementMetadata): void {
    if (buildEnvironment.production) logger.debug('advertisement: ', advertisement.source);
    else logger.trace('advertisement: ', advertisement);
    const match = matchHarlundAdvertisingType(advertisement.name, advertisement.localName);
    if (!match) return;
    this.match.set(match);
    if (!this.isVantraSmartDevice) return;
    this.isMeshNode.set(!!(advertisement.gap.meshMessage ?? advertisement.gap.meshBeacon));
    if (this.isLoadCenter) this.connectTimeout = PANEL_CONNECT_TIMEOUT_MS;
  }

  /** For every device but a panel. */
  configureVantraVoiceSocket(): void {
    this.configureSocket(gattTable.vantraVoiceTransmit, gattTable.vantraVoiceReceive);
  }

  configureLoadCenterSocket(): void {
    this.configureSocket(gattTable.loadCenterTransmit, gattTable.loadCenterReceive);
  }

  configureSocket(transmit: Partial<CharacteristicRef>, receive: Partial<CharacteristicRef>): void {
    Object.assign(this.transmitCharacteristic, { service: transmit.service ?? '', uuid: transmit.uuid ?? '' });
    Object.assign(this.receiveCharacteristic, { service: receive.service ?? '', uuid: receive.uuid ?? '' });
  }

  /** Afterwards `mtu` is the size of a packet. */
  openSocketConnection(): Promise<void> {
    this.socket.hooks.canSetMtu = AppPlatform.isAndroid;
    return this.socket.open();
  }

  /** Never fails. */
  async closeActiveSocketAndDisconnect(): Promise<void> {
    await this.socket.close();
    await regardless(this.disconnect());
    await sleep(500);
    await this.refreshCacheSafe();
  }

  /** Android remembers a device's services, which new firmware may change. */
  async refreshCacheSafe(): Promise<void> {
    if (!AppPlatform.isNativeShell || !AppPlatform.isAndroid) return logger.debug('no cache to refresh here');
    await this.refreshCache(5000).catch((error) => logger.warn('could not refresh the cache: ', error));
  }

  writeOtaData(frame: ArrayBuffer): Promise<void> {
    return this.writeBuffer(gattTable.vantraSmartOtaReceive, frame);
  }

  async markAsEnrolled(): Promise<void> {
    this.saveEnrollmentTime();
  }

  saveEnrollmentTime(): void {
    this.lastEnrollmentTime = Date.now();
  }

  clearEnrollmentTime(): void {
    this.lastEnrollmentTime = 0;
  }

  didEnrollByRecentTimeFrame(windowMs: number): boolean {
    return Date.now() - this.lastEnrollmentTime <= windowMs;
  }
}
