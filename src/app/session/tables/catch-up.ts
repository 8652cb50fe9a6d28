import { merge, takeUntil, timer } from 'rxjs';
import { AppPlatform } from '../../core/platform/app-platform';
import { getLoggerForName } from '../../core/util/logging';
import { retryLoopObservable } from '../../core/util/retry';
import { HardbRealTime } from '../real-time/hardb-real-time';

const logger = getLoggerForName('CatchUp');

/** ms that the live connection may take to come with the app. After that it counts as lost. */
const returnTime = 5000;
/** ms after the first connection. By then the first page is drawn, and the cloud tells of each record on it. */
const firstCheckTime = 2000;

/**
 * Nobody tells later what changed while the live connection was away, so the tables of the home are loaded again once
 * it is back. When it was away for a pause of the app, what the pages load on their return isn't loaded twice, and a
 * pause too short for them to load anything costs no request here either.
 */
export class CatchUp {
  /** By their tables. */
  private readonly loads = new Map<object, () => Promise<unknown>>();
  /** The tables that count as up to date if the connection is there by `dueAt`. */
  private readonly current = new Set<object>();
  private dueAt = 0;
  /** Until the first connection of the run, which comes after the first tables. */
  private isStarting = true;

  /** `checkHome` finds, by one request, what has changed before the first connection. */
  constructor(
    private readonly realTime: HardbRealTime,
    private readonly checkHome: () => Promise<unknown>,
  ) {
    const { connection } = realTime;
    realTime.onPause.subscribe(() => (this.dueAt = AppPlatform.isPaused ? Date.now() + returnTime : 0));
    AppPlatform.resumeCycle.subscribe(() => {
      this.current.clear();
      this.dueAt = Date.now() + returnTime;
    });
    merge(connection.onClose(), connection.onError()).subscribe(() => (this.dueAt = 0));
    connection.ready.subscribe(() => this.loadOutdated());
  }

  has(table: object): boolean {
    return this.loads.has(table);
  }

  /** For a table that has just been filled. */
  add(table: object, load: () => Promise<unknown>): void {
    if (this.isStarting) this.dueAt = Date.now() + returnTime;
    this.loads.set(table, load);
    this.current.add(table);
  }

  /** Runs the load now, and whenever the table has to catch up. */
  async run<T>(table: object, load: () => Promise<T>): Promise<T> {
    this.add(table, load);
    try {
      return await load();
    } catch (error) {
      this.current.delete(table);
      throw error;
    }
  }

  clear(): void {
    this.loads.clear();
  }

  private loadOutdated(): void {
    if (Date.now() > this.dueAt) this.current.clear();
    if (this.isStarting && this.current.size) this.checkSoon();
    this.isStarting = false;
    this.dueAt = 0;
    for (const [table, load] of this.loads) if (!this.current.has(table)) this.insist(() => this.run(table, load));
  }

  private checkSoon(): void {
    const { connection, onPause } = this.realTime;
    const isLost = merge(connection.onClose(), connection.onError(), onPause);
    timer(firstCheckTime)
      .pipe(takeUntil(isLost))
      .subscribe(() => this.insist(this.checkHome));
  }

  private insist(load: () => Promise<unknown>): void {
    // The next connection catches up by itself.
    const attempt = async () => this.realTime.connection.isAlive() && load();
    retryLoopObservable(attempt, { max: 3, delay: 2000 }).subscribe({
      error: (error) => logger.warn('could not catch up with the cloud: ', error),
    });
  }
}
