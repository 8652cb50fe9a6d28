/**
 * Everything here is synchronous and brings a large crypto package along. Lazily loaded features import this file as
 * usual; code that is loaded at the start gets it by `import()`, or the package would delay the first screen.
 */
import forge from 'node-forge';
import { ByteArray, ByteArrayContext, Bytes } from './bytes';
import { assert, optNiceTry } from './errors';

const toText = (bytes: Bytes) => new ByteArrayContext(bytes).toByteText();

const NONCE_BYTES = 12;
const TAG_BYTES = 16;

/** AES with a 256-bit key. Devices speak one form of it, texts that the app keeps for itself use another. */
export class CryptoAESTranslator {
  private constructor(readonly key: number[]) {}

  static createRandom256Bit(): CryptoAESTranslator {
    return new CryptoAESTranslator([...crypto.getRandomValues(new Uint8Array(32))]);
  }

  static fromUUID(uuid: string): CryptoAESTranslator {
    return CryptoAESTranslator.fromKeyText(uuid);
  }

  /** The same text gives the same key. An empty one would give everybody's key and is refused. */
  static fromKeyText(text: string): CryptoAESTranslator {
    assert(text, 'CryptoAESTranslator_ERR_EMPTY_KEY');
    const digest = forge.md.sha256.create().update(text, 'utf8').digest();
    return new CryptoAESTranslator(ByteArray.fromByteText(digest.getBytes()));
  }

  /** For devices. Fails when it can't be done. */
  encryptBase64(text: string): string {
    const cipher = forge.cipher.createCipher('AES-ECB', toText(this.key));
    cipher.start({ iv: '' });
    cipher.update(forge.util.createBuffer(text, 'utf8'));
    assert(cipher.finish(), 'CryptoAESTranslator_ERR_ENCRYPT');
    return btoa(cipher.output.getBytes());
  }

  /** For devices. Fails when the text isn't one that was encrypted with this key. */
  decryptBase64(text: string): string {
    const decipher = forge.cipher.createDecipher('AES-ECB', toText(this.key));
    decipher.start({ iv: '' });
    decipher.update(forge.util.createBuffer(atob(text)));
    assert(decipher.finish(), 'CryptoAESTranslator_ERR_DECRYPT');
    return decipher.output.toString();
  }

  /** For texts that the app keeps; a changed one is recognised. Gives the fallback when it can't be done. */
  encrypt<F>(text: string, fallback: F): string | F {
    return optNiceTry(() => {
      const iv = toText(crypto.getRandomValues(new Uint8Array(NONCE_BYTES)));
      const cipher = forge.cipher.createCipher('AES-GCM', toText(this.key));
      cipher.start({ iv, tagLength: TAG_BYTES * 8 });
      cipher.update(forge.util.createBuffer(text, 'utf8'));
      assert(cipher.finish(), 'CryptoAESTranslator_ERR_ENCRYPT');
      return btoa(iv + cipher.mode.tag.getBytes() + cipher.output.getBytes());
    }, fallback);
  }

  decrypt<F>(text: string, fallback: F): string | F {
    return optNiceTry(() => {
      const sealed = atob(text);
      const iv = sealed.slice(0, NONCE_BYTES);
      const tag = forge.util.createBuffer(sealed.slice(NONCE_BYTES, NONCE_BYTES + TAG_BYTES));
      const decipher = forge.cipher.createDecipher('AES-GCM', toText(this.key));
      decipher.start({ iv, tag, tagLength: TAG_BYTES * 8 });
      decipher.update(forge.util.createBuffer(sealed.slice(NONCE_BYTES + TAG_BYTES)));
      assert(decipher.finish(), 'CryptoAESTranslator_ERR_DECRYPT');
      return decipher.output.toString();
    }, fallback);
  }
}

/** 32 lower-case hexadecimal digits. */
export function md5Hex(text: string): string {
  return forge.md.md5.create().update(text, 'utf8').digest().toHex();
}

export const CryptoRSA = {
  /**
   * Encrypts for the owner of the certificate (PKCS#1 v1.5) and gives a text of one character a byte. The certificate,
   * or the bare public key, comes as PEM or as the Base64 text inside it.
   */
  encrypt(certificate: string, content: string | Bytes): string {
    const bytes = typeof content === 'string' ? forge.util.encodeUtf8(content) : toText(content);
    return publicKeyOf(certificate.trim()).encrypt(bytes, 'RSAES-PKCS1-V1_5');
  },
};

function publicKeyOf(certificate: string): forge.pki.rsa.PublicKey {
  const body = certificate.replace(/-----[^-]+-----/g, '').replace(/\s/g, '');
  const content = forge.asn1.fromDer(atob(body));
  const key =
    optNiceTry(() => forge.pki.certificateFromAsn1(content).publicKey) ?? forge.pki.publicKeyFromAsn1(content);
  return key as forge.pki.rsa.PublicKey;
}
