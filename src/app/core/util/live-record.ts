import { signal, WritableSignal } from '@angular/core';
import { getActiveConsumer } from '@angular/core/primitives/signals';

const IS_LIVE = Symbol('live record');
/** Stands for the set of members: what `in`, spreading and listing the members depend on. */
const MEMBERS = Symbol('members');

/** The members of each record that somebody follows. */
const followed = new WeakMap<object, Map<PropertyKey, WritableSignal<unknown>>>();

/** Its constructor answers with the record, so the private fields of a subclass are put on the record. */
class OnRecord {
  constructor(record: object) {
    return record;
  }
}

/**
 * One proxy a record, so that everybody who holds the record hears of every change. A private field is as invisible as
 * a `WeakMap`, which would take most of the time of filling a table.
 */
class OwnProxy extends OnRecord {
  readonly #proxy = new Proxy(this, liveMembers);

  static of(record: object): object {
    return (#proxy in record ? record : new OwnProxy(record)).#proxy;
  }
}

/**
 * Lets views follow the record. Reading a member in a template or a `computed` subscribes that reader to the member;
 * writing a member tells exactly its readers. Only the record's own members are live: a list or record inside it is
 * replaced whole. Write through the live record, never through the plain one given here.
 */
export function liveRecord<T extends object>(record: T): T {
  return isLiveRecord(record) ? record : (OwnProxy.of(record) as T);
}

export function isLiveRecord(value: object): boolean {
  return IS_LIVE in value;
}

/** Reads outside templates and `computed` take the shortest way: nobody wants to follow them. */
const liveMembers: ProxyHandler<any> = {
  get(record, name, live) {
    if (getActiveConsumer() === null) return record[name];
    signalOf(record, name)();
    return Reflect.get(record, name, live);
  },

  set(record, name, value) {
    const isNew = !Object.hasOwn(record, name);
    tell(record, name, value);
    record[name] = value;
    if (isNew) tell(record, MEMBERS, {});
    return true;
  },

  deleteProperty(record, name) {
    tell(record, name, undefined);
    tell(record, MEMBERS, {});
    return Reflect.deleteProperty(record, name);
  },

  has(record, name) {
    if (name === IS_LIVE) return true;
    follow(record, MEMBERS);
    return name in record;
  },

  ownKeys(record) {
    follow(record, MEMBERS);
    return Reflect.ownKeys(record);
  },
};

function follow(record: object, name: PropertyKey): void {
  if (getActiveConsumer() !== null) signalOf(record, name)();
}

/** In a template or a `computed` the signal refuses the write with an error, also when nobody has read the member. */
function tell(record: object, name: PropertyKey, value: unknown): void {
  if (getActiveConsumer() !== null) signalOf(record, name).set(value);
  else followed.get(record)?.get(name)?.set(value);
}

function signalOf(record: any, name: PropertyKey): WritableSignal<unknown> {
  let members = followed.get(record);
  if (!members) followed.set(record, (members = new Map()));
  let member = members.get(name);
  if (!member) members.set(name, (member = signal<unknown>(record[name])));
  return member;
}
