import { Pipe, PipeTransform } from '@angular/core';
import { indexToWeekday } from '../models/schedule-time';

@Pipe({ name: 'indexToWeekday' })
export class IndexToWeekdayPipe implements PipeTransform {
  readonly transform = indexToWeekday;
}
