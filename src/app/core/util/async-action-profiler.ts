import { defer, firstValueFrom, type ObservableInput, timeout } from 'rxjs';
import { getLoggerForName } from './logging';
import { jsonStringifySafe } from './values';

const logger = getLoggerForName('AsyncActionProfiler');

export interface ActionProfile<T> {
  /** ms since the epoch */
  startTime: number;
  /** ms */
  elapsed: number;
  result?: T;
  error?: unknown;
  hasError: boolean;
}

/** Measures an action. Its failure becomes part of the record. */
export async function profileAsyncAction<T>(action: () => T | Promise<T>): Promise<ActionProfile<T>> {
  const startTime = Date.now();
  const outcome = await Promise.resolve()
    .then(action)
    .then(
      (result) => ({ result, error: undefined, hasError: false }),
      (error: unknown) => ({ result: undefined, error, hasError: true }),
    );
  const elapsed = Date.now() - startTime;
  logger.debug(`response time: ${elapsed} ms`);
  if (outcome.hasError) {
    logger.warn(`caught error during action profile: ${outcome.error} :: ${jsonStringifySafe(outcome.error)}`);
  }
  return { startTime, elapsed, ...outcome };
}

/** The first value of the action's stream or promise. Fails when none comes in time; 10 s unless told otherwise. */
export async function runProfiledWithTimeout<T>(action: () => ObservableInput<T>, timeoutMs?: number): Promise<T> {
  const first = Number.isInteger(timeoutMs) ? (timeoutMs as number) : 10000;
  return unwrapProfileResult(await profileAsyncAction(() => firstValueFrom(defer(action).pipe(timeout({ first })))));
}

export function unwrapProfileResult<T>(profile: ActionProfile<T>): T {
  if (profile.hasError) throw profile.error;
  return profile.result as T;
}
