import { indexToWeekday } from './schedule-time';

/** The sets of weekdays that have a name, Sunday first. */
const presets: [string, boolean[]][] = [
  ['Weekends', [true, false, false, false, false, false, true]],
  ['Weekdays', [false, true, true, true, true, true, false]],
  ['Every Day', Array(7).fill(true)],
  ['No Active Days', Array(7).fill(false)],
];

/** The name of the set, as "Weekdays" for Monday to Friday, or its days: "M W F". */
export function describeWeekdays(days: readonly boolean[]): string {
  const [name] = presets.find(([, preset]) => preset.every((isOn, index) => isOn === !!days[index])) ?? [];
  return name ?? days.flatMap((isOn, index) => (isOn ? [indexToWeekday(index)] : [])).join(' ');
}
