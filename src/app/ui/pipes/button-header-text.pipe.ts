import { inject, Pipe, PipeTransform } from '@angular/core';
import { TranslateService } from '@ngx-translate/core';

/** The title of the pages about one button of a four-button controller: "Button 2". */
@Pipe({ name: 'buttonHeaderText' })
export class ButtonHeaderTextPipe implements PipeTransform {
  private readonly translate = inject(TranslateService);

  transform(number?: number | null): string {
    return number ? `${this.translate.instant('BUTTON')} ${number}` : this.translate.instant('UNCONFIGURED_BUTTON');
  }
}
