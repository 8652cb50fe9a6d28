import { delay } from 'rxjs';
import { getLoggerForName } from '../../core/util/logging';
import { jsonStringifySafe } from '../../core/util/values';
import { ByteDuplex, JsonSocket } from '../../device-link/json-socket/json-socket';

const logger = getLoggerForName('JsonSocketResponseEngine');

const LATENCY_MS = 50;

/** The far end of a JSON socket, for mock servers. Keeping method and url in a reply is up to `onRequest`. */
export class JsonSocketResponseEngine {
  readonly jsonSocket = new JsonSocket({ maxPacketSize: 1024 });
  /** For a server that sends requests of its own: their replies must not be answered. */
  ignoreRequests = false;

  constructor(
    readonly tag: string,
    readonly onRequest: (message: unknown) => unknown,
  ) {
    this.jsonSocket.jsonLayer.getResponseStream().subscribe((message) => void this.handleRequest(message));
  }

  get logTag(): string {
    return `<${this.tag}>`;
  }

  /** What the transport sends comes here, and it receives the replies. */
  interceptRequestsFor(transport: ByteDuplex): void {
    logger.debug(`${this.logTag} interceptRequestsFor(): `, transport.constructor.name);
    this.jsonSocket.setReceiverSource(transport.onWillTransmit.pipe(delay(LATENCY_MS)));
    transport.setReceiverSource(this.jsonSocket.bufferLayer.onWillTransmit.pipe(delay(LATENCY_MS)));
  }

  /** Replies that are under way still arrive. */
  resetInterceptor(): void {
    logger.debug(`${this.logTag} resetInterceptor()`);
    this.jsonSocket.bufferLayer.receiver.clearSource();
  }

  private async handleRequest(message: unknown): Promise<void> {
    if (this.ignoreRequests) return logger.trace(`${this.logTag} handleRequest() ignoreRequests = true`);
    try {
      const reply = await this.onRequest(message);
      logger.debug(`${this.logTag} mock server generated response: ${jsonStringifySafe(reply, null, '\t')}`);
      await this.jsonSocket.jsonLayer.transmit(reply);
    } catch (error) {
      logger.debug(`${this.logTag} FATAL: failed to transmit response! ${String(error)}`, error);
    }
  }
}
