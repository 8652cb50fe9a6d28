import type { Device } from './device.ts';
import { Answer, DeviceRequest, ok } from './exchange.ts';
import { garbled, isIntact, versionOf } from './firmware.ts';

const route = '/wiced_ota_server/upgrade_chunk.html';

/** The web server with which a first-generation device takes an image, piece by piece. */
export class UpdateServer {
  private image: Buffer = Buffer.alloc(0);

  /** `onImage` gets the version of an image whose every byte is right, and nothing for another. */
  constructor(
    private readonly device: Device,
    private readonly onImage: (version?: string) => void,
  ) {}

  respond(request: DeviceRequest): Promise<Answer> {
    return this.device.respond(request, () => this.answer(request));
  }

  /** The body of a good answer is the offset that it wants next. */
  private answer({ method, url, body }: DeviceRequest): Answer {
    const { pathname, searchParams } = new URL(url, 'http://device');
    if (method !== 'POST' || pathname !== route) return { code: 404, body: 'Not found' };
    const [offset, size] = ['offset', 'filesize'].map((name) => Number(searchParams.get(name) ?? NaN));
    const piece: Buffer = Buffer.from(body ?? '');
    const end = offset + piece.length;
    if (!Number.isInteger(offset) || offset < 0 || !piece.length || !(end <= size)) {
      return { code: 400, body: 'Bad offset or file size' };
    }
    if (offset > this.image.length) return ok(String(this.image.length));

    const fault = this.device.takeImageFault(end);
    if (typeof fault?.status === 'number') return { code: fault.status, body: String(fault.body ?? '') };
    if (fault?.status === 'hang' || fault?.status === 'drop') return { code: 0, fault };
    this.image = Buffer.concat([this.image.subarray(0, offset), fault?.status === 'garble' ? garbled(piece) : piece]);
    this.device.change({ imageBytes: end });
    return ok(String(end), end === size ? () => this.finish() : undefined);
  }

  private finish(): void {
    const { image } = this;
    this.image = Buffer.alloc(0);
    this.onImage(isIntact(image) ? versionOf(image) : undefined);
  }
}
