import { HttpClient } from '@angular/common/http';
import { inject, Injectable } from '@angular/core';
import { cloudCall } from '../../cloud/cloud-call';
import { Firmware } from '../../cloud/models/firmware';
import { IotSwitch } from '../../cloud/models/iot-switch';
import { HcsAppApi } from '../../cloud/services';
import { AppPlatform } from '../../core/platform/app-platform';
import { NativeHttpClient } from '../../core/platform/plugins/native-http-client';
import { codedError } from '../../core/util/errors';
import { getLoggerForName } from '../../core/util/logging';
import { FirmwareAppId, FirmwareMetadataError } from '../models/firmware-metadata';
import { FirmwareVersionContext } from '../models/firmware-update';

const logger = getLoggerForName('DeviceFirmwareMetadataService');

const KEPT_FOR_MS = 10 * 60_000;
const TIMEOUT_MS = 10_000;

const complaints: Record<FirmwareMetadataError, string> = {
  INVALID_FIRMWARE_METADATA_INSTANCE: 'rejecting on invalid firmware instance!',
  INVALID_FIRMWARE_METADATA_ATTRS: 'rejecting on invalid firmware instance attributes!',
  DOWNLOAD_SIZE_MISMATCH: 'ERROR: downloaded file size does not match metadata size!',
};

function demand(condition: unknown, code: FirmwareMetadataError): asserts condition {
  if (condition) return;
  logger.error(complaints[code]);
  throw codedError(code);
}

/** Asks the cloud which firmware a device should run, and fetches its files. Answers are kept for ten minutes. */
@Injectable({ providedIn: 'root' })
export class DeviceFirmwareMetadataService {
  private readonly apps = inject(HcsAppApi);
  private readonly http = inject(HttpClient);
  private readonly nativeHttp = inject(NativeHttpClient);
  private readonly answers = new Map<string, { firmware?: Firmware; expires: number }>();

  async getFirmwareMetadata(
    appId: FirmwareAppId,
    modelType?: string,
    serial?: string | null,
    restrictedModel?: string,
  ): Promise<Firmware | undefined> {
    const key = [appId, modelType, serial, restrictedModel].filter(Boolean).join(':');
    const known = this.answers.get(key);
    if (known?.firmware && known.expires > Date.now()) return known.firmware;
    const reply = await cloudCall<Firmware | Firmware[]>(
      this.apps._getFirmware(appId, restrictedModel || null, serial || null, modelType || null, null),
      TIMEOUT_MS,
    );
    const firmware = Array.isArray(reply) ? reply[0] : reply;
    this.answers.set(key, { firmware, expires: Date.now() + KEPT_FOR_MS });
    return firmware;
  }

  getFirmwareMetadataForIotSwitch(device: Pick<IotSwitch, 'serial'>): Promise<Firmware | undefined> {
    return this.getFirmwareMetadata(FirmwareAppId.VANTRA_SMART, 'IotSwitch', device.serial);
  }

  getFirmwareMetadataForHomeKit(): Promise<Firmware | undefined> {
    return this.getFirmwareMetadata(FirmwareAppId.HOMEKIT);
  }

  async createIotSwitchUpdateContext(device: IotSwitch) {
    const metadata = await this.getFirmwareMetadataForIotSwitch(device);
    return { metadata, versionContext: FirmwareVersionContext.fromIotSwitch(device, metadata?.version) };
  }

  /** Only the length is checked here; the device checks hash and signature. */
  async downloadMetadataContent(metadata?: Partial<Firmware>): Promise<Uint8Array> {
    demand(metadata, FirmwareMetadataError.INVALID_FIRMWARE_METADATA_INSTANCE);
    const { fileUrl, size = 0 } = metadata;
    demand(fileUrl && Number.isInteger(size) && size > 0, FirmwareMetadataError.INVALID_FIRMWARE_METADATA_ATTRS);
    const image = await this.download(fileUrl);
    demand(image.length === size, FirmwareMetadataError.DOWNLOAD_SIZE_MISMATCH);
    return image;
  }

  async downloadMetadataSignature(metadata?: Partial<Firmware>): Promise<Uint8Array> {
    demand(metadata, FirmwareMetadataError.INVALID_FIRMWARE_METADATA_INSTANCE);
    demand(metadata.signature, FirmwareMetadataError.INVALID_FIRMWARE_METADATA_ATTRS);
    return this.download(metadata.signature);
  }

  private async download(url: string): Promise<Uint8Array> {
    if (AppPlatform.isNativeShell) return this.nativeHttp.downloadBytes(url, TIMEOUT_MS);
    return new Uint8Array(await cloudCall(this.http.get(url, { responseType: 'arraybuffer' }), TIMEOUT_MS));
  }
}
