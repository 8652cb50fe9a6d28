/*
 * Turns a request into a stream of the reply's body, and a refused reply into an error, on top of
 * the key exchange it inherits.
 */
import { defer, map, Observable } from 'rxjs';
import { assert } from '../../core/util/errors';
import { jsonStringifySafe } from '../../core/util/values';
import { WireReply } from '../json-socket/http-transport';
import { EncryptedSession } from './encrypted-session';

/** The transport job for callers that work with streams and set their own time-outs. */
export class DirectJsonSocket extends EncryptedSession {
  sendRequest<Body>(request: () => Observable<WireReply<Body>>): Observable<Body> {
    // defer puts off the call to request until subscription, so a retry builds and sends a new
    // one.
    return defer(request).pipe(map((reply) => this.performDefaultResponseActions(reply)));
  }

  performDefaultResponseActions<Body>(reply: WireReply<Body>): Body {
    assert(this.config.isValidResponse(reply), `invalid response :: ${jsonStringifySafe(reply)}`);
    return reply.body;
  }

  encryptSession(certificate: string): Promise<unknown> {
    return this.exchangeKey(() => certificate);
  }

  destroy(): void {
    this.jsonSocket.destroy();
  }
}
