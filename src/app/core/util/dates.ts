import { optNiceTry } from './errors';
import { pageLanguage } from './language';

export interface DateRange {
  start: Date;
  end: Date;
}

const DAY_MS = 24 * 60 * 60 * 1000;

/** A new date at local midnight. */
export function startOfDay(date: Date): Date {
  return new Date(date.getFullYear(), date.getMonth(), date.getDate());
}

export function startOfMonth(date: Date): Date {
  return new Date(date.getFullYear(), date.getMonth(), 1);
}

/** Today in a time zone, at local midnight. A zone that this phone doesn't know counts as its own. */
export function todayIn(timeZone: string): Date {
  const now = new Date();
  const read = (part: 'year' | 'month' | 'day') =>
    Number(now.toLocaleDateString('en-US', { timeZone, [part]: 'numeric' }));
  return optNiceTry(() => new Date(read('year'), read('month') - 1, read('day'))) ?? startOfDay(now);
}

/** Moves the given date and returns it. */
export function addDays(date: Date, days: number): Date {
  return keepingDayStart(date, () => date.setDate(date.getDate() + days));
}

/** Moves the given date and returns it. A day that the new month lacks becomes its last one. */
export function addMonths(date: Date, months: number): Date {
  return keepingDayStart(date, () => {
    const day = date.getDate();
    date.setMonth(date.getMonth() + months, 1);
    const lastDay = new Date(date.getFullYear(), date.getMonth() + 1, 0).getDate();
    date.setDate(Math.min(day, lastDay));
  });
}

/** Some countries change the clock at midnight. That day starts at one o'clock, and those after it at midnight again. */
function keepingDayStart(date: Date, move: () => void): Date {
  const isDayStart = date.getTime() === startOfDay(date).getTime();
  move();
  if (isDayStart) date.setHours(0, 0, 0, 0);
  return date;
}

/** The seed, then what the step makes of each date before. The step may change the date that it gets. */
export function buildDateSequence(seed: Date, count: number, step: (date: Date) => Date): Date[] {
  const dates: Date[] = [];
  for (let next = new Date(seed); dates.length < count; next = new Date(step(new Date(next)))) dates.push(next);
  return dates;
}

export function rangeLength(range: DateRange): number {
  return range.end.getTime() - range.start.getTime();
}

/** Rounded, since days on which the clock changes are an hour shorter or longer. */
export function lengthInDays(length: number): number {
  return Math.round(length / DAY_MS);
}

/** The next local midnight. */
export function latestDateBound(): Date {
  return addDays(startOfDay(new Date()), 1);
}

/** Dates that were stored are texts. */
export function dateSortValue(date: Date | string | number): number {
  return new Date(date).getTime();
}

export function toEnergyApiDate(date: Date | string | number): string {
  return new Date(date).toISOString();
}

/** Such as "4/15". */
export function toDayLabel(date: Date): string {
  return date.toLocaleDateString(pageLanguage(), { month: 'numeric', day: 'numeric' });
}

/** The items whose date lies in the range, both ends included. */
export function filterByDateRange<T>(
  range: DateRange,
  items: readonly T[],
  getDate: (item: T) => Date | string | number,
): T[] {
  return items.filter((item) => {
    const time = dateSortValue(getDate(item));
    return time >= range.start.getTime() && time <= range.end.getTime();
  });
}
