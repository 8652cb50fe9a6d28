import { firstValueFrom, Observable, timeout } from 'rxjs';

/** The reply to a cloud request. Waiting longer than `ms` aborts it; null waits as long as it takes. */
export function cloudCall<T>(request: Observable<T>, ms: number | null = 5000): Promise<T> {
  return firstValueFrom(ms === null ? request : request.pipe(timeout(ms)));
}
