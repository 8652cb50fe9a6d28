import { Pipe, PipeTransform } from '@angular/core';
import { scheduleOffset } from '../models/schedule-time';

@Pipe({ name: 'scheduleOffset' })
export class ScheduleOffsetPipe implements PipeTransform {
  readonly transform = scheduleOffset;
}
