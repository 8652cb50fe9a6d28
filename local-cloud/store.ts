/*
 * Keeps records in one map per model, keyed by id, and writes them to a JSON file if one is named.
 * Additions reach the onAdd listeners, updates and deletions the onChange listeners, in both cases
 * after the table has changed. Each change plans a delayed save, and a burst of changes shares it.
 * Loading replaces the tables at once and should come before other use, as it would drop what was
 * added.
 */
import { randomBytes, randomInt } from 'node:crypto';
import { mkdirSync, readFileSync, renameSync, writeFileSync } from 'node:fs';
import { dirname } from 'node:path';
import { notFound } from './refusal.ts';

export type Id = number | string;
export interface Row {
  readonly id: Id;
  readonly [member: string]: any;
}
export type Fields = Record<string, any>;

export interface Change {
  event: 'saved' | 'deleted';
  model: string;
  /** The record after a save, or as it was before its deletion. */
  record: Row;
  /**
   * The same row as record when the event is a deletion.
   */
  before: Row;
  changes: Fields;
}

const lettersAndDigits = 'ABCDEFGHIJKLMNOPQRSTUVWXYZ0123456789';
const five = () => Array.from({ length: 5 }, () => lettersAndDigits[randomInt(lettersAndDigits.length)]).join('');

/** The models whose ids are texts; all others are numbered. */
const newTextId: Record<string, () => string> = {
  ResidentialBreakerPanel: () => `HDATA-${five()}-${five()}-${five()}`,
  ResidentialBreaker: () => randomBytes(6).toString('hex').toUpperCase(),
  HcsApp: five,
};

/** The id of a model's record from its text in an address, or nothing when no record of that model can have it. */
export function parseId(model: string, text: string): Id | undefined {
  // Asks for own members, so that a name like "constructor" isn't taken for a model with text ids.
  if (Object.hasOwn(newTextId, model)) return text || undefined;
  // Fifteen digits stay below 2^53, so the number is exact. "007" becomes 7.
  return /^\d{1,15}$/.test(text) ? Number(text) : undefined;
}

/** All records, in memory and, with a file name, in one file. Records are never changed, only replaced. */
export class Store {
  private tables = new Map<string, Map<Id, Row>>();
  /**
   * The highest number used for each model. It is saved with the records, so the number of a
   * removed record isn't given out again.
   */
  private lastIds: Record<string, number> = {};
  private readonly listeners: ((change: Change) => void)[] = [];
  private readonly addListeners: ((model: string, record: Row) => void)[] = [];
  private saving?: NodeJS.Timeout;

  constructor(private readonly file?: string) {}

  onChange(listener: (change: Change) => void): void {
    this.listeners.push(listener);
  }

  onAdd(listener: (model: string, record: Row) => void): void {
    this.addListeners.push(listener);
  }

  all(model: string): Row[] {
    return [...(this.tables.get(model)?.values() ?? [])];
  }

  /**
   * A map tells 12 from "12", so an id from an address has to go through parseId first.
   */
  get(model: string, id: unknown): Row | undefined {
    return this.tables.get(model)?.get(id as Id);
  }

  /** The records whose members equal the given ones. */
  where(model: string, members: Fields): Row[] {
    const wanted = Object.entries(members);
    return this.all(model).filter((record) => wanted.every(([name, value]) => record[name] === value));
  }

  add(model: string, fields: Fields, id: Id = this.newId(model)): Row {
    // Given fields may replace the creation time, but not the id, which comes last.
    const record: Row = { created: new Date().toISOString(), ...fields, id };
    // Adding id 40 when the last one was 12 makes 41 the next new id.
    if (typeof id === 'number') this.lastIds[model] = Math.max(this.lastIds[model] ?? 0, id);
    if (!this.tables.has(model)) this.tables.set(model, new Map());
    this.tables.get(model)!.set(id, record);
    for (const listener of this.addListeners) listener(model, record);
    this.saveSoon();
    return record;
  }

  update(model: string, id: Id, changes: Fields): Row {
    const before = this.get(model, id);
    if (!before) throw notFound(model, id);
    // An id among the changes is overridden, so a record can't move to another key.
    const record: Row = { ...before, ...changes, id };
    this.tables.get(model)!.set(id, record);
    this.tell({ event: 'saved', model, record, before, changes });
    return record;
  }

  /**
   * Removing a missing record does nothing and tells nobody. Listeners can no longer find the
   * removed one in the store and must use the change.
   */
  remove(model: string, id: Id): void {
    const record = this.get(model, id);
    if (!record) return;
    this.tables.get(model)!.delete(id);
    this.tell({ event: 'deleted', model, record, before: record, changes: {} });
  }

  /**
   * Numbering starts at 1 again, and no listener is told.
   */
  clear(): void {
    this.tables.clear();
    this.lastIds = {};
    this.saveSoon();
  }

  /** Fills the store from its file. False when there is none; an unreadable one is put aside, not overwritten. */
  load(): boolean {
    if (!this.file) return false;
    let text: string;
    try {
      text = readFileSync(this.file, 'utf8');
    } catch {
      return false;
    }
    try {
      const state: { lastIds: Record<string, number>; records: Record<string, Row[]> } = JSON.parse(text);
      const tables = Object.entries(state.records).map(
        ([model, records]) => [model, new Map(records.map((record) => [record.id, record]))] as const,
      );
      // Assigned after the whole file has been understood, so one that fails midway leaves the
      // store as it was.
      this.tables = new Map(tables);
      this.lastIds = { ...state.lastIds };
      return true;
    } catch {
      renameSync(this.file, `${this.file}.unreadable`);
      console.warn(`The home in ${this.file} could not be read; it was kept as ${this.file}.unreadable.`);
      return false;
    }
  }

  /** Writes what is still waiting to be written. */
  save(): void {
    clearTimeout(this.saving);
    // The timer doubles as the mark for unsaved changes; without one there is nothing to write.
    if (!this.saving || !this.file) return;
    // Cleared before writing, so that after a failure the next change can plan a new save.
    this.saving = undefined;
    const records = Object.fromEntries([...this.tables].map(([model, table]) => [model, [...table.values()]]));
    mkdirSync(dirname(this.file), { recursive: true });
    // Written beside the old file and then renamed over it, so an interrupted write leaves the old
    // one whole. The mode lets only the owner read it.
    writeFileSync(`${this.file}.new`, JSON.stringify({ lastIds: this.lastIds, records }), { mode: 0o600 });
    renameSync(`${this.file}.new`, this.file);
  }

  private newId(model: string): Id {
    return Object.hasOwn(newTextId, model) ? newTextId[model]() : (this.lastIds[model] ?? 0) + 1;
  }

  private tell(change: Change): void {
    for (const listener of this.listeners) listener(change);
    this.saveSoon();
  }

  private saveSoon(): void {
    if (!this.file) return;
    // A waiting timer is kept, not restarted, so steady changes can't put the save off beyond 300
    // ms.
    this.saving ??= setTimeout(() => {
      try {
        this.save();
      } catch (error) {
        console.warn(`The home could not be saved; the next change tries again. ${error}`);
      }
    }, 300);
  }
}
