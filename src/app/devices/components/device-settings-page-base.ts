import { Directive, input, viewChild } from '@angular/core';
import { idFromAddress } from '../../core/util/values';
import { DeviceSettingsComponent } from './device-settings.component';

/** A page around the shared device settings, for the device in its address. */
@Directive()
export abstract class DeviceSettingsPageBase {
  private readonly settings = viewChild.required(DeviceSettingsComponent);
  readonly id = input(0, { transform: idFromAddress });

  ionViewWillEnter(): Promise<void> {
    return this.settings().enter();
  }
}
