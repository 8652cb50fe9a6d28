/*
 * Each operation takes a ready description from deviceRequests, and the private send turns it into
 * a request on the http of one transport layer, which waits for the reply; the caller gets only
 * its body. The certificate and key calls also serve the encrypted session: encryptSession gives
 * the layer a way to fetch the certificate text, and the layer calls back through
 * onSetEncryptionKey to send the key.
 */
import { Observable } from 'rxjs';
import { HarlundDomainType } from '../../core/util/domains';
import { getLoggerForName } from '../../core/util/logging';
import { WireReply } from '../json-socket/http-transport';
import {
  DeviceRequest,
  deviceRequests,
  DirectJsonApiUtility as routes,
  getStaticRegisterKey,
  translateCloudTypeForWifiJoin,
} from './device-requests';
import { decodeCertificate, encryptionConfig } from './encrypted-session';
import { JsonSocketTransportLayer } from './json-socket-transport-layer';

const logger = getLoggerForName('VantraVoiceBleApi');

/**
 * Shorter than the 10 s that hold when a call passes no limit.
 */
const SCAN_CONTROL_TIMEOUT_MS = 4000;
const JOIN_IN_PROGRESS = 425;

/**
 * The local interface of switches, bridges, meters and voice dimmers over Bluetooth. An operation gives the body of
 * its reply; it rejects with a failing reply, or when none comes within 10 s.
 */
export class VantraVoiceBleApi {
  static readonly encryptionConfig = encryptionConfig;
  static readonly getStaticRegisterKey = getStaticRegisterKey;
  static readonly translateCloudTypeForWifiJoin = translateCloudTypeForWifiJoin;
  static readonly routeStatus = routes.routeStatus;
  static readonly routeConfigurationFinished = routes.routeConfigurationFinished;
  static readonly routeNetworks = routes.routeNetworks;
  static readonly routeWifiJoin = routes.routeWifiJoin;
  /**
   * The scan routes change their word order here: a search for routeWifiStartScan does not find
   * routeStartWifiNetworkScan.
   */
  static readonly routeWifiStartScan = routes.routeStartWifiNetworkScan;
  static readonly routeWifiStopScan = routes.routeStopWifiNetworkScan;
  static readonly routeHarlundCloudSetup = routes.routeHarlundCloudSetup;
  static readonly routeAmazonAttributes = routes.routeAmazonAttributes;
  static readonly routeAmazonStatus = routes.routeAmazonStatus;
  static readonly routeAmazonToken = routes.routeAmazonToken;
  static readonly routeCertificate = routes.routeCertificate;
  static readonly routeEncryptionKey = routes.routeEncryptionKey;

  private readonly job: JsonSocketTransportLayer = new JsonSocketTransportLayer({
    tag: logger.tag,
    // An arrow, because setEncryptionKey needs http, which is assigned only after this field.
    onSetEncryptionKey: (key) => this.setEncryptionKey(key),
  });

  /**
   * Has to stay below job: fields are set in order, and job would still be undefined.
   */
  readonly http = this.job.http;
  readonly jsonSocket = this.job.jsonSocket;

  getStatus() {
    return this.send(deviceRequests.status());
  }

  setConfigurationFinished(finished: boolean) {
    return this.send(deviceRequests.configurationFinished(finished));
  }

  startWifiNetworkScan() {
    return this.send(deviceRequests.startScan(), SCAN_CONTROL_TIMEOUT_MS);
  }

  stopWifiNetworkScan() {
    return this.send(deviceRequests.stopScan(), SCAN_CONTROL_TIMEOUT_MS);
  }

  /**
   * Unlike the scan calls, this leaves the limit to the caller; when it is left out, the default
   * holds.
   */
  getNetworks(cachedScanResults?: boolean, timeoutMs?: number) {
    return this.send(deviceRequests.networks(cachedScanResults), timeoutMs);
  }

  /** For a device that keeps its network. */
  setHarlundCloudSetup(domain?: HarlundDomainType, registerKey?: string) {
    return this.send(deviceRequests.cloudSetup(domain, registerKey));
  }

  setWifiCredentials(...join: Parameters<typeof deviceRequests.wifiJoin>) {
    return this.send(deviceRequests.wifiJoin(...join));
  }

  getAmazonAttributes() {
    return this.send(deviceRequests.amazonAttributes());
  }

  getAmazonStatus() {
    return this.send(deviceRequests.amazonStatus());
  }

  setAmazonToken(clientId: string, authorizationCode: string, redirectUri: string) {
    return this.send(deviceRequests.amazonToken(clientId, authorizationCode, redirectUri));
  }

  getCertificate() {
    return this.send(deviceRequests.certificate());
  }

  setEncryptionKey(key: string) {
    return this.send(deviceRequests.encryptionKey(key));
  }

  /**
   * A failed request rejects before anything is decoded.
   */
  async getRawCertificateText(): Promise<string> {
    return decodeCertificate((await this.getCertificate()).certificate, logger);
  }

  encryptSession(): Promise<unknown> {
    logger.trace('encryptSession()');
    return this.job.encryptSession(() => this.getRawCertificateText());
  }

  resetEncryptionLayer(): void {
    logger.trace('resetEncryptionLayer()');
    this.job.removeEncryptionLayer();
  }

  /**
   * Takes whatever was caught: null, undefined and errors without a code give false.
   */
  isWifiJoinInProgressError(error: unknown): boolean {
    return (error as Partial<WireReply> | null | undefined)?.code === JOIN_IN_PROGRESS;
  }

  /**
   * Takes a function, so the request is made only when the layer calls it. The reply's method, URL
   * and code are dropped here.
   */
  async sendRequest<Body>(request: () => Observable<WireReply<Body>>, timeoutMs?: number): Promise<Body> {
    return (await this.job.sendRequest(request, timeoutMs)).body;
  }

  /**
   * The reply type comes with the description, which is why the public methods need not name
   * theirs.
   */
  private send<Reply>({ method, url, body }: DeviceRequest<Reply>, timeoutMs?: number): Promise<Reply> {
    return this.sendRequest(() => this.http.request<Reply>({ method, url, options: { body } }), timeoutMs);
  }
}
