/*
 * Checks which positions breakers cover, which of them give way to a newly placed one, how picker
 * options are named, and how composites and ids are made. The first suite shares one set of
 * breakers across its tests; the second builds its own, because making a composite writes to the
 * halves it is given.
 */
import { toEnglish } from '../../ui/language/english.testing';
import { Breaker } from './breaker';
import {
  getBreakerPositionOptions,
  getDisplacedBreakers,
  mapBreakersByPanelPosition,
  withHsbmaHalves,
} from './breaker-positions';
import { createVirtualBreakerTemplate, createVirtualCompositeBreaker } from './virtual-breakers';

const breaker = (id: string, position: number, fields?: Partial<Breaker>): Breaker => ({
  id,
  name: id,
  position,
  ...fields,
});
const half = (id: string, position: number) => breaker(id, position, { model: 'HSBMA' });
const ids = (breakers: Breaker[]) => breakers.map(({ id }) => id);

describe('a panel of 12 positions', () => {
  // Two poles at 6 cover 6 and 8, which are also the positions of its halves.
  const pair = breaker('pair', 6, { poles: 2, hsbmaId: 'a', hsbmaId2: 'b' });
  const breakers = [breaker('oven', 1, { poles: 2 }), breaker('lamp', 5), half('a', 6), half('b', 8), pair];
  // Zero is no position and 13 lies past the twelfth, so neither breaker turns up in an expected
  // result.
  const outside = [breaker('loose', 0, { poles: 2 }), breaker('beyond', 13)];

  // In the first case the new breaker wants 3 and 5: the oven reaches 3 with its second pole, and
  // the lamp sits on 5. At 8 both the half and its composite are met, but they count as one and
  // are named once.
  it.each<[string, Breaker, string[]]>([
    ['both poles count, of either breaker', breaker('new', 3, { poles: 2 }), ['oven', 'lamp']],
    ['a breaker is not in its own way', breaker('oven', 3, { poles: 2 }), ['lamp']],
    ['a composite stands for its halves', breaker('new', 8), ['pair']],
    ['a composite does not meet its halves', { ...pair, position: 8 }, []],
    ['nor a half its composite', half('b', 6), []],
    ['a breaker without a position covers nothing', breaker('new', 2), []],
    ['nothing is displaced past the end', breaker('new', 11, { poles: 2 }), []],
  ])('%s', (_, placed, displaced) => {
    expect(ids(getDisplacedBreakers(12, [...breakers, ...outside], placed))).toEqual(displaced);
  });

  it('a composite loses its position with both halves', () => {
    expect(ids(withHsbmaHalves(breakers, [pair]))).toEqual(['pair', 'a', 'b']);
  });

  it('what is no position of any panel goes under one key', () => {
    const map = mapBreakersByPanelPosition([
      breaker('a', 0),
      breaker('b', 67),
      breaker('c', 1.5),
      breaker('d', 7, { poles: 2 }),
    ]);
    // 67 is beyond the largest panel and 1.5 is no whole number, so both join position 0 under the
    // overflow key. Two poles at 7 cover 7 and 9.
    expect(map).toEqual({ '-1': ['a', 'b', 'c'], 7: ['d'], 9: ['d'] });
  });

  it('options name their occupants in 24 characters at most', () => {
    // At 25 characters the name is one too long, so 21 are kept and three dots added. Its two
    // poles put it on 1 and 3, and a breaker with an empty name goes by its id.
    const named = [breaker('x', 1, { name: 'n'.repeat(25), poles: 2 }), breaker('no name', 4, { name: '' })];
    const long = `${'n'.repeat(21)}...`;
    const names = getBreakerPositionOptions(4, named).map(({ displayName }) => displayName);
    expect(names).toEqual([`1 - ${long}`, '2', `3 - ${long}`, '4 - no name']);
  });
});

describe('breakers that the app makes', () => {
  it('a composite sits on the lower half and draws the other under it', () => {
    // The higher position is passed first to show that the order of the arguments does not matter.
    // The half at 9 then moves to 7, right under the one at 5.
    const [high, low] = [half('high', 9), half('low', 5)];
    const composite = createVirtualCompositeBreaker('P', high, low);
    expect(composite).toMatchObject({ name: 'low - high', position: 5, hsbmaId: 'low', hsbmaId2: 'high', poles: 2 });
    expect(high).toMatchObject({ position: 7, hsbmaVirtualRootId: composite!.id });
  });

  it('a composite of which one half has no name is called after the other', () => {
    const unnamed = { ...half('low', 5), name: '' };
    expect(createVirtualCompositeBreaker('P', unnamed, half('Dryer A', 7))?.name).toBe('Dryer A');
  });

  it('only halves are paired', () => {
    // Comparing with a fresh half proves that a refused pairing has written nothing to the one it
    // was given.
    const lonely = half('half', 9);
    expect([createVirtualCompositeBreaker('P', lonely, breaker('smart', 5)), lonely]).toEqual([null, half('half', 9)]);
  });

  it('an id keeps its last 32 characters', () => {
    // The panel id has 26 characters and the ending adds 9, which makes 35; keeping the last 32
    // drops exactly the leading "cut".
    expect(createVirtualBreakerTemplate(toEnglish, `cut${'P'.repeat(23)}`).id).toMatch(/^P{23}-PB-[A-Z\d]{5}$/);
  });
});
