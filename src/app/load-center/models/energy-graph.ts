/*
 * Turns energy slots and cloud points into the labelled points of a graph, and numbers into texts
 * in the page's language. One builder takes a label function and yields the month, weekday and day
 * variants, which keep the order and number of the slots they get.
 */
import { toDayLabel } from '../../core/util/dates';
import { pageLanguage } from '../../core/util/language';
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

/**
 * Currency sets no limit on decimals because USD brings its own two, whereas raw rounds to at most
 * two and writes no trailing zeros. The narrow symbol keeps a plain "$" where a locale would
 * otherwise mark it as American.
 */
const formats: Record<EnergyGraphValueType, Intl.NumberFormatOptions> = {
  [EnergyGraphValueType.RAW]: { maximumFractionDigits: 2 },
  [EnergyGraphValueType.CURRENCY]: { style: 'currency', currency: 'USD', currencyDisplay: 'narrowSymbol' },
};

/** A missing label becomes an empty one, a missing value 0. */
export function toEnergyGraphPoints(points: readonly { label?: string | null; value?: number }[]): EnergyGraphPoint[] {
  return points.map(({ label, value }) => ({ label: label ?? '', value: value ?? 0 }));
}

/** Such as "1,234.5" or "$1,234.50". */
export function energyValueText(value: number, type: EnergyGraphValueType): string {
  return value.toLocaleString(pageLanguage(), formats[type]);
}

/**
 * The label function is fixed once but runs for each slot at call time, so the page's language is
 * read when a graph is built, not when the module loads.
 */
const labeledBy =
  (label: (start: Date) => string) =>
  (slots: readonly EnergySlot[]): EnergyGraphPoint[] =>
    slots.map(({ start, energyConsumption }) => ({ label: label(start), value: energyConsumption }));

/**
 * The label carries no year, so slots more than eleven months apart can end up with equal labels.
 */
export const toMonthLabeledEnergyPoints = labeledBy((start) =>
  start.toLocaleDateString(pageLanguage(), { month: 'short' }),
);
/** English writes "Tues" and "Thurs". */
export const toWeekdayLabeledEnergyPoints = labeledBy((start) =>
  start.toLocaleDateString(pageLanguage(), { weekday: 'short' }).replace(/^Tue$/, 'Tues').replace(/^Thu$/, 'Thurs'),
);
export const toDayLabeledEnergyPoints = labeledBy(toDayLabel);

/**
 * One row holds both kWh and cost, which keeps the labels and order of the two sample series
 * alike.
 */
const samples: [label: string, kwh: number, cost: number][] = [
  ['Oven', 50, 15.69],
  ['Fridge', 40.06, 12.69],
  ['Dishwasher', 37, 12.3],
  ['Pool Pump', 1.1, 0.5],
  ['Hallway', 60.8, 16],
  ['Master Bedroom', 37, 12.54],
  ['Master Bath', 42.1, 13.42],
  ['Breaker With an unnecessarily long name', 33, 33],
];
/** For trying out the breakers' graph. */
export const sampleBreakerKwhPoints: EnergyGraphPoint[] = samples.map(([label, value]) => ({ label, value }));
export const sampleBreakerCostPoints: EnergyGraphPoint[] = samples.map(([label, , value]) => ({ label, value }));
