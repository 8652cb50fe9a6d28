import {
  catchError,
  concat,
  defer,
  interval,
  map,
  Observable,
  of,
  switchMap,
  takeWhile,
  throwError,
  timer,
} from 'rxjs';
import { getLoggerForName } from '../../core/util/logging';
import {
  BreakerDiscoveryProgress,
  BreakerDiscoveryState as State,
  DEFAULT_BREAKER_DISCOVERY_TIMEOUT,
} from '../models/breaker-setup';
import type { LoadCenterManagerService } from './load-center-manager.service';

const logger = getLoggerForName('LoadCenterManagerService');

/** The hub gets ten seconds more than it listens, to tell the cloud what it found. */
const max = (DEFAULT_BREAKER_DISCOVERY_TIMEOUT + 10) * 1000;
const at = (state: State, progress = max): BreakerDiscoveryProgress => ({ state, progress, max });

/** Lets a hub listen for new breakers, and ends with all that it then has. */
export function discoverBreakers(
  cloud: Pick<LoadCenterManagerService, 'startBreakerDiscovery' | 'stopBreakerDiscovery'>,
  panelId: string,
): Observable<BreakerDiscoveryProgress> {
  // By the clock: timers slow down or stop while the app is in the background.
  const waiting = defer(() => {
    const start = Date.now();
    return interval(100).pipe(
      map(() => at(State.ACTIVE, Math.min(Date.now() - start, max))),
      takeWhile(({ progress }) => progress < max, true),
    );
  });
  return concat(
    timer(10).pipe(
      switchMap(() => cloud.startBreakerDiscovery(panelId)),
      map(() => at(State.STARTED, 0)),
    ),
    waiting,
    of(at(State.STOPPED), at(State.LOADING_BREAKERS)),
    defer(async () => ({ ...at(State.COMPLETED), discoveredBreakers: await cloud.stopBreakerDiscovery(panelId) })),
  ).pipe(
    catchError((error: unknown) => {
      logger.warn('breaker discovery failed: ', error);
      return concat(
        of(at(State.ERROR)),
        throwError(() => error),
      );
    }),
  );
}
