/*
 * Checks byte lists, ciphers and the archive reader, mostly against independent implementations.
 * Node's crypto and zlib, node-forge and hand-built tar headers supply the other side, so a
 * mistake made alike in packing and unpacking can't cancel itself out there. Only the texts the
 * app seals for itself are tested as a plain round trip.
 */
import { createCipheriv } from 'node:crypto';
import { gzipSync } from 'node:zlib';
import forge from 'node-forge';
import { ByteArray, ByteArrayContext } from './bytes';
import { CryptoAESTranslator, CryptoRSA } from './cipher';
import { Tarball } from './tarball';

it('numbers are packed and unpacked in one order', () => {
  expect(ByteArray.fromValue(0x01020304, 4)).toEqual([1, 2, 3, 4]);
  // The flag puts the lowest byte first: 258 is 1 * 256 + 2, hence 2, 1 and two zeros.
  expect(ByteArray.fromValue(258, 4, true)).toEqual([2, 1, 0, 0]);
  // Five bytes exceed 32 bits, so JavaScript's bitwise operators would give a wrong number here.
  expect(ByteArray.toValue([255, 255, 255, 255, 255])).toBe(2 ** 40 - 1);
  // toHex drops leading zeros, while the string form pads to whole bytes: 0x1a0 gives '1a0' and
  // '01a0'.
  expect(
    [ByteArrayContext.fromValue(0), ByteArrayContext.fromValue(0x1a0)].map((bytes) => [bytes.toHex(), `${bytes}`]),
  ).toEqual([
    ['0', '00'],
    ['1a0', '01a0'],
  ]);
});

it('bytes are joined and shown as text', () => {
  const bytes = ByteArrayContext.of([ByteArray.fromUTF8('ü'), new ByteArrayContext([0, 255]).toArrayBuffer()]);
  expect([...new Uint8Array(bytes.toArrayBuffer())]).toEqual([195, 188, 0, 255]);
  expect(bytes.toBase64()).toBe(Buffer.from([195, 188, 0, 255]).toString('base64'));
  // Keeps the two bytes of 'ü' and appends 33, the code of '!'.
  expect(bytes.map((list) => list.slice(0, 2).concat([33])).toUTF8()).toBe('ü!');
});

describe('AES', () => {
  it('speaks what devices speak: AES-256-ECB', () => {
    const translator = CryptoAESTranslator.createRandom256Bit();
    // ECB takes no initialization vector, hence null. Equal key and text give equal output, so the
    // two ciphertexts can be compared directly.
    const device = createCipheriv('aes-256-ecb', Buffer.from(translator.key), null);
    const sent = device.update('{"name":"Küche"}', 'utf8', 'base64') + device.final('base64');
    expect(translator.encryptBase64('{"name":"Küche"}')).toBe(sent);
    expect(translator.decryptBase64(sent)).toBe('{"name":"Küche"}');
    expect(() => CryptoAESTranslator.createRandom256Bit().decryptBase64(sent)).toThrow();
  });

  it('keeps own texts: readable with the same key text only, never the same twice', () => {
    const sealed = CryptoAESTranslator.fromUUID('phone').encrypt('Küche', 'failed');
    expect(CryptoAESTranslator.fromUUID('phone').decrypt(sealed, 'failed')).toBe('Küche');
    // Sealing the same text twice must differ, so stored values can't be compared to find out
    // whether texts are equal.
    expect(CryptoAESTranslator.fromUUID('phone').encrypt('Küche', 'failed')).not.toBe(sealed);
    expect(CryptoAESTranslator.fromUUID('other').decrypt(sealed, 'failed')).toBe('failed');
    expect(CryptoAESTranslator.fromUUID('phone').decrypt('not sealed', 'failed')).toBe('failed');
    expect(() => CryptoAESTranslator.fromUUID('')).toThrow('EMPTY_KEY');
  });
});

it('RSA takes the key from a certificate, as PEM or as its bare text', () => {
  const { publicKey, privateKey } = forge.pki.rsa.generateKeyPair(1024);
  const certificate = forge.pki.createCertificate();
  certificate.publicKey = publicKey;
  certificate.sign(privateKey, forge.md.sha256.create());
  const pem = forge.pki.certificateToPem(certificate);
  // Removing the marker lines and all whitespace leaves the bare base64 body.
  const bare = pem.replace(/-----.*-----/g, '').replace(/\s/g, '');
  for (const text of [pem, bare, forge.pki.publicKeyToPem(publicKey)]) {
    // node-forge returns decrypted bytes as a string with one character per byte, so 0, 255 and 7
    // appear as escapes.
    expect(privateKey.decrypt(CryptoRSA.encrypt(text, [0, 255, 7]))).toBe('\0\xff\x07');
  }
});

describe('archives', () => {
  /** One entry as common archivers write it. */
  function entry(name: string, content: string, type = '0'): Buffer {
    const header = Buffer.alloc(512);
    header.write(name.split('/').at(-1)!, 0);
    header.write(`${content.length.toString(8).padStart(11, '0')}\0`, 124);
    // The tar checksum counts its own field as eight spaces, so these must be in place before the
    // sum is taken.
    header.write('        ', 148);
    header.write(type, 156);
    header.write('ustar\0' + '00', 257);
    header.write(name.split('/').slice(0, -1).join('/'), 345);
    const sum = header.reduce((total, byte) => total + byte, 0);
    header.write(`${sum.toString(8).padStart(6, '0')}\0 `, 148);
    // Content is padded to full 512-byte blocks: 600 bytes get 424 more. The outer remainder keeps
    // empty content from getting a whole extra block.
    return Buffer.concat([header, Buffer.from(content), Buffer.alloc((512 - (content.length % 512)) % 512)]);
  }
  // Type '5' marks a directory, which must not show up among the files. Two zero blocks end the
  // archive.
  const archive = Buffer.concat([
    entry('fw', '', '5'),
    entry('fw/image.bin', 'x'.repeat(600)),
    entry('sign', 'ok'),
    Buffer.alloc(1024),
  ]);
  const unpack = async (tar: Buffer) => (await Tarball.ungzip(new Uint8Array(gzipSync(tar)))).readAllFiles();

  it('give their files', async () => {
    const files = await unpack(archive);
    expect(files.map(({ baseName, name, size }) => [baseName, name, size])).toEqual([
      ['image.bin', 'fw/image.bin', 600],
      ['sign', 'sign', 2],
    ]);
    expect(ByteArray.toUTF8(files[1].content)).toBe('ok');
  });

  it('fail when they are damaged', async () => {
    // Two headers take 1024 bytes, so only 176 of the 600 content bytes are left.
    await expect(unpack(archive.subarray(0, 1200))).rejects.toThrow('DAMAGED');
    await expect(unpack(Buffer.from('no archive'))).rejects.toThrow('DAMAGED');
    // Here the compressed data is cut, not the archive inside it, so the test asks for a failure
    // without naming its message.
    await expect(Tarball.ungzip(new Uint8Array(gzipSync(archive)).slice(0, 60))).rejects.toThrow();
  });
});
