import { defer, EMPTY, filter, identity, map, Observable, OperatorFunction, pipe, share, take } from 'rxjs';
import { MethodizedNgHttpClientLikeApi } from '../../core/util/http-like';
import { jsonStringifySafe, optObject, sanitizeEnumValue } from '../../core/util/values';
import { JsonSocket, JsonSocketContentType } from './json-socket';
import { TransformLayer, TransformStep } from './transform-layer';

/** What a request and its reply have in common. Nothing else pairs them: there is no request number. */
export interface Signature {
  method: string;
  url: string;
}

export interface WireRequest<Body = unknown> extends Signature {
  body?: Body;
}

export interface WireReply<Body = unknown> extends Signature {
  /** An HTTP status. */
  code: number;
  body: Body;
}

export interface TransportOptions {
  body?: unknown;
  responseType?: string;
  /** False gives every received record instead of the one reply. */
  useDefaultResolver?: boolean;
}

export interface TransportRequest extends Signature {
  options: TransportOptions;
  /** What goes on the wire. */
  payload: unknown;
}

type RequestDelegate = (request: TransportRequest) => Observable<unknown>;

/** Gives a JSON socket the shape of an HTTP client. It sets no time-out and judges no code. */
export class HttpTransport extends MethodizedNgHttpClientLikeApi {
  isMatchingResponse?: (request: Signature, record: unknown) => boolean = HttpTransport.isMatchingSignature;
  resolveMatchingSignatures = true;
  onRequest?: RequestDelegate;
  omittedProperties = ['$request', 'responseType', 'useDefaultResolver'];
  requestTransforms: TransformStep[] = [
    (request) => HttpTransport.createRootPayload(request as TransportRequest),
    (payload) => HttpTransport.removeBlankProperties(payload as object),
    (payload) => this.removeOmittedProperties(payload as object),
  ];
  responseTransforms: TransformStep[] = [];

  static isMatchingSignature(this: void, request: Signature, record: unknown): boolean {
    const { method, url } = optObject(record) as Partial<Signature>;
    return typeof record === 'object' && method === request.method && url === request.url;
  }

  static removeBlankProperties(record: object): object {
    return Object.fromEntries(Object.entries(record).filter(([, value]) => value));
  }

  static createRootPayload(request: TransportRequest): object {
    return { method: request.method, url: request.url, body: request.options?.body, $request: request };
  }

  static getResponseType(options?: TransportOptions, fallback = JsonSocketContentType.json): JsonSocketContentType {
    return sanitizeEnumValue(JsonSocketContentType, options?.responseType, fallback);
  }

  static getSocketRequestDelegate(socket: JsonSocket): RequestDelegate {
    return ({ payload, options }) => socket.send(payload, HttpTransport.getResponseType(options));
  }

  /** The steps work on a copy, made through JSON because a body may be a live record. */
  static createRequest(
    method: string,
    url: string,
    options: TransportOptions = {},
    steps: readonly TransformStep[] = [],
  ): TransportRequest {
    const copy: unknown = JSON.parse(jsonStringifySafe({ method, url, options, payload: {} }));
    return { method, url, options, payload: TransformLayer.applySerialTransform(copy, steps) };
  }

  setSocketRequestSource(socket: JsonSocket): void {
    this.onRequest = HttpTransport.getSocketRequestDelegate(socket);
  }

  removeOmittedProperties(payload: object): object {
    return Object.fromEntries(Object.entries(payload).filter(([name]) => !this.omittedProperties.includes(name)));
  }

  prepareRequest(method: string, url: string, options?: TransportOptions): TransportRequest {
    return HttpTransport.createRequest(method, url, options, this.requestTransforms);
  }

  canAutoResolveRequest({ options }: TransportRequest): boolean {
    return this.resolveMatchingSignatures && !!this.isMatchingResponse && options?.useDefaultResolver !== false;
  }

  /** Records are transformed before they are matched, so a wrapped reply counts by what is inside. */
  getRequestOperators(request: TransportRequest): OperatorFunction<unknown, unknown> {
    const firstMatch = pipe(
      filter((record) => !!this.isMatchingResponse?.(request, record)),
      take(1),
    );
    return pipe(
      map((record) => TransformLayer.applySerialTransform(record, this.responseTransforms)),
      this.canAutoResolveRequest(request) ? firstMatch : identity,
    );
  }

  /** Sends when subscribed, once for all who listen. */
  override request<Body = unknown>(given: Signature & { options?: TransportOptions }): Observable<WireReply<Body>> {
    const replies = defer(() => {
      const { method, url, options } = optObject(given) as typeof given;
      const request = this.prepareRequest(method, url, options);
      return (this.onRequest?.(request) ?? EMPTY).pipe(this.getRequestOperators(request));
    }) as Observable<WireReply<Body>>;
    return replies.pipe(share());
  }
}
