/** Factors between neighbouring units of time. */
export const TimeUnit = {
  YEAR_TO_MONTHS: 12,
  WEEK_TO_DAYS: 7,
  DAY_TO_HOURS: 24,
  HOUR_TO_MINUTES: 60,
  MINUTE_TO_SECONDS: 60,
  SECOND_TO_MILLISECONDS: 1000,
} as const;

/**
 * 60 × 1000 gives 60,000, the base from which the longer spans multiply up.
 */
export const minuteMs = (): number => TimeUnit.MINUTE_TO_SECONDS * TimeUnit.SECOND_TO_MILLISECONDS;
export const hourMs = (): number => TimeUnit.HOUR_TO_MINUTES * minuteMs();
/**
 * 24 × 3,600,000 gives 86,400,000, whatever the local clock does.
 */
export const dayMs = (): number => TimeUnit.DAY_TO_HOURS * hourMs();
