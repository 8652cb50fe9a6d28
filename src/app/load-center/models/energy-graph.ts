import { toDayLabel } from '../../core/util/dates';
import { EnergySlot } from './energy-points';

export enum EnergyGraphValueType {
  /** kWh */
  RAW = 'raw',
  CURRENCY = 'currency',
}

export interface EnergyGraphPoint {
  label: string;
  value: number;
}

const monthAbbreviations = ['Jan', 'Feb', 'Mar', 'Apr', 'May', 'Jun', 'Jul', 'Aug', 'Sep', 'Oct', 'Nov', 'Dec'];
const weekdayAbbreviations = ['Sun', 'Mon', 'Tues', 'Wed', 'Thurs', 'Fri', 'Sat'];

const formats: Record<EnergyGraphValueType, Intl.NumberFormatOptions> = {
  [EnergyGraphValueType.RAW]: { maximumFractionDigits: 2 },
  [EnergyGraphValueType.CURRENCY]: { style: 'currency', currency: 'USD' },
};

/** A missing label becomes an empty one, a missing value 0. */
export function toEnergyGraphPoints(points: readonly { label?: string | null; value?: number }[]): EnergyGraphPoint[] {
  return points.map(({ label, value }) => ({ label: label ?? '', value: value ?? 0 }));
}

/** Such as "1,234.5" or "$1,234.50". */
export function energyValueText(value: number, type: EnergyGraphValueType): string {
  return value.toLocaleString('en-US', formats[type]);
}

const labeledBy =
  (label: (start: Date) => string) =>
  (slots: readonly EnergySlot[]): EnergyGraphPoint[] =>
    slots.map(({ start, energyConsumption }) => ({ label: label(start), value: energyConsumption }));

export const toMonthLabeledEnergyPoints = labeledBy((start) => monthAbbreviations[start.getMonth()]);
export const toWeekdayLabeledEnergyPoints = labeledBy((start) => weekdayAbbreviations[start.getDay()]);
export const toDayLabeledEnergyPoints = labeledBy(toDayLabel);
