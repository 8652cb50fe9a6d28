import { Pipe, PipeTransform } from '@angular/core';
import { injectTranslate } from '../../ui/language/inject-translate';
import { getGateTranslationKey } from '../models/password-rules';

/** The short text of a password rule, by the name of its gate. */
@Pipe({ name: 'owaspGateDescription' })
export class OwaspGateDescriptionPipe implements PipeTransform {
  static readonly getGateTranslationKey = getGateTranslationKey;
  private readonly translate = injectTranslate();

  transform(gateName: string): string {
    return this.translate(getGateTranslationKey(gateName));
  }
}
