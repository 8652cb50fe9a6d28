import { Pipe, PipeTransform } from '@angular/core';
import { getBreakerHardwareTypeLabel } from '../models/breaker-types';

@Pipe({ name: 'loadCenterBreakerHardwareVersionDisplay' })
export class LoadCenterBreakerHardwareVersionDisplayPipe implements PipeTransform {
  readonly transform = getBreakerHardwareTypeLabel;
}
