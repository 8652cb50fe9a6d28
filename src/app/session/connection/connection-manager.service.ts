import { HttpClient } from '@angular/common/http';
import { inject, Injectable } from '@angular/core';
import { ConnectionStatus, Network } from '@capacitor/network';
import {
  defer,
  delay,
  filter,
  firstValueFrom,
  fromEvent,
  map,
  merge,
  Observable,
  race,
  repeat,
  share,
  startWith,
  timeout,
  timer,
} from 'rxjs';
import { CloudApiSettings } from '../../cloud/cloud-api-settings';
import { CloudApiErrorHandler } from '../../cloud/errors';
import { ConnectionReturn } from '../../core/connection-return';
import { AppPlatform } from '../../core/platform/app-platform';
import { regardless } from '../../core/util/async';
import { getLoggerForName } from '../../core/util/logging';
import { RxSubscriptionContext } from '../../core/util/subscriptions';
import { isPopulatedString } from '../../core/util/values';
import { AccountManagerService } from '../account/account-manager.service';
import { AppSessionService } from '../app-session.service';
import { HardbRealTime } from '../real-time/hardb-real-time';
import { ConnectionStateContext, observationTime } from './connection-state-context';

const logger = getLoggerForName('ConnectionManagerService');

const POLL_PERIOD_MS = 2000;
const PROBE_PAUSE_WHILE_CONNECTED_MS = 8000;
const PROBE_TIMEOUT_MS = 5000;
/** A page needs a moment to say what has failed, and only what says so tries again on a return. */
const FAILURE_SHOWS_MS = 500;

export interface ConnectionState {
  internet: boolean;
  /** The maker's cloud services. */
  hcs: boolean;
}

interface ProbeResult {
  connected: boolean;
  timestamp: number;
}

/** Emits `start`, then each result `period` ms after its check ended; the next check begins at that moment. */
function continuousPoll<T>(period: number, start: T, check: () => Promise<T>): Observable<T> {
  return defer(check).pipe(delay(period), repeat(), startWith(start));
}

/** Android calls a Wi-Fi that it has not validated not connected, and has no name for a cable. */
function hasInternet({ connected, connectionType }: ConnectionStatus): boolean {
  return connected || (AppPlatform.isNativeShell && (connectionType === 'wifi' || connectionType === 'cellular'));
}

const networkChanges = new Observable<boolean>((observer) => {
  const listening = Network.addListener('networkStatusChange', (status) => observer.next(hasInternet(status)));
  return () => void listening.then((listener) => listener.remove());
});

/** Tells whether the internet and the cloud can be reached: raw as last observed, and smoothed against short gaps. */
@Injectable({ providedIn: 'root' })
export class ConnectionManagerService {
  private readonly http = inject(HttpClient);
  private readonly account = inject(AccountManagerService);
  private readonly session = inject(AppSessionService);
  private readonly realTime = inject(HardbRealTime);
  private readonly returns = inject(ConnectionReturn);
  private readonly silences = inject(CloudApiErrorHandler).onSilence;

  readonly internetContext = new ConnectionStateContext();
  readonly hcsContext = new ConnectionStateContext();

  /** Every change of a raw state. */
  readonly onCoarseConnectionChange = this.publish(
    'onCoarseConnectionChange',
    (context) => context.coarseChangesDistinct,
    () => this.coarseConnection,
  );
  /** Every change of a smoothed state. */
  readonly onConnectionChange = this.publish(
    'onConnectionChange',
    (context) => context.changes,
    () => this.connection,
  );

  private readonly hooks = new RxSubscriptionContext();
  private isInitializeEnabled = true;
  private isEnabled = false;
  /** Since the last return. */
  private didRequestFail = false;
  private returnedAt = 0;

  get internetConnected(): boolean {
    return this.internetContext.connected;
  }

  get hcsConnected(): boolean {
    return this.hcsContext.connected;
  }

  get isInternetConnectedRaw(): boolean {
    return this.internetContext.connectedRaw;
  }

  get isHcsConnectedRaw(): boolean {
    return this.hcsContext.connectedRaw;
  }

  get isConnected(): boolean {
    return this.internetConnected && this.hcsConnected;
  }

  get isConnectedRaw(): boolean {
    return this.isInternetConnectedRaw && this.isHcsConnectedRaw;
  }

  get connection(): ConnectionState {
    return { internet: this.internetConnected, hcs: this.hcsConnected };
  }

  get coarseConnection(): ConnectionState {
    return { internet: this.isInternetConnectedRaw, hcs: this.isHcsConnectedRaw };
  }

  get isDisabled(): boolean {
    return !this.isInitializeEnabled;
  }

  returnDisconnectionValueBasedOnType<T>(cloudDown: T, internetDown: T): T | null {
    if (this.isConnected) return null;
    return this.internetConnected ? cloudDown : internetDown;
  }

  /** Starts watching. Never rejects: a failure is logged and leaves nothing watched. */
  async initialize(): Promise<void> {
    if (this.isDisabled) {
      logger.warn('initialize is disabled, skipping call');
      return;
    }
    try {
      this.registerSubscriptionHooks();
      this.isEnabled = true;
    } catch (error) {
      this.hooks.clear();
      logger.error('FATAL - Initialize: ', error);
    }
  }

  async enable(force = false): Promise<void> {
    logger.warn('enable()');
    if (this.isEnabled && !force) {
      logger.warn('already enabled, skipping (use force flag to bypass this)');
      return;
    }
    this.isEnabled = true;
    this.realTime.setResumeEnabled(true);
    this.setInitializeEnabled(true);
    await this.initialize();
    // Nobody waits for the socket: while signed out it never gets ready.
    void regardless(this.realTime.resume());
  }

  async disable(force = false): Promise<void> {
    logger.warn('disable()');
    if (!this.isEnabled && !force) {
      logger.warn('already disabled, skipping (use force flag to bypass this)');
      return;
    }
    this.isEnabled = false;
    this.realTime.setResumeEnabled(false);
    this.setInitializeEnabled(false);
    await this.reset();
    this.realTime.pause();
  }

  async reset(): Promise<void> {
    this.hooks.clear();
  }

  setInitializeEnabled(flag: boolean): void {
    this.isInitializeEnabled = !!flag;
  }

  async forceCheckInternetConnection(): Promise<boolean> {
    return hasInternet(await Network.getStatus());
  }

  /** Asks the cloud for its version. A reachable cloud is asked more rarely. Never rejects. */
  async forceCheckHcsConnection(): Promise<ProbeResult> {
    if (!AppPlatform.isPaused && this.isConnectedRaw) await this.pauseBetweenProbes();
    if (AppPlatform.isPaused || this.isDisabled) {
      return { connected: this.isHcsConnectedRaw, timestamp: this.hcsContext.timestampForCurrentState };
    }
    const timestamp = observationTime();
    try {
      const url = `${CloudApiSettings.getPath()}/apiversion`;
      const version = await firstValueFrom(
        this.http.get(url, { responseType: 'text' }).pipe(timeout(PROBE_TIMEOUT_MS)),
      );
      // A public Wi-Fi answers everything with a page of its own.
      return { connected: isPopulatedString(version) && !version.trim().startsWith('<'), timestamp };
    } catch (error) {
      logger.warn('forceCheckHcsConnection() caught error: ', error);
      return { connected: false, timestamp };
    }
  }

  /** A cut too short for the probes to notice closes the live socket all the same, and nothing else reopens it. */
  private async checkHcsAndLiveSocket(): Promise<ProbeResult> {
    const result = await this.forceCheckHcsConnection();
    if (!AppPlatform.isPaused && !this.isDisabled) this.tellOfReturn(result.connected);
    const isSocketLost = this.account.isLoggedIn && !this.realTime.connection.isAlive();
    if (result.connected && isSocketLost && !AppPlatform.isPaused && !this.isDisabled)
      void this.account.attemptRealTimeKickStart();
    return result;
  }

  /** A request that gets no answer ends the pause, but one that never gets any doesn't keep the cloud busy. */
  private async pauseBetweenProbes(): Promise<void> {
    const mayEndEarly = () =>
      this.didRequestFail && observationTime() - this.returnedAt > PROBE_PAUSE_WHILE_CONNECTED_MS;
    const failures = this.silences.pipe(startWith(undefined), filter(mayEndEarly), delay(FAILURE_SHOWS_MS));
    await firstValueFrom(race(timer(PROBE_PAUSE_WHILE_CONNECTED_MS), failures));
  }

  private tellOfReturn(isReachable: boolean): void {
    if (isReachable && this.didRequestFail) {
      this.returnedAt = observationTime();
      this.returns.next();
    }
    this.didRequestFail = !isReachable;
  }

  queueInternetStateUpdate(source: string, connected: boolean, timestamp?: number): void {
    this.internetContext.queueChange(source, connected, timestamp);
  }

  queueHcsStateUpdate(source: string, connected: boolean, timestamp?: number): void {
    this.hcsContext.queueChange(source, connected, timestamp);
  }

  initializeConnectedStates(): void {
    this.queueInternetStateUpdate('initializeConnectedStates()', !!navigator.onLine);
    this.queueHcsStateUpdate('initializeConnectedStates()', !!navigator.onLine);
  }

  /** Runs in one go, so that nobody can switch the monitor off halfway. */
  private registerSubscriptionHooks(): void {
    this.hooks.setMany(
      this.silences.subscribe(() => (this.didRequestFail = true)),
      this.onCoarseConnectionChange.subscribe((state) => logger.debug('onCoarseConnectionChange: ', state)),
      this.onConnectionChange.subscribe((state) => logger.debug('onConnectionChange: ', state)),
      fromEvent(window, 'online').subscribe(() => this.queueInternetStateUpdate('onlineEvent', true)),
      fromEvent(window, 'offline').subscribe(() => this.queueInternetStateUpdate('offlineEvent', false)),
      // Told with the time of the look: an event that came since then is newer.
      continuousPoll(POLL_PERIOD_MS, { connected: this.internetConnected, timestamp: observationTime() }, async () => ({
        timestamp: observationTime(),
        connected: await regardless(this.forceCheckInternetConnection(), false),
      })).subscribe(({ connected, timestamp }) =>
        this.queueInternetStateUpdate('internetContinuousPoll', connected, timestamp),
      ),
      continuousPoll(POLL_PERIOD_MS, { connected: this.hcsConnected, timestamp: observationTime() }, () =>
        this.checkHcsAndLiveSocket(),
      ).subscribe(({ connected, timestamp }) => this.queueHcsStateUpdate('hcsContinuousPoll', connected, timestamp)),
      this.session.onAppBootstrap.subscribe(() => this.initializeConnectedStates()),
    );
    if (AppPlatform.isNativeShell) {
      this.hooks.push(
        networkChanges.subscribe((connected) =>
          this.queueInternetStateUpdate(connected ? 'network.onConnect' : 'network.onDisconnect', connected),
        ),
      );
    }
  }

  private publish(
    name: string,
    changesOf: (context: ConnectionStateContext) => Observable<unknown>,
    currentState: () => ConnectionState,
  ): Observable<ConnectionState> {
    return merge(changesOf(this.internetContext), changesOf(this.hcsContext)).pipe(
      map(currentState),
      filter((state) => this.checkEventFilterState(name, state)),
      share(),
    );
  }

  /** Without internet there is no cloud either; the cloud's own probe only hasn't noticed yet. */
  private checkEventFilterState(name: string, state: ConnectionState): boolean {
    if (!state.internet && state.hcs) {
      logger.warn(`<${name}> suppressing invalid event (impossible state) -> `, state);
      this.queueHcsStateUpdate(`<${name}> checkEventFilterState()`, false);
      return false;
    }
    if (this.isDisabled) {
      logger.warn(`<${name}> suppressing event (disabled) -> `, state);
      return false;
    }
    return true;
  }
}
