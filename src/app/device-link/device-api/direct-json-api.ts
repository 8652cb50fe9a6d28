/*
 * Offers the device operations as cold streams: a request goes out when its stream is subscribed
 * to, and again for each further subscription. The methods take a ready request from
 * deviceRequests and pass it to send, which merges the caller's options and runs it through the
 * shared job. Encrypting a session is the exception, a promise that fetches the certificate, sends
 * the wrapped key and then switches the job to encrypted traffic.
 */
import { firstValueFrom, Observable, timeout } from 'rxjs';
import { ByteArrayContext } from '../../core/util/bytes';
import { CryptoRSA } from '../../core/util/cipher';
import { HarlundDomainType } from '../../core/util/domains';
import { getLoggerForName } from '../../core/util/logging';
import { DeviceRequest, deviceRequests } from './device-requests';
import { DirectJsonSocket } from './direct-json-socket';
import { decodeCertificate } from './encrypted-session';

const logger = getLoggerForName('DirectJsonApi');

/** The devices' local interface as streams without a time-out. The members of `options` join a request's body. */
export class DirectJsonApi {
  /**
   * Must stay the first field, because http and jsonSocket below are read from it while the object
   * is built.
   */
  private readonly job: DirectJsonSocket = new DirectJsonSocket({
    tag: logger.tag,
    // The wrapped key goes out through this client's own route, on which the job has removed the
    // encryption layer by then.
    onSetEncryptionKey: (key) => this.setEncryptionKeyForResult(key),
  });

  readonly http = this.job.http;
  readonly jsonSocket = this.job.jsonSocket;

  getStatus(options?: object) {
    return this.send(deviceRequests.status(), options);
  }

  setConfigurationFinished(finished: boolean, options?: object) {
    return this.send(deviceRequests.configurationFinished(finished), options);
  }

  startWifiNetworkScan(options?: object) {
    return this.send(deviceRequests.startScan(), options);
  }

  stopWifiNetworkScan(options?: object) {
    return this.send(deviceRequests.stopScan(), options);
  }

  getNetworks(cachedScanResults = false, options?: object) {
    return this.send(deviceRequests.networks(cachedScanResults), options);
  }

  setHarlundCloudSetup(domain?: HarlundDomainType, registerKey?: string, options?: object) {
    return this.send(deviceRequests.cloudSetup(domain, registerKey), options);
  }

  setWifiCredentials(
    id: number,
    ssid: string,
    passphrase: string,
    securityType?: string,
    domain?: HarlundDomainType,
    registerKey?: string,
    options?: object,
  ) {
    return this.send(deviceRequests.wifiJoin(id, ssid, passphrase, securityType, domain, registerKey), options);
  }

  getAmazonAttributes(options?: object) {
    return this.send(deviceRequests.amazonAttributes(), options);
  }

  getAmazonStatus(options?: object) {
    return this.send(deviceRequests.amazonStatus(), options);
  }

  /** The address goes out under both spellings that firmware reads. */
  setAmazonToken(clientId: string, authorizationCode: string, redirectUri: string, options?: object) {
    const request = deviceRequests.amazonToken(clientId, authorizationCode, redirectUri);
    // The options come after redirectURI and can therefore replace it.
    return this.send(request, { redirectURI: redirectUri, ...options });
  }

  getCertificate(options?: object) {
    return this.send(deviceRequests.certificate(), options);
  }

  setEncryptionKey(key: string, type?: string, options?: object) {
    return this.send(deviceRequests.encryptionKey(key, type), options);
  }

  setEncryptionKeyForResult(key: string, type?: string, options?: object, timeoutMs = 5000): Promise<unknown> {
    // The stream itself has no limit, so without the time-out a silent device would keep the key
    // exchange waiting forever.
    return firstValueFrom(this.setEncryptionKey(key, type, options).pipe(timeout(timeoutMs)));
  }

  async getRawCertificateText(timeoutMs = 10_000): Promise<string> {
    const { certificate } = await firstValueFrom(this.getCertificate().pipe(timeout(timeoutMs)));
    return decodeCertificate(certificate, logger);
  }

  async encryptSession(timeoutMs?: number): Promise<unknown> {
    // The layer has to go before the certificate is requested, as a device without the current key
    // could not read an encrypted request. The job removes it again, but only once the certificate
    // has arrived. timeoutMs limits the certificate alone; sending the key has its own 5000 ms.
    this.resetEncryptionLayer();
    return this.job.encryptSession(await this.getRawCertificateText(timeoutMs));
  }

  resetEncryptionLayer(): void {
    // Also disowns a key exchange in progress, which then rejects instead of encrypting the
    // session.
    this.job.removeEncryptionLayer();
  }

  /** Mock servers hold no certificate, so they get the key unwrapped. */
  setMockEncryption(isMocked: boolean): void {
    // Takes effect at the next key exchange. Either way the result must have one character a byte,
    // because btoa refuses codes above 255.
    this.job.onEncryptTranslatorKey = (certificate, key) =>
      isMocked ? new ByteArrayContext(key).toByteText() : CryptoRSA.encrypt(certificate, key);
  }

  /**
   * Options are spread last, so they win over a member of the same name. The merged body is a new
   * object, and the request stays unchanged.
   */
  private send<Reply>({ method, url, body }: DeviceRequest<Reply>, options?: object): Observable<Reply> {
    return this.job.sendRequest(() =>
      this.http.request<Reply>({ method, url, options: { body: { ...body, ...options } } }),
    );
  }
}
