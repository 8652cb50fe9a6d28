import type { Translate } from '../../core/util/language';
import { indexToWeekday } from './schedule-time';

/** The sets of weekdays that have a name, Sunday first. */
const presets: [key: string, boolean[]][] = [
  ['WEEKENDS', [true, false, false, false, false, false, true]],
  ['WEEKDAYS', [false, true, true, true, true, true, false]],
  ['EVERY_DAY', Array(7).fill(true)],
  ['NO_ACTIVE_DAYS', Array(7).fill(false)],
];

/** Sunday first. What is no list counts as no days. */
export function toWeekdays(days: unknown): boolean[] {
  return Array.from({ length: 7 }, (_, index) => Array.isArray(days) && !!days[index]);
}

/** The name of the set, as "Weekdays" for Monday to Friday, or its days: "M W F". */
export function describeWeekdays(stored: unknown, translate: Translate): string {
  const days = toWeekdays(stored);
  const [key] = presets.find(([, preset]) => preset.every((isOn, index) => isOn === days[index])) ?? [];
  if (key) return translate(key);
  return days.flatMap((isOn, index) => (isOn ? [indexToWeekday(index, translate)] : [])).join(' ');
}
