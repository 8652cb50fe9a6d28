import { Injectable } from '@angular/core';
import { Observable, ReplaySubject, timeout } from 'rxjs';
import { Change, TableTruth, Timeline } from '../core/records/table-truth';
import { isRefusal } from '../core/util/errors';
import type { AnyTable } from '../core/util/pivot-map';
import { lookUp, OrderCheck, replyTo, TimedRequest } from '../core/util/timed-request';
import { isSameValue } from '../core/util/values';

type Members = Record<string, unknown>;

/** ms that a change waits for the answer to the one before it */
const longestWait = 1000;
/** ms that the cloud may take to say whether a change without an answer has happened */
const doubtTime = 5000;

/** How the cloud is asked for a change of one record, and for the record. */
export interface ChangeRequests {
  send(members: Members): Observable<Members>;
  find(): Observable<Members>;
  /** Not for lists of other records that are sent along. */
  isOwn?(name: string): boolean;
}

/** Changes that leave as one request. */
interface Batch {
  readonly members: Members;
  /** Those that the record will have. */
  readonly own: Members;
  readonly answer: ReplaySubject<Members>;
  requests: ChangeRequests;
  ms: number | null;
  isCarriedOut?: OrderCheck<Members>;
  change?: Change;
  timer?: ReturnType<typeof setTimeout>;
}

/** The changes of one record: one under way, the rest together behind it. */
class ChangeLine {
  private underWay?: Batch;
  private waiting?: Batch;

  constructor(
    private readonly id: unknown,
    private readonly timeline: Timeline,
    private readonly table?: TableTruth,
  ) {}

  add(
    members: Members,
    requests: ChangeRequests,
    ms: number | null,
    isCarriedOut?: OrderCheck<Members>,
  ): Observable<Members> {
    const batch = (this.waiting ??= {
      members: {},
      own: {},
      answer: new ReplaySubject(1),
      requests,
      ms,
      change: this.table?.begin(this.id, () => replyTo(requests.find(), doubtTime)),
      timer: this.underWay && setTimeout(() => this.sendWaiting(), longestWait),
    });
    const own = Object.fromEntries(Object.entries(members).filter(([name]) => requests.isOwn?.(name) ?? true));
    Object.assign(batch.members, members);
    Object.assign(batch.own, own);
    batch.requests = requests;
    batch.isCarriedOut = isCarriedOut;
    batch.ms = batch.ms === null || ms === null ? null : Math.max(batch.ms, ms);
    if (batch.change) this.table!.extend(batch.change, own);
    if (!this.underWay) this.sendWaiting();
    return batch.answer;
  }

  sendWaiting(): void {
    const batch = this.waiting;
    if (!batch) return;
    clearTimeout(batch.timer);
    this.waiting = undefined;
    this.underWay = batch;
    const { requests, members, ms, change } = batch;
    const sentAt = this.timeline.beginRead();
    if (change) change.sentAt = sentAt;
    const request = requests.send(members);
    (ms === null ? request : request.pipe(timeout(ms))).subscribe({
      next: (reply) => {
        if (change) this.timeline.storeReply(sentAt, () => this.table!.succeed(change, reply ?? {}));
        this.timeline.endRead(sentAt);
        this.end(batch);
        batch.answer.next(reply);
        batch.answer.complete();
      },
      error: (error) => {
        if (isRefusal(error)) this.fail(batch, error);
        else void this.makeSure(batch, error);
        this.timeline.endRead(sentAt);
        this.end(batch);
      },
    });
  }

  private fail({ change, answer }: Batch, error: unknown): void {
    if (change) this.table!.fail(change);
    answer.error(error);
  }

  /** A change without an answer may have happened. */
  private async makeSure(batch: Batch, error: unknown): Promise<void> {
    const { requests, own, change, answer, isCarriedOut } = batch;
    const find = () => replyTo(requests.find(), doubtTime);
    const compare = (record: Members) => {
      const isKept = change
        ? this.table!.isIn(change, record)
        : Object.entries(own).every(([name, value]) => isSameValue(record[name], value));
      const isDone = isKept || !!isCarriedOut?.(record);
      if (!isDone) this.fail(batch, error);
      else if (change) this.table!.succeed(change, record);
      if (!isDone && change) this.table!.update(change.key, record);
      answer.next(record);
      answer.complete();
    };
    await this.timeline.read(() => lookUp(find), compare).catch(() => this.fail(batch, error));
  }

  private end(batch: Batch): void {
    if (this.underWay !== batch) return;
    this.underWay = undefined;
    this.sendWaiting();
  }
}

/**
 * Sends the changes of each record in their order, and tells the tables what becomes of them. A change without an answer
 * may have happened: the record is read, and whoever waits hears of a success when it has what was asked for.
 */
@Injectable({ providedIn: 'root' })
export class ChangeQueue {
  readonly timeline = new Timeline();
  private readonly tables = new Map<string, TableTruth>();
  private readonly lines = new Map<string, ChangeLine>();

  constructor() {
    // Who closes the app or puts it away doesn't want the last change to be lost, or made hours later.
    document.addEventListener('visibilitychange', () => {
      if (document.hidden) this.lines.forEach((line) => line.sendWaiting());
    });
  }

  /** From now on the table's rows show what is known of their records. */
  guard(modelName: string, table: AnyTable): void {
    this.tables.set(modelName, new TableTruth(table, this.timeline));
  }

  /** For the next person: what the former one asked for touches no row any more, and leaves with no other change. */
  forgetChanges(): void {
    this.lines.clear();
    this.tables.forEach((table) => table.forgetChanges());
  }

  /** Shows what a person is still choosing, until the function that this gives back is called. */
  preview(modelName: string, id: unknown, members: Members): () => void {
    const table = this.tables.get(modelName);
    const change = table?.begin(id, async () => ({}));
    if (!table || !change) return () => undefined;
    table.extend(change, members);
    table.update(change.key, members);
    return () => table.fail(change);
  }

  add<T>(modelName: string, id: unknown, members: object, requests: ChangeRequests): TimedRequest<T> {
    const key = `${modelName}/${id}`;
    return new TimedRequest<T>((ms, isCarriedOut) => {
      return new Observable((subscriber) => {
        const line = this.lines.get(key) ?? new ChangeLine(id, this.timeline, this.tables.get(modelName));
        this.lines.set(key, line);
        const answer = line.add(members as Members, requests, ms, isCarriedOut as OrderCheck<unknown>);
        return (answer as Observable<T>).subscribe(subscriber);
      });
    });
  }
}
