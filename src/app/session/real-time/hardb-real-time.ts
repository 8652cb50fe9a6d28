/*
 * Holds one socket to the cloud and passes its notifications to a subscription manager for each
 * model. When a socket opens, the token is sent; when the cloud reports ready, the managers
 * subscribe anew; later notifications go to the manager of their model name. The socket address
 * must be set before the first `open()`. Locking blocks `resume()` alone: `open()` and `recover()`
 * don't look at it.
 */
import { inject, Injectable } from '@angular/core';
import { firstValueFrom, Subject, timeout } from 'rxjs';
import { ChangeQueue } from '../../cloud/change-queue';
import { CloudAuth } from '../../cloud/cloud-auth';
import { CloudModelRegistry } from '../../cloud/cloud-model-registry';
import { codedError } from '../../core/util/errors';
import { getLoggerForName } from '../../core/util/logging';
import { jsonStringifySafe } from '../../core/util/values';
import { HardbSocketConnection, SocketFactory } from './hardb-socket-connection';
import { ModelSubscriptionManager } from './model-subscription-manager';
import { RealTimeError, RealTimeFrame, RealTimeMessage, RealTimeNotification } from './real-time-message';

const logger = getLoggerForName('HardbRealTime');

const readyEventTimeout = 30000;

/**
 * 'alive' means that no new socket was needed; otherwise it is the frame that reported ready.
 */
export type OpenResult = 'alive' | RealTimeFrame;

/** Live changes of cloud records. Nothing reopens a lost socket by itself: `resume` and `open` do. */
@Injectable({ providedIn: 'root' })
export class HardbRealTime {
  static debug = logger.toReadOnly();

  private static socketUrl = '';

  readonly connection = new HardbSocketConnection(inject(SocketFactory));

  private readonly cloudAuth = inject(CloudAuth);
  private readonly timeline = inject(ChangeQueue).timeline;
  private readonly modelRegistry = inject(CloudModelRegistry);
  private readonly managers = new Map<string, ModelSubscriptionManager>();
  private readonly recoveries = new Subject<OpenResult>();
  readonly onRecover = this.recoveries.asObservable();
  private readonly pauses = new Subject<void>();
  /** A connection that was ready has been closed for a while. */
  readonly onPause = this.pauses.asObservable();
  private isResumeEnabled = true;
  /** Whose token the socket was opened with. */
  private personId: number | null = null;

  constructor() {
    this.connection.onOpen().subscribe(() => this.authenticateSocketConnection());
    this.connection.data.subscribe((frame) => this.consumeSocketUpdate(frame));
    // A new socket starts without subscriptions, so they are repeated at each ready status, not
    // just the first.
    this.connection.ready.subscribe(() => this.managers.forEach((manager) => manager.resubscribe()));
  }

  /** Counts from the next socket on. */
  static setSocketURL(url: string): void {
    HardbRealTime.socketUrl = url;
  }

  async open(): Promise<OpenResult> {
    // A socket that is still connecting isn't alive, so a second call replaces it instead of
    // waiting for it.
    return this.connection.isAlive() ? 'alive' : this.rebuildSocket();
  }

  async rebuildSocket(): Promise<RealTimeFrame> {
    // The socket client would take an empty address for the page's own.
    if (!HardbRealTime.socketUrl) throw new Error('The address of the real-time socket is not set.');
    this.connection.createSocket(HardbRealTime.socketUrl);
    return this.ready();
  }

  ready(ms = readyEventTimeout): Promise<RealTimeFrame> {
    // After `ms` without a ready status this rejects with a TimeoutError but leaves the socket as
    // it is; the next `open()` replaces it.
    return firstValueFrom(this.connection.ready.pipe(timeout({ first: ms })));
  }

  async recover(): Promise<OpenResult> {
    // When opening fails, the error leaves here and `onRecover` stays silent. It does fire for
    // 'alive', so listeners can't take it as proof of a new socket.
    const result = await this.open();
    this.recoveries.next(result);
    return result;
  }

  async resume(): Promise<OpenResult | 'resume_disabled'> {
    return this.isResumeEnabled ? this.recover() : 'resume_disabled';
  }

  /** A socket that is still connecting goes on. */
  pause(): void {
    // Must be asked before the socket is closed, as the connection is no longer alive afterwards.
    // An open socket that isn't ready yet is closed without this event.
    if (this.connection.isAlive()) this.pauses.next();
    if (this.connection.isConnected()) this.connection.pauseSocket();
  }

  setResumeEnabled(flag: boolean): void {
    // Whatever isn't exactly true locks.
    this.isResumeEnabled = flag === true;
  }

  resumeAndUnlock(): Promise<OpenResult | 'resume_disabled'> {
    this.setResumeEnabled(true);
    return this.resume();
  }

  /** Closes a connecting socket too: it would open with the token of a person who is signing out. */
  pauseAndLock(): void {
    this.setResumeEnabled(false);
    if (this.connection.hasSocket()) this.connection.pauseSocket();
  }

  closeSocketAndDestroyAllManagers(): void {
    this.pause();
    this.destroyAllModelManagers();
  }

  authenticateSocketConnection(): void {
    const token = this.cloudAuth.getToken();
    // Kept to compare with the person signed in when a notification arrives.
    this.personId = token.userId;
    this.connection.send({ token });
  }

  consumeSocketUpdate(frame: RealTimeFrame): void {
    if (!RealTimeMessage.isNotification(frame)) {
      logger.warn('received non-notification message: ', jsonStringifySafe(frame));
      return;
    }
    // A link signs the next person in without a sign-out, and the socket is renewed only after that.
    if (this.cloudAuth.getToken().userId === this.personId) this.consumeNotification(frame.notification);
  }

  consumeNotification(notification: RealTimeNotification): void {
    // Managers exist only for models that were asked for, so a notification for another one is
    // dropped, even if the registry knows the name.
    const manager = this.managers.get(notification.modelName);
    if (!manager) {
      logger.warn('unknown model found in notification: ', notification.modelName);
      return;
    }
    this.timeline.hear(() => manager.notify(notification));
  }

  isValidModel(name: string): boolean {
    return !!this.modelRegistry.get(name);
  }

  hasModel(name: string): boolean {
    return this.managers.has(name);
  }

  forModel(model: { getModelName(): string }): ModelSubscriptionManager {
    if (typeof model?.getModelName !== 'function') {
      logger.fatal('Invalid SDKModelClass type -> ', model);
      throw codedError(RealTimeError.INVALID_INSTANCE);
    }
    return this.forModelName(model.getModelName());
  }

  /**
   * Gives the same manager for the same name, so that its callers share one count of subscribers.
   * The name is checked only when the manager is first made.
   */
  forModelName(name: string): ModelSubscriptionManager {
    let manager = this.managers.get(name);
    if (!manager) {
      if (!this.isValidModel(name)) throw codedError(RealTimeError.UNKNOWN_TYPE);
      manager = new ModelSubscriptionManager(name, this);
      this.managers.set(name, manager);
    }
    return manager;
  }

  destroyAllModelManagers(): void {
    this.managers.forEach((manager) => manager.destroy());
    // Later calls of `forModelName` make new managers. One that a caller still holds gets no more
    // notifications.
    this.managers.clear();
  }
}

/** The same service under its second name. */
export const NgHardbRealTime = HardbRealTime;
export type NgHardbRealTime = HardbRealTime;
