import { Pipe, PipeTransform } from '@angular/core';
import { scheduleTime } from '../../scenes/models/schedule-time';

@Pipe({ name: 'scheduleTime' })
export class ScheduleTimePipe implements PipeTransform {
  readonly transform = scheduleTime;
}
