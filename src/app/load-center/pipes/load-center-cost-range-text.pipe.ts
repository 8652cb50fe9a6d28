import { Pipe, PipeTransform } from '@angular/core';
import { DateRange } from '../../core/util/dates';
import { pageLanguage } from '../../core/util/language';

const patternParts: Record<string, Intl.DateTimeFormatOptions> = {
  y: { year: 'numeric' },
  yy: { year: '2-digit' },
  yyyy: { year: 'numeric' },
  M: { month: 'numeric' },
  MM: { month: '2-digit' },
  MMM: { month: 'short' },
  MMMM: { month: 'long' },
  d: { day: 'numeric' },
  dd: { day: '2-digit' },
};

/** Without a pattern the month and the day, in the order of the language. */
function formatDate(date: Date, pattern?: string): string {
  const format = (options: Intl.DateTimeFormatOptions) => date.toLocaleDateString(pageLanguage(), options);
  if (!pattern) return format({ month: 'short', day: 'numeric' });
  return pattern.replace(/yyyy|yy?|M{1,4}|dd?/g, (part) => format(patternParts[part]));
}

/** Such as "Mar 1 - Mar 31", of a range or from a date until another, by default now. */
@Pipe({ name: 'loadCenterCostRangeText' })
export class LoadCenterCostRangeTextPipe implements PipeTransform {
  transform(from: DateRange | Date | undefined, until?: Date, format?: string, separator?: string): string {
    if (!from) return '';
    const dates = from instanceof Date ? [from, until ?? new Date()] : [from.start, from.end];
    return dates.map((date) => formatDate(date, format)).join(separator || ' - ');
  }
}
