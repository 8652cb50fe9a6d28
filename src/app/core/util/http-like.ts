import { Observable } from 'rxjs';
import { parseIntSafe } from './values';

export enum NgHttpClientLikeMethod {
  GET = 'GET',
  PUT = 'PUT',
  POST = 'POST',
  DELETE = 'DELETE',
}

/** The body, and whatever else the way that a request travels understands. */
export type HttpLikeOptions = Record<string, unknown>;

export interface HttpLikeRequest {
  method: NgHttpClientLikeMethod;
  url: string;
  body?: unknown;
  options?: HttpLikeOptions;
}

/** A service that is used like an HTTP client, whatever its requests travel on. */
export abstract class MethodizedNgHttpClientLikeApi {
  abstract request(request: HttpLikeRequest): Observable<unknown>;

  get(url: string, options?: HttpLikeOptions): Observable<unknown> {
    return this.send(NgHttpClientLikeMethod.GET, url, options);
  }

  put(url: string, options?: HttpLikeOptions): Observable<unknown> {
    return this.send(NgHttpClientLikeMethod.PUT, url, options);
  }

  post(url: string, options?: HttpLikeOptions): Observable<unknown> {
    return this.send(NgHttpClientLikeMethod.POST, url, options);
  }

  delete(url: string, options?: HttpLikeOptions): Observable<unknown> {
    return this.send(NgHttpClientLikeMethod.DELETE, url, options);
  }

  private send(method: NgHttpClientLikeMethod, url: string, options?: HttpLikeOptions): Observable<unknown> {
    return this.request({ method, url, body: options?.body, options });
  }
}

export function isHttpSuccessCode(status: unknown): boolean {
  const code = parseIntSafe(status);
  return code !== undefined && code >= 200 && code < 300;
}

/** The member is a whole number, or the text of one, that can be an HTTP status. */
export function isHttpStatusCodeLikeProperty(record: unknown, key: string): boolean {
  const value = (record as Record<string, unknown> | null | undefined)?.[key];
  return /^[1-5]\d\d$/.test(typeof value === 'number' || typeof value === 'string' ? String(value) : '');
}

export function isHttpSuccessEntry(reply: unknown): boolean {
  const { code, status } = (reply ?? {}) as { code?: unknown; status?: unknown };
  return isHttpSuccessCode(code ?? status);
}

/** The reply when the device says it carried the request out; otherwise it fails with the reply. */
export async function assertAckResponse<T>(reply: T): Promise<T> {
  if ((reply as { messageType?: unknown } | null)?.messageType === 'ACK') return reply;
  throw reply;
}
