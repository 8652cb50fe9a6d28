/*
 * Plays a device's end of a Bluetooth link that carries JSON packets. Written bytes collect until
 * a zero byte completes a packet, which is parsed, unsealed if it is an envelope, and handed to
 * the device together with the link's own guard. The answer returns sealed under the same key and
 * cut into notifications that fit the MTU. The AES key belongs to one link: a phone fetches the
 * certificate, wraps a key with it and sends that to `encryptionKey` before it can use envelopes.
 */
import {
  constants,
  createCipheriv,
  createDecipheriv,
  generateKeyPairSync,
  KeyPairKeyObjectResult,
  privateDecrypt,
} from 'node:crypto';
import type { Fields } from '../store.ts';
import type { Device } from './device.ts';
import { Answer, DeviceRequest, Fault, isRecord, ok, parseJson, refusal } from './exchange.ts';
import { garbled } from './firmware.ts';

/** The phone's end of a link. */
export interface Central {
  onNotification(bytes: Buffer): void;
  onDrop(): void;
}

const secretRoutes = new Set(['wifi/join', 'harlundCloudSetup', 'amazon/token']);
const cipher = 'aes-256-ecb';
const keySize = 32;

/** One pair serves all devices: making one takes a moment. */
let keys: KeyPairKeyObjectResult | undefined;
const deviceKeys = () => (keys ??= generateKeyPairSync('rsa', { modulusLength: 2048 }));

/** Node refuses to take PKCS#1 v1.5 padding off: 00 02, bytes that are not zero, 00, the key. */
function unwrapKey(wrapped: string): Buffer | undefined {
  try {
    const key = deviceKeys().privateKey;
    const block = privateDecrypt({ key, padding: constants.RSA_NO_PADDING }, Buffer.from(wrapped, 'base64'));
    // The first zero after the marker must sit right before the last 32 bytes: at index 223 of a
    // 256-byte block. A key of another length is refused, while zeros inside the key do no harm.
    const isPadded = block.readUInt16BE() === 2 && block.indexOf(0, 2) === block.length - keySize - 1;
    return isPadded ? block.subarray(-keySize) : undefined;
  } catch {
    return undefined;
  }
}

function seal(key: Buffer, value: object): string {
  const sealing = createCipheriv(cipher, key, null);
  return Buffer.concat([sealing.update(JSON.stringify(value)), sealing.final()]).toString('base64');
}

function unseal(key: Buffer, message: string): unknown {
  try {
    const opening = createDecipheriv(cipher, key, null);
    // A wrong key shows as bad padding or as text that is not JSON. Both throw, and `receive`
    // turns the undefined into ERR_DECRYPTION.
    return JSON.parse(Buffer.concat([opening.update(message, 'base64'), opening.final()]).toString());
  } catch {
    return undefined;
  }
}

/** A device's end of one Bluetooth link: packets of JSON ended by a zero byte, the key exchange and the envelope. */
export class JsonLink {
  isNotifying = false;
  private isOpen = true;
  private pending = Buffer.alloc(0);
  /**
   * The largest single write that brought bytes of the packet now being collected.
   */
  private longestWrite = 0;
  private key?: Buffer;

  constructor(
    private readonly device: Device,
    private readonly central: Central,
  ) {}

  /** The most bytes that a write or a notification carries. */
  get payloadSize(): number {
    // Three bytes of the MTU go to the opcode and the handle, so an MTU of 23 leaves 20.
    return this.device.state.mtu - 3;
  }

  write(bytes: Buffer): void {
    this.pending = Buffer.concat([this.pending, bytes]);
    this.longestWrite = Math.max(this.longestWrite, bytes.length);
    // One write may complete several packets, or none.
    for (let end; (end = this.pending.indexOf(0)) >= 0;) {
      const packet = parseJson(this.pending.subarray(0, end).toString());
      const { longestWrite } = this;
      this.pending = this.pending.subarray(end + 1);
      // Bytes left over came with this write, so its size counts for the next packet too. A write
      // of 20 bytes with its zero at index 11 leaves 8 bytes and a longest write of 20.
      this.longestWrite = this.pending.length && bytes.length;
      if (isRecord(packet)) void this.receive(packet, longestWrite);
    }
  }

  send(value: object, fault?: Fault): void {
    let bytes: Buffer = Buffer.from(`${JSON.stringify(value)}\0`);
    if (fault?.status === 'drop') bytes = bytes.subarray(0, fault.afterBytes ?? 0);
    if (fault?.status === 'garble') {
      // The first byte of what the reader has to parse: an envelope stays an envelope.
      const sealed = '"url":"encrypted","code":200,"body":{"message":"';
      // The search depends on the order in which `receive` builds the envelope: url, code, body.
      // Changing that order would garble the envelope itself.
      bytes = garbled(bytes, bytes.includes(sealed) ? bytes.indexOf(sealed) + sealed.length : 0);
    }
    const size = this.payloadSize;
    // Both flags are checked before each piece, since a drop may come midway. What is sent while
    // notifications are off is lost, not queued.
    for (let start = 0; start < bytes.length && this.isOpen && this.isNotifying; start += size) {
      this.central.onNotification(bytes.subarray(start, start + size));
    }
    if (fault?.status === 'drop') this.drop();
  }

  drop(): void {
    if (!this.isOpen) return;
    // Cleared before the callbacks, so a drop that they cause returns at once.
    this.isOpen = false;
    this.device.onLinkEnded();
    this.central.onDrop();
  }

  private async receive(packet: Fields, longestWrite: number): Promise<void> {
    if (this.device.takesPacket(packet)) return;
    // Held across the wait below: the reply is sealed with the key that opened the request, even
    // if a new key arrives meanwhile.
    const { key } = this;
    const isEncrypted = this.device.canEncrypt && packet['method'] === 'PUT' && packet['url'] === 'encrypted';
    const inner = isEncrypted ? key && unseal(key, packet['body']?.message) : packet;
    // A missing key, a failed unsealing and content that is not a record all end here, with a
    // reply in the clear.
    if (!isRecord(inner)) return this.send({ method: 'PUT', url: 'encrypted', ...refusal(400, 'ERR_DECRYPTION') });

    const { method = '', url = '', body } = inner;
    const request: DeviceRequest = { via: 'bluetooth', method, url: String(url), body, isEncrypted, longestWrite };
    const answer = await this.device.respond(request, () => this.guard(request));
    const reply = { method, url, code: answer.code, body: answer.body };
    const envelope = isEncrypted && {
      method: 'PUT',
      url: 'encrypted',
      code: 200,
      body: { message: seal(key!, reply) },
    };
    this.send(envelope || reply, answer.fault);
    answer.afterwards?.();
  }

  /** The answers that are the link's own business. */
  private guard({ method, url, body, isEncrypted }: DeviceRequest): Answer | undefined {
    if (!this.device.canEncrypt) return undefined;
    if (secretRoutes.has(url) && !isEncrypted) return refusal(403, 'ERR_ENCRYPTION_REQUIRED');
    if (method === 'GET' && url === 'certificate') {
      const pem = deviceKeys().publicKey.export({ type: 'spki', format: 'pem' });
      return ok({ certificate: Buffer.from(pem).toString('base64') });
    }
    if (method !== 'PUT' || url !== 'encryptionKey') return undefined;
    // A failed exchange also forgets the key that the link had before.
    this.key = body?.type === 'AES_256_ECB' ? unwrapKey(body.key) : undefined;
    return this.key ? ok() : refusal(400, 'ERR_INVALID_KEY');
  }
}
