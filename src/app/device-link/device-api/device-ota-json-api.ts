import { isPopulatedString } from '../../core/util/values';
import { HttpTransport, Signature, WireReply } from '../json-socket/http-transport';
import { JsonSocket } from '../json-socket/json-socket';
import type { VantraVoiceBleApi } from './vantra-voice-ble-api';

export enum DeviceOtaStatus {
  NONE = 'NONE',
  MANIFEST_REQUIRED = 'MANIFEST_REQUIRED',
  SIGNATURE_REQUIRED = 'SIGNATURE_REQUIRED',
  DOWNLOADING = 'DOWNLOADING',
  VERIFYING = 'VERIFYING',
  DOWNLOADED = 'DOWNLOADED',
  APPLYING = 'APPLYING',
  COMPLETE = 'COMPLETE',
  ERROR = 'ERROR',
}

export interface DeviceOtaManifest {
  version: string;
  hash: string;
  /** bytes */
  size: number;
}

export interface DeviceOtaStatusRecord extends DeviceOtaManifest {
  status: DeviceOtaStatus;
  /** Bytes received so far. */
  offset: number;
}

/** The body of the device's request for a part of the image. */
export interface DeviceOtaBlockRequest {
  version: string;
  offset: number;
  length: number;
  /** The bytes are wanted as frames on the firmware characteristic, each led by its offset in four bytes. */
  externalTransport?: boolean;
  /** Least ms between two frames. */
  maxSendInterval?: number;
  externalFramePayloadSize?: number;
}

/**
 * The routes of a firmware transfer. Once the manifest is accepted the roles turn: the device asks for signature and
 * blocks, and the app answers on the socket's JSON layer.
 */
export class DeviceOtaJsonApi {
  static readonly routeStatus = () => 'ota/status';
  static readonly routeManifest = () => 'ota/manifest';
  static readonly routeSignature = () => 'ota/signature';
  static readonly routeBlock = () => 'ota/block';
  static readonly routeTransferStatus = () => 'ota/transferStatus';

  constructor(private readonly transport: Pick<VantraVoiceBleApi, 'http' | 'jsonSocket' | 'sendRequest'>) {}

  static isValidManifest(manifest?: Partial<DeviceOtaManifest> | null): manifest is DeviceOtaManifest {
    return isPopulatedString(manifest?.version) && isPopulatedString(manifest.hash) && Number.isInteger(manifest.size);
  }

  static manifestsAreEqual(a?: Partial<DeviceOtaManifest> | null, b?: Partial<DeviceOtaManifest> | null): boolean {
    return DeviceOtaJsonApi.isValidManifest(a) && a.version === b?.version && a.hash === b.hash && a.size === b.size;
  }

  static generateOkResponse<Body>({ method, url }: Signature, body: Body): WireReply<Body> {
    return { body, code: 200, method, url };
  }

  static generateErrorResponse(
    { method, url }: Signature,
    code: number,
    error: unknown = '',
    message?: string,
  ): WireReply<{ error: unknown; message?: string }> {
    return { body: { error, message }, code, method, url };
  }

  get http(): HttpTransport {
    return this.transport.http;
  }

  get jsonSocket(): JsonSocket {
    return this.transport.jsonSocket;
  }

  getStatus(): Promise<DeviceOtaStatusRecord> {
    return this.send('GET', DeviceOtaJsonApi.routeStatus());
  }

  setStatusWithOptions(fields: Partial<DeviceOtaStatusRecord>): Promise<DeviceOtaStatusRecord> {
    return this.send('PUT', DeviceOtaJsonApi.routeStatus(), fields);
  }

  setStatus(status: DeviceOtaStatus): Promise<DeviceOtaStatusRecord> {
    return this.setStatusWithOptions({ status });
  }

  setManifest(manifest: DeviceOtaManifest): Promise<DeviceOtaStatusRecord> {
    return this.send('PUT', DeviceOtaJsonApi.routeManifest(), manifest);
  }

  private send(method: string, url: string, body?: object): Promise<DeviceOtaStatusRecord> {
    return this.transport.sendRequest(() =>
      this.http.request<DeviceOtaStatusRecord>({ method, url, options: { body } }),
    );
  }
}
