/*
 * Checks how a panel's breakers are grouped and how shared or missing positions are found. The
 * first test follows one list through grouping, linking and display, and the table puts each set
 * of placements through both position checks.
 */
import { Breaker } from './breaker';
import {
  createBreakerGroupContext,
  getDisplayableBreakersFromGroupContext,
  hasBreakerPositionConflicts,
  hasUnPositionedBreakers,
  linkCompositeComponentsToRoots,
} from './breaker-groups';

const breaker = (id: string, fields?: Partial<Breaker>): Breaker => ({ id, name: id, position: 1, ...fields });

describe('the breakers of a panel', () => {
  it('a composite stands for its halves, and a half belongs to the first that names it', () => {
    // The model makes these three halves; no composite names the last one, so it has to be shown
    // by itself.
    const halves = ['a', 'b', 'lonely'].map((id) => breaker(id, { model: 'HSBMA' }));
    const groups = createBreakerGroupContext([
      breaker('first', { hsbmaId: 'a', hsbmaId2: 'b' }),
      breaker('second', { hsbmaId: 'b' }),
      ...halves,
      breaker('plain'),
    ]);
    linkCompositeComponentsToRoots(groups);

    const shown = getDisplayableBreakersFromGroupContext(groups).map(({ id }) => id);
    // The order is that of the groups, not of the list: standard breakers, leftover halves,
    // composites. The second composite is shown even though its only half went to the first.
    expect(shown).toEqual(['plain', 'lonely', 'first', 'second']);
    expect(halves.map((half) => half.hsbmaVirtualRootId)).toEqual(['first', 'first', undefined]);
  });

  // prettier-ignore
  it.each<[string, [position: number, poles?: number][], conflict: boolean, unPositioned: boolean]>([
    ['side by side', [[3, 2], [4], [7], [8, 2]], false, false],
    ['two on one position', [[5], [5]], true, false],
    ['one under a second pole', [[3, 2], [5]], true, false],
    ['two without a position', [[0], [0]], false, true],
    ['a breaker without a position covers nothing', [[0, 2], [2]], false, true],
    ['a second pole past the end meets nobody', [[7, 2], [9]], false, true],
  ])('of 8 positions: %s', (_, places, conflict, unPositioned) => {
    // A place of [3, 2] is position 3 with two poles, which covers 3 and 5.
    const breakers = places.map(([position, poles], index) => breaker(`${index}`, { position, poles }));
    expect([hasBreakerPositionConflicts(8, breakers), hasUnPositionedBreakers(8, breakers)]).toEqual([conflict, unPositioned]);
  });
});
