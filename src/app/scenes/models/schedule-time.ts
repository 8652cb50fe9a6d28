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

const weekdays = ['Su', 'M', 'T', 'W', 'Th', 'F', 'Sa'];

export function indexToWeekday(index: unknown): string {
  return weekdays[Number(index)] ?? weekdays[0];
}

export function scheduleDatePeriod(hour: number): 'AM' | 'PM' {
  return hour >= 12 ? 'PM' : 'AM';
}

/** "30m after", or "+30m" for short. */
export function scheduleOffset(minutes: number, short = false): string {
  if (!minutes) return '';
  const amount = `${Math.abs(minutes)}m`;
  if (short) return (minutes < 0 ? '-' : '+') + amount;
  return `${amount} ${minutes < 0 ? 'before' : 'after'}`;
}

/** The moment of a clock time on a day without a clock change, so that no time is skipped or shifted. */
export function clockTime(hour: number, minute: number): Date {
  return new Date(2001, 0, 15, hour, minute);
}

/** "7:05" of 19:05; AM or PM is shown apart. */
export function formatClockTime(time: Date): string {
  return `${time.getHours() % 12 || 12}:${String(time.getMinutes()).padStart(2, '0')}`;
}

/** The clock time, or the event that the time is measured from. */
export function scheduleTime(timeType: unknown, minute: number, hour: number): string {
  const type = sanitizeScheduleTimeType(timeType);
  if (type === ScheduleTimeType.absolute) return formatClockTime(clockTime(hour, minute));
  return type[0] + type.slice(1).toLowerCase();
}

/** What stands small beside it: AM or PM, or the offset from the event. */
export function scheduleTimeDetail(timeType: unknown, minute: number, hour: number): string {
  return sanitizeScheduleTimeType(timeType) === ScheduleTimeType.absolute
    ? scheduleDatePeriod(hour)
    : scheduleOffset(minute);
}

/** The hour of the day; 12 AM is midnight. */
export function toHourOfDay(hour: number, period: 'AM' | 'PM'): number {
  return (hour % 12) + (period === 'PM' ? 12 : 0);
}
