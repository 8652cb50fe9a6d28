/*
 * Offers `scheduleDatePeriod` to templates as a pure pipe, recomputed when an argument changes.
 */
import { Pipe, PipeTransform } from '@angular/core';
import { scheduleDatePeriod } from '../models/schedule-time';

@Pipe({ name: 'scheduleDatePeriod' })
export class ScheduleDatePeriodPipe implements PipeTransform {
  readonly transform = scheduleDatePeriod;
}
