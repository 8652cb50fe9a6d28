/*
 * Puts the cloud's protocol on top of the plain socket streams: message events become parsed
 * frames, a ready flag follows those frames, and one timer watches for silence. The constructor
 * wires its own handlers to the inherited streams once, so they serve each later socket too.
 * Opening, keepalives and parsed frames rearm the timer. When it runs out, the timeout travels
 * through the error stream as a parse failure does, and the error handler closes the socket while
 * `closeOnError` is set.
 */
import { InjectionToken } from '@angular/core';
import { filter, map, Observable, Subject } from 'rxjs';
import { getLoggerForName } from '../../core/util/logging';
import { jsonStringifySafe } from '../../core/util/values';
import { LazySocket } from './lazy-socket';
import { defaultEventTypes, ObservableWebSocket, SocketClient } from './observable-web-socket';
import { RealTimeFrame, RealTimeMessage } from './real-time-message';

const logger = getLoggerForName('HardbSocketConnection');

export const KEEPALIVE_EVENT_NAME = 'onkeepalive';
export const HARDB_WEBSOCKET_ERR_CODE_KEEPALIVE_TIMEOUT = 4001;
export const HARDB_WEBSOCKET_ERR_CODE_PAUSE = 4002;

const heartbeatTimeoutStatus = 'heartbeatTimeout';
const longestCloseReason = 123;

/** Without `timeout` the client gives a local server up after 600 ms. */
const socketOptions = { transports: 'websocket', heartbeat_delay: 25000, timeout: 5000 };

export interface HeartbeatTimeoutEvent {
  status: typeof heartbeatTimeoutStatus;
  /** When the timer was armed, in milliseconds since the epoch. */
  timestamp: number;
  /**
   * The duration the timer was armed with, not a measured one, so `timestamp + elapsed` is when it
   * was due.
   */
  elapsed: number;
}

export type SocketFactory = (url: string, protocols: string[] | undefined, options: object) => SocketClient;
/**
 * Shares its name with the type above, so one import serves as both the injection token and the
 * type.
 */
export const SocketFactory = new InjectionToken<SocketFactory>('SocketFactory', {
  providedIn: 'root',
  factory: () => (url, protocols, options) => new LazySocket(url, protocols, options),
});

type SocketError = { status?: unknown; message?: unknown; type?: unknown } | null | undefined;

/** The one connection to the cloud: reads frames, knows when the cloud is ready, and gives up a silent socket. */
export class HardbSocketConnection extends ObservableWebSocket {
  static override debug = logger.toReadOnly();
  static hcsSocketDebug = HardbSocketConnection.debug;

  /** Longest silence of the cloud in milliseconds. A change counts from the next frame on. */
  static heartbeatTimeoutDuration = 60000;

  closeOnError = true;

  private readonly frames = new Subject<RealTimeFrame>();
  readonly data: Observable<RealTimeFrame> = this.frames.asObservable();
  readonly ready = this.data.pipe(filter((frame) => RealTimeMessage.isReadyStatus(frame)));
  readonly challenge = this.data.pipe(filter((frame) => RealTimeMessage.isChallenge(frame)));
  readonly keepalive = this.stream(KEEPALIVE_EVENT_NAME)!;
  /**
   * The constructor's own error handler subscribes first, so with `closeOnError` set the socket is
   * already released when this reports.
   */
  readonly heartbeatTimeout: Observable<HeartbeatTimeoutEvent> = this.onError().pipe(
    filter(HardbSocketConnection.isHeartbeatError),
    map((error) => error as HeartbeatTimeoutEvent),
  );

  /**
   * True from a ready frame until the next open, challenge, close or release.
   */
  private isReady = false;
  private heartbeatTimer?: ReturnType<typeof setTimeout>;

  constructor(private readonly newSocket: SocketFactory) {
    // Field initializers run after this call, so the keepalive stream already exists when
    // `keepalive` asks for it.
    super([...defaultEventTypes, KEEPALIVE_EVENT_NAME]);
    this.onOpen().subscribe(() => {
      this.isReady = false;
      this.armHeartbeat();
    });
    this.onClose().subscribe(() => this.forgetState());
    this.keepalive.subscribe(() => this.armHeartbeat());
    this.onMessage().subscribe((event) => this.readMessage(event));
    this.onError().subscribe((error) => this.handleError(error as SocketError));
  }

  static isHeartbeatError(error: unknown): boolean {
    return (error as SocketError)?.status === heartbeatTimeoutStatus;
  }

  static logError(error: unknown): void {
    logger.error('HardbSocketConnection::ERROR - ', jsonStringifySafe(error));
  }

  createSocket(url: string, protocols?: string[], options?: object): void {
    // Given options win over the defaults: `{ timeout: 8000 }` still keeps the heartbeat delay of
    // 25000.
    this.setSocket(this.newSocket(url, protocols, { ...socketOptions, ...options }));
  }

  pauseSocket(): void {
    this.closeSocket(HARDB_WEBSOCKET_ERR_CODE_PAUSE, 'pause');
  }

  isAlive(): boolean {
    return this.isConnected() && this.isReady;
  }

  didReceiveReadyEvent(): boolean {
    return this.isReady;
  }

  override permanentlyDestroySocketAndStreams(): void {
    super.permanentlyDestroySocketAndStreams();
    this.frames.complete();
  }

  /**
   * Closing from this side removes the close listener first, so `onClose` stays silent and the
   * state has to be dropped here.
   */
  protected override releaseSocket(code?: number, reason?: string): void {
    this.forgetState();
    super.releaseSocket(code, reason);
  }

  private readMessage(event: { data?: unknown }): void {
    let frame: RealTimeFrame | null;
    try {
      frame = RealTimeMessage.parse(event);
    } catch (error) {
      this.emit('error', error);
      return;
    }
    // The text `null` parses without an error but does not count as a sign of life.
    if (frame === null) return;
    this.armHeartbeat();
    if (RealTimeMessage.isReadyStatus(frame)) this.isReady = true;
    if (RealTimeMessage.isChallenge(frame)) this.isReady = false;
    // Comes after the flag changes, so that a listener to `ready` finds `isAlive()` true on the
    // open socket and can send its subscriptions.
    this.frames.next(frame);
  }

  private handleError(error: SocketError): void {
    HardbSocketConnection.logError(error);
    if (!this.closeOnError || !this.hasSocket()) return;
    logger.warn('configured to close on error, closing current socket...');
    // A timeout gives `heartbeatTimeout`, an exception its message, a plain event its type. The
    // text is cut at 123 / 3 = 41 characters.
    const reason = String(error?.status ?? error?.message ?? error?.type ?? error);
    // The limit counts bytes, and a character may take three of them.
    this.closeSocket(HARDB_WEBSOCKET_ERR_CODE_KEEPALIVE_TIMEOUT, reason.slice(0, longestCloseReason / 3));
  }

  private armHeartbeat(): void {
    clearTimeout(this.heartbeatTimer);
    const elapsed = HardbSocketConnection.heartbeatTimeoutDuration;
    const timeout: HeartbeatTimeoutEvent = { status: heartbeatTimeoutStatus, timestamp: Date.now(), elapsed };
    this.heartbeatTimer = setTimeout(() => this.emit('error', timeout), elapsed);
  }

  private forgetState(): void {
    clearTimeout(this.heartbeatTimer);
    this.isReady = false;
  }
}
