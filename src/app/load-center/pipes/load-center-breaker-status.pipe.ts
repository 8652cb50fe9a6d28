import { inject, Pipe, PipeTransform } from '@angular/core';
import { TranslateService } from '@ngx-translate/core';
import { Breaker } from '../models/breaker';
import { getBreakerStatusKey } from '../models/breaker-status';

/** "Normal", "Over Load Trip" … of a record that changes in place. */
@Pipe({ name: 'loadCenterBreakerStatus', pure: false })
export class LoadCenterBreakerStatusPipe implements PipeTransform {
  private readonly translations = inject(TranslateService);

  transform(breaker?: Breaker): string {
    return this.translations.instant(getBreakerStatusKey(breaker));
  }
}
