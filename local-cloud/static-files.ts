/*
 * Turns a path into a Reply with a file from the app's folder, packed with Brotli where the client
 * and the type allow it. The returned function keeps the packed files in memory, so a file is
 * compressed again only when its modification time differs.
 */
import { readFileSync, statSync } from 'node:fs';
import { extname, join, resolve, sep } from 'node:path';
import { brotliCompressSync, constants } from 'node:zlib';
import { Reply } from './http.ts';
import { Refusal } from './refusal.ts';

const types: Record<string, string> = {
  '.html': 'text/html; charset=utf-8',
  '.js': 'text/javascript; charset=utf-8',
  '.css': 'text/css; charset=utf-8',
  '.json': 'application/json; charset=utf-8',
  '.map': 'application/json; charset=utf-8',
  '.svg': 'image/svg+xml',
  '.txt': 'text/plain; charset=utf-8',
  '.png': 'image/png',
  '.jpg': 'image/jpeg',
  '.ico': 'image/x-icon',
  '.woff': 'font/woff',
  '.woff2': 'font/woff2',
};

/** Of Brotli's qualities. The best one saves a tenth and takes seconds for a large file. */
export enum Packing {
  QUICK = 5,
  BEST = 11,
}

const pack = (content: Buffer, quality: Packing) =>
  brotliCompressSync(content, { params: { [constants.BROTLI_PARAM_QUALITY]: quality } });

/** Serves the built app. Every address without a file ending is one of the app's own pages. */
export function staticFiles(folder?: string, packing = Packing.QUICK): (path: string, acceptsBrotli: boolean) => Reply {
  // Without a folder each request is refused with 404.
  const root = folder && resolve(folder);
  const packed = new Map<string, { time: number; content: Buffer }>();

  return (path, acceptsBrotli) => {
    if (!root) throw new Refusal(404, 'No app is served here.');
    // "/devices/12" has no ending and gives index.html, while "/main.js" gives that file.
    const file = join(root, extname(path) ? path : 'index.html');
    // The separator matters: without it a neighbouring folder "/srv/app-old" would pass as part of
    // "/srv/app".
    if (path.includes('\0') || path.split(/[/\\]/).includes('..') || !file.startsWith(root + sep)) {
      throw new Refusal(400, 'This address leaves the folder of the app.');
    }
    let content: Buffer;
    let time: number;
    try {
      time = statSync(file).mtimeMs;
      content = readFileSync(file);
    } catch {
      throw new Refusal(404, `There is no file ${path}.`);
    }
    const type = types[extname(file).toLowerCase()] ?? 'application/octet-stream';
    const headers: Record<string, string> = {
      'content-type': type,
      'cache-control': 'no-cache',
      vary: 'accept-encoding',
    };
    // Images and fonts go out as they are, because their formats are mostly compressed already.
    if (!acceptsBrotli || !/^text|json|svg/.test(type)) return new Reply(200, headers, content);
    // Also true for a file not packed yet, whose time is undefined.
    if (packed.get(file)?.time !== time) packed.set(file, { time, content: pack(content, packing) });
    return new Reply(200, { ...headers, 'content-encoding': 'br' }, packed.get(file)!.content);
  };
}
