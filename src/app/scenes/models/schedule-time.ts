import { pageLanguage, type Translate } from '../../core/util/language';
import { createEnumSanitizer } from '../../core/util/values';

/** What a schedule's time is measured from. */
export enum ScheduleTimeType {
  /** `minute` is an offset in minutes, negative before the event; `hour` means nothing. */
  sunrise = 'SUNRISE',
  sunset = 'SUNSET',
  /** `hour` and `minute` are a clock time. */
  absolute = 'ABSOLUTE',
}

export const sanitizeScheduleTimeType = createEnumSanitizer(ScheduleTimeType, ScheduleTimeType.absolute);

export function indexToWeekday(index: unknown, translate: Translate): string {
  const weekdays = translate('WEEKDAY_LETTERS').split(' ');
  return weekdays[Number(index)] ?? weekdays[0];
}

export function scheduleDatePeriod(hour: number): 'AM' | 'PM' {
  return hour >= 12 ? 'PM' : 'AM';
}

/** "30m after", or "+30m" for short. */
export function scheduleOffset(minutes: number, translate: Translate, short = false): string {
  if (!minutes) return '';
  const amount = translate('MINUTES_SHORT', { minutes: Math.abs(minutes) });
  if (short) return (minutes < 0 ? '-' : '+') + amount;
  return `${amount} ${translate(minutes < 0 ? 'BEFORE' : 'AFTER')}`;
}

/** The moment of a clock time on a day without a clock change, so that no time is skipped or shifted. */
export function clockTime(hour: number, minute: number): Date {
  return new Date(2001, 0, 15, hour, minute);
}

const clockParts = (time: Date) => new Intl.DateTimeFormat(pageLanguage(), { timeStyle: 'short' }).formatToParts(time);

/** "7:05" of 19:05; AM or PM is shown apart. In French "19 h 05". */
export function formatClockTime(time: Date): string {
  const parts = clockParts(time).filter(({ type }) => type !== 'dayPeriod');
  return parts
    .map(({ value }) => value)
    .join('')
    .trim();
}

/** AM or PM as it is written, or nothing where hours count to 24. */
export function clockPeriod(time: Date): string {
  return clockParts(time).find(({ type }) => type === 'dayPeriod')?.value ?? '';
}

/** The clock time, or the event that the time is measured from. */
export function scheduleTime(timeType: unknown, minute: number, hour: number, translate: Translate): string {
  const type = sanitizeScheduleTimeType(timeType);
  return type === ScheduleTimeType.absolute ? formatClockTime(clockTime(hour, minute)) : translate(type);
}

/** What stands small beside it: AM or PM, or the offset from the event. */
export function scheduleTimeDetail(timeType: unknown, minute: number, hour: number, translate: Translate): string {
  return sanitizeScheduleTimeType(timeType) === ScheduleTimeType.absolute
    ? clockPeriod(clockTime(hour, 0))
    : scheduleOffset(minute, translate);
}

/** The hour of the day; 12 AM is midnight. */
export function toHourOfDay(hour: number, period: 'AM' | 'PM'): number {
  return (hour % 12) + (period === 'PM' ? 12 : 0);
}

/** "30 minutes before Sunset", or what to do for a clock time. The summary is "7:05" or "Sunset" alone. */
export function scheduleTimeTitle(
  time: number | undefined,
  timeType: unknown,
  translate: Translate,
  isSummary = false,
): string {
  const type = sanitizeScheduleTimeType(timeType);
  if (type === ScheduleTimeType.absolute) {
    return isSummary ? formatClockTime(new Date(time ?? 0)) : `${translate('SELECT_TIME')}:`;
  }
  if (isSummary) return translate(type);
  if (!time) return translate(`TIME_OF_DAY.AT_${type}`);
  return translate(`TIME_OF_DAY.${time < 0 ? 'BEFORE' : 'AFTER'}_${type}`, { minutes: Math.abs(time) });
}
