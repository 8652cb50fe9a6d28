import { signal } from '@angular/core';
import { jsonParseSafe, jsonStringifySafe } from './values';

/** Where texts are kept under keys. */
export interface SerializationTransport {
  getItem(key: string): Promise<any>;
  setItem(key: string, value: string): Promise<unknown>;
  remove(key: string): Promise<unknown>;
  /** Whose texts they are, for a store that follows the signed-in person. */
  getOwner?(): unknown;
}

/** A part of a store: all its keys carry the prefix. */
export class SerializationTransportContext implements SerializationTransport {
  /** The whole prefix, empty at a root. Read at every load and save, so it may be replaced at any time. */
  readonly config: { keyPrefix: string };

  constructor(
    private readonly transport: SerializationTransport,
    keyPrefix = '',
  ) {
    this.config = { keyPrefix };
  }

  getItem(key: string): Promise<any> {
    return this.transport.getItem(this.config.keyPrefix + key);
  }

  setItem(key: string, value: string): Promise<unknown> {
    return this.transport.setItem(this.config.keyPrefix + key, value);
  }

  remove(key: string): Promise<unknown> {
    return this.transport.remove(this.config.keyPrefix + key);
  }

  getOwner(): unknown {
    return this.transport.getOwner?.();
  }

  createSubContext(prefix: string): SerializationTransportContext {
    return new SerializationTransportContext(this.transport, this.config.keyPrefix + prefix);
  }

  /** An entry that keeps a text as it is. */
  createEntry(key: string): SerializedEntry<string> {
    return new SerializedEntry<string>(this, key, { encode: String, decode: (stored) => stored ?? '' });
  }

  createTransformMap(): SerializedTransformMap {
    return new SerializedTransformMap(this);
  }

  createSerializedArrayManager<T = unknown>(): SerializedArrayManager<T> {
    return this.createTransformMap().createSerializedArrayManager<T>();
  }
}

interface Codec<T> {
  encode(value: T): string;
  decode(stored: any): T;
}

const json: Codec<unknown> = {
  encode: (value) => (value === undefined ? '' : jsonStringifySafe(value)),
  decode: (stored) => (stored === '' || stored === null ? undefined : jsonParseSafe(stored)),
};

export class SerializedEntry<T = unknown> {
  private readonly held = signal<{ value: T; owner: unknown } | undefined>(undefined);
  private saves = 0;

  constructor(
    private readonly transport: SerializationTransport,
    readonly key: string,
    private readonly codec: Codec<T>,
  ) {}

  /** The value last loaded or saved, for the same owner. */
  get value(): T {
    return this.isHeld() ? this.held()!.value : this.codec.decode('');
  }

  /** Reads the stored value. A value saved while the read was under way stays. */
  async load(): Promise<T> {
    const owner = this.transport.getOwner?.();
    const savesBefore = this.saves;
    const value = this.codec.decode(await this.transport.getItem(this.key));
    if (savesBefore === this.saves) this.held.set({ value, owner });
    return this.value;
  }

  /** Reads the stored value the first time only. */
  async lazyLoad(): Promise<T> {
    return this.isHeld() ? this.value : this.load();
  }

  /** Takes the value for this run, without writing it. */
  hold(value: T): void {
    this.saves++;
    this.held.set({ value, owner: this.transport.getOwner?.() });
  }

  /** Takes the value at once; resolves when it is written. */
  async save(value: T): Promise<void> {
    this.hold(value);
    await this.transport.setItem(this.key, this.codec.encode(value));
  }

  /** Takes the value only once it is written, so a failure leaves the former one. */
  async commit(value: T): Promise<void> {
    const owner = this.transport.getOwner?.();
    await this.transport.setItem(this.key, this.codec.encode(value));
    this.saves++;
    this.held.set({ value, owner });
  }

  /** The same entry, keeping any value as JSON text. */
  createTransform<V = unknown>(): SerializedEntry<V | undefined> {
    return new SerializedEntry<V | undefined>(this.transport, this.key, json as Codec<V | undefined>);
  }

  private isHeld(): boolean {
    const held = this.held();
    return held !== undefined && held.owner === this.transport.getOwner?.();
  }
}

/** The JSON entries of a context, one object a key. */
export class SerializedTransformMap {
  readonly transforms = new Map<string, SerializedEntry>();

  constructor(readonly context: SerializationTransportContext) {}

  findOrCreate<T = unknown>(key: string): SerializedEntry<T | undefined> {
    let entry = this.transforms.get(key);
    if (!entry) this.transforms.set(key, (entry = this.context.createEntry(key).createTransform()));
    return entry as SerializedEntry<T | undefined>;
  }

  createSerializedArrayManager<T = unknown>(): SerializedArrayManager<T> {
    return new SerializedArrayManager<T>(this);
  }
}

/** Keeps a whole list in one entry. */
export class SerializedArrayManager<T = unknown> {
  constructor(readonly transformMap: SerializedTransformMap) {}

  async load(): Promise<T[]> {
    await this.entry.load();
    return this.values();
  }

  save(list: readonly T[]): Promise<void> {
    return this.entry.save([...list]);
  }

  /** The list last loaded or saved. Whatever else may be stored there counts as an empty one. */
  values(): T[] {
    const stored = this.entry.value;
    return Array.isArray(stored) ? stored : [];
  }

  private get entry(): SerializedEntry {
    return this.transformMap.findOrCreate('values');
  }
}
