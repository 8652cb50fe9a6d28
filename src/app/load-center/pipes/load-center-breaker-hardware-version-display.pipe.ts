/*
 * Turns a hardware version into its label; being impure, it runs at each check, since the
 * translation can change while the version stays the same.
 */
import { Pipe, PipeTransform } from '@angular/core';
import { injectTranslate } from '../../ui/language/inject-translate';
import { getBreakerHardwareTypeLabel } from '../models/breaker-types';

@Pipe({ name: 'loadCenterBreakerHardwareVersionDisplay', pure: false })
export class LoadCenterBreakerHardwareVersionDisplayPipe implements PipeTransform {
  private readonly translate = injectTranslate();

  transform(version: unknown): string {
    return getBreakerHardwareTypeLabel(version, this.translate);
  }
}
