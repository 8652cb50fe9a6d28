/*
 * Supplies translated titles for the times and the period limits of a schedule. Both pipes are
 * impure, so that a title can change with the language while its arguments stay the same.
 */
import { Pipe, PipeTransform } from '@angular/core';
import { injectTranslate } from '../../ui/language/inject-translate';
import { scheduleTimeTitle } from '../models/schedule-time';
import { ScheduleTimeBoundary } from '../models/schedule-time-context';

@Pipe({ name: 'scheduleTimeTitle', pure: false })
export class ScheduleTimeTitlePipe implements PipeTransform {
  private readonly translate = injectTranslate();

  transform(time: number | undefined, timeType: unknown, isSummary = false): string {
    return scheduleTimeTitle(time, timeType, this.translate, isSummary);
  }
}

/** "Set Start Time", or "Start Time" for short. */
@Pipe({ name: 'schedulePeriodTitle', pure: false })
export class SchedulePeriodTitlePipe implements PipeTransform {
  private readonly translate = injectTranslate();

  transform(period: string | undefined, isShort = false): string {
    // Upper and lower case count alike. Any other value, `undefined` included, gets the title for
    // the end.
    const isStart = period?.toUpperCase() === ScheduleTimeBoundary.start;
    const [long, short] = isStart ? ['SET_START_TIME', 'START_TIME'] : ['SET_END_TIME', 'END_TIME'];
    return this.translate(isShort ? short : long);
  }
}
