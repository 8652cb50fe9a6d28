/*
 * Wraps an accessory record so that its characteristics can be reached by type and its settings by
 * name. Properties register themselves in the property map; `loadConfiguration` then fills a cache
 * from type to characteristic id, through which each property finds its characteristic. Until that
 * load, lookups by type give undefined. The record sits in a signal and can be exchanged, while
 * the device, its id and its properties stay.
 */
import { signal, WritableSignal } from '@angular/core';
import { RxSubscriptionContext } from '../../core/util/subscriptions';
import { isPopulatedString } from '../../core/util/values';
import type { HMAccessory } from './hm-accessory';
import type { HMCharacteristic } from './hm-accessory-parts';
import type { HMAccessoryState } from './hm-states';
import { HomeKitCustomProperty, HomeKitCustomPropertyMap } from './homekit-custom-property';

/** An accessory as a device with named properties, which a subclass adds. */
export class HomeKitCustomAccessory {
  private readonly record: WritableSignal<HMAccessory>;
  /** The id of the characteristic of each type. */
  private readonly typeCache = signal<ReadonlyMap<string, string>>(new Map());
  /**
   * Holds what `enableLiveUpdates` subscribed to, so that it can be ended together.
   */
  private readonly liveUpdates = new RxSubscriptionContext();

  readonly id: string;
  readonly customPropertyMap = new HomeKitCustomPropertyMap(this);

  constructor(source: HMAccessory) {
    // Copied once and not read from the record later, so an exchanged record should carry the same
    // id.
    this.id = source.id;
    this.record = signal(source);
  }

  get source(): HMAccessory {
    return this.record();
  }

  /** A record that was deleted and has come back is another object. */
  set source(record: HMAccessory) {
    this.record.set(record);
  }

  /**
   * Read through the signal, like the getters below, so a computation that uses it runs again when
   * the record is exchanged.
   */
  get name(): string {
    return this.source.name ?? '';
  }

  get model(): string {
    return this.source.model ?? '';
  }

  get manufacturer(): string {
    return this.source.manufacturer ?? '';
  }

  get firmwareVersion(): string {
    return this.source.firmwareVersion ?? '';
  }

  get isReachable(): boolean {
    return !!this.source.isReachable;
  }

  get isBridged(): boolean {
    return !!this.source.isBridged;
  }

  get isBlocked(): boolean {
    return !!this.source.isBlocked;
  }

  get isNotificationEnabled(): boolean {
    return !!this.source.isNotificationEnabled;
  }

  registerProperty(property: HomeKitCustomProperty): void {
    this.customPropertyMap.registerProperty(property);
  }

  isBridgedPeripheralOf(bridge: HomeKitCustomAccessory | undefined): boolean {
    return this.source.isBridgedPeripheralOf(bridge?.source);
  }

  /** Of two characteristics with the same type the later one counts. */
  refreshCharacteristicTypeCache(): void {
    // A new map, since a signal that is set to the same object notifies nobody. It starts from the
    // earlier entries, so a type that this load lacks keeps its id.
    const cache = new Map(this.typeCache());
    for (const { id, characteristicType } of this.source.characteristics) {
      if (isPopulatedString(characteristicType)) cache.set(characteristicType, id);
    }
    this.typeCache.set(cache);
  }

  toJSON(): HMAccessoryState {
    return this.source.toJSON();
  }

  getCharacteristicByType(type: string): HMCharacteristic | undefined {
    // Two steps, type to id and id to characteristic, so the object always comes from the present
    // record.
    return this.source.getCharacteristicById(this.typeCache().get(type));
  }

  readAllCharacteristics(): Promise<HMCharacteristic[]> {
    return this.source.readAllCharacteristics();
  }

  updateName(name: string): Promise<HMAccessory> {
    return this.source.updateName(name);
  }

  async disableLiveUpdates(): Promise<void> {
    // Asked first: if this fails, the subscriptions stay as they were.
    await this.source.setLiveUpdatesEnabled(false);
    this.liveUpdates.clear();
  }

  async enableLiveUpdates(): Promise<void> {
    await this.source.setLiveUpdatesEnabled(true);
    // A property without a characteristic gives no subscription, so the configuration should be
    // loaded before. Properties registered later are not watched until this runs again.
    const watches = this.customPropertyMap.properties().map((property) => property.watchCharacteristicValueChanges());
    this.liveUpdates.setMany(...watches.filter((watch) => watch !== undefined));
  }

  /** Without force it does nothing once every property has its characteristic. */
  async loadConfiguration(force = false): Promise<void> {
    // With no properties registered this counts as complete, as `every` is true of an empty list,
    // so such an accessory loads only with force.
    if (!force && this.customPropertyMap.allRefsAreValid) return;
    await this.source.loadConfiguration();
    this.refreshCharacteristicTypeCache();
  }

  async loadCharacteristicByType(type: string): Promise<HMCharacteristic> {
    // The load refreshes the type cache, so the second look can succeed where the first failed. A
    // type that is still unknown rejects the promise.
    if (!this.getCharacteristicByType(type)) await this.loadConfiguration();
    const characteristic = this.getCharacteristicByType(type);
    if (!characteristic) throw new Error(`Missing characteristic for type - ${type}`);
    return characteristic;
  }
}
