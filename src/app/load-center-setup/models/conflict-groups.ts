import { Breaker } from '../../load-center/models/breaker';
import { getPositionConflicts } from '../../load-center/models/breaker-groups';

/** The choice to leave the position to none of the breakers. */
export const BREAKER_RESOLUTION_ID_UNSET = 'UNSET';

export interface BreakerConflictGroup<B extends Breaker = Breaker> {
  position: number;
  /** As they were when the group was made. */
  breakers: B[];
  summaryText: string;
  /** The breaker that is to keep the position. */
  resolutionId: string;
}

/** One group for each position that several breakers cover, in rising order. */
export function initializeConflictGroups<B extends Breaker>(
  panelSize: number,
  breakers: readonly B[],
): BreakerConflictGroup<B>[] {
  return getPositionConflicts(panelSize, breakers).map(({ position, breakers: rivals }) => ({
    position,
    breakers: rivals.map((breaker) => ({ ...breaker })),
    summaryText: rivals.map(({ id, name }) => name || id).join(', '),
    resolutionId: BREAKER_RESOLUTION_ID_UNSET,
  }));
}
