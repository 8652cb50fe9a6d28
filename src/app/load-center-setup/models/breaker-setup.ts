import {
  Breaker,
  isDumbBreaker,
  isHsbmaPhysicalAsset,
  isHsbmaVirtualComposite,
} from '../../load-center/models/breaker';
import { createBreakerGroupContext } from '../../load-center/models/breaker-groups';
import {
  BreakerPositionOption,
  getBreakerPositionOptions,
  mapBreakersByPanelPosition,
} from '../../load-center/models/breaker-positions';
import { BreakerConfigurationContext, BreakerGroupCategory } from '../../load-center/models/breaker-setup';
import {
  getAdjacentPanelPositions,
  getCoveredPanelPositions,
  getNeighbourPanelPosition,
  isValidPanelPosition,
} from '../../load-center/models/panel';

/** The breakers that the wizard walks, by id. */
export interface BreakerSetupIterator {
  /** Standard breakers, then the halves that no composite names. */
  ids: string[];
  standardIds: string[];
  /** Linked or not. */
  meteringAccessoryIds: string[];
}

/** Walks those of the given breakers that can blink. A half's composite may be any breaker of the panel. */
export function createSetupIterator(breakers: readonly Breaker[], panel: readonly Breaker[]): BreakerSetupIterator {
  const { standardBreakers } = createBreakerGroupContext(breakers);
  const standardIds = standardBreakers.filter((breaker) => !isDumbBreaker(breaker)).map(({ id }) => id);
  const halves = breakers.filter(isHsbmaPhysicalAsset);
  return {
    ids: [...standardIds, ...halves.filter((half) => isFreeHalf(half, panel)).map(({ id }) => id)],
    standardIds,
    meteringAccessoryIds: halves.map(({ id }) => id),
  };
}

/** What needs the person after a discovery: the breakers without a place, then the new ones. */
export function getIdsToSetUp(panelSize: number, known: readonly Breaker[], discovered: readonly Breaker[]): string[] {
  const latest = new Map([...known, ...discovered].map((breaker) => [breaker.id, breaker]));
  const unplaced = [...latest.values()].filter(({ position }) => !isValidPanelPosition(panelSize, position));
  const added = discovered.filter(({ id }) => !known.some((breaker) => breaker.id === id));
  return [...new Set([...unplaced, ...added].map(({ id }) => id))];
}

/** A half is linked exactly when a composite of the panel names it. */
export function isFreeHalf(breaker: Breaker | undefined, panel: readonly Breaker[]): boolean {
  return (
    !!breaker &&
    isHsbmaPhysicalAsset(breaker) &&
    !panel.some(({ hsbmaId, hsbmaId2 }) => hsbmaId === breaker.id || hsbmaId2 === breaker.id)
  );
}

/** The composite that names a half, at the position that puts the half where it is given, or as near as it can be. */
export function getCompositeAround<B extends Breaker>(half: Breaker, panel: readonly B[]): B | undefined {
  const composite = panel
    .filter(isHsbmaVirtualComposite)
    .find(({ hsbmaId, hsbmaId2 }) => [hsbmaId, hsbmaId2].includes(half.id));
  if (!composite) return undefined;
  const rowAbove = getNeighbourPanelPosition(half.position, -1);
  return { ...composite, position: composite.hsbmaId2 === half.id && rowAbove > 0 ? rowAbove : half.position };
}

/** The halves right above and below a position. */
export function getAdjacentHalves<B extends Breaker>(panelSize: number, breakers: readonly B[], position: number): B[] {
  return getAdjacentPanelPositions(panelSize, position)
    .map((neighbour) => breakers.find((breaker) => breaker.position === neighbour))
    .filter((breaker): breaker is B => !!breaker && isHsbmaPhysicalAsset(breaker));
}

/** Where all poles of the breaker have room, or else at least the first of them. */
function findFreePosition(options: readonly BreakerPositionOption[], poles?: number): number {
  const free = options.filter(({ slottedBreakerId }) => !slottedBreakerId).map(({ position }) => position);
  const hasRoom = (position: number) => getCoveredPanelPositions(position, poles).every((each) => free.includes(each));
  return free.find(hasRoom) ?? free[0] ?? 1;
}

/** What the form of one breaker offers. One without a place starts at a free position. */
export function createConfigurationContext(
  breakerId: string,
  { size, breakers }: { size: number; breakers: readonly Breaker[] },
  iterator: BreakerSetupIterator,
): BreakerConfigurationContext {
  if (!breakerId) return new BreakerConfigurationContext();
  const breaker = breakers.find(({ id }) => id === breakerId);
  const position = breaker?.position ?? -1;
  const positionOptions = getBreakerPositionOptions(size, breakers);
  const groupCategory = BreakerConfigurationContext.parseBreakerGroupCategory(breaker);
  const isHalf = groupCategory === BreakerGroupCategory.METERING_ACCESSORY;
  return new BreakerConfigurationContext({
    breakerId,
    breakerExists: !!breaker,
    groupCategory,
    groupCategoryIndex: (isHalf ? iterator.meteringAccessoryIds : iterator.standardIds).indexOf(breakerId),
    breakersByPosition: mapBreakersByPanelPosition(breakers),
    positionOptions,
    positionOptionsByBreakerPosition: Object.fromEntries(positionOptions.map((option) => [option.position, option])),
    adjacentMeteringAccessoryIds: isHalf ? getAdjacentHalves(size, breakers, position).map(({ id }) => id) : [],
    positionInitializer: isValidPanelPosition(size, position)
      ? position
      : findFreePosition(positionOptions, breaker?.poles),
  });
}
