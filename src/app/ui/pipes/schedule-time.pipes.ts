import { Pipe, PipeTransform } from '@angular/core';
import { indexToWeekday, scheduleDatePeriod, scheduleOffset, scheduleTime } from '../../scenes/models/schedule-time';

/** "Th" for 4, counted from Sunday. */
@Pipe({ name: 'indexToWeekday' })
export class IndexToWeekdayPipe implements PipeTransform {
  readonly transform = indexToWeekday;
}

/** "AM" or "PM" of an hour. */
@Pipe({ name: 'scheduleDatePeriod' })
export class ScheduleDatePeriodPipe implements PipeTransform {
  readonly transform = scheduleDatePeriod;
}

/** "30m after", or "+30m" with the flag. */
@Pipe({ name: 'scheduleOffset' })
export class ScheduleOffsetPipe implements PipeTransform {
  readonly transform = scheduleOffset;
}

/** "7:05" or "Sunset", given time type, minute and hour. */
@Pipe({ name: 'scheduleTime' })
export class ScheduleTimePipe implements PipeTransform {
  readonly transform = scheduleTime;
}
