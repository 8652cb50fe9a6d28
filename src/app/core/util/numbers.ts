import { createEnumSanitizer } from './values';

export const MathUtility = {
  ratioAsPercentage: (ratio: number): number => ratio * 100,
};

export const RelativeSort = {
  /** The step nearest to the value, the earlier one when two are as near. */
  snapValue(value: number, steps: readonly number[]): number {
    return steps.reduce((nearest, step) => (Math.abs(step - value) < Math.abs(nearest - value) ? step : nearest));
  },
};

export enum SignalStrengthLevel {
  VERY_POOR = 1,
  POOR,
  WEAK,
  STRONG,
  VERY_STRONG,
}

/** In dBm. At or below it a network counts as weak. */
export enum SignalStrengthThreshold {
  WEAK = -70,
}

const lowestOfLevel: [number, SignalStrengthLevel][] = [
  [80, SignalStrengthLevel.VERY_STRONG],
  [60, SignalStrengthLevel.STRONG],
  [40, SignalStrengthLevel.WEAK],
  [20, SignalStrengthLevel.POOR],
  [-Infinity, SignalStrengthLevel.VERY_POOR],
];
/** Devices report such a strength when they know none. */
const UNKNOWN_DBM = -150;

export const SignalStrength = {
  /** Where the strength lies between the bounds, as a whole percentage. */
  translate(strength: number, min: number, max: number): number {
    const [low, high] = min <= max ? [min, max] : [max, min];
    if (low === high) return strength < low ? 0 : 100;
    return Math.round(Math.min(Math.max((strength - low) / (high - low), 0), 1) * 100);
  },

  /** The level of a strength from 0 to 100, or in dBm when it is negative; nothing when it is unknown. */
  getLevel(strength: unknown): SignalStrengthLevel | undefined {
    if (typeof strength !== 'number' || Number.isNaN(strength) || strength <= UNKNOWN_DBM) return undefined;
    const percentage = strength < 0 ? SignalStrength.translate(strength, -100, -35) : strength;
    return lowestOfLevel.find(([lowest]) => percentage >= lowest)![1];
  },

  sanitizeLevel: createEnumSanitizer(SignalStrengthLevel, undefined),
};
