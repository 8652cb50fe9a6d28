/*
 * Carries out the HTTP requests that the app makes through the phone's native side. Loopback
 * addresses lead to the local cloud while the phone's network has internet; other requests can
 * only reach a simulated device, either in the same network or at its own access point. Both ways
 * end in an HttpReply, which toData turns into the form that the plugin hands to the page. Where
 * nobody answers, the request fails as a refused connection would.
 */
import { IncomingMessage, request as httpRequest } from 'node:http';
import { buffer } from 'node:stream/consumers';
import { isLoopback } from '../http.ts';
import type { Fields } from '../store.ts';
import { Answer, DeviceRequest, parseJson } from './exchange.ts';
import { garbled } from './firmware.ts';
import type { PhoneConnection, PhonePlugin } from './phone-connection.ts';

interface HttpReply {
  status: number;
  headers: Fields;
  bytes: Buffer;
}

const accessPointHost = '10.10.0.1:13107';

/** Whichever of this computer's ports the address names, the request goes to the local cloud. */
async function askCloud(port: number, url: URL, method: string, headers: Fields, body?: Buffer): Promise<HttpReply> {
  const reply = await new Promise<IncomingMessage>((resolve, reject) => {
    const target = { host: '127.0.0.1', port, path: url.pathname + url.search, method, agent: false };
    const length = body && { 'content-length': body.length };
    httpRequest({ ...target, headers: { ...headers, ...length, host: url.host } }, resolve)
      .on('error', reject)
      .end(body);
  });
  return { status: reply.statusCode!, headers: reply.headers, bytes: await buffer(reply) };
}

/**
 * Undefined means that nothing answers at this address: the scheme is not plain HTTP, or the phone
 * cannot reach such a device from its present network.
 */
function askDevice({ phone }: PhoneConnection, url: URL, method: string, body?: Buffer): Promise<Answer> | undefined {
  const request: DeviceRequest = { via: 'http', method, url: url.pathname + url.search, body };
  if (url.protocol !== 'http:') return undefined;
  if (url.host !== accessPointHost) return phone.neighbour(url.host)?.respondAtHome(request);
  // At the access point a device gets parsed JSON, or the plain text if it does not parse; a
  // neighbour at home gets the raw bytes.
  const text = body?.toString();
  return phone.reachedAccessPoint()?.respond({ ...request, body: text ? (parseJson(text) ?? text) : undefined });
}

function toReply({ code, body, fault, afterwards }: Answer): HttpReply {
  // This runs before the faults are applied, so what the device does after answering happens even
  // if the answer is then dropped or garbled.
  afterwards?.();
  if (fault?.status === 'drop') throw new Error('unexpected end of stream');
  const isText = typeof body === 'string';
  const bytes = Buffer.from(isText ? body : JSON.stringify(body ?? {}));
  const headers = { 'content-type': isText ? 'text/plain' : 'application/json' };
  return { status: code, headers, bytes: fault?.status === 'garble' ? garbled(bytes) : bytes };
}

/** JSON comes parsed whatever was asked for; bytes come as Base64, which Android breaks into lines. */
function toData({ status, headers, bytes }: HttpReply, responseType: string, platform: string): unknown {
  const text = bytes.toString();
  if (String(headers['content-type']).includes('application/json')) return parseJson(text) ?? text;
  if (status >= 400 || (responseType !== 'arraybuffer' && responseType !== 'blob')) return text;
  return platform === 'android' ? bytes.toString('base64').replace(/.{1,76}/g, '$&\n') : bytes.toString('base64');
}

export const capacitorHttp: PhonePlugin = (app) => ({
  async request({ url: address, method = 'GET', headers = {}, params = {}, data, dataType, responseType }) {
    const url = new URL(address);
    // Parameters are added to those already in the address: "?a=1" with {a: 2} becomes "?a=1&a=2".
    for (const [name, value] of Object.entries(params)) url.searchParams.append(name, String(value));
    const text = typeof data === 'string' || data === undefined ? data : JSON.stringify(data);
    // Data given with a GET is ignored. For a "file" the text is Base64 and is decoded, so "aGk="
    // sends the two bytes of "hi".
    const body = text && method !== 'GET' ? Buffer.from(text, dataType === 'file' ? 'base64' : 'utf8') : undefined;

    // Without internet even a loopback address goes to askDevice, where neighbour() finds nothing,
    // and the request ends in the connection error below.
    const reply = await (isLoopback(url.hostname) && app.phone.hasInternet
      ? askCloud(app.cloudPort, url, method, headers, body)
      : askDevice(app, url, method, body)?.then(toReply));
    if (!reply) throw new Error(`Failed to connect to /${url.host}`);
    const { status, headers: replyHeaders } = reply;
    return { status, headers: replyHeaders, url: url.href, data: toData(reply, responseType, app.phone.platform) };
  },
});
