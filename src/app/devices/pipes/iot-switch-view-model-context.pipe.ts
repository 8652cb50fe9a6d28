/*
 * Wraps a device, even an incomplete one, in a view context.
 */
import { Pipe, PipeTransform } from '@angular/core';
import type { IotSwitch } from '../../cloud/models/iot-switch';
import { IotSwitchViewModelContext } from '../models/iot-switch-view-model-context';

@Pipe({ name: 'iotSwitchViewModelContext' })
export class IotSwitchViewModelContextPipe implements PipeTransform {
  transform(device: Partial<IotSwitch> | null | undefined): IotSwitchViewModelContext {
    // Another record gets a new context; the old one keeps its own.
    return new IotSwitchViewModelContext(() => device);
  }
}
