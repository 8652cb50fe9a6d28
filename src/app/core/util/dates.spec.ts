/*
 * Tries the date helpers on local midnights: sequences, day counts and range limits.
 */
import * as dates from './dates';

const day = (text: string) => new Date(`${text}T00:00`);

it('a sequence has separate dates, also when the step changes the date it gets', () => {
  const seed = day('2026-03-31');
  // `addMonths` moves the date it gets. February cuts the 31st to the 28th, and January goes on
  // from that 28th.
  const months = dates.buildDateSequence(seed, 3, (date) => dates.addMonths(date, -1));
  expect(months).toEqual([day('2026-03-31'), day('2026-02-28'), day('2026-01-28')]);
  expect(seed).toEqual(day('2026-03-31'));
});

it('days are counted across the change of the clock', () => {
  const range = { start: day('2026-03-05'), end: day('2026-03-12') };
  // An hour either way imitates a clock change: 167 / 24 = 6.96 and 169 / 24 = 7.04 both round to
  // 7.
  expect([-1, 0, 1].map((hours) => dates.lengthInDays(dates.rangeLength(range) + hours * 3600000))).toEqual([7, 7, 7]);
});

it('a range has both its ends, and stored dates count', () => {
  const range = { start: day('2026-03-05'), end: day('2026-03-07') };
  const items = ['2026-03-04', '2026-03-05', '2026-03-07', '2026-03-08'].map((date) => day(date).toISOString());
  expect(dates.filterByDateRange(range, items, (item) => item)).toEqual([items[1], items[2]]);
});
