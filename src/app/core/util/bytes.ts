export type Bytes = ArrayLike<number>;

const toUint8 = (bytes: Bytes) => Uint8Array.from(bytes);

export const ByteArray = {
  /** A list of whole numbers from 0 to 255. */
  isByteArray(value: unknown): value is Bytes {
    if (value instanceof Uint8Array) return true;
    return Array.isArray(value) && value.every((byte) => Number.isInteger(byte) && byte >= 0 && byte <= 255);
  },

  sanitize(list: Bytes): number[] {
    return [...toUint8(list)];
  },

  toArrayBuffer(bytes: Bytes): ArrayBuffer {
    return toUint8(bytes).buffer;
  },

  toUTF8(bytes: Bytes): string {
    return new TextDecoder().decode(toUint8(bytes));
  },

  fromUTF8(text: string): number[] {
    return [...new TextEncoder().encode(text)];
  },

  /** One byte a character. */
  fromByteText(text: string): number[] {
    return Array.from(text, (character) => character.charCodeAt(0));
  },

  fromArrayBuffer(buffer: ArrayBuffer): number[] {
    return [...new Uint8Array(buffer)];
  },

  /** The unsigned number that the bytes spell, the highest first unless told otherwise. */
  toValue(bytes: Bytes, littleEndian = false): number {
    const highestFirst = littleEndian ? [...toUint8(bytes)].reverse() : [...toUint8(bytes)];
    return highestFirst.reduce((value, byte) => value * 256 + byte, 0);
  },

  fromValue(value: number, width: number, littleEndian = false): number[] {
    const lowestFirst = Array.from({ length: width }, (_, place) => Math.floor(value / 256 ** place) % 256);
    return littleEndian ? lowestFirst : lowestFirst.reverse();
  },
};

/** A sequence of bytes and its many forms. */
export class ByteArrayContext {
  private readonly bytes: Uint8Array<ArrayBuffer>;

  constructor(bytes: Bytes) {
    this.bytes = toUint8(bytes);
  }

  /** Of a list of bytes, a buffer, or a text as UTF-8. */
  static from(source: Bytes | ArrayBuffer | string): ByteArrayContext {
    if (typeof source === 'string') return ByteArrayContext.fromUTF8(source);
    return 'byteLength' in source && !ArrayBuffer.isView(source)
      ? ByteArrayContext.fromArrayBuffer(source)
      : new ByteArrayContext(source as Bytes);
  }

  /** All parts one after another. */
  static of(parts: readonly (Bytes | ArrayBuffer)[]): ByteArrayContext {
    const pieces = parts.map((part) => ByteArrayContext.from(part).bytes);
    const joined = new Uint8Array(pieces.reduce((length, piece) => length + piece.length, 0));
    let offset = 0;
    for (const piece of pieces) {
      joined.set(piece, offset);
      offset += piece.length;
    }
    return new ByteArrayContext(joined);
  }

  static fromUTF8(text: string): ByteArrayContext {
    return new ByteArrayContext(new TextEncoder().encode(text));
  }

  /** One byte a character. */
  static fromASCII(text: string): ByteArrayContext {
    return new ByteArrayContext(ByteArray.fromByteText(text));
  }

  static fromArrayBuffer(buffer: ArrayBuffer): ByteArrayContext {
    return new ByteArrayContext(new Uint8Array(buffer));
  }

  /** Of a whole number, as many bytes as it takes. */
  static fromValue(value: number): ByteArrayContext {
    const width = Math.max(1, Math.ceil(value.toString(16).length / 2));
    return new ByteArrayContext(ByteArray.fromValue(value, width));
  }

  /** The function gets the whole list and gives the new one. */
  map(fn: (bytes: number[]) => Bytes): ByteArrayContext {
    return new ByteArrayContext(fn([...this.bytes]));
  }

  toArrayBuffer(): ArrayBuffer {
    return this.bytes.slice().buffer;
  }

  toUTF8(): string {
    return new TextDecoder().decode(this.bytes);
  }

  toBase64(): string {
    return btoa(this.toByteText());
  }

  /** One character a byte. */
  toByteText(): string {
    let text = '';
    // A call takes a limited number of arguments.
    for (let i = 0; i < this.bytes.length; i += 8192) text += String.fromCharCode(...this.bytes.subarray(i, i + 8192));
    return text;
  }

  /** Of the number that the bytes spell, without leading zeros. */
  toHex(): string {
    return this.toString().replace(/^0+(?=.)/, '');
  }

  /** Two hexadecimal digits a byte. */
  toString(): string {
    return Array.from(this.bytes, (byte) => byte.toString(16).padStart(2, '0')).join('');
  }
}
