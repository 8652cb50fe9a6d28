/*
 * Builds the translated title for a controller button from its number.
 */
import { Pipe, PipeTransform } from '@angular/core';
import { injectTranslate } from '../../ui/language/inject-translate';

/** The title of a controller button's pages: "Button 2". */
@Pipe({ name: 'buttonHeaderText' })
export class ButtonHeaderTextPipe implements PipeTransform {
  private readonly translate = injectTranslate();

  transform(buttonNumber: number | null | undefined): string {
    // A 0 counts as missing, like null and undefined, so button numbers must start at 1.
    return buttonNumber ? `${this.translate('BUTTON')} ${buttonNumber}` : this.translate('UNCONFIGURED_BUTTON');
  }
}
