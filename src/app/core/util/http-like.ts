import { Observable } from 'rxjs';
import { parseIntSafe } from './values';

export enum NgHttpClientLikeMethod {
  GET = 'GET',
  PUT = 'PUT',
  POST = 'POST',
  DELETE = 'DELETE',
}

export interface HttpLikeRequest {
  method: NgHttpClientLikeMethod;
  url: string;
  body?: any;
  options?: any;
}

/** A service that is used like an HTTP client, whatever its requests travel on. */
export abstract class MethodizedNgHttpClientLikeApi {
  abstract request(request: HttpLikeRequest): Observable<any>;

  get(url: string, options?: any): Observable<any> {
    return this.send(NgHttpClientLikeMethod.GET, url, options);
  }

  put(url: string, options?: any): Observable<any> {
    return this.send(NgHttpClientLikeMethod.PUT, url, options);
  }

  post(url: string, options?: any): Observable<any> {
    return this.send(NgHttpClientLikeMethod.POST, url, options);
  }

  delete(url: string, options?: any): Observable<any> {
    return this.send(NgHttpClientLikeMethod.DELETE, url, options);
  }

  private send(method: NgHttpClientLikeMethod, url: string, options: any): Observable<any> {
    return this.request({ method, url, body: options?.body, options });
  }
}

export function isHttpSuccessCode(status: unknown): boolean {
  const code = parseIntSafe(status);
  return code !== undefined && code >= 200 && code < 300;
}

/** The member is a whole number, or the text of one, that can be an HTTP status. */
export function isHttpStatusCodeLikeProperty(record: any, key: string): boolean {
  const value = record?.[key];
  return /^[1-5]\d\d$/.test(typeof value === 'number' || typeof value === 'string' ? String(value) : '');
}

export function isHttpSuccessEntry(reply: any): boolean {
  return isHttpSuccessCode(reply?.code ?? reply?.status);
}

/** The reply when the device says it carried the request out; otherwise it fails with the reply. */
export async function assertAckResponse<T>(reply: T): Promise<T> {
  if ((reply as any)?.messageType === 'ACK') return reply;
  throw reply;
}
