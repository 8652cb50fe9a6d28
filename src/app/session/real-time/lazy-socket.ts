/*
 * Stands between the connection and the SockJS client, which is loaded by a dynamic import that
 * starts in the constructor. Listeners added meanwhile are remembered and attached once the client
 * exists; a failed load reaches the error listeners instead.
 */
import type { SocketClient } from './observable-web-socket';

type Listener = (event: unknown) => void;

/** A socket whose client is fetched when the first one is wanted: nobody needs it to sign in. */
export class LazySocket implements SocketClient {
  private readonly listeners = new Set<{ type: string; listener: Listener }>();
  private socket?: SocketClient;
  private isClosed = false;

  constructor(url: string, protocols: string[] | undefined, options: object) {
    import('sockjs-client').then(
      ({ default: SockJS }) => {
        // Closed while the client was loading: no connection is opened at all.
        if (this.isClosed) return;
        const socket: SocketClient = new SockJS(url, protocols, options);
        this.socket = socket;
        this.listeners.forEach(({ type, listener }) => socket.addEventListener(type, listener));
      },
      (error) => this.listeners.forEach(({ type, listener }) => type === 'error' && listener(error)),
    );
  }

  get readyState(): number {
    // Zero means connecting, so callers see a socket that is not open until the client exists.
    return this.socket?.readyState ?? 0;
  }

  send(text: string): void {
    this.socket?.send(text);
  }

  close(code?: number, reason?: string): void {
    this.isClosed = true;
    this.socket?.close(code, reason);
  }

  addEventListener(type: string, listener: Listener): void {
    this.listeners.add({ type, listener });
    this.socket?.addEventListener(type, listener);
  }

  removeEventListener(type: string, listener: Listener): void {
    // Entries are fresh objects, so both fields are compared to find the one to drop.
    for (const entry of this.listeners) {
      if (entry.type === type && entry.listener === listener) this.listeners.delete(entry);
    }
    this.socket?.removeEventListener(type, listener);
  }
}
