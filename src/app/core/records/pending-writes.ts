type Members = Record<string, unknown>;

interface Write {
  readonly written: Members;
  readonly previous: Members;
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
    const write = { written, previous, isAnswered: false };
    this.writes.push(write);
    return write;
  }

  /** What the reply says that the row should take over. */
  succeed(write: Write, reply: Members): Members {
    const index = this.writes.indexOf(write);
    const news = { ...reply };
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

  /** What the cloud has told of a member since is the value to go back to. */
  hear(news: Members): void {
    for (const { previous } of this.writes) {
      for (const name of Object.keys(previous)) if (news[name] !== undefined) previous[name] = news[name];
    }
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
