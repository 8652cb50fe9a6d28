/** How much a person has made of the app, at one moment. */
export interface AppUsageSnapshot {
  isHarlundUser: boolean;
  hasAdminMappings: boolean;
  hasProgramMappings: boolean;
  /**
   * Not worked out here: the rating service sets it when at least one of the three flags above is
   * true.
   */
  isInternalUser: boolean;
  countSwitches: number;
  countSchedules: number;
  countActivities: number;
  countRooms: number;
}

export enum AppRateConditionCode {
  INTERNAL = 'internal',
  POWER_USER = 'user-power',
  SCHEDULE_POWER_USER = 'schedule-power',
  ROOM_POWER_USER = 'room-power',
}

export interface AppRateCondition {
  code: AppRateConditionCode;
  description: string;
  test(usage: AppUsageSnapshot): boolean;
}

/**
 * The order of this list is the order of the result. The limits are inclusive, and one person may
 * meet several conditions at once.
 */
const conditions: AppRateCondition[] = [
  { code: AppRateConditionCode.INTERNAL, description: 'Is Internal User', test: (usage) => usage.isInternalUser },
  {
    code: AppRateConditionCode.POWER_USER,
    description: 'Is Power User',
    // With 3, 3 and 3 it passes; with 2 switches it fails, however many schedules and activities
    // there are.
    test: (usage) => usage.countSwitches >= 3 && usage.countSchedules >= 3 && usage.countActivities >= 3,
  },
  {
    code: AppRateConditionCode.SCHEDULE_POWER_USER,
    description: 'Schedules power user',
    // Activities play no part: 2 switches and 5 schedules pass, 2 and 4 do not.
    test: (usage) => usage.countSwitches >= 2 && usage.countSchedules >= 5,
  },
  {
    code: AppRateConditionCode.ROOM_POWER_USER,
    description: 'Setup home ecosystem',
    // Only switches and rooms count, so 2 and 4 pass without a single schedule.
    test: (usage) => usage.countSwitches >= 2 && usage.countRooms >= 4,
  },
];

/** One is enough for the person to be asked for a rating. */
export function getPassingConditions(usage: AppUsageSnapshot): AppRateCondition[] {
  // Each test is taken off its object before the call, so a condition must not rely on "this". An
  // empty result means that nobody is asked.
  return conditions.filter(({ test }) => test(usage));
}
