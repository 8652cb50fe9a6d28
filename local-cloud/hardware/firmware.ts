import { createHash, generateKeyPairSync, KeyPairKeyObjectResult, sign, verify } from 'node:crypto';

const digestSize = 32;
const sha256 = (bytes: Uint8Array) => createHash('sha256').update(bytes).digest();

/** Made at the first need and never stored: signatures hold for one run of the cloud. */
let keys: KeyPairKeyObjectResult | undefined;
const signingKeys = () => (keys ??= generateKeyPairSync('rsa', { modulusLength: 2048 }));

/** Always the same bytes for a version and size. Every byte value occurs, so that a transport for text spoils it. */
export function makeImage(version: string, size: number): Buffer {
  const [major, minor, patch] = version.split('.').map(Number);
  const content = Buffer.alloc(size - digestSize).map((_, index) => index + (index >> 8));
  content.set([0, patch, minor, major]);
  return Buffer.concat([content, sha256(content)]);
}

export const versionOf = (image: Buffer) => `${image[3]}.${image[2]}.${image[1]}`;

export const hashOf = (image: Buffer) => sha256(image).toString('hex');

export const signatureOf = (image: Buffer) => sign('sha256', image, signingKeys().privateKey);

export const isSigned = (image: Buffer, signature: Buffer) =>
  verify('sha256', image, signingKeys().publicKey, signature);

/** Whether every byte is as it was made. */
export const isIntact = (image: Buffer) =>
  image.length > digestSize && sha256(image.subarray(0, -digestSize)).equals(image.subarray(-digestSize));

/** A copy with one byte changed. */
export function garbled(bytes: Buffer, index = 0): Buffer {
  const copy = Buffer.from(bytes);
  copy[index] = copy[index] === 0x41 ? 0x42 : 0x41;
  return copy;
}
