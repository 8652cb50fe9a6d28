import { Pipe, PipeTransform } from '@angular/core';
import { scheduleOffset } from '../../scenes/models/schedule-time';

@Pipe({ name: 'scheduleOffset' })
export class ScheduleOffsetPipe implements PipeTransform {
  readonly transform = scheduleOffset;
}
