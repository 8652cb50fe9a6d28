import { inject, Pipe, PipeTransform } from '@angular/core';
import { TranslateService } from '@ngx-translate/core';
import { DeviceStatusSource, getDeviceStatusText } from '../models/device-status';

/** "On, 40%", "Off" … of a record that changes in place. */
@Pipe({ name: 'iotSwitchStatus', pure: false })
export class IotSwitchStatusPipe implements PipeTransform {
  private readonly translations = inject(TranslateService);

  transform(device: DeviceStatusSource | null | undefined): string {
    return getDeviceStatusText(device, (key) => this.translations.instant(key));
  }
}
