/*
 * Gives templates the text for a schedule's time, built by `scheduleTime`.
 */
import { Pipe, PipeTransform } from '@angular/core';
import { injectTranslate } from '../../ui/language/inject-translate';
import { scheduleTime } from '../models/schedule-time';

/**
 * Impure, because the result also depends on the language, which is no argument.
 */
@Pipe({ name: 'scheduleTime', pure: false })
export class ScheduleTimePipe implements PipeTransform {
  private readonly translate = injectTranslate();

  transform(timeType: unknown, minute: number, hour: number): string {
    return scheduleTime(timeType, minute, hour, this.translate);
  }
}
