import { signal } from '@angular/core';
import { defer, firstValueFrom, Observable, retry, Subscription, takeUntil } from 'rxjs';

export interface RetryOptions {
  /** Calls in all, at least one. */
  max: number;
  /** Milliseconds between a failure and the next call. */
  delay: number;
}

/** Calls the action until it succeeds. Gives the first success, or fails with the last failure; unsubscribing stops it. */
export function retryLoopObservable<T>(action: () => PromiseLike<T> | T, { max, delay }: RetryOptions): Observable<T> {
  return defer(async () => action()).pipe(retry({ count: Math.max(max, 1) - 1, delay }));
}

/** The same loop as a promise. Once `stop` is aborted no further call is made, and it fails with the reason at once. */
export function retryLoop<T>(action: () => PromiseLike<T> | T, options: RetryOptions, stop?: AbortSignal): Promise<T> {
  const stopped = new Observable<never>((subscriber) => {
    const fail = () => subscriber.error(stop?.reason);
    if (stop?.aborted) fail();
    stop?.addEventListener('abort', fail);
    return () => stop?.removeEventListener('abort', fail);
  });
  return firstValueFrom(retryLoopObservable(action, options).pipe(takeUntil(stopped)));
}

/** Lets every call of an asynchronous method run in a retry loop. */
export function RetryLoop(options: RetryOptions) {
  return <A extends unknown[], R>(
    _target: object,
    _name: string | symbol,
    descriptor: TypedPropertyDescriptor<(...args: A) => Promise<R>>,
  ): void => {
    const method = descriptor.value!;
    descriptor.value = function (this: unknown, ...args: A): Promise<R> {
      return retryLoop(() => method.apply(this, args), options);
    };
  };
}

export enum RetryLoopState {
  IDLE = 'IDLE',
  ACTIVE = 'ACTIVE',
  SUCCESS = 'SUCCESS',
  ERROR = 'ERROR',
}

/** A retry loop that pages can watch and stop. */
export class RetryLoopStateMachine<T = unknown> {
  static readonly ERR_CANCELLED = 'RetryLoopStateMachine_ERR_CANCELLED';

  private readonly currentState = signal(RetryLoopState.IDLE);
  private readonly currentError = signal<unknown>(undefined);
  private readonly cancelled = signal(false);
  private loop?: { subscription: Subscription; result: Promise<T>; fail: (error: unknown) => void };

  constructor(
    private readonly action: () => PromiseLike<T> | T,
    private readonly options: RetryOptions,
  ) {}

  get state(): RetryLoopState {
    return this.currentState();
  }

  /** The last failure of a run in which every call failed. */
  get processError(): unknown {
    return this.currentError();
  }

  isActive(): boolean {
    return this.state === RetryLoopState.ACTIVE;
  }

  isCancelled(): boolean {
    return this.cancelled();
  }

  /** Starts the loop; while it runs, a second call joins it. */
  run(): Promise<T> {
    if (this.loop) return this.loop.result;
    this.reset();
    this.currentState.set(RetryLoopState.ACTIVE);
    const subscription = new Subscription();
    let fail!: (error: unknown) => void;
    const result = new Promise<T>((resolve, reject) => {
      fail = reject;
      subscription.add(
        retryLoopObservable(this.action, this.options).subscribe({
          next: (value) => {
            this.finish(RetryLoopState.SUCCESS);
            resolve(value);
          },
          error: (error) => {
            this.finish(RetryLoopState.ERROR, error);
            reject(error);
          },
        }),
      );
    });
    this.loop = { subscription, result, fail };
    return result;
  }

  /** Stops a running loop at once, its delay included. What a call under way still brings is ignored. */
  async cancel(): Promise<void> {
    const loop = this.loop;
    if (!loop) return;
    loop.subscription.unsubscribe();
    this.finish(RetryLoopState.IDLE);
    this.cancelled.set(true);
    loop.fail(RetryLoopStateMachine.ERR_CANCELLED);
  }

  /** Back to the beginning. A loop that still runs is stopped. */
  reset(): void {
    void this.cancel();
    this.finish(RetryLoopState.IDLE);
    this.cancelled.set(false);
  }

  private finish(state: RetryLoopState, error?: unknown): void {
    this.loop = undefined;
    this.currentState.set(state);
    this.currentError.set(error);
  }
}
