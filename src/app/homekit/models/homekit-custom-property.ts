/*
 * Lets code read, write and watch one characteristic as a typed, named value. A binding describes
 * a property for a class; `asProperty` makes it real for one accessory, and the constructor enters
 * it in that accessory's map. From then on the property holds no value itself: it looks up the
 * characteristic through its parent at each use and passes the raw value through the serializer.
 * Operations that go to the accessory load the configuration first if the characteristic is not
 * known yet.
 */
import { map, Observable, Subscription } from 'rxjs';
import { AsyncGuard } from '../../core/util/async';
import { jsonParseSafe } from '../../core/util/values';
import type { HMCharacteristic } from './hm-accessory-parts';
import type { HomeKitCustomAccessory } from './homekit-custom-accessory';

export interface AccessoryPropertySerializer<T = unknown> {
  serialize(value: T): unknown;
  /**
   * Must cope with undefined, which it gets while the characteristic or its value is missing.
   */
  deserialize(raw: unknown): T;
}

/** Writes values as they are, and reads JSON text as what it denotes. */
export function createDefaultAccessoryPropertySerializer<T = unknown>(): AccessoryPropertySerializer<T> {
  return { serialize: (value) => value, deserialize: jsonParseSafe };
}

export interface HomeKitCustomPropertyConfig<T> {
  propertyName: string;
  characteristicType: string;
  serializer?: AccessoryPropertySerializer<T>;
}

/** A named setting of one accessory, held in the accessory's characteristic of one type. */
export class HomeKitCustomProperty<T = unknown> {
  readonly name: string;
  readonly characteristicType: string;
  readonly serializer: AccessoryPropertySerializer<T>;

  constructor(
    readonly parent: HomeKitCustomAccessory,
    config: HomeKitCustomPropertyConfig<T>,
  ) {
    this.name = config.propertyName;
    this.characteristicType = config.characteristicType;
    this.serializer = config.serializer ?? createDefaultAccessoryPropertySerializer();
    // Last, because the map files the property under its name, which has to be set by then.
    parent.registerProperty(this);
  }

  get characteristic(): HMCharacteristic | undefined {
    // Not kept in a field, so the property follows when the parent's record is exchanged or
    // reloaded.
    return this.parent.getCharacteristicByType(this.characteristicType);
  }

  get hasCharacteristicRef(): boolean {
    return !!this.characteristic;
  }

  get rawCharacteristicValue(): unknown {
    return this.characteristic?.value;
  }

  get value(): T {
    return this.serializer.deserialize(this.rawCharacteristicValue);
  }

  toJSON(): object {
    const { name, characteristicType, hasCharacteristicRef, value } = this;
    return { parent: this.parent.id, name, characteristicType, hasCharacteristicRef, value };
  }

  watchCharacteristicValueChanges(): Subscription | undefined {
    // Subscribes without a handler: the caller only wants something to hold and to end later.
    // Undefined means that there is no characteristic to watch.
    return this.characteristic?.changes.subscribe();
  }

  loadCharacteristicForTargetType(): Promise<HMCharacteristic> {
    return this.parent.loadCharacteristicByType(this.characteristicType);
  }

  async read(): Promise<T> {
    await (await this.loadCharacteristicForTargetType()).read();
    // Taken from the characteristic after its read has ended, and so decoded like any other
    // access.
    return this.value;
  }

  async write(value: T): Promise<T> {
    await (await this.loadCharacteristicForTargetType()).write(this.serializer.serialize(value));
    // Gives what the characteristic now holds, decoded, and not the argument; with a serializer of
    // one's own the two may differ in form.
    return this.value;
  }

  async disableNotifications(): Promise<void> {
    await (await this.loadCharacteristicForTargetType()).setNotificationsEnabled(false);
  }

  async enableNotifications(): Promise<Observable<T>> {
    const characteristic = await this.loadCharacteristicForTargetType();
    // Awaited before the stream is handed out, so a refusal rejects here instead of leaving a
    // stream that stays silent.
    await characteristic.setNotificationsEnabled(true);
    return this.valuesReportedBy(characteristic);
  }

  /** Unsubscribing leaves the notifications on. */
  watch(): Observable<T> {
    return AsyncGuard.unwrap(() => this.enableNotifications());
  }

  /** The values that events bring from now on; not those of replies. */
  valuesReportedBy(characteristic: HMCharacteristic): Observable<T> {
    // The change carries a characteristic's state, and the raw value is the field `value` in it. A
    // change without a state passes undefined to the serializer.
    return characteristic.changes.pipe(map((change) => this.serializer.deserialize(change.value?.['value'])));
  }
}

/** Describes a property for all accessories of a class. */
export class HomeKitCustomPropertyBinding<T = unknown> {
  constructor(
    private readonly config: Omit<HomeKitCustomPropertyConfig<T>, 'propertyName'> & { propertyName?: string },
  ) {}

  static forType<T = unknown>(characteristicType: string): HomeKitCustomPropertyBinding<T> {
    return new HomeKitCustomPropertyBinding({ characteristicType });
  }

  /** Names each binding after its key. */
  static dictionary<Bindings extends Record<string, HomeKitCustomPropertyBinding>>(bindings: Bindings): Bindings {
    // Makes new bindings and leaves the given ones untouched. The key is spread last and so beats
    // a name already in the config: { power: forType('t1') } yields a binding named 'power' for
    // type 't1'.
    const named = Object.entries(bindings).map(([propertyName, { config }]) => [
      propertyName,
      new HomeKitCustomPropertyBinding({ ...config, propertyName }),
    ]);
    return Object.fromEntries(named);
  }

  asProperty(accessory: HomeKitCustomAccessory): HomeKitCustomProperty<T> {
    // The type serves as the name unless the config has one, since the config is spread over it.
    // Each call makes a new property, which takes the place of one with the same name in the
    // accessory's map.
    return new HomeKitCustomProperty(accessory, { propertyName: this.config.characteristicType, ...this.config });
  }
}

/** The properties of one accessory, in the order in which they were first registered. */
export class HomeKitCustomPropertyMap {
  private readonly byName = new Map<string, HomeKitCustomProperty>();

  constructor(readonly parent: HomeKitCustomAccessory) {}

  get allRefsAreValid(): boolean {
    return this.properties().every((property) => property.hasCharacteristicRef);
  }

  properties(): HomeKitCustomProperty[] {
    return [...this.byName.values()];
  }

  getProperty(name: string): HomeKitCustomProperty | undefined {
    return this.byName.get(name);
  }

  registerProperty(property: HomeKitCustomProperty): void {
    // A property of another accessory is passed over silently. A second property with a known name
    // replaces the first but keeps its place, as a Map does for an existing key.
    if (property.parent.customPropertyMap === this) this.byName.set(property.name, property);
  }

  toJSON(): object {
    return { parentId: this.parent.id, properties: this.properties().map((property) => property.toJSON()) };
  }

  toSnapshot(): Record<string, unknown> {
    // Holds the decoded values alone, so a property without a characteristic appears with whatever
    // its serializer makes of undefined.
    return Object.fromEntries(this.properties().map(({ name, value }) => [name, value]));
  }
}
