import { HttpClient, HttpErrorResponse, HttpResponseBase } from '@angular/common/http';
import { inject, Injectable } from '@angular/core';
import { catchError, defer, filter, map, Observable, throwError } from 'rxjs';
import { AppPlatform } from '../../core/platform/app-platform';
import { NativeHttpClient, NativeHttpSerializer } from '../../core/platform/plugins/native-http-client';
import {
  HttpLikeRequest,
  isHttpStatusCodeLikeProperty,
  isHttpSuccessCode,
  MethodizedNgHttpClientLikeApi,
} from '../../core/util/http-like';
import { getLoggerForName } from '../../core/util/logging';
import { jsonParseSafe } from '../../core/util/values';

const logger = getLoggerForName('HttpClientMaskService');

/** A reply, whichever client brought it. A failure is the same record with the reply's text as `error`. */
export interface HttpMaskReply {
  /** 0 when no reply came */
  status: number;
  headers: Record<string, string>;
  url: string;
  /** as received */
  data: any;
  /** `data`, parsed where it is JSON */
  body: any;
  error?: unknown;
}

/**
 * Sends requests through the phone's HTTP client or the web view's, whichever is chosen at the moment. The choice and
 * the settings count for the whole app: whoever needs them sets them right before his requests.
 */
@Injectable({ providedIn: 'root' })
export class HttpClientMaskService extends MethodizedNgHttpClientLikeApi {
  private readonly http = inject(HttpClient);
  private readonly nativeHttp = inject(NativeHttpClient);
  private isTargetNative = false;
  /** The time-out to go back to, in seconds; -1 without one. */
  private cachedTimeout = -1;

  override request(request: HttpLikeRequest): Observable<HttpMaskReply> {
    return this.isTargetNative ? this.sendNativeHttpRequest(request) : this.sendBrowserHttpRequest(request);
  }

  setUseNativeMask(isNative: boolean, serializer: string = NativeHttpSerializer.json): void {
    this.isTargetNative = !!isNative;
    this.setNativeSerializer(serializer);
  }

  setNativeSerializer(serializer: string): void {
    logger.info('setNativeSerializer(): ', serializer, ', isTargetNative = ', this.isTargetNative);
    if (this.isTargetNative && AppPlatform.isNativeShell) this.nativeHttp.setDataSerializer(serializer);
  }

  useJsonNativeSerializer(): void {
    this.setNativeSerializer(NativeHttpSerializer.json);
  }

  /** Of several calls the first one's former time-out is the one to go back to. */
  setTemporaryNativeTimeout(seconds: number): void {
    if (!this.isOnPhone('setTemporaryNativeTimeout()')) return;
    if (this.cachedTimeout < 0) {
      this.cachedTimeout = this.nativeHttp.getRequestTimeout();
      logger.info('caching previous timeout: ', this.cachedTimeout);
    }
    this.nativeHttp.setRequestTimeout(seconds);
  }

  revertTemporaryNativeTimeout(): void {
    if (!AppPlatform.isNativeShell || this.cachedTimeout < 0) return;
    this.nativeHttp.setRequestTimeout(this.cachedTimeout);
    logger.info('timeout reverted to ', this.cachedTimeout);
    this.cachedTimeout = -1;
  }

  /** Takes a host, with its port if any, or an address on it. */
  preventNativeResponseCachingForHost(hostOrUrl: string): void {
    if (!this.isOnPhone('preventNativeResponseCachingForHost()')) return;
    const host = hostOrUrl.replace(/^\w+:\/\//, '').replace(/\/.*$/, '');
    this.nativeHttp.setHeader(host, 'Cache-Control', 'no-cache, no-store, must-revalidate');
    this.nativeHttp.setHeader(host, 'Pragma', 'no-cache');
    this.nativeHttp.setHeader(host, 'Expires', '0');
  }

  /** Devices speak plain HTTP. The phone's client allows it and checks certificates all the time, so nothing changes. */
  async configureNativeClearTextCommunication(): Promise<void> {}

  async revertNativeClearTextCommunication(): Promise<void> {}

  private isOnPhone(operation: string): boolean {
    if (!AppPlatform.isNativeShell) logger.warn(`${operation} has no effect outside the phone app`);
    return AppPlatform.isNativeShell;
  }

  private sendNativeHttpRequest(request: HttpLikeRequest): Observable<HttpMaskReply> {
    if (!AppPlatform.isNativeShell) {
      logger.warn('there is no native client here, the request goes through the browser');
      return this.sendBrowserHttpRequest(request);
    }
    const { method, url, options } = request;
    const nativeOptions = { ...options, method: method.toLowerCase(), data: request.body ?? options?.body };
    const replies = defer(() => this.nativeHttp.sendRequest(url, nativeOptions)).pipe(
      catchError((error) => throwError(() => ({ status: 0, headers: {}, url, data: null, body: null, error }))),
    );
    return replies.pipe(
      filter((reply) => isHttpStatusCodeLikeProperty(reply, 'status')),
      map((reply) => {
        const record = { ...reply, body: jsonParseSafe(reply.data) };
        if (!isHttpSuccessCode(reply.status)) throw { ...record, error: reply.data };
        return record;
      }),
    );
  }

  private sendBrowserHttpRequest({ method, url, body, options }: HttpLikeRequest): Observable<HttpMaskReply> {
    const toRecord = (reply: HttpResponseBase, data: unknown): HttpMaskReply => ({
      status: reply.status,
      headers: Object.fromEntries(reply.headers.keys().map((name) => [name, reply.headers.get(name)!])),
      url: reply.url ?? url,
      data,
      body: jsonParseSafe(data),
    });
    // Asked for JSON, the client would fail a reply that is plain text.
    const settings = { responseType: 'text', ...options, body: body ?? options?.body, observe: 'response' };
    return this.http.request(method, url, settings as { observe: 'response'; responseType: 'text' }).pipe(
      map((reply) => toRecord(reply, reply.body)),
      catchError((failure: HttpErrorResponse) =>
        throwError(() => ({ ...toRecord(failure, failure.error), error: failure.error })),
      ),
    );
  }
}
