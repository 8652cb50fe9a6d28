import { regardless } from '../util/async';
import type { AnyTable, MergeRules, PivotMapKey } from '../util/pivot-map';
import { isSameValue } from '../util/values';

type Members = Record<string, unknown>;

/** ms after a change's answer in which the cloud tells of it live */
const echoTime = 3000;

/** What is being written into the tables: the cloud's live news, or a reply that was asked for at that moment. */
interface Source {
  readonly moment: number;
  readonly isNews: boolean;
}

/** Members that the app asks the cloud to change in one record. */
export interface Change {
  readonly key: PivotMapKey;
  readonly members: Members;
  /** The members whose live news is still to come. */
  readonly open: Set<string>;
  /** When its request left; 0 before that. */
  sentAt: number;
  isAnswered: boolean;
  /** Asks the cloud for the record. */
  readonly find: () => Promise<Members>;
}

interface KnownRow {
  /** By member, and under "" for the row itself: the moment of what was last told of it. */
  readonly since: Map<string, number>;
  changes: Change[];
  /** What the cloud last told of the members with open changes. */
  readonly told: Members;
  /** The members with other news than that of their newest change. */
  readonly otherNews: Set<string>;
  /** The news that was last heard. */
  heardAt?: number;
}

/** The order of what happens: a reply counts from the moment at which it was asked for. */
export class Timeline {
  private last = 0;
  private readonly reads = new Set<number>();
  private readonly tables: TableTruth[] = [];
  private current?: Source;

  get source(): Source | undefined {
    return this.current;
  }

  /** The moment that what is written now belongs to. */
  get moment(): number {
    return this.current?.moment ?? this.next();
  }

  next(): number {
    return ++this.last;
  }

  /** Whether a reply may still come that was asked for before. */
  isAwaitingOlder(moment: number): boolean {
    const [oldest] = this.reads;
    return oldest < moment;
  }

  add(table: TableTruth): void {
    this.tables.push(table);
  }

  /** Writes the cloud's live news. */
  hear(write: () => void): void {
    this.during({ moment: this.next(), isNews: true }, write);
  }

  /** Waits for a reply and stores it. */
  async read<R, S>(ask: () => Promise<R>, store: (reply: R) => S): Promise<S> {
    const asked = this.beginRead();
    try {
      const reply = await ask();
      return this.storeReply(asked, () => store(reply));
    } finally {
      this.endRead(asked);
    }
  }

  beginRead(): number {
    const asked = this.next();
    this.reads.add(asked);
    return asked;
  }

  storeReply<S>(asked: number, store: () => S): S {
    return this.during({ moment: asked, isNews: false }, store);
  }

  endRead(asked: number): void {
    this.reads.delete(asked);
    if (!this.reads.size) this.tables.forEach((table) => table.forgetMoments());
  }

  private during<S>(source: Source, write: () => S): S {
    const outer = this.current;
    this.current = source;
    try {
      return write();
    } finally {
      this.current = outer;
    }
  }
}

/**
 * Decides what a table's rows show when the person's changes, the cloud's live news and the replies to requests cross.
 * Of what the cloud tells, the latest counts, and a row keeps what the person asked for until the cloud has come to it.
 */
export class TableTruth implements MergeRules {
  private readonly rows = new Map<PivotMapKey, KnownRow>();
  /** Rows that have left the table. */
  private readonly gone = new Set<PivotMapKey>();

  constructor(
    private readonly table: AnyTable,
    private readonly timeline: Timeline,
  ) {
    table.rules = this;
    timeline.add(this);
  }

  read<R, S>(ask: () => Promise<R>, store: (reply: R) => S): Promise<S> {
    return this.timeline.read(ask, store);
  }

  admit(key: PivotMapKey, record: Members, row: Members | undefined): Members | undefined {
    const { source, moment } = this.timeline;
    const known = this.rows.get(key);
    const isReply = source && !source.isNews;
    if (isReply && !row && this.isOutdated(known, '')) return undefined;
    // News names only what has changed, which makes no whole row.
    if (source?.isNews && !row && this.gone.has(key)) return undefined;
    this.gone.delete(key);
    const names = Object.keys(record);
    let admitted = record;
    if (known?.changes.length && source?.isNews) admitted = this.admitNews(known, admitted, row, moment);
    else if (known && isReply && row) admitted = this.admitReply(known, admitted, row);
    // What a change shows before its answer is no knowledge yet.
    else if (known?.changes.length)
      this.mark(
        key,
        names.filter((name) => !this.newestOf(known, name)),
        moment,
      );
    if (source || !known?.changes.length) this.mark(key, names, moment);
    // A row of the home that was left may still be written to.
    if (isReply || !row) this.mark(key, [''], moment);
    return admitted;
  }

  mayGo(key: PivotMapKey): boolean {
    const { source, moment } = this.timeline;
    if (source && !source.isNews && this.isOutdated(this.rows.get(key), '')) return false;
    this.mark(key, [''], moment);
    this.gone.add(key);
    return true;
  }

  forgetMoments(): void {
    this.rows.forEach(({ since, changes }, key) => {
      since.clear();
      if (!changes.length) this.rows.delete(key);
    });
  }

  forgetChanges(): void {
    for (const known of this.rows.values()) {
      for (const change of known.changes) change.open.forEach((name) => this.settle(known, name, [change]));
    }
  }

  begin(id: unknown, find: () => Promise<Members>): Change | undefined {
    const key = this.table.keyOf({ id });
    return key === undefined ? undefined : { key, find, members: {}, open: new Set(), sentAt: 0, isAnswered: false };
  }

  /**
   * Adds members to a change that hasn't left yet; what they replace is forgotten. Call it before the row shows them.
   */
  extend(change: Change, members: Members): void {
    const known = this.know(change.key);
    const row = this.table.get(change.key);
    for (const [name, value] of Object.entries(members)) {
      if (!this.newestOf(known, name)) known.told[name] = row?.[name];
      change.members[name] = value;
      change.open.add(name);
    }
    if (change.open.size && !known.changes.includes(change)) known.changes.push(change);
  }

  /** The row takes over what the cloud has made of the change. Call it while the reply is being stored. */
  succeed(change: Change, reply: Members): void {
    const known = this.know(change.key);
    const awaited = [...change.open];
    const shown: Members = {};
    change.isAnswered = true;
    for (const name of awaited) {
      const stored = reply[name] === undefined ? change.members[name] : reply[name];
      if (this.newestOf(known, name) === change) shown[name] = stored;
      // The news of a value that the cloud has altered may have come already.
      const isHeard = !isSameValue(stored, change.members[name]) && isSameValue(stored, known.told[name]);
      change.members[name] = stored;
      // Not every reply tells what became of an order.
      if (reply[name] === undefined) known.otherNews.add(name);
      if (isHeard) this.settle(known, name, [change]);
    }
    this.update(change.key, Object.fromEntries(Object.entries(reply).filter(([name]) => !(name in change.members))));
    Object.assign(this.table.get(change.key) ?? {}, shown);
    this.mark(change.key, awaited, this.timeline.next());
    if (change.open.size) setTimeout(() => this.giveUpEcho(known, change), echoTime);
  }

  /** Where the row still shows the change, it goes back to the newest one that is left, or to what the cloud told last. */
  fail(change: Change): void {
    const known = this.know(change.key);
    const row = this.table.get(change.key) ?? {};
    for (const name of change.open) {
      this.settle(known, name, [change]);
      if (!isSameValue(row[name], change.members[name])) continue;
      const newest = this.newestOf(known, name);
      row[name] = newest ? newest.members[name] : known.told[name];
    }
  }

  /** A row that has gone stays away. */
  update(key: PivotMapKey, members: Members): void {
    if (this.table.has(key)) this.table.upsertByKey(key, members);
  }

  /** Whether the record has what was asked for, as far as the cloud hasn't told of it and nothing newer was asked for. */
  isIn(change: Change, record: Members): boolean {
    const known = this.know(change.key);
    return Object.entries(change.members).every(
      ([name, value]) =>
        !change.open.has(name) || this.newestOf(known, name) !== change || isSameValue(record[name], value),
    );
  }

  /** News comes in the cloud's order. Until that of the newest change has come, the row keeps what was asked for. */
  private admitNews(known: KnownRow, record: Members, row: Members | undefined, moment: number): Members {
    const admitted = { ...record };
    for (const [name, value] of Object.entries(record)) {
      const newest = this.newestOf(known, name);
      // The same news may be written twice.
      if (newest && known.heardAt !== moment) this.recognize(known, name, value);
      if (!newest?.open.has(name)) continue;
      known.otherNews.add(name);
      if (isSameValue(row?.[name], newest.members[name])) delete admitted[name];
    }
    known.heardAt = moment;
    return admitted;
  }

  /** A reply says nothing of members that were told of, or that the person changed, after it was asked for. */
  private admitReply(known: KnownRow, record: Members, row: Members): Members {
    const admitted = { ...record };
    for (const name of new Set([...known.since.keys(), ...known.changes.flatMap(({ open }) => [...open])])) {
      const isUnanswered = known.changes.some(({ open, isAnswered }) => open.has(name) && !isAnswered);
      if (isUnanswered || this.isOutdated(known, name)) admitted[name] = row[name];
      else if (name in record) this.settle(known, name, known.changes);
    }
    return admitted;
  }

  /** News with the value of a change tells of that change, and so that the older ones are over. */
  private recognize(known: KnownRow, name: string, value: unknown): void {
    const sent = known.changes.filter(({ open, sentAt }) => sentAt && open.has(name));
    const place = sent.findIndex(({ members }) => isSameValue(members[name], value));
    const isRepeated = isSameValue(known.told[name], value);
    known.told[name] = value;
    // Between two equal values there was another one, so a repeated value can only tell of the oldest change.
    if (place >= 0 && (place === 0 || !isRepeated)) this.settle(known, name, sent.slice(0, place + 1));
  }

  private giveUpEcho(known: KnownRow, change: Change): void {
    const isInDoubt = [...change.open].some((name) => known.otherNews.has(name));
    for (const name of change.open) {
      if (!known.otherNews.has(name)) known.told[name] = change.members[name];
      this.settle(known, name, [change]);
    }
    if (isInDoubt) void regardless(this.timeline.read(change.find, (record) => this.update(change.key, record)));
  }

  private settle(known: KnownRow, name: string, changes: readonly Change[]): void {
    for (const { open } of changes) open.delete(name);
    known.changes = known.changes.filter(({ open }) => open.size);
    known.otherNews.delete(name);
  }

  private newestOf(known: KnownRow, name: string): Change | undefined {
    return known.changes.filter(({ open }) => open.has(name)).at(-1);
  }

  /** Whether something later is known of the member than what is being stored. */
  private isOutdated(known: KnownRow | undefined, name: string): boolean {
    return (known?.since.get(name) ?? 0) > this.timeline.moment;
  }

  /** Only replies that were asked for earlier have to know. */
  private mark(key: PivotMapKey, names: readonly string[], moment: number): void {
    if (!this.timeline.isAwaitingOlder(moment)) return;
    const { since } = this.know(key);
    for (const name of names) if ((since.get(name) ?? 0) < moment) since.set(name, moment);
  }

  private know(key: PivotMapKey): KnownRow {
    let known = this.rows.get(key);
    if (!known) this.rows.set(key, (known = { since: new Map(), changes: [], told: {}, otherNews: new Set() }));
    return known;
  }
}
