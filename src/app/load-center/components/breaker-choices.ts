import { BreakerPositionOption } from '../models/breaker-positions';
import { getBreakerBranchTypeOptions } from '../models/breaker-types';
import { Choice, plainChoices } from './choice-field.component';

export function positionChoices(options: readonly BreakerPositionOption[]): Choice<number>[] {
  return options.map(({ position, displayName }) => ({ value: position, label: displayName || `${position}` }));
}

/** A stored type that the list lacks is offered too, until another is chosen. */
export function branchTypeChoices(chosen?: string): Choice<string>[] {
  const types = getBreakerBranchTypeOptions();
  return plainChoices(chosen && !types.includes(chosen) ? [chosen, ...types] : types);
}
