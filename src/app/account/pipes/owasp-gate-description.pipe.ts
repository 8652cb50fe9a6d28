import { inject, Pipe, PipeTransform } from '@angular/core';
import { TranslateService } from '@ngx-translate/core';
import { getGateTranslationKey } from '../models/password-rules';

/** The short text of a password rule, by the name of its gate. */
@Pipe({ name: 'owaspGateDescription' })
export class OwaspGateDescriptionPipe implements PipeTransform {
  static readonly getGateTranslationKey = getGateTranslationKey;
  private readonly translations = inject(TranslateService);

  transform(gateName: string): string {
    return this.translations.instant(getGateTranslationKey(gateName));
  }
}
