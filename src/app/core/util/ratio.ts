const clamp = (value: number, max: number): number => Math.min(Math.max(value, 0), max);

export const clampRatio = (ratio: number): number => clamp(ratio, 1);

/** The share of `value` in `total`, from 0 to 1. A total near zero never fails. */
export const ratioOf = (value: number, total: number): number => clampRatio(value / Math.max(total, 0.01));

/** A ratio as a percentage from 0 to 100. */
export const ratioToPercent = (ratio: number): number => clamp(100 * ratio, 100);
