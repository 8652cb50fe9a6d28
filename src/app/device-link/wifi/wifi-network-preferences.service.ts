import { inject, Injectable } from '@angular/core';
import { CloudAuth } from '../../cloud/cloud-auth';
import { AppPlatform } from '../../core/platform/app-platform';
import { NullDevicePlugin } from '../../core/platform/plugins/device';
import { NativeStorageService } from '../../core/storage/native-storage.service';
import type { CryptoAESTranslator } from '../../core/util/cipher';
import { assert } from '../../core/util/errors';
import { getLoggerForName } from '../../core/util/logging';
import { optString } from '../../core/util/values';
import { AppPreferencesManagerService } from '../../session/account/app-preferences-manager.service';
import { WiFiNetworkInfo } from './wifi-network-info';

const logger = getLoggerForName('WifiNetworkPreferencesService');

export interface WifiNetworkMetadataRecord {
  id: number;
  ssid: string;
  /** The encrypted password; empty when there is none. */
  passwordHash: string;
}

/** Holds the id of the person whose networks the phone remembers. */
const ownerKey = '$WIFI_NETWORK_OWNER$';

type Credentials = Pick<WiFiNetworkInfo, 'ssid' | 'password'>;

/**
 * Remembers Wi-Fi passwords by network name, encrypted so that only this phone can read them, until another person sets
 * a device up on it.
 */
@Injectable({ providedIn: 'root' })
export class WifiNetworkPreferencesService {
  static readonly localStoragePrefix = '$WIFI_NETWORK_CREDENTIALS$';

  private readonly storage = inject(NativeStorageService);
  private readonly device = inject(NullDevicePlugin);
  private readonly auth = inject(CloudAuth);
  private readonly cloudRecords = inject(AppPreferencesManagerService)
    .manager.serializationContext.createSubContext('wifiNetworks$')
    .createSerializedArrayManager<WifiNetworkMetadataRecord>();
  private translator?: CryptoAESTranslator;

  /** Comes before a set-up, during which the phone may be off the internet. */
  async loadCloudPreferences(): Promise<true> {
    await this.cloudRecords.load();
    return true;
  }

  /** Fills in the remembered password. One that this phone cannot read gives an empty one. */
  async loadNetworkMetadata<T extends Credentials>(network: T): Promise<T> {
    if (!network.ssid) return network;
    await this.forgetNetworksOfOthers();
    const local = optString(await this.storage.getItemOrDefault(storageKeyOf(network), ''));
    const hash = local || this.findPrimaryNetworkBySSID(network.ssid)?.passwordHash;
    if (hash) network.password = (await this.loadTranslator())?.decrypt(hash, '') ?? '';
    return network;
  }

  /** Networks without an `ssid` would share one entry, and so get each other's password: they have none. */
  async saveNetworkMetadata<T extends Credentials>(network: T): Promise<T> {
    const { ssid, password } = network;
    if (!ssid) return network;
    await this.forgetNetworksOfOthers();
    const hash = password ? ((await this.loadTranslator())?.encrypt(password, '') ?? '') : '';
    this.storage.set(storageKeyOf(network), hash);
    this.updateCloudRecord(ssid, hash);
    return network;
  }

  removeNetworkMetadata<T extends Credentials>(network: T): Promise<T> {
    network.password = '';
    return this.saveNetworkMetadata(network);
  }

  findNetworksBySSID(ssid: string): WifiNetworkMetadataRecord[] {
    return this.cloudRecords.values().filter((record) => record?.ssid === ssid);
  }

  findPrimaryNetworkBySSID(ssid: string, fallback?: WifiNetworkMetadataRecord): WifiNetworkMetadataRecord | undefined {
    return this.findNetworksBySSID(ssid).at(0) ?? fallback;
  }

  private async forgetNetworksOfOthers(): Promise<void> {
    const userId = this.auth.getCurrentUserId();
    if (!userId) return;
    const owner = await this.storage.getItemOrDefault(ownerKey, userId);
    if (owner !== userId) {
      const keys = await this.storage.driver.keys();
      const { localStoragePrefix } = WifiNetworkPreferencesService;
      keys.filter((key) => key.startsWith(localStoragePrefix)).forEach((key) => this.storage.remove(key));
    }
    this.storage.set(ownerKey, userId);
  }

  /** A stale record would bring a forgotten password back. None is added: no other phone could read it. */
  private updateCloudRecord(ssid: string, passwordHash: string): void {
    const known = this.findPrimaryNetworkBySSID(ssid);
    if (!known || known.passwordHash === passwordHash) return;
    this.cloudRecords
      .save(this.cloudRecords.values().map((record) => (record === known ? { ...record, passwordHash } : record)))
      .catch((error) => logger.warn('could not update the remembered networks: ', error));
  }

  private async loadTranslator(): Promise<CryptoAESTranslator | undefined> {
    try {
      assert(AppPlatform.isNativeShell && this.device.uuid, 'unsupported');
      const { CryptoAESTranslator, md5Hex } = await import('../../core/util/cipher');
      this.translator ??= CryptoAESTranslator.fromKeyText(md5Hex(this.device.uuid));
    } catch (error) {
      logger.warn('passwords cannot be remembered here: ', error);
    }
    return this.translator;
  }
}

function storageKeyOf({ ssid }: Credentials): string {
  return WifiNetworkPreferencesService.localStoragePrefix + ssid;
}
