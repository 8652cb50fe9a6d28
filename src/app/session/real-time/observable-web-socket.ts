/*
 * Keeps one subject per event type and forwards the events of the current socket into it.
 * Consumers subscribe once; `setSocket` attaches the same listeners to each new socket, and
 * `releaseSocket` takes them off the old one before closing it. Subclasses can push their own
 * events into these streams through `emit`. After the permanent destruction the streams have
 * completed, so the object cannot deliver events again.
 */
import { Observable, Subject } from 'rxjs';
import { getLoggerForName } from '../../core/util/logging';

const logger = getLoggerForName('ObservableWebSocket');

export const defaultEventTypes = ['open', 'close', 'message', 'error'];

const DESTROYED_CODE = 4999;
const OPEN_STATE = 1;

/** What is asked of a socket client. */
export interface SocketClient {
  readonly readyState: number;
  send(text: string): void;
  close(code?: number, reason?: string): void;
  addEventListener(type: string, listener: (event: unknown) => void): void;
  removeEventListener(type: string, listener: (event: unknown) => void): void;
}

/** Streams of socket events that outlive the single socket: listeners stay while sockets come and go. */
export class ObservableWebSocket {
  static debug = logger.toReadOnly();

  private readonly events: Map<string, Subject<unknown>>;
  /**
   * Created once and kept, because a listener can only be removed by passing the same function
   * that was added.
   */
  private readonly listeners: Map<string, (event: unknown) => void>;
  private socket?: SocketClient;

  constructor(eventTypes: string[] = defaultEventTypes) {
    this.events = new Map(eventTypes.map((type) => [type, new Subject()]));
    this.listeners = new Map(eventTypes.map((type) => [type, (event) => this.emit(type, event)]));
  }

  onOpen(): Observable<unknown> {
    return this.stream('open')!;
  }

  onClose(): Observable<unknown> {
    return this.stream('close')!;
  }

  onError(): Observable<unknown> {
    return this.stream('error')!;
  }

  onMessage(): Observable<{ data?: unknown }> {
    return this.stream('message') as Observable<{ data?: unknown }>;
  }

  /**
   * Gives undefined for a type that was not named in the constructor; `emit` drops such events.
   */
  stream(type: string): Observable<unknown> | undefined {
    return this.events.get(type)?.asObservable();
  }

  supportsEventType(type: string): boolean {
    return this.events.has(type);
  }

  emit(type: string, event: unknown): void {
    this.events.get(type)?.next(event);
  }

  hasSocket(): boolean {
    return !!this.socket;
  }

  /**
   * Without a socket no state matches, so `isConnected()` is then false too.
   */
  hasSocketState(state: number): boolean {
    return this.socket?.readyState === state;
  }

  isConnected(): boolean {
    return this.hasSocketState(OPEN_STATE);
  }

  send(frame: unknown): void {
    if (!this.socket) {
      logger.warn('WARNING: send() called but no socket exists!');
      return;
    }
    // A frame object with a token is masked in the log only; the socket gets the full text.
    const isToken = typeof frame === 'object' && frame !== null && 'token' in frame;
    const text = typeof frame === 'string' ? frame : JSON.stringify(frame);
    logger.debug('send(): ', isToken ? '{"token":"***"}' : text);
    this.socket.send(text);
  }

  /** The close event of a socket that the app closes itself does not reach the streams. */
  closeSocket(code?: number, reason?: string): void {
    if (!this.socket) {
      logger.warn('WARNING: closeSocket() called when no socket exists!');
      return;
    }
    this.releaseSocket(code, reason);
  }

  setSocket(socket: SocketClient | null | undefined): void {
    // The old socket goes first, even when the new one is missing: then none is left.
    if (this.socket) this.releaseSocket();
    if (!socket) {
      logger.error('setSocket() ERROR: given socket is not valid!');
      return;
    }
    this.socket = socket;
    this.listeners.forEach((listener, type) => socket.addEventListener(type, listener));
  }

  permanentlyDestroySocketAndStreams(): void {
    this.closeSocket(DESTROYED_CODE, 'destroyed');
    this.events.forEach((subject) => subject.complete());
  }

  protected releaseSocket(code?: number, reason?: string): void {
    const socket = this.socket!;
    // The field is cleared and the listeners are taken off before `close`, so the close event of
    // this socket cannot reach the streams.
    this.socket = undefined;
    this.listeners.forEach((listener, type) => socket.removeEventListener(type, listener));
    socket.close(code, reason);
  }
}
