/*
 * Turns what a link delivers into bytes or text, and cuts either into pieces of a given size.
 */
import { ByteArray, Bytes } from '../../core/util/bytes';

/** What a link may deliver. */
export type Chunk = ArrayBuffer | Bytes | string;

/** By its tag: a buffer may come from another realm, where `instanceof` fails. */
const isBuffer = (value: unknown): value is ArrayBuffer =>
  Object.prototype.toString.call(value) === '[object ArrayBuffer]';

export const JsonSocketUtility = {
  // Text that already ends with the suffix stays as it is, so a terminator is not doubled.
  optAppend(value: unknown, suffix: string): string {
    const text = String(value);
    return text.endsWith(suffix) ? text : text + suffix;
  },

  parseArrayBuffer(value: Chunk): ArrayBuffer {
    if (isBuffer(value)) return value;
    return ByteArray.toArrayBuffer(typeof value === 'string' ? new TextEncoder().encode(value) : value);
  },

  parseString(value: unknown): string {
    if (isBuffer(value)) return ByteArray.toUTF8(new Uint8Array(value));
    const isList = typeof value === 'object' && value !== null && 'length' in value;
    return isList ? ByteArray.toUTF8(value as Bytes) : String(value);
  },

  // Empty text gives one empty piece, while empty bytes give none.
  stringChunks(text: string, size: number): string[] {
    return text ? cut(text, text.length, size) : [text];
  },

  bufferChunks(bytes: ArrayBuffer, size: number): ArrayBuffer[] {
    return cut(bytes, bytes.byteLength, size);
  },
};

function cut<T extends { slice(start: number, end: number): T }>(whole: T, length: number, size: number): T[] {
  // Sizes below 1 and NaN become 1; a step of 0 would make Array.from throw.
  const step = Math.max(Math.floor(size) || 1, 1);
  // With 45 bytes and a step of 20, the third slice asks for 40 to 60 and gets 5.
  return Array.from({ length: Math.ceil(length / step) }, (_, index) => whole.slice(index * step, (index + 1) * step));
}
