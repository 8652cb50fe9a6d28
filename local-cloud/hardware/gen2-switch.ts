/*
 * Simulates a switch whose firmware update runs over the Bluetooth link. A manifest opens a
 * `Transfer`, the device asks for the signature, then for one block after another, and finally
 * reports whether the image passed its checks. Replies arrive through `takesPacket` and raw image
 * bytes through `onFrame`; both lead to `take`. `otaStatus` and `transfer` carry the state between
 * these calls, and applying an image needs the status DOWNLOADED.
 */
import type { Fields } from '../store.ts';
import { Device, DeviceState } from './device.ts';
import { Answer, DeviceRequest, isOlder, ok, refusal } from './exchange.ts';
import { garbled, hashOf, isIntact, isSigned, versionOf } from './firmware.ts';

const blockSize = 4096;
const words: Record<string, string> = { QDM: 'Dimmer', QMS: 'Dimmer', QPD: 'Dimmer', QPM: 'Plug', QFN: 'Fan' };

interface Transfer {
  version: string;
  hash: string;
  size: number;
  /**
   * Grows with each accepted piece, so its length is also the next offset expected.
   */
  image: Buffer;
  signature: Buffer;
  /** Where the block ends that it has asked for. */
  blockEnd: number;
  /** How many answers to its bad requests are still to come. */
  refusalsDue: number;
}

/** Set up over Bluetooth, where it also pulls a new image from the phone. */
export class Gen2Switch extends Device {
  override readonly gatt = { service: 'bc00', transmit: 'bc01', receive: 'bc02', frames: 'bc04' };
  private otaStatus = 'NONE';
  private transfer?: Transfer;

  defaults({ model, suffix }: DeviceState): Fields {
    // QDM02 with suffix 1A01 becomes "HARDS-Dimmer 1A01"; a prefix not in the table gives
    // "Switch".
    return { name: `HARDS-${words[model.slice(0, 3)] ?? 'Switch'} ${suffix}`, imageBytes: 0 };
  }

  /** During a transfer the roles are turned round: the phone's packets are replies. */
  override takesPacket({ method, url, code, body }: Fields): boolean {
    // Only replies carry a code. A packet without one is a request and takes the normal route.
    if (code === undefined) return false;
    const data = typeof body?.data === 'string' ? Buffer.from(body.data, 'base64') : undefined;
    this.note({ via: 'bluetooth', method, url, body: data ? { ...body, data: data.length } : body }, code);
    const { transfer } = this;
    if (!transfer || !this.isPulling) return true;
    if (transfer.refusalsDue) {
      // Replies to the deliberately bad requests are counted whatever their code. After the last
      // one the proper request follows.
      if (!--transfer.refusalsDue) this.askForBlock(transfer);
    } else if (code !== 200) this.conclude('ERROR');
    else if (url === 'ota/signature') this.onSignature(transfer, Buffer.from(String(body?.signature), 'base64'));
    else if (url === 'ota/block' && this.state['wantsInlineBlocks']) this.take(transfer, body?.offset, data);
    return true;
  }

  /** Four bytes of offset, the highest first, and then bytes of the image. */
  override onFrame(frame: Buffer): void {
    const data = frame.subarray(4);
    this.note({ via: 'bluetooth', method: 'FRAME', url: 'image', body: data, longestWrite: frame.length }, 200);
    // A frame of four bytes or fewer has no data. Its offset is then not read, as that could throw
    // on a short buffer, and `take` ends the transfer with ERROR.
    if (this.transfer && this.isPulling) this.take(this.transfer, data.length && frame.readUInt32BE(), data);
  }

  override onLinkEnded(): void {
    // A finished image in status DOWNLOADED outlasts the link, so it can still be applied over a
    // later one.
    if (this.isPulling) this.forgetTransfer();
    super.onLinkEnded();
  }

  protected override answer(request: DeviceRequest): Answer | undefined {
    const { method, url, body } = request;
    switch (`${method} ${url}`) {
      case 'PUT wifi/startScan':
        // Undefined leads to the 404 for unknown routes, as with the boxed switch at 1.1.7.
        return isOlder(this.state.version, '1.1.8') ? undefined : super.answer(request);
      case 'GET ota/status':
        return ok(this.otaRecord());
      case 'PUT ota/manifest':
        return this.onManifest(body ?? {});
      case 'PUT ota/status':
        if (body?.status === 'APPLYING') return this.apply();
        if (body?.status !== 'COMPLETE') return refusal(400, 'ERR_INVALID_STATUS');
        this.forgetTransfer();
        return ok({ ...this.otaRecord(), status: 'COMPLETE' });
      default:
        return super.answer(request);
    }
  }

  private get isPulling(): boolean {
    return this.otaStatus === 'SIGNATURE_REQUIRED' || this.otaStatus === 'DOWNLOADING';
  }

  private otaRecord(): Fields {
    // Without a transfer the record shows the device's own version and an offset of 0.
    const { version = this.state.version, hash = '', size = 0, image } = this.transfer ?? {};
    return { status: this.otaStatus, version, hash, size, offset: image?.length ?? 0 };
  }

  private onManifest({ version, hash, size }: Fields): Answer {
    const isValid = [version, hash].every((text) => text && typeof text === 'string') && Number.isInteger(size);
    if (!isValid || size <= 0) return refusal(400, 'ERR_INVALID_MANIFEST');
    const empty = Buffer.alloc(0);
    const transfer = { version, hash, size, image: empty, signature: empty, blockEnd: 0, refusalsDue: 0 };
    this.transfer = transfer;
    this.otaStatus = 'SIGNATURE_REQUIRED';
    this.change({ imageBytes: 0 });
    // Comparing the object keeps a delayed question from going out after another manifest has
    // replaced this transfer or it was forgotten.
    const ask = () => this.transfer === transfer && this.link?.send({ method: 'GET', url: 'ota/signature' });
    return ok(this.otaRecord(), this.state['asksAtOnce'] ? ask : () => this.later(1000, ask));
  }

  private onSignature(transfer: Transfer, signature: Buffer): void {
    transfer.signature = signature;
    this.otaStatus = 'DOWNLOADING';
    if (!this.state['sendsBadBlockRequests']) return this.askForBlock(transfer);
    const mistakes = [{ version: '0.0.0' }, { offset: -1 }, { length: 0 }];
    // Set before the requests leave, so that each reply finds the count in place.
    transfer.refusalsDue = mistakes.length;
    for (const mistake of mistakes) this.askForBlock(transfer, mistake);
  }

  private askForBlock(transfer: Transfer, mistake?: Fields): void {
    const { wantsInlineBlocks, externalFramePayloadSize, maxSendInterval } = this.state;
    const offset = transfer.image.length;
    // With a size of 10000 the blocks end at 4096, 8192 and 10000, the last being 1808 bytes long.
    transfer.blockEnd = Math.min(offset + blockSize, transfer.size);
    const range = { version: transfer.version, offset, length: transfer.blockEnd - offset };
    const transport = { externalTransport: !wantsInlineBlocks, externalFramePayloadSize, maxSendInterval };
    // `mistake` is spread last so that it replaces the correct member.
    this.link?.send({ method: 'GET', url: 'ota/block', body: { ...range, ...transport, ...mistake } });
  }

  private take(transfer: Transfer, offset: unknown, data: Buffer = Buffer.alloc(0)): void {
    const end = transfer.image.length + data.length;
    // Pieces must join without gap, repeat or overrun of the block asked for; a block may come in
    // several.
    if (offset !== transfer.image.length || !data.length || end > transfer.blockEnd) return this.conclude('ERROR');
    // A fault with `afterBytes` 4096 spares the piece ending at 4096 and strikes the next.
    const status = this.takeImageFault(end)?.status;
    if (status === 'hang') return this.forgetTransfer();
    if (status === 'drop') return this.link?.drop();
    if (typeof status === 'number') return this.conclude('ERROR');

    // A garbled piece keeps its length, so the transfer runs on and fails only at the final
    // checks.
    transfer.image = Buffer.concat([transfer.image, status === 'garble' ? garbled(data) : data]);
    if (end < transfer.blockEnd) return;
    this.change({ imageBytes: end });
    if (end < transfer.size) return this.askForBlock(transfer);
    const { image, hash, signature } = transfer;
    // A hash starting with "custom-file-" is not compared, but the signature still has to match.
    const hasItsHash = hash.startsWith('custom-file-') || hash === hashOf(image);
    this.conclude(hasItsHash && isSigned(image, signature) ? 'DOWNLOADED' : 'ERROR');
  }

  private conclude(status: 'DOWNLOADED' | 'ERROR'): void {
    // Either status ends the pulling, so later frames are noted and otherwise ignored.
    this.otaStatus = status;
    this.link?.send({ method: 'PUT', url: 'ota/transferStatus', body: this.otaRecord() });
  }

  private apply(): Answer {
    if (this.otaStatus !== 'DOWNLOADED') return refusal(412, 'ERR_INVALID_STATUS', 'there is no checked image');
    const { image } = this.transfer!;
    // The reply and the image are taken first, because `forgetTransfer` clears what they are read
    // from.
    const reply = { ...this.otaRecord(), status: 'APPLYING' };
    this.forgetTransfer();
    // The new version comes from the image's own bytes, not from the manifest. A damaged image
    // passes undefined, and the device restarts with its old version.
    return ok(reply, () => this.later(200, () => this.restart(isIntact(image) ? versionOf(image) : undefined)));
  }

  private forgetTransfer(): void {
    this.otaStatus = 'NONE';
    this.transfer = undefined;
  }
}
