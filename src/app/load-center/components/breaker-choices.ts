/*
 * Turns breaker data into the value and label pairs that a choice field lists. Both functions
 * build a new list and leave their input as it is.
 */
import type { Translate } from '../../core/util/language';
import { BreakerPositionOption } from '../models/breaker-positions';
import { getBreakerBranchTypeLabel, getBreakerBranchTypeOptions } from '../models/breaker-types';
import type { Choice } from './choice-field.component';

/**
 * Position 12 with an empty display name is labelled "12".
 */
export function positionChoices(options: readonly BreakerPositionOption[]): Choice<number>[] {
  return options.map(({ position, displayName }) => ({ value: position, label: displayName || `${position}` }));
}

/** A stored type that the list lacks is offered too, until another is chosen. */
export function branchTypeChoices(translate: Translate, chosen?: string): Choice<string>[] {
  // With types [A, B], a chosen X gives [X, A, B], a chosen B leaves the list alone, and so does
  // an empty or undefined one.
  const types = getBreakerBranchTypeOptions();
  const offered = chosen && !types.includes(chosen) ? [chosen, ...types] : types;
  return offered.map((value) => ({ value, label: getBreakerBranchTypeLabel(value, translate) }));
}
