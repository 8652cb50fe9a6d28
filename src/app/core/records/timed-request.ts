import { firstValueFrom, Observable, timeout } from 'rxjs';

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
