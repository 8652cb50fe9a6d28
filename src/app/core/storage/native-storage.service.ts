import { inject, Injectable, OnDestroy } from '@angular/core';
import { AppPlatform } from '../platform/app-platform';
import { NgStoragePluginGuard, StoragePluginGuard } from '../platform/plugins/storage';
import { getLoggerForName } from '../util/logging';
import { SerializationTransportContext } from '../util/serialization';
import { CloudLocalStorage } from './cloud-local-storage';
import { CloudStorage } from './cloud-storage';

const logger = getLoggerForName('NativeStorageProxyBase');

/**
 * The app's key-value store. On a phone it answers at once from memory, which holds what this run has loaded or
 * written, and writes through to the phone's storage. In a browser it is the browser's local storage.
 */
export class NativeStorageProxyBase extends CloudStorage {
  static readonly debug = logger.toReadOnly();

  /** Stores texts and gives them back exactly as they were saved. */
  readonly serializationContext = new SerializationTransportContext({
    getItem: (key) => this.getText(key),
    setItem: async (key, value) => this.set(key, value),
    remove: async (key) => this.remove(key),
  });

  private readonly values = new Map<string, unknown>();
  /** A read that a write or removal of its key overtook must not bring the old value back. */
  private readonly changeCounts = new Map<string, number>();
  private usesNativeStorage = AppPlatform.hasGlobalNativeShellInterface;

  constructor(
    readonly driver: StoragePluginGuard,
    private readonly localStorage: CloudLocalStorage,
  ) {
    super();
  }

  setUseNativeProxy(isNative: boolean): void {
    this.usesNativeStorage = isNative;
  }

  /** On a phone only what was loaded or written before. */
  override get(key: string): unknown {
    return this.usesNativeStorage ? this.values.get(key) : this.localStorage.get(key);
  }

  /** Returns before the phone's storage has the value; a failure there is logged. */
  override set(key: string, value: unknown, _expires?: Date | null): void {
    if (!this.usesNativeStorage) return this.localStorage.set(key, value);
    this.setCached(key, value);
    this.countChange(key);
    this.driver.setNative(key, value).catch((error) => logger.error(`could not store "${key}"`, error));
  }

  override remove(key: string): void {
    this.removeCached(key);
    if (!this.usesNativeStorage) return this.localStorage.remove(key);
    this.countChange(key);
    this.driver.remove(key).catch((error) => logger.error(`could not remove "${key}"`, error));
  }

  getCached(key: string): unknown {
    return this.values.get(key);
  }

  setCached(key: string, value: unknown): void {
    this.values.set(key, value);
  }

  removeCached(key: string): void {
    this.values.delete(key);
  }

  async getNativeItemOrDefault<T>(key: string, fallback: T): Promise<T> {
    try {
      return ((await this.driver.getNative(key)) ?? fallback) as T;
    } catch {
      return fallback;
    }
  }

  /** On a phone the outcome, the default included, is what `get` answers from now on. */
  async getItemOrDefault<T>(key: string, fallback: T): Promise<T> {
    const held = this.get(key) as T | null | undefined;
    if (held !== null && held !== undefined) return held;
    if (!this.usesNativeStorage) return fallback;
    const changes = this.changeCounts.get(key);
    const loaded = await this.getNativeItemOrDefault(key, fallback);
    if (this.changeCounts.get(key) !== changes) return (this.get(key) ?? fallback) as T;
    this.setCached(key, loaded);
    return loaded;
  }

  /** Makes the keys readable through `get`. */
  async load(
    keys: readonly string[],
    marker: (key: string) => unknown = createDefaultMarkerForKey,
  ): Promise<unknown[]> {
    const loaded = await Promise.all(keys.map((key) => this.getItemOrDefault(key, marker(key))));
    logger.info('keys in memory', [...this.values.keys()]);
    return loaded;
  }

  private async getText(key: string): Promise<string> {
    if (!this.usesNativeStorage) return this.localStorage.getText(key) ?? '';
    return this.driver.getItem(key).catch(() => '');
  }

  private countChange(key: string): void {
    this.changeCounts.set(key, (this.changeCounts.get(key) ?? 0) + 1);
  }
}

export const useNullDefaultMarker = (_key: string): null => null;
export const createDefaultMarkerForKey = (key: string): string => `<default>${key}`;

/** The one store of the app; the access token lives in it too. */
@Injectable({ providedIn: 'root' })
export class NativeStorageService extends NativeStorageProxyBase implements OnDestroy {
  constructor() {
    super(inject(NgStoragePluginGuard), inject(CloudLocalStorage));
  }

  ngOnDestroy(): void {
    this.driver.queue.destroy();
  }
}
