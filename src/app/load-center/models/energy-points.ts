import {
  addDays,
  addMonths,
  buildDateSequence,
  DateRange,
  dateSortValue,
  lengthInDays,
  rangeLength,
  startOfDay,
  startOfMonth,
} from '../../core/util/dates';
import { parseIntSafe } from '../../core/util/values';

/** The energy of one day or month, as the cloud tells it. */
export interface CloudEnergyPoint {
  /** Completes what the day, month and year leave open. */
  timestamp?: string | number;
  /** kWh */
  energyConsumption?: number;
  /** the day of the month, or a whole date */
  theDay?: string | number;
  /** 1 to 12 */
  theMonth?: string | number;
  theYear?: string | number;
}

export interface DatedEnergyPoint extends CloudEnergyPoint {
  /** The date that the point stands for. */
  timestamp: string;
  /** What the cloud sent in its place. */
  _hcsTimestamp?: string | number;
}

/** One day or month of a graph. */
export interface EnergySlot {
  start: Date;
  /** kWh */
  energyConsumption: number;
}

export function flattenEnergyPointDate(point: CloudEnergyPoint): DatedEnergyPoint {
  return { ...point, timestamp: computeEnergyPointDate(point).toISOString(), _hcsTimestamp: point.timestamp };
}

/** kWh */
export function sumEnergyConsumption(points: readonly CloudEnergyPoint[]): number {
  return points.reduce((sum, point) => sum + (point.energyConsumption ?? 0), 0);
}

/** From the last billing day to today, both at midnight. The billing day itself still ends the cycle before. */
export function getBillingCycleRange(billingDay: number, now = new Date()): DateRange {
  const end = startOfDay(now);
  const start = new Date(end.getFullYear(), end.getMonth(), Math.max(billingDay, 1));
  return { start: end.getDate() <= billingDay ? addMonths(start, -1) : start, end };
}

/** One slot a day, both ends of the range included. */
export function slotPointsForRange(points: readonly DatedEnergyPoint[], range: DateRange): EnergySlot[] {
  return slotPoints(points, range.start, lengthInDays(rangeLength(range)) + 1, (date) => addDays(date, 1));
}

export function slotPointsForLastSevenDays(points: readonly DatedEnergyPoint[], now = new Date()): EnergySlot[] {
  return slotPointsForRange(points, { start: addDays(startOfDay(now), -6), end: startOfDay(now) });
}

export function slotPointsForLastTwelveMonths(points: readonly DatedEnergyPoint[], now = new Date()): EnergySlot[] {
  return slotPoints(points, addMonths(startOfMonth(now), -11), 12, (date) => addMonths(date, 1));
}

/** Oldest first. A slot shows the latest point that falls into it, not a sum. */
function slotPoints(
  points: readonly DatedEnergyPoint[],
  first: Date,
  count: number,
  step: (date: Date) => Date,
): EnergySlot[] {
  const timeOf = (point: DatedEnergyPoint) => dateSortValue(point.timestamp);
  const latestFirst = [...points].sort((a, b) => timeOf(a) - timeOf(b)).reverse();
  return buildDateSequence(first, count, step).map((start) => {
    const end = step(new Date(start));
    const latest = latestFirst.find((point) => timeOf(point) >= start.getTime() && timeOf(point) < end.getTime());
    return { start, energyConsumption: latest?.energyConsumption ?? 0 };
  });
}

function computeEnergyPointDate({ theDay, theMonth, theYear, timestamp }: CloudEnergyPoint): Date {
  if (typeof theDay === 'string' && Number.isNaN(Number(theDay))) {
    // A date without a time would be read as UTC, which in America is the day before.
    const date = new Date(/^\d{4}-\d\d-\d\d$/.test(theDay) ? `${theDay}T00:00` : theDay);
    if (!Number.isNaN(date.getTime())) return date;
  }
  const base = new Date(dateSortValue(timestamp ?? 0) || Date.now());
  const year = positive(theYear) ?? base.getFullYear();
  const month = (positive(theMonth) ?? base.getMonth() + 1) - 1;
  // A borrowed day stays in the point's month: on the 31st, February's energy must not become March's.
  const day = positive(theDay) ?? Math.min(base.getDate(), new Date(year, month + 1, 0).getDate());
  return new Date(year, month, day);
}

function positive(value: unknown): number | undefined {
  const number = parseIntSafe(value, 10, 0);
  return number > 0 ? number : undefined;
}
