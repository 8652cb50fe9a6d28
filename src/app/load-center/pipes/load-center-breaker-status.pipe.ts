import { Pipe, PipeTransform } from '@angular/core';
import { injectTranslate } from '../../ui/language/inject-translate';
import { Breaker } from '../models/breaker';
import { getBreakerStatusKey } from '../models/breaker-status';

/** "Normal", "Over Load Trip" … of a record that changes in place. */
@Pipe({ name: 'loadCenterBreakerStatus', pure: false })
export class LoadCenterBreakerStatusPipe implements PipeTransform {
  private readonly translate = injectTranslate();

  transform(breaker?: Breaker): string {
    return this.translate(getBreakerStatusKey(breaker));
  }
}
