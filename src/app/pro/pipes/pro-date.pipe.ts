import { Pipe, PipeTransform } from '@angular/core';
import { pageLanguage } from '../../core/util/language';

const formats = {
  month: { month: 'short', year: 'numeric' },
  day: { month: 'short', day: 'numeric' },
  short: { dateStyle: 'short' },
} satisfies Record<string, Intl.DateTimeFormatOptions>;

/** "Mar 2026", "Mar 9" or "3/9/26" in the app's language; nothing for what is no date. */
@Pipe({ name: 'proDate' })
export class ProDatePipe implements PipeTransform {
  transform(value: Date | string | undefined, format: keyof typeof formats): string {
    const date = new Date(value ?? NaN);
    return Number.isNaN(date.getTime()) ? '' : date.toLocaleDateString(pageLanguage(), formats[format]);
  }
}
