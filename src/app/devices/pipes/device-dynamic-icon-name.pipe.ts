import { Pipe, PipeTransform } from '@angular/core';
import {
  DeviceIconName,
  DeviceIconSource,
  getDeviceIconName,
  getDeviceIconNameForRecord,
} from '../models/device-icons';

/** Takes a device record, which can change in place, or an icon name and a model. */
@Pipe({ name: 'deviceDynamicIconName', pure: false })
export class DeviceDynamicIconNamePipe implements PipeTransform {
  transform(device: DeviceIconSource | string | null | undefined, model?: string): DeviceIconName {
    return typeof device === 'object' ? getDeviceIconNameForRecord(device) : getDeviceIconName(device, model);
  }
}
