import { ModelId, ModelManagerBase } from '../../core/records/model-manager-base';
import { FirmwareUpdateContext, FirmwareUpdateModelSchema } from '../../firmware/models/firmware-update';
import { isOtaStatusActive, OtaApplyCommand } from '../models/ota';

interface UpdatableDevice {
  id: number;
  apply_ota?: string | number;
  otaStatus?: unknown;
}

/** What the managers of switches, bridges and metering accessories have in common: their firmware. */
export abstract class DeviceManagerBase<T extends UpdatableDevice>
  extends ModelManagerBase<T>
  implements FirmwareUpdateModelSchema<T>
{
  abstract getHardbModelName(): string;
  abstract loadAllHardbModels(): Promise<unknown>;
  abstract parseHardbModelUpdateContext(device: T): Promise<FirmwareUpdateContext>;

  /** Has the device look for new firmware now. */
  forceFirmwareCheckById(id: ModelId): Promise<T> {
    return this.patch(id, { apply_ota: OtaApplyCommand.CHECK_FOR_UPDATE } as Partial<T>);
  }

  getAllHardbModels(): T[] {
    return this.table.values();
  }

  hardbModelHasActiveUpdate(device: T): boolean {
    return isOtaStatusActive(device.otaStatus);
  }

  forceHardbModelFirmwareCheck(device: T): Promise<T> {
    return this.forceFirmwareCheckById(device.id);
  }

  triggerHardbModelUpdate(device: T): Promise<T> {
    return this.installUpdate(device.id);
  }

  /** Has the device install the firmware that it has downloaded. */
  protected installUpdate(id: ModelId): Promise<T> {
    const order = { apply_ota: OtaApplyCommand.INSTALL_UPDATE } as Partial<T>;
    return this.patch(id, order, (device) => this.hardbModelHasActiveUpdate(device));
  }
}
