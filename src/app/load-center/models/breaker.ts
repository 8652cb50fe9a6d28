/** What the rules read of a breaker's record. */
export interface Breaker {
  id: string;
  name: string;
  position: number;
  poles?: number;
  model?: string;
  hwVersion?: string;
  branchType?: string;
  currentState?: string;
  operationalState?: string | null;
  rmsCurrent?: number;
  rmsCurrent2?: number;
  hsbmaId?: string;
  hsbmaId2?: string;
  hsbmaVirtualRootId?: string | null;
}

/** The models that the app knows by name. Every other one is that of a smart breaker. */
export enum BreakerModelType {
  /** The app writes these two for the breakers that it makes itself. */
  VIRTUAL_1_POLE = 'NONE-1',
  VIRTUAL_2_POLE = 'NONE-2',
  /** One half of a metering accessory. Two halves are joined by a composite, a virtual breaker. */
  HSBMA = 'HSBMA',
}

export const getVirtualBreakerModel = (poles: number) => `NONE-${poles}`;
export const isHsbmaModel = (model?: string) => model === BreakerModelType.HSBMA;
export const isNonSmartBreakerModel = (model?: string) => !!model?.startsWith('NONE-');
/** Only smart breakers report to the panel, so one of a model that is yet to come is never drawn as a free position. */
export const isSmartBreakerModel = (model?: string) =>
  !!model && !isHsbmaModel(model) && !isNonSmartBreakerModel(model);

export enum HsbmaCompositeType {
  UNKNOWN = 'UNKNOWN',
  NON_COMPOSITE = 'NON_COMPOSITE',
  HSBMA_PHYSICAL_ASSET = 'HSBMA_PHYSICAL_ASSET',
  HSBMA_VIRTUAL_ASSET_COMPOSITE = 'HSBMA_VIRTUAL_ASSET_COMPOSITE',
  /** names only one half */
  HSBMA_VIRTUAL_ASSET_PARTIAL = 'HSBMA_VIRTUAL_ASSET_PARTIAL',
}

export interface HsbmaCompositeContext {
  source?: Breaker;
  hasHsbmaModelType: boolean;
  hasHsbmaId1: boolean;
  hasHsbmaId2: boolean;
  compositeType: HsbmaCompositeType;
}

export function getHsbmaCompositeContext(source?: Breaker): HsbmaCompositeContext {
  const hasHsbmaModelType = isHsbmaModel(source?.model);
  const [hasHsbmaId1, hasHsbmaId2] = [!!source?.hsbmaId, !!source?.hsbmaId2];
  let compositeType = HsbmaCompositeType.NON_COMPOSITE;
  if (hasHsbmaModelType) compositeType = HsbmaCompositeType.HSBMA_PHYSICAL_ASSET;
  else if (hasHsbmaId1 && hasHsbmaId2) compositeType = HsbmaCompositeType.HSBMA_VIRTUAL_ASSET_COMPOSITE;
  else if (hasHsbmaId1 || hasHsbmaId2) compositeType = HsbmaCompositeType.HSBMA_VIRTUAL_ASSET_PARTIAL;
  return { source, hasHsbmaModelType, hasHsbmaId1, hasHsbmaId2, compositeType };
}

export function isHsbmaCompositeType(breaker: Breaker | undefined, type: HsbmaCompositeType): boolean {
  return getHsbmaCompositeContext(breaker).compositeType === type;
}

export const isHsbmaPhysicalAsset = (breaker?: Breaker) => isHsbmaModel(breaker?.model);
export const isHsbmaVirtualComposite = (breaker?: Breaker) =>
  isHsbmaCompositeType(breaker, HsbmaCompositeType.HSBMA_VIRTUAL_ASSET_COMPOSITE);
export const isHsbmaVirtualCompositePartial = (breaker?: Breaker) =>
  isHsbmaCompositeType(breaker, HsbmaCompositeType.HSBMA_VIRTUAL_ASSET_PARTIAL);
/** A composite has no light of its own, so both halves blink for it. */
export function getBlinkingIds(breakers: { get(id: string): Breaker | undefined }, breakerId: string): string[] {
  const breaker = breakers.get(breakerId);
  return isHsbmaVirtualComposite(breaker) ? [breaker!.hsbmaId!, breaker!.hsbmaId2!] : [breakerId];
}
export const isTypeOfHsbma = (breaker?: Breaker) => !isHsbmaCompositeType(breaker, HsbmaCompositeType.NON_COMPOSITE);
export const isOrphanHsbmaPhysicalAsset = (breaker?: Breaker) =>
  isHsbmaPhysicalAsset(breaker) && !breaker?.hsbmaVirtualRootId;

/** A half without a composite, or a composite that names only one half. */
export function requiresHsbmaCorrection(breaker?: Breaker): boolean {
  return isOrphanHsbmaPhysicalAsset(breaker) || isHsbmaVirtualCompositePartial(breaker);
}

export function setHsbmaVirtualRoot<B extends Breaker>(half: B, rootId: string): B {
  half.hsbmaVirtualRootId = rootId;
  return half;
}

export function clearHsbmaVirtualRoot(half?: Breaker): void {
  if (half?.hsbmaVirtualRootId) delete half.hsbmaVirtualRootId;
}

export function purgeHsbmaVirtualRoots(...halves: (Breaker | undefined)[]): void {
  halves.forEach(clearHsbmaVirtualRoot);
}

/** How a breaker is drawn in the panel. */
export enum BreakerSlotType {
  EMPTY = 'EMPTY',
  /** declared by the person; has no electronics */
  DUMB = 'DUMB',
  SMART = 'SMART',
  HSBMA_PHYSICAL_ORPHAN = 'HSBMA_ORPHAN',
  HSBMA_VIRTUAL_COMPOSITE_PARTIAL = 'HSBMA_VIRTUAL_COMPOSITE_PARTIAL',
}

export interface BreakerSlotTypeContext {
  type: BreakerSlotType;
  source?: Breaker;
  compositeContext: HsbmaCompositeContext | null;
}

const slotTypesOfComposites: Partial<Record<HsbmaCompositeType, BreakerSlotType>> = {
  HSBMA_PHYSICAL_ASSET: BreakerSlotType.HSBMA_PHYSICAL_ORPHAN,
  HSBMA_VIRTUAL_ASSET_PARTIAL: BreakerSlotType.HSBMA_VIRTUAL_COMPOSITE_PARTIAL,
  HSBMA_VIRTUAL_ASSET_COMPOSITE: BreakerSlotType.SMART,
};

export function getBreakerSlotTypeContext(source?: Breaker): BreakerSlotTypeContext {
  if (!source) return { type: BreakerSlotType.EMPTY, source, compositeContext: null };
  const compositeContext = getHsbmaCompositeContext(source);
  let type = BreakerSlotType.EMPTY;
  if (isNonSmartBreakerModel(source.model)) type = BreakerSlotType.DUMB;
  else if (isSmartBreakerModel(source.model)) type = BreakerSlotType.SMART;
  return { type: slotTypesOfComposites[compositeContext.compositeType] ?? type, source, compositeContext };
}

export const getBreakerSlotType = (breaker?: Breaker) => getBreakerSlotTypeContext(breaker).type;
export const isBreakerSlotType = (breaker: Breaker | undefined, type: BreakerSlotType) =>
  getBreakerSlotType(breaker) === type;
export const isSmartBreaker = (breaker?: Breaker) => isBreakerSlotType(breaker, BreakerSlotType.SMART);
export const isDumbBreaker = (breaker?: Breaker) => isBreakerSlotType(breaker, BreakerSlotType.DUMB);
