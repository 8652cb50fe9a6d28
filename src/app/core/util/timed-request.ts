import { catchError, firstValueFrom, from, interval, mergeMap, Observable, startWith, take, timeout } from 'rxjs';
import { regardless } from './async';
import { isRefusal } from './errors';

/** Whether the record shows that an order was carried out which the cloud doesn't keep as it was given. */
export type OrderCheck<T> = (record: T) => boolean;

/** A request that keeps to its caller's time limit by itself, as it has something to do when no answer comes. */
export class TimedRequest<T> extends Observable<T> {
  constructor(readonly within: (ms: number | null, isCarriedOut?: OrderCheck<T>) => Observable<T>) {
    super((subscriber) => within(null).subscribe(subscriber));
  }
}

/** The reply to a request. Waiting longer than `ms` aborts it; null waits as long as it takes. */
export function replyTo<T>(request: Observable<T>, ms: number | null = 5000, isCarriedOut?: OrderCheck<T>): Promise<T> {
  if (request instanceof TimedRequest) return firstValueFrom((request as TimedRequest<T>).within(ms, isCarriedOut));
  return firstValueFrom(ms === null ? request : request.pipe(timeout(ms)));
}

/**
 * Asks what became of a request without an answer. What took the answer is mostly a short gap in the line, so up to four
 * questions leave, a second apart, and the first answer counts.
 */
export function lookUp<T>(ask: () => Promise<T>): Promise<T> {
  const goOnUnlessRefused = (error: unknown) => {
    if (isRefusal(error)) throw error;
    return [];
  };
  const answer = () => from(ask()).pipe(catchError(goOnUnlessRefused));
  return firstValueFrom(interval(1000).pipe(startWith(0), take(4), mergeMap(answer)));
}

/** The reply, or what `find` brings: without an answer the request may have been carried out all the same. */
export async function replyOrFound<T>(reply: Promise<T>, find: () => Promise<T | undefined>): Promise<T> {
  try {
    return await reply;
  } catch (error) {
    const found = isRefusal(error) ? undefined : await regardless(lookUp(find));
    if (!found) throw error;
    return found;
  }
}
