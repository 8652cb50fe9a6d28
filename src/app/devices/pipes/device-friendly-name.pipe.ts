import { Pipe, PipeTransform } from '@angular/core';
import { startCase } from '../../core/util/start-case';
import { getDeviceTypeDisplayName } from '../models/device-models';

@Pipe({ name: 'deviceFriendlyName' })
export class DeviceFriendlyNamePipe implements PipeTransform {
  transform(model: unknown): string {
    return startCase(getDeviceTypeDisplayName(model));
  }
}
