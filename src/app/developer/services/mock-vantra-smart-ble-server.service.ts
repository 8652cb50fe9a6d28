import { Injectable } from '@angular/core';
import { firstValueFrom, Observable, timeout } from 'rxjs';
import { sleep } from '../../core/util/async';
import { deepMerge } from '../../core/util/deep-merge';
import { rejectWith, throwTaggedError } from '../../core/util/errors';
import { isHttpSuccessEntry } from '../../core/util/http-like';
import { getLoggerForName } from '../../core/util/logging';
import { randomString } from '../../core/util/text';
import { optObject } from '../../core/util/values';
import {
  DeviceOtaBlockRequest,
  DeviceOtaJsonApi,
  DeviceOtaStatus,
  DeviceOtaStatusRecord,
} from '../../device-link/device-api/device-ota-json-api';
import { DeviceStatus, DirectJsonApiUtility } from '../../device-link/device-api/device-requests';
import { HttpTransport, WireRequest } from '../../device-link/json-socket/http-transport';
import { WiFiNetworkSecurityType } from '../../device-link/wifi/wifi-network-security';
import { JsonSocketResponseEngine } from './json-socket-response-engine';

const logger = getLoggerForName('MockVantraSmartBleServerService');

const initialStatus: DeviceStatus = {
  model: 'QVD01',
  serialNumber: '1000_1234_ABCD',
  version: '1.2.3',
  environment: 'prod',
  updateAvailable: true,
  updateVersion: '1.2.4',
  linkStatus: 'Connected',
  ssid: 'hareng',
  rssi: -47,
  IPv4Address: '192.168.1.100',
  IPv6Address: '',
  iotConnectionStatus: 'Subscribed',
  bleConfigState: 'Waiting',
  updates: false,
};

const networks = [
  { id: 0, ssid: 'hareng', securityType: ['psk'], rssi: -67 },
  { id: 1, ssid: 'Alder31', securityType: ['psk', 'wps'], rssi: -40 },
  { id: 2, ssid: 'Guest', securityType: [WiFiNetworkSecurityType.NONE], rssi: -25 },
  { id: 3, ssid: 'qvex07', securityType: ['ieee8021x'], rssi: -10 },
];

const FRAME_BYTES = 1024;
const FRAME_INTERVAL_MS = 5;
const DOWNLOAD_ERROR = 'signature_load_error';

type Request = Partial<WireRequest>;

/**
 * Stands in for a device at the far end of the Bluetooth socket, in a browser without hardware. It answers from a
 * table and knows no encryption. In OTA mode it pulls a firmware image from the app as a device does.
 */
@Injectable({ providedIn: 'root' })
export class MockVantraSmartBleServerService {
  readonly responseEngine = new JsonSocketResponseEngine('MockVantraVoiceBleServerService', (request) =>
    this.generateResponse(request),
  );

  deviceStatus!: DeviceStatus;
  otaStatus!: DeviceOtaStatusRecord;

  private readonly http = new HttpTransport();
  private readonly responseMap = new Map<string, object>();
  private isOtaMode = false;

  constructor() {
    this.http.setSocketRequestSource(this.responseEngine.jsonSocket);
    this.resetCachedAttributes();
  }

  get isOtaModeActive(): boolean {
    return this.isOtaMode;
  }

  set isOtaModeActive(isActive: boolean) {
    this.isOtaMode = isActive;
    this.responseEngine.ignoreRequests = false;
  }

  resetCachedAttributes(): void {
    this.deviceStatus = { ...initialStatus };
    this.resetOtaStatus();
    const { serialNumber, model } = this.deviceStatus;
    const bodies = {
      [DirectJsonApiUtility.routeStatus()]: this.deviceStatus,
      [DirectJsonApiUtility.routeNetworks()]: { networks },
      [DirectJsonApiUtility.routeAmazonAttributes()]: {
        deviceSerialNumber: serialNumber,
        productId: model,
        codeChallenge: randomString(26),
      },
      [DirectJsonApiUtility.routeAmazonStatus()]: {
        accountLink: 'ACTIVE',
        accountLinkError: 'SUCCESS',
        accessToken: randomString(64),
      },
      [DeviceOtaJsonApi.routeStatus()]: this.otaStatus,
    };
    this.responseMap.clear();
    for (const [url, body] of Object.entries(bodies)) this.setResponseBody('GET', url, body);
  }

  resetOtaStatus(): void {
    this.otaStatus = { hash: '', offset: 0, size: 0, status: DeviceOtaStatus.NONE, version: this.deviceStatus.version };
  }

  getResponseBody(method: string, url: string): object | undefined {
    return this.responseMap.get(`${method}:${url}`);
  }

  setResponseBody(method: string, url: string, body: object): void {
    this.responseMap.set(`${method}:${url}`, body);
  }

  generateResponse(message: unknown): unknown {
    const request = message as Request;
    return this.isOtaMode ? this.generateOtaResponse(request) : this.generateStandardResponse(request);
  }

  /** Writes succeed and are forgotten. */
  private generateStandardResponse(request: Request): unknown {
    const { method = '', url = '', body } = optObject(request) as Request;
    if (method === 'PUT' || method === 'POST') return { ...request, code: 200 };
    if (method !== 'GET') {
      logger.warn('generateResponse() fell into default case, echoing request');
      return request;
    }
    const canned = this.getResponseBody(method, url);
    return canned
      ? { ...request, code: 200, body: deepMerge(optObject(body) as object, canned) }
      : { ...request, code: 503 };
  }

  private generateOtaResponse(request: Request): unknown {
    const { method = '', url = '', body } = optObject(request) as Request;
    const fields = optObject(body) as DeviceOtaStatusRecord;
    const isStatus = url === DeviceOtaJsonApi.routeStatus();
    if (method === 'PUT' && isStatus) {
      this.otaStatus.status = fields.status;
      void this.processStatusChangeAsync(fields.status);
    } else if (method === 'PUT' && url === DeviceOtaJsonApi.routeManifest()) {
      this.responseEngine.ignoreRequests = true;
      Object.assign(this.otaStatus, fields, { offset: 0, status: DeviceOtaStatus.DOWNLOADING });
      void this.startOtaDownloadProcessAsync();
    } else if (method !== 'GET' || !isStatus) {
      return this.generateStandardResponse(request);
    }
    return DeviceOtaJsonApi.generateOkResponse({ method, url }, { ...this.otaStatus });
  }

  private async processStatusChangeAsync(status: DeviceOtaStatus): Promise<void> {
    await sleep(100);
    if (status === DeviceOtaStatus.COMPLETE || status === DeviceOtaStatus.NONE) this.resetOtaStatus();
  }

  private async startOtaDownloadProcessAsync(): Promise<void> {
    logger.debug('startOtaDownloadProcessAsync()');
    try {
      await this.startOtaDownloadProcess();
      logger.debug('startOtaDownloadProcessAsync() process complete!');
    } catch (error) {
      logger.fatal('startOtaDownloadProcessAsync() FATAL: ', error);
    }
    this.responseEngine.ignoreRequests = false;
  }

  /** The whole image is one block, whose frames are only waited for. */
  private async startOtaDownloadProcess(): Promise<void> {
    logger.debug('startOtaDownloadProcess()');
    await sleep(500);
    const signature = await successOf(this.http.get(DeviceOtaJsonApi.routeSignature()), 10_000);
    logger.debug('mock server successfully obtained signature: ', signature);

    const { offset, size, version } = this.otaStatus;
    if (offset < size) {
      const body: DeviceOtaBlockRequest = {
        version,
        offset,
        length: size,
        externalTransport: true,
        maxSendInterval: FRAME_INTERVAL_MS,
        externalFramePayloadSize: FRAME_BYTES,
      };
      const block = await successOf(this.http.get(DeviceOtaJsonApi.routeBlock(), { body }), 10_000);
      logger.debug('got block response: ', block);
      await sleep(FRAME_INTERVAL_MS * (Math.ceil(size / FRAME_BYTES) + Math.round(size / 1000)));
    }
    this.otaStatus.offset = size;

    const body = { status: DeviceOtaStatus.DOWNLOADED };
    const report = await successOf(this.http.put(DeviceOtaJsonApi.routeTransferStatus(), { body }), 30_000);
    logger.debug('mock server successfully obtained transferStatusUpdateResponse: ', report);
    this.otaStatus.version = this.deviceStatus.version = version;
  }
}

async function successOf(replies: Observable<unknown>, timeoutMs: number): Promise<unknown> {
  const reply = await rejectWith(firstValueFrom(replies.pipe(timeout(timeoutMs))), DOWNLOAD_ERROR);
  return isHttpSuccessEntry(reply) ? reply : throwTaggedError(reply, DOWNLOAD_ERROR);
}
