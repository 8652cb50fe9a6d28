/*
 * Drives one timed breaker search on a hub and turns it into a stream of progress steps. An async
 * function starts the search, pings until the time is up, stops the hub and stores what it found,
 * while a Subject carries each step to the listener. The abort signal is checked at every report
 * and before each ping.
 */
import { Observable, Subject } from 'rxjs';
import type { ResidentialBreaker } from '../../cloud/models/residential-breaker';
import { sleep } from '../../core/util/async';
import { innerErrorOf, rejectWith } from '../../core/util/errors';
import { getLoggerForName } from '../../core/util/logging';
import { retryLoop } from '../../core/util/retry';
import { BreakerDiscoveryProgress, BreakerDiscoveryState } from '../../load-center/models/breaker-setup';

const logger = getLoggerForName('HubBreakerDiscovery');

/**
 * A Subject doesn't replay, so this pause lets the caller subscribe before STARTED is sent.
 */
const START_DELAY_MS = 50;
const PING_INTERVAL_MS = 5000;
const STOP_ATTEMPTS = { max: 2, delay: 1000 };

export enum LoadCenterBreakerDiscoveryErrorCode {
  API_PING_FAILURE = 'API_PING_FAILURE',
  BSM_DISCOVERY_IN_PROGRESS = 'BSM_DISCOVERY_IN_PROGRESS',
}

export interface DiscoveringHub {
  start(seconds: number): Promise<unknown>;
  ping(): Promise<unknown>;
  stop(): Promise<ResidentialBreaker[]>;
  /** Gives the records as they are kept. */
  store(breakers: ResidentialBreaker[]): ResidentialBreaker[];
}

/**
 * Lets the hub search for so many seconds and watches that it stays alive. It runs whether or not anybody listens. Once
 * `ended` is aborted the stream fails with the reason, and nothing more is sent or stored.
 */
export function runHubBreakerDiscovery(
  hub: DiscoveringHub,
  seconds: number,
  ended: AbortSignal,
): Observable<BreakerDiscoveryProgress> {
  const stream = new Subject<BreakerDiscoveryProgress>();
  const max = seconds * 1000 + PING_INTERVAL_MS;
  const report = (state: BreakerDiscoveryState, progress: number, discoveredBreakers?: ResidentialBreaker[]) => {
    ended.throwIfAborted();
    stream.next({ state, progress, max, ...(discoveredBreakers && { discoveredBreakers }) });
  };

  async function discover(): Promise<void> {
    await sleep(START_DELAY_MS);
    report(BreakerDiscoveryState.STARTED, 0);
    await hub.start(seconds).catch((error: unknown) => {
      if (!isInProgressError(error)) throw error;
      logger.info('caught in-progress error... treating it like a success response');
    });
    report(BreakerDiscoveryState.ACTIVE, 0);

    const startTime = Date.now();
    // For 10 seconds this allows 3 cycles. Slow pings end it sooner: at 3 s each, elapsed is 8000
    // and then 15000 after two. The cycle count still ends the loop if the clock is set back and
    // elapsed stays at 0.
    for (let cycle = 0, elapsed = 0; cycle < Math.ceil(max / PING_INTERVAL_MS) && elapsed < max; cycle++) {
      await sleep(PING_INTERVAL_MS);
      ended.throwIfAborted();
      await rejectWith(hub.ping(), LoadCenterBreakerDiscoveryErrorCode.API_PING_FAILURE);
      elapsed = Math.min(Math.max(Date.now() - startTime, 0), max);
      report(BreakerDiscoveryState.ACTIVE, elapsed);
    }

    report(BreakerDiscoveryState.STOPPED, max);
    const found = await retryLoop(stop, STOP_ATTEMPTS, ended);
    report(BreakerDiscoveryState.LOADING_BREAKERS, max);
    // The argument hub.store(found) runs before the abort check inside this report, so the check
    // in the LOADING_BREAKERS report above is the one that keeps an aborted run from storing.
    report(BreakerDiscoveryState.COMPLETED, max, hub.store(found));
    stream.complete();
  }

  async function stop(): Promise<ResidentialBreaker[]> {
    try {
      return await hub.stop();
    } catch (error) {
      if (isInProgressError(error)) await sleep(500);
      throw error;
    }
  }

  ended.addEventListener('abort', () => stream.error(ended.reason));
  discover().catch((error: unknown) => {
    // The abort listener has already failed the stream with the reason, and a report here would
    // throw again.
    if (ended.aborted) return;
    logger.warn('discoverBreakers() ERROR: ', error);
    report(BreakerDiscoveryState.ERROR, 0);
    stream.error(error);
  });
  return stream.asObservable();
}

function isInProgressError(failure: unknown): boolean {
  return innerErrorOf(failure).code === LoadCenterBreakerDiscoveryErrorCode.BSM_DISCOVERY_IN_PROGRESS;
}
