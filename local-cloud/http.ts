import { IncomingMessage, ServerResponse } from 'node:http';
import { Refusal } from './refusal.ts';
import type { Id } from './store.ts';

/** An answer that is not plain JSON with status 200. */
export class Reply {
  constructor(
    readonly status: number,
    readonly headers: Record<string, string> = {},
    readonly body?: string | Buffer,
  ) {}
}

/** One request to the REST interface. */
export interface Call {
  method: string;
  /** What follows "/api/", decoded. */
  path: string[];
  query: Record<string, string>;
  filter?: string;
  body: any;
  /** Who asks; nobody when the request carries no valid token. */
  personId?: Id;
  /** The header as it came. */
  authorization?: string;
  /** The address under which the caller reached this server. */
  origin: string;
}

export const isLoopback = (hostname: string) => /^(127\.0\.0\.1|\[::1\]|(.+\.)?localhost)$/.test(hostname);

const isLocal = (address: string) => URL.canParse(address) && isLoopback(new URL(address).hostname);

/** Other web sites that are open in the same browser have no business here, nor have names that they lead here. */
export const isFromThisComputer = ({ headers: { host, origin } }: IncomingMessage) =>
  isLocal(`http://${host}`) && (!origin || isLocal(origin));

const largestBody = 5 * 1024 * 1024;

export async function readBody(request: IncomingMessage): Promise<any> {
  const chunks: Buffer[] = [];
  let size = 0;
  try {
    for await (const chunk of request) {
      size += chunk.length;
      if (size <= largestBody) chunks.push(chunk);
    }
  } catch {
    throw new Refusal(400, 'The request broke off.');
  }
  if (size > largestBody) throw new Refusal(413, 'The body is larger than 5 MB.');
  const text = Buffer.concat(chunks).toString('utf8');
  if (!text || request.headers['content-type']?.startsWith('multipart/')) return text || undefined;
  try {
    return JSON.parse(text);
  } catch {
    throw new Refusal(400, 'The body is not JSON.');
  }
}

export function send(response: ServerResponse, result: unknown): void {
  if (response.destroyed || response.headersSent) return;
  if (result instanceof Reply) response.writeHead(result.status, result.headers).end(result.body);
  else if (result === undefined) response.writeHead(204).end();
  else {
    const status = result instanceof Refusal ? result.status : 200;
    const body = result instanceof Refusal ? result.body : result;
    response.writeHead(status, { 'content-type': 'application/json; charset=utf-8' }).end(JSON.stringify(body));
  }
}

/** What the sender of a failed request is told. A mistake of this program is shown on its own console only. */
export function toRefusal(error: unknown): Refusal {
  if (error instanceof Refusal) return error;
  console.error(error);
  return new Refusal(500, 'The local cloud failed; its console tells more.');
}
