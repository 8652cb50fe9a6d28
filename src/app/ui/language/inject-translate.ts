import { inject } from '@angular/core';
import { TranslateService } from '@ngx-translate/core';
import type { Translate } from '../../core/util/language';

/** What functions of `models/` put their texts together with. */
export function injectTranslate(): Translate {
  const translations = inject(TranslateService);
  return (key, params) => translations.instant(key, params);
}
