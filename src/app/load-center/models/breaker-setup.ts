import type { ResidentialBreaker } from '../../cloud/models/residential-breaker';
import { createEnumSanitizer } from '../../core/util/values';
import { Breaker, isHsbmaPhysicalAsset } from './breaker';
import { BreakerPositionOption, BreakersByPosition } from './breaker-positions';

/** How a hub joins the home network. */
export enum LoadCenterNetworkJoinType {
  ETHERNET = 'ethernet',
  WIFI = 'wifi',
}

export const sanitizeLoadCenterNetworkJoinType = createEnumSanitizer(
  LoadCenterNetworkJoinType,
  LoadCenterNetworkJoinType.WIFI,
);

/** Seconds for which a hub listens for new breakers. */
export const DEFAULT_BREAKER_DISCOVERY_TIMEOUT = 120;

export enum BreakerDiscoveryState {
  IDLE = 'IDLE',
  STARTED = 'STARTED',
  ACTIVE = 'ACTIVE',
  STOPPED = 'STOPPED',
  LOADING_BREAKERS = 'LOADING_BREAKERS',
  COMPLETED = 'COMPLETED',
  ERROR = 'ERROR',
}

export interface BreakerDiscoveryProgress {
  state: BreakerDiscoveryState;
  /** ms waited so far */
  progress: number;
  /** ms that the wait lasts */
  max: number;
  /** with `COMPLETED` only */
  discoveredBreakers?: ResidentialBreaker[];
}

export enum BreakerSetupFormMode {
  STANDARD = 'STANDARD',
  BREAKER_UPDATING = 'BREAKER_UPDATING',
  BREAKER_NOT_FOUND = 'BREAKER_NOT_FOUND',
}

export enum BreakerGroupCategory {
  STANDARD = 'STANDARD',
  METERING_ACCESSORY = 'METERING_ACCESSORY',
}

const defaultOptions = () => ({
  iteratorIndex: -1,
  groupCategory: BreakerGroupCategory.STANDARD,
  breakerExists: false,
  breakersByPosition: {} as BreakersByPosition,
  positionOptionsByBreakerPosition: {} as Partial<Record<number, BreakerPositionOption>>,
  groupCategoryIndex: -1,
  breakerId: '',
  positionOptions: [] as BreakerPositionOption[],
  adjacentMeteringAccessoryIds: [] as string[],
  positionInitializer: -1,
});

export type BreakerConfigurationOptions = ReturnType<typeof defaultOptions>;

const optionKeys = Object.keys(defaultOptions()) as (keyof BreakerConfigurationOptions)[];

/** The choices for one breaker that is being set up. Each option is also a member of the context. */
export class BreakerConfigurationContext extends (class {} as new () => BreakerConfigurationOptions) {
  constructor(options: Partial<BreakerConfigurationOptions> = {}) {
    super();
    this.options = defaultOptions();
    this.options = options;
  }

  static parseBreakerGroupCategory(breaker?: Breaker): BreakerGroupCategory {
    return isHsbmaPhysicalAsset(breaker) ? BreakerGroupCategory.METERING_ACCESSORY : BreakerGroupCategory.STANDARD;
  }

  get options(): BreakerConfigurationOptions {
    return Object.fromEntries(optionKeys.map((key) => [key, this[key]])) as BreakerConfigurationOptions;
  }

  /** Takes copies of the options that are given; the others stay. */
  set options(given: Partial<BreakerConfigurationOptions>) {
    for (const key of optionKeys) Object.assign(this, { [key]: structuredClone(given[key] ?? this[key]) });
  }

  getSlottedBreakerIdByPosition(position: number): string | undefined {
    return this.positionOptionsByBreakerPosition[position]?.slottedBreakerId;
  }
}
