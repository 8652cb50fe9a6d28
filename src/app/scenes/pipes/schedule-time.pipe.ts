import { Pipe, PipeTransform } from '@angular/core';
import { scheduleTime } from '../models/schedule-time';

@Pipe({ name: 'scheduleTime' })
export class ScheduleTimePipe implements PipeTransform {
  readonly transform = scheduleTime;
}
