/*
 * Sorts a panel's breakers into standard ones, composites with their halves, and halves left over,
 * and finds positions that several breakers cover. createBreakerGroupContext comes first, as
 * linking and display read its result. The groups hold the given breakers themselves, so what
 * linking writes shows in the caller's list too. The position checks work on a plain list and need
 * no groups.
 */
import {
  Breaker,
  getHsbmaCompositeContext,
  HsbmaCompositeContext,
  isHsbmaPhysicalAsset,
  setHsbmaVirtualRoot,
} from './breaker';
import { BreakersByPosition, mapBreakersByPanelPosition } from './breaker-positions';
import { getCoveredPanelPositionsWithinPanel, getPanelPositionRange, isValidPanelPosition } from './panel';

/** The breakers of one panel by kind, each kind in the order of the list. */
export interface BreakerGroupContext<B extends Breaker> {
  standardBreakers: B[];
  totalHsbmaBreakers: B[];
  /** The halves that no composite names. */
  orphanHsbmaBreakers: B[];
  /**
   * The components can be empty, when the ids match no half in the list or an earlier composite
   * took them.
   */
  compositeBreakerContexts: { root: B; components: B[]; compositeContext: HsbmaCompositeContext }[];
  breakersByPosition: BreakersByPosition;
}

/** A half that two composites name belongs to the first. */
export function createBreakerGroupContext<B extends Breaker>(breakers: readonly B[]): BreakerGroupContext<B> {
  // Both lists of halves start out complete; the orphans shrink as composites claim theirs, and
  // the total stays as it is.
  const groups: BreakerGroupContext<B> = {
    standardBreakers: [],
    totalHsbmaBreakers: breakers.filter(isHsbmaPhysicalAsset),
    orphanHsbmaBreakers: breakers.filter(isHsbmaPhysicalAsset),
    compositeBreakerContexts: [],
    breakersByPosition: mapBreakersByPanelPosition(breakers),
  };
  for (const breaker of breakers) {
    // Testing this first keeps a half that carries ids of halves itself from being taken for a
    // composite.
    if (isHsbmaPhysicalAsset(breaker)) continue;
    if (breaker.hsbmaId || breaker.hsbmaId2) {
      // Searching only the halves that are still free is what gives a shared one to the first
      // composite.
      const components = groups.orphanHsbmaBreakers.filter(
        ({ id }) => id === breaker.hsbmaId || id === breaker.hsbmaId2,
      );
      groups.orphanHsbmaBreakers = groups.orphanHsbmaBreakers.filter((half) => !components.includes(half));
      groups.compositeBreakerContexts.push({
        root: breaker,
        components,
        compositeContext: getHsbmaCompositeContext(breaker),
      });
    } else {
      groups.standardBreakers.push(breaker);
    }
  }
  return groups;
}

/**
 * Writes to the halves of the composites only; a leftover half keeps whatever root id it had.
 */
export function linkCompositeComponentsToRoots(groups: BreakerGroupContext<Breaker>): void {
  for (const { root, components } of groups.compositeBreakerContexts) {
    for (const half of components) setHsbmaVirtualRoot(half, root.id);
  }
}

/** A composite stands for its halves. */
export function getDisplayableBreakersFromGroupContext<B extends Breaker>(groups: BreakerGroupContext<B>): B[] {
  return [
    ...groups.standardBreakers,
    ...groups.orphanHsbmaBreakers,
    ...groups.compositeBreakerContexts.map(({ root }) => root),
  ];
}

export function getDisplayableBreakersFromList<B extends Breaker>(breakers: readonly B[]): B[] {
  return getDisplayableBreakersFromGroupContext(createBreakerGroupContext(breakers));
}

/**
 * Only the starting position counts: two poles at 7 of 8 are positioned, although the second would
 * fall on 9.
 */
export function hasUnPositionedBreakers(panelSize: number, breakers: readonly Breaker[]): boolean {
  return breakers.some(({ position }) => !isValidPanelPosition(panelSize, position));
}

/** The positions of the panel that several breakers cover, in rising order. */
export function getPositionConflicts<B extends Breaker>(panelSize: number, all: readonly B[]) {
  const covers = (breaker: B, position: number) =>
    getCoveredPanelPositionsWithinPanel(breaker.position, breaker.poles, panelSize).includes(position);
  // An overlap is listed once for each position, so two double-pole breakers that both start at 3
  // give entries for 3 and 5. A composite listed along with its halves counts as a breaker of its
  // own here.
  return getPanelPositionRange(panelSize)
    .map((position) => ({ position, breakers: all.filter((breaker) => covers(breaker, position)) }))
    .filter(({ breakers }) => breakers.length > 1);
}

export function hasBreakerPositionConflicts(panelSize: number, breakers: readonly Breaker[]): boolean {
  return getPositionConflicts(panelSize, breakers).length > 0;
}
