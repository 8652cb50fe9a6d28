import { Observable } from 'rxjs';
import { runProfiledWithTimeout } from '../../core/util/async-action-profiler';
import { jsonStringifySafe } from '../../core/util/values';
import { debugJsonSocket } from '../json-socket/debug-json-socket';
import { WireReply } from '../json-socket/http-transport';
import { EncryptedSession, TransportJobConfig } from './encrypted-session';

/** The transport job of a device's or a panel's interface: requests with a time-out, and their traffic in the log. */
export class JsonSocketTransportLayer extends EncryptedSession {
  static verbose = false;

  constructor(config: Partial<TransportJobConfig> & { tag: string }) {
    super(config);
    debugJsonSocket(this.jsonSocket, this.logger, JsonSocketTransportLayer.verbose);
  }

  /** Rejects with the reply itself when that is no success, so callers can read its code. */
  async sendRequest<Body>(request: () => Observable<WireReply<Body>>, timeoutMs = 10_000): Promise<WireReply<Body>> {
    this.logger.trace('sendRequest()');
    const reply = await runProfiledWithTimeout(request, timeoutMs);
    this.logger.trace(`response: ${jsonStringifySafe(reply)}`);
    if (!this.config.isValidResponse(reply)) throw reply;
    return reply;
  }

  encryptSession(loadCertificate: () => Promise<string>): Promise<unknown> {
    return this.exchangeKey(() => {
      this.logger.debug('loading certificate text...');
      return loadCertificate();
    });
  }
}
