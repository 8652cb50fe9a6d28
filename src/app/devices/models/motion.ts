import { createEnumSanitizer } from '../../core/util/values';

/** Whether the motion-sensing dimmer also switches on by itself, or only off. */
export enum MotionMode {
  OCCUPANCY_MODE = 0,
  VACANCY_MODE = 1,
}

/** What the motion-sensing dimmer does as a guidelight at night. */
export enum MotionNightMode {
  DISABLED = 0,
  LIGHT_ON = 1,
  LIGHT_ON_WITH_MOTION = 2,
  LIGHT_ON_AT_NIGHT_LEVEL = 3,
}

export const sanitizeMotionMode = createEnumSanitizer(MotionMode, MotionMode.OCCUPANCY_MODE);
export const sanitizeMotionNightMode = createEnumSanitizer(MotionNightMode, MotionNightMode.DISABLED);
