import { inject, Pipe, PipeTransform } from '@angular/core';
import { TranslateService } from '@ngx-translate/core';

interface DescribedOption {
  value: unknown;
  description?: string;
  descriptionParams?: Record<string, number>;
}

/** What the chosen value of a setting means; of the first option when none has that value. */
@Pipe({ name: 'statusLedDescription' })
export class StatusLedDescriptionPipe implements PipeTransform {
  private readonly translations = inject(TranslateService);

  transform(options: readonly DescribedOption[], value: unknown): string {
    const option = options.find((candidate) => candidate.value === value) ?? options[0];
    return option?.description ? this.translations.instant(option.description, option.descriptionParams) : '';
  }
}
