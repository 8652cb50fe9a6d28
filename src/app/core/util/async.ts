import {
  defer,
  firstValueFrom,
  from,
  fromEvent,
  lastValueFrom,
  Observable,
  ObservableInput,
  OperatorFunction,
  switchAll,
  switchMap,
  takeUntil,
} from 'rxjs';

export function sleep(ms: number): Promise<void> {
  return new Promise((resolve) => setTimeout(resolve, ms));
}

/** The promise's result, or the fallback when it fails. */
export function regardless<T>(promise: PromiseLike<T>): Promise<T | undefined>;
export function regardless<T, F>(promise: PromiseLike<T>, fallback: F): Promise<T | F>;
export async function regardless(promise: PromiseLike<unknown>, fallback?: unknown): Promise<unknown> {
  try {
    return await promise;
  } catch {
    return fallback;
  }
}

/** Stops waiting, with the signal's reason, once it is aborted. The work itself goes on. */
export function untilAborted<T>(work: PromiseLike<T>, stop: AbortSignal): Promise<T> {
  return new Promise((resolve, reject) => {
    const fail = () => reject(stop.reason);
    if (stop.aborted) fail();
    stop.addEventListener('abort', fail);
    Promise.resolve(work)
      .then(resolve, reject)
      .then(() => stop.removeEventListener('abort', fail), reject);
  });
}

/** Follows a stream that is yet to be handed over until it ends or the signal is aborted. */
export async function followToEnd(stream: PromiseLike<Observable<unknown>>, stop: AbortSignal): Promise<void> {
  const followed = from(stream).pipe(switchAll(), takeUntil(fromEvent(stop, 'abort')));
  await lastValueFrom(followed, { defaultValue: undefined });
}

/** Runs the function for one item after another. The first failure ends it; later items are not started. */
export async function mapAsync<T, R>(
  items: Iterable<T> | null | undefined,
  fn: (item: T, index: number) => PromiseLike<R> | R,
): Promise<R[]> {
  const results: R[] = [];
  for (const item of items ?? []) results.push(await fn(item, results.length));
  return results;
}

export interface AsyncQueueOptions {
  /** Time limit of a job in milliseconds; 0 means none. */
  baseTimeout?: number;
}

export interface AsyncJobOptions {
  timeout?: number;
}

/** Runs jobs one at a time in the order they were added. */
export class AsyncQueue {
  static readonly ERR_DESTROYED = 'AsyncQueue_ERR_DESTROYED';
  static readonly ERR_TIMEOUT = 'AsyncQueue_ERR_TIMEOUT';

  private last: Promise<unknown> = Promise.resolve();
  private isDestroyed = false;
  private readonly open = new Set<() => void>();

  constructor(private readonly options: AsyncQueueOptions = {}) {}

  /** Ends the queue, whose unfinished jobs fail, and gives a new one. */
  static restart(queue?: AsyncQueue | null, options?: AsyncQueueOptions): AsyncQueue {
    queue?.destroy();
    return new AsyncQueue(options);
  }

  add<T>(job: () => PromiseLike<T> | T, { timeout = this.options.baseTimeout }: AsyncJobOptions = {}): Promise<T> {
    const result = new Promise<T>((resolve, reject) => {
      const drop = () => {
        result.catch(() => undefined); // whoever dropped the queue need not listen to its jobs
        reject(AsyncQueue.ERR_DESTROYED);
      };
      this.open.add(drop);
      const run = async () => {
        if (this.isDestroyed) return;
        let timer: ReturnType<typeof setTimeout> | undefined;
        const limit = new Promise<never>((_, fail) => {
          if (timeout) timer = setTimeout(() => fail(AsyncQueue.ERR_TIMEOUT), timeout);
        });
        try {
          resolve(await Promise.race([job(), limit]));
        } catch (error) {
          reject(error);
        } finally {
          clearTimeout(timer);
          this.open.delete(drop);
        }
      };
      this.last = this.last.then(run);
    });
    if (this.isDestroyed) this.destroy();
    return result;
  }

  destroy(): void {
    this.isDestroyed = true;
    this.open.forEach((drop) => drop());
    this.open.clear();
  }
}

export interface AsyncGuardOptions extends AsyncJobOptions {
  /** For a call that need not wait for the others. */
  queue?: AsyncQueue;
}

/**
 * Base of the classes that wrap a plugin of the phone: calls run one at a time, and results pass through the operators.
 * A job must not wait for another `run` of the same guard: that one starts only when the job has ended.
 */
export class AsyncGuard {
  readonly queue = new AsyncQueue();
  private isMockMode = false;

  constructor(private readonly operators: readonly OperatorFunction<any, any>[] = []) {}

  static unwrap<T>(fn: () => PromiseLike<ObservableInput<T>>): Observable<T> {
    return defer(fn).pipe(switchMap((stream) => stream));
  }

  get isMocked(): boolean {
    return this.isMockMode;
  }

  run<T>(job: () => PromiseLike<T> | T, { queue = this.queue, ...options }: AsyncGuardOptions = {}): Promise<T> {
    return firstValueFrom(this.guarded(from(queue.add(job, options))), { defaultValue: undefined as T });
  }

  /** A stream that is made when somebody subscribes; it doesn't wait in the queue. */
  defer<T>(fn: () => ObservableInput<T>): Observable<T> {
    return this.guarded(defer(fn));
  }

  stream<T>(fn: () => ObservableInput<T>, { mockValue }: { mockValue: ObservableInput<T> }): Observable<T> {
    return this.defer(() => (this.isMockMode ? mockValue : fn()));
  }

  setMocked(isMocked: boolean): void {
    this.isMockMode = isMocked;
  }

  private guarded<T>(source: Observable<T>): Observable<T> {
    return this.operators.reduce((stream, operator) => stream.pipe(operator), source);
  }
}
