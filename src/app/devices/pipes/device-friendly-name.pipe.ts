/*
 * Turns a device model into its translated display name.
 */
import { Pipe, PipeTransform } from '@angular/core';
import { injectTranslate } from '../../ui/language/inject-translate';
import { getDeviceTypeDisplayName } from '../models/device-models';

/**
 * Impure, so the name is looked up again at each change detection, even for an unchanged model.
 */
@Pipe({ name: 'deviceFriendlyName', pure: false })
export class DeviceFriendlyNamePipe implements PipeTransform {
  private readonly translate = injectTranslate();

  transform(model: unknown): string {
    return this.translate(getDeviceTypeDisplayName(model));
  }
}
