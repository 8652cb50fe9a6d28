import { formatDate } from '@angular/common';
import { Pipe, PipeTransform } from '@angular/core';
import { DateRange } from '../../core/util/dates';

/** Such as "Mar 1 - Mar 31", of a range or from a date until another, by default now. */
@Pipe({ name: 'loadCenterCostRangeText' })
export class LoadCenterCostRangeTextPipe implements PipeTransform {
  transform(from: DateRange | Date | undefined, until?: Date, format?: string, separator?: string): string {
    if (!from) return '';
    const dates = from instanceof Date ? [from, until ?? new Date()] : [from.start, from.end];
    return dates.map((date) => formatDate(date, format || 'MMM d', 'en-US')).join(separator || ' - ');
  }
}
