/*
 * Checks which date a cloud point gets, where a billing cycle starts and which point each bar of a
 * graph shows. Expected dates are built in local time, because the code under test counts in local
 * days. Some cases set the clock or the time zone and rely on the hook after each test to restore
 * them.
 */
import { afterEach, describe, expect, it, vi } from 'vitest';
import { toMonthLabeledEnergyPoints } from './energy-graph';
import {
  CloudEnergyPoint,
  flattenEnergyPointDate,
  getBillingCycleRange,
  slotPointsForLastTwelveMonths,
  slotPointsForRange,
} from './energy-points';

/**
 * With a time but no zone the text is read as local time; a bare date would be read as UTC.
 */
const day = (text: string) => new Date(`${text}T00:00`);

// Otherwise the set clock or the Santiago zone would leak into the tests that follow.
afterEach(() => {
  vi.useRealTimers();
  vi.unstubAllEnvs();
});

describe('the date of a point', () => {
  const instant = new Date(2021, 2, 14, 9, 30);

  it.each<[string, CloudEnergyPoint, Date]>([
    ['day, month and year', { theDay: 14, theMonth: 3, theYear: 2021 }, day('2021-03-14')],
    ['the same as texts', { theDay: '14', theMonth: '3', theYear: '2021' }, day('2021-03-14')],
    ['a whole instant wins', { theDay: instant.toISOString(), theMonth: 7 }, instant],
    ['a date without a time is a local one', { theDay: '2021-03-01' }, day('2021-03-01')],
    ['the timestamp completes the rest', { theMonth: 5, timestamp: instant.getTime() }, day('2021-05-14')],
    ['today does without a timestamp', { theMonth: 1 }, day('2025-01-31')],
    ["today's day does not leave a short month", { theMonth: 2, theYear: 2025 }, day('2025-02-28')],
  ])('%s', (_, point, date) => {
    // Today is a 31st, so a borrowed day has to be cut for February (28) but not for January (31).
    vi.setSystemTime(new Date(2025, 2, 31, 15));
    expect(new Date(flattenEnergyPointDate(point).timestamp)).toEqual(date);
  });
});

describe('the billing cycle', () => {
  // On 15 April with billing day 15, 15 <= 15 moves the start back to 15 March. Billing day 0 is
  // raised to 1 for the date only: 1 <= 0 is false, so the cycle starts on the same 1 April,
  // whereas billing day 1 goes back to 1 March.
  it.each([
    [15, '2025-04-20', '2025-04-15'],
    [15, '2025-04-15', '2025-03-15'],
    [15, '2025-01-03', '2024-12-15'],
    [0, '2025-04-01', '2025-04-01'],
    [1, '2025-04-01', '2025-03-01'],
  ])('of billing day %i, seen on %s, starts on %s', (billingDay, today, start) => {
    const range = getBillingCycleRange(billingDay, new Date(`${today}T17:45`));
    expect(range).toEqual({ start: day(start), end: day(today) });
  });
});

it('a bar shows its own day also after one that has no midnight', () => {
  vi.stubEnv('TZ', 'America/Santiago'); // on 2025-09-07 the clock goes from 0:00 to 1:00
  const points = [6, 7, 8, 9].map((theDay) =>
    flattenEnergyPointDate({ theDay, theMonth: 9, theYear: 2025, energyConsumption: theDay }),
  );
  // The lost hour leaves 71 hours between the two ends, and four slots still have to come out.
  const range = { start: new Date(2025, 8, 6), end: new Date(2025, 8, 9) };
  // Proves that the zone took effect; where the day has a midnight, the hour would be 0 and the
  // test would show nothing.
  expect(new Date(2025, 8, 7).getHours()).toBe(1);
  expect(slotPointsForRange(points, range).map(({ energyConsumption }) => energyConsumption)).toEqual([6, 7, 8, 9]);
});

it('each of twelve months shows its latest point, and points outside them are left out', () => {
  // In June the 20th wins with 3 although the 2nd comes later in the list. 31 January 2024 lies
  // before the first slot, and 1 February 2025 is the excluded end of the last.
  const points = Object.entries({
    '2024-01-31': 1,
    '2024-02-01': 2,
    '2024-06-20': 3,
    '2024-06-02': 4,
    '2025-01-31': 5,
    '2025-02-01': 6,
  }).map(([theDay, energyConsumption]) => flattenEnergyPointDate({ theDay, energyConsumption }));
  const bars = toMonthLabeledEnergyPoints(slotPointsForLastTwelveMonths(points, day('2025-01-31')));
  expect(bars.map(({ label, value }) => label + value).join(' ')).toBe(
    'Feb2 Mar0 Apr0 May0 Jun3 Jul0 Aug0 Sep0 Oct0 Nov0 Dec0 Jan5',
  );
});
