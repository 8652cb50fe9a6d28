import {
  HttpErrorResponse,
  HttpEvent,
  HttpHandler,
  HttpHeaders,
  HttpInterceptor,
  HttpParams,
  HttpRequest,
  HttpResponse,
} from '@angular/common/http';
import { inject, Injectable } from '@angular/core';
import { catchError, defer, map, Observable, throwError } from 'rxjs';
import { HttpLikeRequest, MethodizedNgHttpClientLikeApi, NgHttpClientLikeMethod } from '../util/http-like';
import { NativeHttpResponse, NgNativeHttpPluginGuard } from './plugins/http';

type Values = Record<string, unknown>;

/** The framework's headers and parameters as a plain record; the phone's side knows no other. */
function toRecord(values: unknown): Values | undefined {
  if (!(values instanceof HttpHeaders || values instanceof HttpParams)) return values as Values | undefined;
  return Object.fromEntries(values.keys().map((name) => [name, values.getAll(name)?.join(',')]));
}

/** Between the requests and replies of the framework's HTTP client and those of the native plugin. */
export const HttpRequestConversion = {
  frameworkToCommon({ method, url, body, params, headers, responseType }: HttpRequest<unknown>): HttpLikeRequest {
    return { method: method as NgHttpClientLikeMethod, url, body, options: { params, headers, responseType } };
  },

  commonToNative({ method, body, options }: HttpLikeRequest) {
    return {
      method: method.toLowerCase(),
      data: body ?? options?.body,
      params: toRecord(options?.params),
      headers: toRecord(options?.headers),
      responseType: options?.responseType,
    };
  },

  nativeResponseToFrameworkResponse({ data, headers, url, status, error }: NativeHttpResponse): HttpResponse<unknown> {
    return new HttpResponse({ body: data, headers: new HttpHeaders(headers), url, status, statusText: error });
  },

  nativeErrorToFrameworkError({ url, headers }: HttpRequest<unknown>, error: unknown): HttpErrorResponse {
    return new HttpErrorResponse({ error, url, headers });
  },
};

/**
 * Sends requests through the phone instead of the web view: its own ones always, and once it is switched on those of
 * the framework's HTTP client too.
 */
@Injectable({ providedIn: 'root' })
export class NativeHttpRedirectInterceptor extends MethodizedNgHttpClientLikeApi implements HttpInterceptor {
  private readonly driver = inject(NgNativeHttpPluginGuard);
  private isRedirecting = false;

  /** Each subscriber sends the request once. */
  request(request: HttpLikeRequest): Observable<NativeHttpResponse> {
    const options = { serializer: 'json', timeout: 30, ...HttpRequestConversion.commonToNative(request) };
    return defer(() => this.driver.sendRequest(request.url, options));
  }

  setNativeRedirectEnabled(isEnabled: boolean): void {
    this.isRedirecting = isEnabled;
  }

  isNativeRedirectEnabled(): boolean {
    return this.isRedirecting;
  }

  intercept(request: HttpRequest<unknown>, next: HttpHandler): Observable<HttpEvent<unknown>> {
    if (!this.isRedirecting) return next.handle(request);
    return this.request(HttpRequestConversion.frameworkToCommon(request)).pipe(
      map(HttpRequestConversion.nativeResponseToFrameworkResponse),
      catchError((error) => throwError(() => HttpRequestConversion.nativeErrorToFrameworkError(request, error))),
    );
  }
}
