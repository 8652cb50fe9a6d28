import { Bytes } from '../../core/util/bytes';
import { CryptoAESTranslator, CryptoRSA } from '../../core/util/cipher';
import { assert } from '../../core/util/errors';
import { isHttpSuccessEntry } from '../../core/util/http-like';
import { getLoggerForName, Logger } from '../../core/util/logging';
import { HttpTransport, Signature, WireReply } from '../json-socket/http-transport';
import { JsonSocket } from '../json-socket/json-socket';
import { TransformLayer } from '../json-socket/transform-layer';
import { DirectJsonApiUtility } from './device-requests';

/** The envelope in which every request and reply of an encrypted session travels. */
export const encryptionConfig: Signature = { method: 'PUT', url: DirectJsonApiUtility.routeEncrypted() };

export interface TransportJobConfig {
  /** Names the logger. */
  tag: string;
  /** By default a reply with a success code. */
  isValidResponse: (reply: WireReply) => boolean;
  /** Hands the wrapped key to the device. By default refused, for peers that know no encryption. */
  onSetEncryptionKey: (wrappedKey: string) => Promise<unknown>;
  /** By default the devices' envelope. */
  encryptionLayer: TransformLayer;
}

/** Devices send their certificate in Base64; one that isn't is taken as it came. */
export function decodeCertificate(certificate: string, logger: Logger): string {
  logger.trace('base64-decoding certificate...');
  try {
    certificate = atob(certificate);
  } catch (error) {
    logger.error(`caught error while attempting to base64-decode certificate: ${String(error)}`);
  }
  logger.trace(`returning raw certificate text: ${certificate}`);
  return certificate;
}

/** A transport on its own socket, plain at first, and the key exchange that encrypts it. */
export abstract class EncryptedSession {
  readonly config: TransportJobConfig;
  readonly logger: Logger;
  readonly http = new HttpTransport();
  readonly jsonSocket = new JsonSocket();

  onGenerateTranslator = () => CryptoAESTranslator.createRandom256Bit();
  /** Gives a text of one character a byte. */
  onEncryptTranslatorKey = (certificate: string, key: Bytes) => CryptoRSA.encrypt(certificate, key);

  private currentTranslator = this.onGenerateTranslator();
  /** An exchange that a broken link left waiting must not touch the session of the next link. */
  private exchange?: object;

  constructor(config: Partial<TransportJobConfig> & { tag: string }) {
    this.config = {
      isValidResponse: isHttpSuccessEntry,
      onSetEncryptionKey: () => Promise.reject(new Error('encryption_unsupported')),
      encryptionLayer: TransformLayer.createLayer(
        (record) => this.encryptJsonRequest(record),
        (record) => this.decryptJsonResponse(record),
      ),
      ...config,
    };
    this.logger = getLoggerForName(`JsonSocketTransportLayer <${config.tag}>`);
    this.http.setSocketRequestSource(this.jsonSocket);
  }

  get translator(): CryptoAESTranslator {
    return this.currentTranslator;
  }

  addEncryptionLayer(): void {
    TransformLayer.addTransformLayer(this.http, this.config.encryptionLayer);
  }

  removeEncryptionLayer(): void {
    this.exchange = undefined;
    TransformLayer.removeTransformLayer(this.http, this.config.encryptionLayer);
  }

  regenerateAESKey(): number[] {
    this.currentTranslator = this.onGenerateTranslator();
    return this.translator.key;
  }

  generateRsaEncryptedKey(certificate: string): string {
    this.logger.debug(`getRsaEncryptedKey() using certificate: ${certificate}`);
    return btoa(this.onEncryptTranslatorKey(certificate, this.regenerateAESKey()));
  }

  encryptJsonRequest(record: unknown): unknown {
    try {
      return { ...encryptionConfig, body: { message: this.translator.encryptBase64(JSON.stringify(record)) } };
    } catch (error) {
      this.logger.warn(`failed to encrypt JSON request: ${String(error)}`);
      throw error;
    }
  }

  /** What is no envelope, or cannot be opened, passes unchanged. */
  decryptJsonResponse(record: unknown): unknown {
    if (!HttpTransport.isMatchingSignature(encryptionConfig, record)) {
      this.logger.warn('response does not match encryption signature, skipping decrypt');
      return record;
    }
    try {
      return JSON.parse(this.translator.decryptBase64((record as WireReply<{ message: string }>).body.message));
    } catch (error) {
      // The parser's own message quotes the text, which may be a piece of a secret.
      this.logger.warn(`failed to decrypt JSON response: ${error instanceof SyntaxError ? error.name : String(error)}`);
      return record;
    }
  }

  /** Travels in plain, and leaves the session in plain when it fails. */
  protected async exchangeKey(loadCertificate: () => Promise<string> | string): Promise<unknown> {
    this.logger.debug('encryptSession()');
    this.logger.debug('removing previous encryption layer...');
    this.removeEncryptionLayer();
    const exchange = (this.exchange = {});
    const assertIsCurrent = () => assert(this.exchange === exchange, 'key_exchange_superseded');
    try {
      const certificate = await loadCertificate();
      assertIsCurrent();
      this.logger.debug('will generate and set encryption key...');
      const answer = await this.config.onSetEncryptionKey(this.generateRsaEncryptedKey(certificate));
      assertIsCurrent();
      this.logger.debug('encryption key set');
      this.addEncryptionLayer();
      return answer;
    } catch (error) {
      this.logger.warn('failed to set encryption key! -> ', error);
      throw error;
    }
  }
}
