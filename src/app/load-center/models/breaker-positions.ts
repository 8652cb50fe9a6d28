import type { Translate } from '../../core/util/language';
import { Breaker } from './breaker';
import {
  getCoveredPanelPositions,
  getCoveredPanelPositionsWithinPanel,
  getPanelPositionRange,
  isValidPanelPosition,
  MAX_PANEL_POSITION,
  PANEL_POSITION_OVERFLOW_KEY,
} from './panel';

/** The ids of the breakers that cover each position. More than one is a conflict; a free position has no key. */
export type BreakersByPosition = Partial<Record<number, string[]>>;

/** One position in a picker. */
export interface BreakerPositionOption {
  /** index in the list */
  id: number;
  position: number;
  slottedBreakerId?: string;
  displayName: string;
}

const MAX_OPTION_NAME_LENGTH = 24;

export function mapBreakersByPanelPosition(breakers: readonly Breaker[]): BreakersByPosition {
  const map: BreakersByPosition = {};
  for (const { id, position, poles } of breakers) {
    const keys = isValidPanelPosition(MAX_PANEL_POSITION, position)
      ? getCoveredPanelPositions(position, poles)
      : [PANEL_POSITION_OVERFLOW_KEY];
    for (const key of keys) (map[key] ??= []).push(id);
  }
  return map;
}

/** Every position of the panel, named after the first breaker that covers it. */
export function getBreakerPositionOptions(panelSize: number, breakers: readonly Breaker[]): BreakerPositionOption[] {
  const byPosition = mapBreakersByPanelPosition(breakers);
  return getPanelPositionRange(panelSize).map((position, id) => {
    const slottedBreakerId = byPosition[position]?.[0];
    const occupant = breakers.find((breaker) => breaker.id === slottedBreakerId);
    return { id, position, slottedBreakerId, displayName: getPositionOptionDisplayText(position, occupant) };
  });
}

/** What a breaker is called at a position. "Breaker 2", whoever chose that name, is "Breaker 9" at position 9. */
export function getNameAtPosition(translate: Translate, name: string, position: number): string {
  const numbered = (place: unknown) => translate('BREAKER_NUMBER', { position: place });
  return name === numbered(/\d+/.exec(name)?.[0]) ? numbered(position) : name;
}

/** "7 - Kitchen", or "7" when it is free. */
export function getPositionOptionDisplayText(position: number, occupant?: Breaker): string {
  if (!occupant) return `${position}`;
  const name = occupant.name || occupant.id;
  return `${position} - ${name.length > MAX_OPTION_NAME_LENGTH ? `${name.slice(0, MAX_OPTION_NAME_LENGTH - 3)}...` : name}`;
}

/**
 * The breakers that lose their position when `placed` is saved with the position and poles that it names. A composite
 * stands for its halves, and neither is in the way of the other.
 */
export function getDisplacedBreakers<B extends Breaker>(
  panelSize: number,
  breakers: readonly B[],
  placed: Breaker,
): B[] {
  const coveredBy = ({ position, poles }: Breaker) => getCoveredPanelPositionsWithinPanel(position, poles, panelSize);
  const rootOf = <T extends Breaker>(breaker: T) => breakers.find((root) => isHalfOf(root, breaker)) ?? breaker;
  const wanted = coveredBy(placed);
  const occupants = breakers
    .filter((breaker) => !isHalfOf(placed, breaker) && coveredBy(breaker).some((position) => wanted.includes(position)))
    .map(rootOf);
  const ownId = rootOf(placed).id;
  return [...new Set(occupants)].filter(({ id }) => id !== ownId);
}

/** The chosen breakers, each composite followed by its halves: they get and lose their positions together. */
export function withHsbmaHalves<B extends Breaker>(breakers: readonly B[], chosen: readonly B[]): B[] {
  return chosen.flatMap((root) => [root, ...breakers.filter((breaker) => isHalfOf(root, breaker))]);
}

function isHalfOf(root: Breaker, { id }: Breaker): boolean {
  return id === root.hsbmaId || id === root.hsbmaId2;
}
