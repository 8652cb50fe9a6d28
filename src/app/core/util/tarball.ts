import { assert } from './errors';

export interface TarballFile {
  baseName: string;
  /** With its directories. */
  name: string;
  size: number;
  content: Uint8Array<ArrayBuffer>;
}

const BLOCK = 512;

/** An archive of files. */
export class Tarball {
  private constructor(private readonly bytes: Uint8Array<ArrayBuffer>) {}

  /** Fails when the archive is damaged. */
  static async ungzip(bytes: Uint8Array<ArrayBuffer> | ArrayBuffer): Promise<Tarball> {
    const unpacked = new Response(bytes).body!.pipeThrough(new DecompressionStream('gzip'));
    return new Tarball(new Uint8Array(await new Response(unpacked).arrayBuffer()));
  }

  /** Every file of the archive, without its directories and links. Fails when the archive is damaged. */
  readAllFiles(): TarballFile[] {
    const files: TarballFile[] = [];
    let offset = 0;
    while (offset < this.bytes.length && this.bytes[offset] !== 0) {
      const header = this.bytes.subarray(offset, offset + BLOCK);
      const size = parseInt(textOf(header, 124, 12), 8);
      const content = this.bytes.slice(offset + BLOCK, offset + BLOCK + size);
      assert(isIntact(header) && content.length === size, 'Tarball_ERR_DAMAGED');
      if (['', '0'].includes(textOf(header, 156, 1))) {
        const directory = textOf(header, 257, 5) === 'ustar' ? textOf(header, 345, 155) : '';
        const name = [directory, textOf(header, 0, 100)].filter(Boolean).join('/');
        files.push({ baseName: name.split('/').at(-1)!, name, size, content });
      }
      offset += BLOCK + Math.ceil(size / BLOCK) * BLOCK;
    }
    return files;
  }
}

function textOf(header: Uint8Array, start: number, length: number): string {
  return new TextDecoder()
    .decode(header.subarray(start, start + length))
    .split('\0')[0]
    .trim();
}

/** The header holds the sum of its bytes, counted with blanks in the place of the sum. */
function isIntact(header: Uint8Array): boolean {
  const sum = header.reduce((total, byte, place) => total + (place >= 148 && place < 156 ? 32 : byte), 0);
  return header.length === BLOCK && parseInt(textOf(header, 148, 8), 8) === sum;
}
