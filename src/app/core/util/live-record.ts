import { signal, WritableSignal } from '@angular/core';
import { getActiveConsumer } from '@angular/core/primitives/signals';

const IS_LIVE = Symbol('live record');
/** Stands for the set of members: what `in`, spreading and listing the members depend on. */
const MEMBERS = Symbol('members');

/** One proxy a record, so that everybody who holds the record hears of every change. */
const proxies = new WeakMap<object, object>();

/**
 * Lets views follow the record. Reading a member in a template or a `computed` subscribes that reader to the member;
 * writing a member tells exactly its readers. Only the record's own members are live: a list or record inside it is
 * replaced whole. Write through the live record, never through the plain one given here.
 */
export function liveRecord<T extends object>(record: T): T {
  if (isLiveRecord(record)) return record;
  let proxy = proxies.get(record) as T | undefined;
  if (!proxy) {
    proxy = new Proxy(record, new LiveMembers<T>());
    proxies.set(record, proxy);
  }
  return proxy;
}

export function isLiveRecord(value: object): boolean {
  return IS_LIVE in value;
}

/** Members get a signal when first read by somebody who wants to follow them. Plain reads take the shortest way. */
class LiveMembers<T extends object> implements ProxyHandler<T> {
  private signals?: Map<PropertyKey, WritableSignal<unknown>>;

  get(record: T, name: PropertyKey, live: T): unknown {
    if (getActiveConsumer() === null) return record[name as keyof T];
    this.signalOf(record, name)();
    return Reflect.get(record, name, live);
  }

  set(record: T, name: PropertyKey, value: unknown): boolean {
    const isNew = !Object.hasOwn(record, name);
    this.tell(record, name, value);
    record[name as keyof T] = value as T[keyof T];
    if (isNew) this.tell(record, MEMBERS, {});
    return true;
  }

  deleteProperty(record: T, name: PropertyKey): boolean {
    this.tell(record, name, undefined);
    this.tell(record, MEMBERS, {});
    return Reflect.deleteProperty(record, name);
  }

  has(record: T, name: PropertyKey): boolean {
    if (name === IS_LIVE) return true;
    this.follow(record, MEMBERS);
    return name in record;
  }

  ownKeys(record: T): (string | symbol)[] {
    this.follow(record, MEMBERS);
    return Reflect.ownKeys(record);
  }

  private follow(record: T, name: PropertyKey): void {
    if (getActiveConsumer() !== null) this.signalOf(record, name)();
  }

  /** In a template or a `computed` the signal refuses the write with an error, also when nobody has read the member. */
  private tell(record: T, name: PropertyKey, value: unknown): void {
    if (getActiveConsumer() !== null) this.signalOf(record, name).set(value);
    else this.signals?.get(name)?.set(value);
  }

  private signalOf(record: T, name: PropertyKey): WritableSignal<unknown> {
    this.signals ??= new Map();
    let member = this.signals.get(name);
    if (!member) {
      member = signal<unknown>(record[name as keyof T]);
      this.signals.set(name, member);
    }
    return member;
  }
}
