import { Pipe, PipeTransform } from '@angular/core';
import { biometricTypeDisplayName } from '../models/biometrics';

@Pipe({ name: 'biometricDisplayName' })
export class BiometricDisplayNamePipe implements PipeTransform {
  readonly transform = biometricTypeDisplayName;
}
