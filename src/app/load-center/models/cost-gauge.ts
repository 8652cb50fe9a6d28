import { EnergyGraphValueType, energyValueText } from './energy-graph';

const valueHardCap = 999_999_999;
/** One for each quarter of the way to the target. */
const colors = ['green', 'yellow', 'orange', 'red'];

/** What a gauge shows of a cost and its target, both in dollars. A cost above the target fills the ring. */
export function costGauge(cost: number, targetCost: number) {
  const value = Math.min(Math.max(cost, 0), valueHardCap);
  const max = Math.min(Math.max(targetCost, 1), valueHardCap);
  const share = Math.min(value / max, 1);
  return {
    share,
    color: colors[Math.min(Math.floor(share * 4), 3)],
    amount: energyValueText(value, EnergyGraphValueType.CURRENCY),
    target: energyValueText(max, EnergyGraphValueType.CURRENCY),
  };
}
