import { inject, Pipe, PipeTransform } from '@angular/core';
import { TranslateService } from '@ngx-translate/core';

/** The title of a controller button's pages: "Button 2". */
@Pipe({ name: 'buttonHeaderText' })
export class ButtonHeaderTextPipe implements PipeTransform {
  private readonly translations = inject(TranslateService);

  transform(buttonNumber: number | null | undefined): string {
    return buttonNumber
      ? `${this.translations.instant('BUTTON')} ${buttonNumber}`
      : this.translations.instant('UNCONFIGURED_BUTTON');
  }
}
