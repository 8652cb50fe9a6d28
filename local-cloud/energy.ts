import { createHash } from 'node:crypto';
import { DateTime } from 'luxon';
import { isSmartBreaker } from '../src/app/load-center/models/breaker.ts';
import { Refusal } from './refusal.ts';
import { Row, Store } from './store.ts';

export const energyPeriods = ['Day', 'Week', 'Month', 'Year'] as const;
type Period = (typeof energyPeriods)[number];

interface Options {
  /** the billing day */
  theDay?: number;
  /** the last twelve months instead of the calendar year */
  dynamic?: boolean;
}

const breakersOfPanel = (store: Store, { id }: Row) =>
  store.where('ResidentialBreaker', { residentialBreakerPanelId: id });

/** The breakers whose energy makes up that of a record, by its model. */
export const breakersBehind: Record<string, (store: Store, record: Row) => Row[]> = {
  Residence: (store, { id }) =>
    store.where('ResidentialBreakerPanel', { residenceId: id }).flatMap((panel) => breakersOfPanel(store, panel)),
  ResidentialBreakerPanel: breakersOfPanel,
  ResidentialBreaker: (_, breaker) => [breaker],
};

/**
 * Made-up readings up to a moment: hours of a day, days of a week or billing cycle, months of a year. All are sums of
 * the single breakers' days, so a home uses what its panels use, and a panel what its breakers use.
 */
export function energyPoints(breakers: Row[], period: Period, query: Record<string, string>, homeZone?: string) {
  const zone = query['localTimezone'] || homeZone || 'UTC';
  const now = DateTime.fromISO(query[`the${period}`] ?? new Date().toISOString(), { zone });
  if (!now.isValid) throw new Refusal(400, 'The date or its time zone is unknown.');
  const metered = breakers.filter((breaker) => isSmartBreaker(breaker as never));
  const dayTotal = (day: DateTime, hours = day.hasSame(now, 'day') ? now.hour : 24) =>
    sum(metered.map((breaker) => Math.round((dailyKwh(breaker, day) * 100 * hours) / 24)));
  const point = (start: DateTime, hundredths: number) => ({
    timestamp: start.toUTC().toISO(),
    energyConsumption: hundredths / 100,
    theDay: start.day,
    theMonth: start.month,
    theYear: start.year,
  });

  const first = periodStart(period, now.startOf('day'), parseOptions(query['options']));
  if (period === 'Day') {
    return Array.from({ length: now.hour }, (_, hours) =>
      point(first.plus({ hours }), dayTotal(first, hours + 1) - dayTotal(first, hours)),
    );
  }
  const days: DateTime[] = [];
  for (let day = first; day <= now; day = day.plus({ days: 1 })) days.push(day);
  if (period !== 'Year') return days.map((day) => point(day, dayTotal(day)));
  return days
    .filter(({ day }) => day === 1)
    .map((start) => point(start, sum(days.filter(({ month }) => month === start.month).map((day) => dayTotal(day)))));
}

function periodStart(period: Period, today: DateTime, { theDay, dynamic }: Options): DateTime {
  if (period === 'Day') return today;
  if (period === 'Week') return today.minus({ days: 6 });
  if (period === 'Year') return dynamic ? today.startOf('month').minus({ months: 11 }) : today.startOf('year');
  const billingDay = Math.min(Math.trunc(Number(theDay)) || 0, 28);
  return today.set({ day: Math.max(billingDay, 1) }).minus({ months: today.day <= billingDay ? 1 : 0 });
}

/** Larger circuits use more, and all use most in January and July. */
function dailyKwh({ id, serialNumber, currentRating = 15, poles = 1 }: Row, day: DateTime): number {
  const circuit = String(serialNumber ?? id);
  const usual = (currentRating / 10) * poles * (0.4 + steadyFraction(circuit));
  const season = 1 + 0.25 * Math.cos(((day.month - 1) * Math.PI) / 3);
  return usual * season * (0.7 + 0.6 * steadyFraction(circuit + day.toISODate()));
}

/** The same number between 0 and 1 for the same text. */
function steadyFraction(text: string): number {
  return createHash('sha256').update(text).digest().readUInt16BE() / 0xffff;
}

function parseOptions(text = '{}'): Options {
  try {
    return { ...JSON.parse(text) };
  } catch {
    throw new Refusal(400, 'The options are no JSON.');
  }
}

const sum = (numbers: number[]) => numbers.reduce((total, number) => total + number, 0);
