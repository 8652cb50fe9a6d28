import { inject, Injectable } from '@angular/core';
import { cloudCall } from '../../cloud/cloud-call';
import { Firmware } from '../../cloud/models/firmware';
import { IotSwitch } from '../../cloud/models/iot-switch';
import { HcsAppApi } from '../../cloud/services';

const keptFor = 10 * 60_000;

/** Asks the cloud which firmware a device should run. Answers are kept for ten minutes. */
@Injectable({ providedIn: 'root' })
export class DeviceFirmwareMetadataService {
  private readonly apps = inject(HcsAppApi);
  private readonly answers = new Map<string, { firmware?: Firmware; expires: number }>();

  getFirmwareMetadataForIotSwitch(device: Pick<IotSwitch, 'serial'>): Promise<Firmware | undefined> {
    return this.getFirmwareMetadata('VANTRA_SMART', 'IotSwitch', device.serial);
  }

  getFirmwareMetadataForHomeKit(): Promise<Firmware | undefined> {
    return this.getFirmwareMetadata('HOMEKIT');
  }

  private async getFirmwareMetadata(
    appId: string,
    modelType?: string,
    serial?: string | null,
  ): Promise<Firmware | undefined> {
    const key = [appId, modelType, serial].filter(Boolean).join(':');
    const known = this.answers.get(key);
    if (known?.firmware && known.expires > Date.now()) return known.firmware;
    const reply = await cloudCall<Firmware | Firmware[]>(
      this.apps._getFirmware(appId, null, serial || null, modelType || null, null),
      10_000,
    );
    const firmware = Array.isArray(reply) ? reply[0] : reply;
    this.answers.set(key, { firmware, expires: Date.now() + keptFor });
    return firmware;
  }
}
