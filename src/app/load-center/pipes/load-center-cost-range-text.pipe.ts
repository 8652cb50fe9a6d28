import { Pipe, PipeTransform } from '@angular/core';
import { DateRange } from '../../core/util/dates';

const dayFormat = new Intl.DateTimeFormat('en-US', { month: 'short', day: 'numeric' });

/** Such as "Mar 1 - Mar 31". */
@Pipe({ name: 'loadCenterCostRangeText' })
export class LoadCenterCostRangeTextPipe implements PipeTransform {
  transform(range: DateRange | undefined): string {
    return range ? `${dayFormat.format(range.start)} - ${dayFormat.format(range.end)}` : '';
  }
}
