import { computed, signal } from '@angular/core';
import { Subject } from 'rxjs';
import { liveRecord } from './live-record';

export type PivotMapKey = string | number;

export interface PivotMapChange<K extends PivotMapKey = PivotMapKey> {
  action: 'saved' | 'deleted' | 'reset';
  keys: K[];
}

type Optional<T> = T | null | undefined;

/** Decides what may enter and leave a table whose rows several sources tell of. */
export interface MergeRules {
  /** What the row should take of the record; nothing when a missing row has to stay away. */
  admit(key: PivotMapKey, record: object, row: object | undefined): object | undefined;
  mayGo(key: PivotMapKey): boolean;
  /** Waits for a reply and stores it as what the cloud knew when it was asked. */
  read<R, S>(ask: () => Promise<R>, store: (reply: R) => S): Promise<S>;
}

/**
 * A table of live records by key, in the order they came, with a focus. Templates and `computed` follow its members,
 * their order and the focus. The focus is a key that is held: it may name a row that is yet to come, and it outlives
 * the removal and the replacement of its row.
 */
export abstract class PivotMapBase<T extends object, K extends PivotMapKey = PivotMapKey> {
  private readonly rows = new Map<K, T>();
  /** Changes when rows come, go or are replaced; what changes inside a row concerns the row's own readers only. */
  private readonly membership = signal({});
  private readonly heldKey = signal<K | undefined>(undefined);
  private readonly shown = computed(() => this.all().filter((row) => this.isListed(row)));
  private readonly changed = new Subject<PivotMapChange<K>>();
  /** When each row was last read or written; kept by limited tables only. */
  private readonly lastUse = new Map<K, number>();
  private uses = 0;

  /** Tells of rows saved, deleted or replaced, after it happened. Not of changes inside a row, nor of the focus. */
  readonly changes = this.changed.asObservable();
  /** Without them every write counts. */
  rules?: MergeRules;
  /** Which rows `values` and all other lists show. Look-ups by key and the focus find every row. */
  isListed: (row: T) => boolean = () => true;

  protected constructor(
    protected readonly keyProperty: string,
    private readonly limit = Infinity,
  ) {}

  protected abstract toKey(value: unknown): K | undefined;

  // Reading

  keyOf(record: Optional<object>): K | undefined {
    return this.toKey((record as Optional<Record<string, unknown>>)?.[this.keyProperty]);
  }

  get(key: Optional<PivotMapKey>): T | undefined {
    const known = this.toKey(key);
    const row = known === undefined ? undefined : this.read().get(known);
    if (row) this.touch(known!);
    return row;
  }

  has(key: Optional<PivotMapKey>): boolean {
    const known = this.toKey(key);
    return known !== undefined && this.read().has(known);
  }

  /** The stored row with the key of the given record. */
  getEntry(record: Optional<object>): T | undefined {
    return this.get(this.keyOf(record));
  }

  /** The rows of these keys in their order, without the unknown ones. */
  getMany(keys: Iterable<PivotMapKey>): T[] {
    return [...keys].map((key) => this.get(key)).filter((row) => row !== undefined);
  }

  /** Also those that no list shows. */
  all(): T[] {
    return [...this.read().values()];
  }

  head(): T | undefined {
    return this.shown()[0];
  }

  values(): T[] {
    return [...this.shown()];
  }

  [Symbol.iterator](): Iterator<T> {
    return this.values()[Symbol.iterator]();
  }

  find(test: (row: T) => unknown): T | undefined {
    return this.values().find(test);
  }

  filter(test: (row: T) => unknown): T[] {
    return this.values().filter(test);
  }

  some(test: (row: T) => unknown): boolean {
    return this.values().some(test);
  }

  map<R>(fn: (row: T) => R): R[] {
    return this.values().map((row) => fn(row));
  }

  forEach(fn: (row: T) => void): void {
    this.values().forEach((row) => fn(row));
  }

  size(): number {
    return this.shown().length;
  }

  isEmpty(): boolean {
    return this.size() === 0;
  }

  // Writing

  /** Stores the record, or merges its members into the row of its key. Work with the row that this returns. */
  upsert(record: T): T {
    return this.upsertMany([record])[0] ?? liveRecord(record);
  }

  /** Records without a key are left out, here and in the result. */
  upsertMany(records?: Optional<Iterable<T>>): T[] {
    const stored: T[] = [];
    const keys: K[] = [];
    let hasNewRows = false;
    for (const given of records ?? []) {
      const key = this.keyOf(given);
      const record = key === undefined ? undefined : this.admit(key, given);
      if (key === undefined || !record) continue;
      let row = this.rows.get(key);
      if (row) {
        mergeInto(row, record, this.keyProperty);
      } else {
        row = liveRecord(record);
        this.store(key, row);
        hasNewRows = true;
      }
      keys.push(key);
      stored.push(row);
    }
    if (hasNewRows) this.membership.set({});
    if (keys.length) this.changed.next({ action: 'saved', keys });
    return stored;
  }

  /** Merges the members into the row of that key, which is made when it is missing. */
  upsertByKey(key: PivotMapKey, members: Partial<T>): T {
    return this.upsert({ ...members, [this.keyProperty]: this.toKey(key) } as T);
  }

  upsertFocus(record: T): T {
    const row = this.upsert(record);
    this.focus = row;
    return row;
  }

  upsertWithFocusOption(record: T, setFocus?: boolean): T {
    return setFocus ? this.upsertFocus(record) : this.upsert(record);
  }

  /** Stores this very record in place of any other with its key. */
  insert(record: T): T {
    return this.set(this.keyOf(record), record);
  }

  set(key: Optional<PivotMapKey>, record: T): T {
    const row = liveRecord(record);
    const known = this.toKey(key);
    if (known !== undefined) {
      this.store(known, row);
      this.membership.set({});
      this.changed.next({ action: 'saved', keys: [known] });
    }
    return row;
  }

  /**
   * Replaces all rows and gives those that are listed. The focus stays on its key; with the option, the first row gets it
   * when no row has it.
   */
  resetMany(records?: Optional<Iterable<T>>, focusFirst = false): T[] {
    const next = new Map<K, T>();
    for (const given of records ?? []) {
      const key = this.keyOf(given);
      const record = key === undefined ? undefined : this.admit(key, given);
      if (key === undefined || !record) continue;
      const row = next.get(key);
      if (row) mergeInto(row, record, this.keyProperty);
      else next.set(key, liveRecord(record));
    }
    if (this.rules) this.rows.forEach((row, key) => next.has(key) || this.rules!.mayGo(key) || next.set(key, row));
    this.rows.clear();
    this.lastUse.clear();
    next.forEach((row, key) => this.store(key, row));
    this.membership.set({});
    this.changed.next({ action: 'reset', keys: [...this.rows.keys()] });
    if (focusFirst) this.setDefaultFocusToHead();
    return this.values();
  }

  /** Like `resetMany`, but a row that stays is the same object as before, with no members but those of its records. */
  replaceRows(replacement: readonly T[], focusFirst = false): T[] {
    const records = replacement.flatMap((record) => this.admit(this.keyOf(record)!, record) ?? []);
    const given = new Map<K | undefined, T[]>();
    for (const record of records) given.set(this.keyOf(record), [...(given.get(this.keyOf(record)) ?? []), record]);
    const rows = this.upsertMany(records);
    for (const row of rows) {
      const sources = given.get(this.keyOf(row))!;
      for (const name of Object.keys(row) as (keyof T)[]) {
        if (sources.every((source) => source[name] === undefined)) delete row[name];
      }
    }
    return this.resetMany(rows, focusFirst);
  }

  delete(key: Optional<PivotMapKey>): void {
    this.removeManyByKeys([key]);
  }

  deleteEntry(record: Optional<object>): void {
    this.delete(this.keyOf(record));
  }

  removeMany(records: Iterable<object>): void {
    this.removeManyByKeys([...records].map((record) => this.keyOf(record)));
  }

  removeManyByKeys(keys: Iterable<Optional<PivotMapKey>>): void {
    const removed = [...keys]
      .map((key) => this.toKey(key))
      .filter((key) => key !== undefined && (this.rules?.mayGo(key) ?? true) && this.rows.delete(key));
    if (!removed.length) return;
    removed.forEach((key) => this.lastUse.delete(key!));
    this.membership.set({});
    this.changed.next({ action: 'deleted', keys: removed as K[] });
  }

  /** Removes the row and lets go of the focus when it was on it. */
  removeWithFocusCheck(key: Optional<PivotMapKey>): void {
    if (this.toKey(key) === this.heldKey()) this.heldKey.set(undefined);
    this.delete(key);
  }

  clear(): void {
    this.heldKey.set(undefined);
    this.resetMany();
  }

  destroy(): void {
    this.clear();
    this.changed.complete();
  }

  // Focus

  get focus(): T | undefined {
    return this.get(this.heldKey());
  }

  set focus(record: Optional<object>) {
    this.heldKey.set(this.keyOf(record));
  }

  get focusKey(): K | undefined {
    return this.hasFocus() ? this.heldKey() : undefined;
  }

  set focusKey(key: Optional<PivotMapKey>) {
    this.heldKey.set(this.toKey(key));
  }

  hasFocus(): boolean {
    return this.has(this.heldKey());
  }

  setFocusByKey(key: Optional<PivotMapKey>): void {
    this.focusKey = key;
  }

  /** Focuses the record unless a row has the focus already. */
  setDefaultFocus(record: Optional<object>): void {
    if (record && !this.hasFocus()) this.focus = record;
  }

  setDefaultFocusToHead(): void {
    this.setDefaultFocus(this.head());
  }

  /** Waits for a reply and stores it, without undoing what was told or changed meanwhile. */
  async receive<R, S>(ask: () => Promise<R>, store: (reply: R) => S): Promise<S> {
    return this.rules ? this.rules.read(ask, store) : store(await ask());
  }

  private admit(key: K, record: T): T | undefined {
    const row = this.rows.get(key);
    return this.rules && row !== record ? (this.rules.admit(key, record, row) as T | undefined) : record;
  }

  private read(): ReadonlyMap<K, T> {
    this.membership();
    return this.rows;
  }

  private store(key: K, row: T): void {
    this.rows.set(key, row);
    this.touch(key);
    if (this.rows.size > this.limit) this.dropLongestUnused();
  }

  private touch(key: K): void {
    if (this.limit !== Infinity) this.lastUse.set(key, ++this.uses);
  }

  private dropLongestUnused(): void {
    const candidates = [...this.rows.keys()].filter((key) => key !== this.heldKey());
    const oldest = candidates.reduce((a, b) => (this.lastUse.get(b)! < this.lastUse.get(a)! ? b : a));
    this.rows.delete(oldest);
    this.lastUse.delete(oldest);
  }
}

function mergeInto<T extends object>(row: T, record: T, keyProperty: string): void {
  if (row === record) return;
  for (const [name, value] of Object.entries(record)) {
    if (value !== undefined && name !== keyProperty) row[name as keyof T] = value;
  }
}

export type AnyTable = PivotMapBase<any, any>;

/** Keyed by the numeric `id` of its records; "7" and 7 are the same key. */
export class PivotMap<T extends object = any> extends PivotMapBase<T, number> {
  constructor() {
    super('id');
  }

  protected toKey(value: unknown): number | undefined {
    const isKey = typeof value === 'number' || (typeof value === 'string' && value.trim() !== '');
    return isKey && !Number.isNaN(Number(value)) ? Number(value) : undefined;
  }
}

/** Keyed by a text member of its records. */
export class StringBasePivotMap<T extends object = any> extends PivotMapBase<T, string> {
  constructor(keyProperty: string, limit?: number) {
    super(keyProperty, limit);
  }

  protected toKey(value: unknown): string | undefined {
    return value === undefined || value === null || value === '' ? undefined : String(value);
  }
}

/** Keyed by the text `id` of its records. Past the limit, if there is one, the row longest unread goes. */
export class StringPivotMap<T extends object = any> extends StringBasePivotMap<T> {
  constructor(limit?: number) {
    super('id', limit);
  }
}
