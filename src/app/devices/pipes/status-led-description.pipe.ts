import { Pipe, PipeTransform } from '@angular/core';
import { injectTranslate } from '../../ui/language/inject-translate';

interface DescribedOption {
  value: unknown;
  description?: string;
  descriptionParams?: Record<string, number>;
}

/** What the chosen value of a setting means; of the first option when none has that value. */
@Pipe({ name: 'statusLedDescription' })
export class StatusLedDescriptionPipe implements PipeTransform {
  private readonly translate = injectTranslate();

  transform(options: readonly DescribedOption[], value: unknown): string {
    const option = options.find((candidate) => candidate.value === value) ?? options[0];
    return option?.description ? this.translate(option.description, option.descriptionParams) : '';
  }
}
