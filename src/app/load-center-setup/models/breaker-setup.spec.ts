/*
 * Checks the pure functions behind the add-breakers wizard: which breakers are walked and in what
 * order, where a form starts, which positions clash and what a failed join reads. The builders
 * `at` and `half` make breakers that differ only in what a case is about, and the tables feed them
 * straight to the functions, without Angular or a panel.
 */
import { describe, expect, it } from 'vitest';
import { Breaker } from '../../load-center/models/breaker';
import { toEnglish } from '../../ui/language/english.testing';
import { createConfigurationContext, createSetupIterator, getIdsToSetUp } from './breaker-setup';
import { initializeConflictGroups } from './conflict-groups';
import { sanitizeNetworkJoinErrorMessage } from './network-join';

/**
 * One pole and a model that can blink, unless `more` says otherwise, since it is spread last.
 */
const at = (id: string, position: number, more: Partial<Breaker> = {}): Breaker => ({
  id,
  name: '',
  position,
  poles: 1,
  model: 'QBR120',
  ...more,
});
/**
 * The model is what makes it a half; position 0 means that it has no place yet.
 */
const half = (id: string, position = 0) => at(id, position, { model: 'HSBMA' });

describe('the walk through the breakers', () => {
  it.each([
    ['nothing known and nothing found', [], [], []],
    ['a placed breaker that is found again stays out', [at('a', 5)], [at('a', 5)], []],
    ['a known breaker without a place is walked again', [at('a', 0), at('b', 21)], [], ['a', 'b']],
    ['a new breaker is walked wherever it is, after the unplaced', [at('a', 0)], [at('b', 5), at('a', 0)], ['a', 'b']],
  ])('%s', (_, known, discovered, ids) => expect(getIdsToSetUp(20, known, discovered)).toEqual(ids));

  it('takes the breakers before the halves, counts but skips a half whose composite is not walked itself, and leaves out what cannot blink', () => {
    const walked = [half('linked'), half('free'), at('smart', 0), at('plain', 0, { model: 'NONE-1' })];
    // Only in the panel list, not among the walked. It names `linked`, so that half drops out of
    // `ids` but still counts in `meteringAccessoryIds`.
    const composite = at('root', 1, { model: 'NONE-2', hsbmaId: 'linked', hsbmaId2: 'other' });
    expect(createSetupIterator(walked, [...walked, composite])).toEqual({
      ids: ['smart', 'free'],
      standardIds: ['smart'],
      meteringAccessoryIds: ['linked', 'free'],
    });
  });

  // A breaker with two poles at p covers p and p + 2. In the third row 1 is free but 3 is not, so
  // the form starts at 2, where 2 and 4 are free.
  it.each([
    ['its own position', [at('a', 6)], 6],
    ['the first position that no pole covers', [at('a', 0), at('b', 1, { poles: 2 }), at('c', 2)], 4],
    ['the first position with room for both poles', [at('a', 0, { poles: 2 }), at('b', 3)], 2],
    [
      'a free position when both poles fit nowhere',
      [at('a', 0, { poles: 2 }), ...[1, 4, 5, 8].map((p) => at(`${p}`, p))],
      2,
    ],
    ['position 1 on a full panel', [at('a', 9), ...[1, 2, 5, 6].map((p) => at(`${p}`, p, { poles: 2 }))], 1],
  ])('a form starts at %s', (_, breakers, position) => {
    const context = createConfigurationContext('a', { size: 8, breakers }, createSetupIterator([], []));
    expect(context.positionInitializer).toBe(position);
  });
});

describe('position conflicts', () => {
  it('come one a shared position, in rising order, and never from breakers outside the panel', () => {
    // `wide` covers 5 and 7, so it clashes once with `early` and once with `late`. The names in a
    // summary keep the order of this list.
    const breakers = [
      at('late', 7),
      at('wide', 5, { poles: 2, name: 'Dryer' }),
      at('early', 5),
      ...[0, 0, 21, 21].map((position, n) => at(`outside ${n}`, position)),
    ];
    expect(initializeConflictGroups(20, breakers)).toMatchObject([
      { position: 5, summaryText: 'Dryer, early', resolutionId: 'UNSET' },
      { position: 7, summaryText: 'late, Dryer', resolutionId: 'UNSET' },
    ]);
  });
});

describe('the line under a failed join', () => {
  // Also expected for a status code given as text, since only a number of 400 or more counts as a
  // refusal.
  const general = 'Load Center failed to Join Harlund Cloud Services';
  it.each([
    [{ statusCode: 503, message: 'Closed.' }, 'Closed.'],
    [{ statusCode: 404, message: '' }, 'Unknown exception occurred'],
    [{ statusCode: 200, message: 'Fine.' }, general],
    [{ statusCode: '503', message: 'Closed.' }, general],
    [undefined, general],
  ])('%j reads "%s"', (error, line) => expect(toEnglish(sanitizeNetworkJoinErrorMessage(error))).toBe(line));
});
