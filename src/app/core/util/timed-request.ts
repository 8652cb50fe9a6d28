import { firstValueFrom, Observable, timeout } from 'rxjs';
import { regardless, sleep } from './async';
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

/** What took an answer is mostly a short gap in the line, so whoever looks what became of it asks up to four times. */
export async function lookUp<T>(ask: () => Promise<T>, tries = 4): Promise<T> {
  try {
    return await ask();
  } catch (error) {
    if (isRefusal(error) || tries === 1) throw error;
    await sleep(1000);
    return lookUp(ask, tries - 1);
  }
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
