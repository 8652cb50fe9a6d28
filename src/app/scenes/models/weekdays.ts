import { indexToWeekday } from './schedule-time';

/** The sets of weekdays that have a name, Sunday first. */
const presets: [string, boolean[]][] = [
  ['Weekends', [true, false, false, false, false, false, true]],
  ['Weekdays', [false, true, true, true, true, true, false]],
  ['Every Day', Array(7).fill(true)],
  ['No Active Days', Array(7).fill(false)],
];

/** Sunday first. What is no list counts as no days. */
export function toWeekdays(days: unknown): boolean[] {
  return Array.from({ length: 7 }, (_, index) => Array.isArray(days) && !!days[index]);
}

/** The name of the set, as "Weekdays" for Monday to Friday, or its days: "M W F". */
export function describeWeekdays(stored: unknown): string {
  const days = toWeekdays(stored);
  const [name] = presets.find(([, preset]) => preset.every((isOn, index) => isOn === days[index])) ?? [];
  return name ?? days.flatMap((isOn, index) => (isOn ? [indexToWeekday(index)] : [])).join(' ');
}
