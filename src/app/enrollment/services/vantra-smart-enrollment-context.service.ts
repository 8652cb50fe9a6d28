import { Injectable } from '@angular/core';
import { IotSwitchModelType } from '../../devices/models/device-models';
import { DeviceEnrollmentFlowType, VantraSmartEnrollmentApiType } from '../models/enrollment-types';

/** What was chosen for the set-up that is under way. */
@Injectable({ providedIn: 'root' })
export class VantraSmartEnrollmentContextService {
  /** The kind of device, chosen before the question of its generation. */
  preliminaryModelType: string | null = null;
  targetModelType = '';
  targetApiType = VantraSmartEnrollmentApiType.NONE;
  flowType = DeviceEnrollmentFlowType.STANDARD;

  initializeModelType(modelType?: string | null): void {
    this.targetModelType = modelType || IotSwitchModelType.PLUG_DIMMER;
  }
}
