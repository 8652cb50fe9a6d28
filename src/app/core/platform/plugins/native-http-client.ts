import { Injectable } from '@angular/core';
import { CapacitorHttp, HttpHeaders, HttpParams } from '@capacitor/core';
import { buildSettings } from '../../../../environments/build';
import { ByteArrayContext } from '../../util/bytes';
import { isHttpSuccessCode } from '../../util/http-like';
import { toQueryString } from '../../util/text';
import { jsonStringifySafe } from '../../util/values';

/** How the phone's HTTP client writes a request's body. */
export enum NativeHttpSerializer {
  urlencoded = 'urlencoded',
  json = 'json',
  utf8 = 'utf8',
  multipart = 'multipart',
  raw = 'raw',
}

export interface NativeHttpRequest {
  method: string;
  data?: any;
  headers?: HttpHeaders;
  params?: HttpParams;
}

export interface NativeHttpReply {
  status: number;
  /** the reply's text */
  data: string;
  headers: HttpHeaders;
  url: string;
}

/** 10/8, 172.16/12, 192.168/16 and 169.254/16. `URL` has brought an address into this form. */
const homeAddress = /^(10\.\d+|172\.(1[6-9]|2\d|3[01])|192\.168|169\.254)\.\d+\.\d+$/;

/** Android can allow plain HTTP only for all addresses or none. Local builds have their cloud on plain HTTP too. */
function assertMaySendTo({ protocol, host, hostname, origin }: URL): void {
  const isAllowed =
    protocol !== 'http:' || homeAddress.test(hostname) || Object.values(buildSettings.cloudBaseUrls).includes(origin);
  if (!isAllowed) throw new Error(`Plain HTTP goes to devices in the home only, not to ${host}.`);
}

/** The phone's own HTTP client. Its settings count for every later request of the app. */
@Injectable({ providedIn: 'root' })
export class NativeHttpClient {
  private serializer: string = NativeHttpSerializer.json;
  private timeoutSeconds = 60;
  private readonly headersByHost = new Map<string, HttpHeaders>();

  setDataSerializer(serializer: string): void {
    this.serializer = serializer;
  }

  getRequestTimeout(): number {
    return this.timeoutSeconds;
  }

  setRequestTimeout(seconds: number): void {
    this.timeoutSeconds = seconds;
  }

  /** Goes along with every later request to that host, its port included. */
  setHeader(host: string, name: string, value: string): void {
    this.headersByHost.set(host, { ...this.headersByHost.get(host), [name]: value });
  }

  async sendRequest(url: string, { method, data, headers, params }: NativeHttpRequest): Promise<NativeHttpReply> {
    assertMaySendTo(new URL(url));
    const { contentType, ...body } = await this.toBody(data);
    const ownHeaders: HttpHeaders = { ...this.headersByHost.get(new URL(url).host), ...headers };
    const namesContentType = Object.keys(ownHeaders).some((name) => name.toLowerCase() === 'content-type');
    const reply = await CapacitorHttp.request({
      url,
      method: method.toUpperCase(),
      headers: contentType && !namesContentType ? { 'Content-Type': contentType, ...ownHeaders } : ownHeaders,
      params,
      connectTimeout: this.timeoutSeconds * 1000,
      readTimeout: this.timeoutSeconds * 1000,
      ...body,
    });
    // The client parses JSON by itself.
    return { ...reply, data: typeof reply.data === 'string' ? reply.data : jsonStringifySafe(reply.data) };
  }

  /** Fails unless the reply has a success status. */
  async downloadBytes(url: string, timeoutMs: number): Promise<Uint8Array<ArrayBuffer>> {
    assertMaySendTo(new URL(url));
    const limits = { connectTimeout: timeoutMs, readTimeout: timeoutMs };
    const { status, data } = await CapacitorHttp.request({
      url,
      method: 'GET',
      responseType: 'arraybuffer',
      ...limits,
    });
    if (!isHttpSuccessCode(status)) throw new Error(`The download was answered with ${status}.`);
    // Bytes come from the phone's side as base64. Android breaks it into lines, which `atob` passes over.
    return new Uint8Array(ByteArrayContext.fromASCII(atob(data as string)).toArrayBuffer());
  }

  private async toBody(data: any): Promise<{ contentType?: string; data?: string; dataType?: 'file' }> {
    if (data === undefined || data === null) return {};
    const toText = (convert: (value: any) => string) => (typeof data === 'string' ? data : convert(data));
    switch (this.serializer) {
      case NativeHttpSerializer.json:
        return { contentType: 'application/json', data: toText(JSON.stringify) };
      case NativeHttpSerializer.utf8:
        return { contentType: 'text/plain;charset=UTF-8', data: toText(String) };
      case NativeHttpSerializer.urlencoded:
        return { contentType: 'application/x-www-form-urlencoded', data: toText(toQueryString) };
    }
    // Bytes travel to the phone's side as base64.
    const content = new Response(data);
    const bytes = ByteArrayContext.fromArrayBuffer(await content.arrayBuffer());
    const contentType = content.headers.get('Content-Type') ?? 'application/octet-stream';
    return { contentType, data: bytes.toBase64(), dataType: 'file' };
  }
}
