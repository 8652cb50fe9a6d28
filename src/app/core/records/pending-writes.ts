type Members = Record<string, unknown>;

interface Write {
  readonly written: Members;
  readonly previous: Members;
  /** Those members that the cloud has told live since, as they were written. */
  readonly confirmed: Set<string>;
  isAnswered: boolean;
}

/**
 * The calls about one record that are under way, in the order they were made. Replies are whole records and come in
 * any order, so each is let in only as far as no other write speaks for its members.
 */
export class PendingWrites {
  private writes: Write[] = [];

  get isEmpty(): boolean {
    return this.writes.length === 0;
  }

  /** Call it before the row takes the values. A mere load writes nothing. */
  begin(row: Members | undefined, written: Members = {}): Write {
    const previous = Object.fromEntries(Object.keys(written).map((name) => [name, row?.[name]]));
    const write = { written, previous, confirmed: new Set<string>(), isAnswered: false };
    this.writes.push(write);
    return write;
  }

  /** What the reply says that the row should take over. */
  succeed(write: Write, reply: Members): Members {
    const index = this.writes.indexOf(write);
    const news = { ...reply };
    // The row has followed the live changes since.
    write.confirmed.forEach((name) => delete news[name]);
    this.writes.forEach((other, position) => {
      for (const name of Object.keys(other.written)) {
        const isNewer = position > index;
        const isOpen = position < index && !other.isAnswered && !(name in write.written);
        if (isNewer || isOpen) delete news[name];
      }
    });
    write.isAnswered = true;
    this.dropSettled();
    return news;
  }

  /**
   * What the cloud has told of a member since is the value to go back to. Gives those members that the row has to keep:
   * the cloud hasn't come to their newest write yet, and tells of an older one or of somebody else's.
   */
  hear(news: Members): Members {
    const kept: Members = {};
    for (const name of Object.keys(news)) {
      const writes = this.writes.filter(({ written }) => name in written);
      if (!writes.length || news[name] === undefined) continue;
      for (const { previous } of writes) previous[name] = news[name];
      // The cloud tells of the writes in their order.
      const told = writes.findIndex(({ written, confirmed }) => !confirmed.has(name) && written[name] === news[name]);
      writes.slice(0, told + 1).forEach(({ confirmed }) => confirmed.add(name));
      const newest = writes[writes.length - 1];
      if (!newest.isAnswered && !newest.confirmed.has(name)) kept[name] = newest.written[name];
    }
    return kept;
  }

  /** The old values of those members that still hold what the failed write put there. */
  fail(write: Write, row: Members): Members {
    const newer = this.writes.slice(this.writes.indexOf(write) + 1);
    const restored: Members = {};
    for (const [name, previous] of Object.entries(write.previous)) {
      const next = newer.find((other) => name in other.written);
      if (next) next.previous[name] = previous;
      else if (row[name] === write.written[name]) restored[name] = previous;
    }
    this.writes = this.writes.filter((other) => other !== write);
    this.dropSettled();
    return restored;
  }

  /** An answered write still counts while an older one can be answered after it. */
  private dropSettled(): void {
    while (this.writes[0]?.isAnswered) this.writes.shift();
  }
}
