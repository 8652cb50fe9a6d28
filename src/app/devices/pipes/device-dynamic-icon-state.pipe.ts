/*
 * Offers getDeviceIconState to templates, with the function's own arguments and result.
 */
import { Pipe, PipeTransform } from '@angular/core';
import { getDeviceIconState } from '../models/device-icons';

@Pipe({ name: 'deviceDynamicIconState' })
export class DeviceDynamicIconStatePipe implements PipeTransform {
  readonly transform = getDeviceIconState;
}
