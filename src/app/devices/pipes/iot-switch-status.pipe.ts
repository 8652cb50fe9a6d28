/*
 * Puts a device's state into words for templates, leaving the wording to getDeviceStatusText.
 */
import { Pipe, PipeTransform } from '@angular/core';
import { injectTranslate } from '../../ui/language/inject-translate';
import { DeviceStatusSource, getDeviceStatusText } from '../models/device-status';

/** "On, 40%", "Off" … of a record that changes in place. */
@Pipe({ name: 'iotSwitchStatus', pure: false })
export class IotSwitchStatusPipe implements PipeTransform {
  private readonly translate = injectTranslate();

  transform(device: DeviceStatusSource | null | undefined): string {
    // Only the key is passed on, so a text with parameters would not be filled in.
    return getDeviceStatusText(device, (key) => this.translate(key));
  }
}
