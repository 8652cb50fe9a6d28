import { Pipe, PipeTransform } from '@angular/core';
import { injectTranslate } from '../../ui/language/inject-translate';
import { formatClockTime, sanitizeScheduleTimeType, ScheduleTimeType } from '../models/schedule-time';
import { ScheduleTimeBoundary } from '../models/schedule-time-context';

/** "30 minutes before Sunset", or what to do for a clock time. The summary is "7:05" or "Sunset" alone. */
@Pipe({ name: 'scheduleTimeTitle', pure: false })
export class ScheduleTimeTitlePipe implements PipeTransform {
  private readonly translate = injectTranslate();

  transform(time: number | undefined, timeType: unknown, isSummary = false): string {
    const type = sanitizeScheduleTimeType(timeType);
    if (type === ScheduleTimeType.absolute) {
      return isSummary ? formatClockTime(new Date(time ?? 0)) : `${this.translate('SELECT_TIME')}:`;
    }
    if (isSummary) return this.translate(type);
    if (!time) return this.translate(`TIME_OF_DAY.AT_${type}`);
    return this.translate(`TIME_OF_DAY.${time < 0 ? 'BEFORE' : 'AFTER'}_${type}`, { minutes: Math.abs(time) });
  }
}

/** "Set Start Time", or "Start Time" for short. */
@Pipe({ name: 'schedulePeriodTitle', pure: false })
export class SchedulePeriodTitlePipe implements PipeTransform {
  private readonly translate = injectTranslate();

  transform(period: string | undefined, isShort = false): string {
    const isStart = period?.toUpperCase() === ScheduleTimeBoundary.start;
    const [long, short] = isStart ? ['SET_START_TIME', 'START_TIME'] : ['SET_END_TIME', 'END_TIME'];
    return this.translate(isShort ? short : long);
  }
}
