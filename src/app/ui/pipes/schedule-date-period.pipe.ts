import { Pipe, PipeTransform } from '@angular/core';
import { scheduleDatePeriod } from '../../scenes/models/schedule-time';

@Pipe({ name: 'scheduleDatePeriod' })
export class ScheduleDatePeriodPipe implements PipeTransform {
  readonly transform = scheduleDatePeriod;
}
