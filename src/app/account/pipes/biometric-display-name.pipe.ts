import { Pipe, PipeTransform } from '@angular/core';
import { injectTranslate } from '../../ui/language/inject-translate';
import { biometricTypeDisplayName } from '../models/biometrics';

@Pipe({ name: 'biometricDisplayName', pure: false })
export class BiometricDisplayNamePipe implements PipeTransform {
  private readonly translate = injectTranslate();

  transform(type: unknown): string {
    return biometricTypeDisplayName(type, this.translate);
  }
}
