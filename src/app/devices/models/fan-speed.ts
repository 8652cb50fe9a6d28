import { RelativeSort } from '../../core/util/numbers';
import { createEnumSanitizer, parseIntSafe } from '../../core/util/values';

/** The steps of a fan, in percent of the record's brightness. */
export enum FanSpeedLevel {
  OFF = 0,
  LOW = 25,
  MEDIUM = 50,
  HIGH = 75,
  MAX = 100,
}

export const sanitizeFanSpeedLevel = createEnumSanitizer(FanSpeedLevel, FanSpeedLevel.OFF);

/** The steps that have a button of their own. */
export function getFanSpeedLevels(): FanSpeedLevel[] {
  return [FanSpeedLevel.LOW, FanSpeedLevel.MEDIUM, FanSpeedLevel.HIGH, FanSpeedLevel.MAX];
}

export function snapFanSpeedLevel(
  level: unknown,
  allowed: readonly number[] = [FanSpeedLevel.OFF, ...getFanSpeedLevels()],
): FanSpeedLevel {
  return sanitizeFanSpeedLevel(RelativeSort.snapValue(parseIntSafe(level, 10, 0), allowed));
}

/** Does not snap: a level between two steps reads as off. */
export function getFanSpeedLevelTextKey(level: unknown): string {
  return `FAN_SPEED_CONTROLLER_BUTTONS.${FanSpeedLevel[sanitizeFanSpeedLevel(level)]}`;
}
