/** What the rules read of a breaker's record. */
export interface Breaker {
  id: string;
  name: string;
  position: number;
  poles?: number;
  model?: string;
  currentState?: string;
  operationalState?: string | null;
  rmsCurrent?: number;
  rmsCurrent2?: number;
  hsbmaId?: string;
  hsbmaId2?: string;
  hsbmaVirtualRootId?: string | null;
}

/** The model of one half of a metering accessory (HSBMA). Two halves are joined by a composite, a virtual breaker. */
const HSBMA_MODEL = 'HSBMA';
/** The app writes this and the number of poles as the model of the breakers that it makes itself. */
const VIRTUAL_MODEL_PREFIX = 'NONE-';

/** How a breaker is drawn in the panel. */
export enum BreakerSlotType {
  EMPTY = 'EMPTY',
  /** declared by the person; has no electronics */
  DUMB = 'DUMB',
  SMART = 'SMART',
  HSBMA_PHYSICAL_ORPHAN = 'HSBMA_ORPHAN',
  HSBMA_VIRTUAL_COMPOSITE_PARTIAL = 'HSBMA_VIRTUAL_COMPOSITE_PARTIAL',
}

/** Only smart breakers report to the panel, so every other model that it names is a smart one. */
export function getBreakerSlotType(breaker?: Breaker): BreakerSlotType {
  if (!breaker) return BreakerSlotType.EMPTY;
  if (isHsbmaPhysicalAsset(breaker)) return BreakerSlotType.HSBMA_PHYSICAL_ORPHAN;
  if (breaker.hsbmaId && breaker.hsbmaId2) return BreakerSlotType.SMART;
  if (breaker.hsbmaId || breaker.hsbmaId2) return BreakerSlotType.HSBMA_VIRTUAL_COMPOSITE_PARTIAL;
  if (!breaker.model) return BreakerSlotType.EMPTY;
  return breaker.model.startsWith(VIRTUAL_MODEL_PREFIX) ? BreakerSlotType.DUMB : BreakerSlotType.SMART;
}

export function isSmartBreaker(breaker?: Breaker): boolean {
  return getBreakerSlotType(breaker) === BreakerSlotType.SMART;
}

export function isHsbmaPhysicalAsset(breaker: Breaker): boolean {
  return breaker.model === HSBMA_MODEL;
}

/** A half without a composite, or a composite that names only one half. */
export function requiresHsbmaCorrection(breaker: Breaker): boolean {
  return isHsbmaPhysicalAsset(breaker)
    ? !breaker.hsbmaVirtualRootId
    : getBreakerSlotType(breaker) === BreakerSlotType.HSBMA_VIRTUAL_COMPOSITE_PARTIAL;
}
