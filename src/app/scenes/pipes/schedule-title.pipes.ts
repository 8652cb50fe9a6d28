import { inject, Pipe, PipeTransform } from '@angular/core';
import { TranslateService } from '@ngx-translate/core';
import { formatClockTime, sanitizeScheduleTimeType, scheduleTime, ScheduleTimeType } from '../models/schedule-time';
import { ScheduleTimeBoundary } from '../models/schedule-time-context';

/** "30 minutes before Sunset", or what to do for a clock time. The summary is "7:05" or "Sunset" alone. */
@Pipe({ name: 'scheduleTimeTitle', pure: false })
export class ScheduleTimeTitlePipe implements PipeTransform {
  private readonly translations = inject(TranslateService);

  transform(time: number | undefined, timeType: unknown, isSummary = false): string {
    const type = sanitizeScheduleTimeType(timeType);
    if (type === ScheduleTimeType.absolute) {
      return isSummary ? formatClockTime(new Date(time ?? 0)) : `${this.translations.instant('SELECT_TIME')}:`;
    }
    const event = scheduleTime(type, 0, 0);
    if (isSummary) return event;
    return time ? `${Math.abs(time)} minutes ${time < 0 ? 'before' : 'after'} ${event}` : `At ${event}`;
  }
}

/** "Set Start Time", or "Start Time" for short. */
@Pipe({ name: 'schedulePeriodTitle', pure: false })
export class SchedulePeriodTitlePipe implements PipeTransform {
  private readonly translations = inject(TranslateService);

  transform(period: string | undefined, isShort = false): string {
    const isStart = period?.toUpperCase() === ScheduleTimeBoundary.start;
    const [long, short] = isStart ? ['SET_START_TIME', 'START_TIME'] : ['SET_END_TIME', 'END_TIME'];
    return this.translations.instant(isShort ? short : long);
  }
}
