/*
 * Turns the states that a breaker reports into text keys and into answers such as abnormal,
 * tripped or in error. The self-test and the current state are judged apart, each with its own
 * table, and table lookups go through keyOf. getBreakerStatusKey then settles on one key: a
 * missing composite comes first, then the self-test, then the current state.
 */
import { Breaker, requiresHsbmaCorrection } from './breaker';

/**
 * Holds failures only, as it is read once the self-test is known to be abnormal; a failure that is
 * not listed ends as UNKNOWN.
 */
const selfTestKeys: Record<string, string> = {
  EndOfLife: 'END_OF_LIFE',
  GFCIErrorManualPhase1Failed: 'MANUAL_PHASE_FAILED',
  GFCIErrorManualPhase2Failed: 'MANUAL_PHASE_FAILED_2',
  GFCISCRBFailed: 'GFCI_ERROR_SUBSCRIBE_FAILED',
  GFCIErrorSTFailed: 'GFCI_ERROR_ST_FAILED',
  AFCISelfTestFailure: 'SELF_TEST_FAILURE_AFCI',
  GFCISelfTestFailureWithLVST: 'SELF_TEST_FAILURE_GFCI',
  AFCIGFCISelfTestFailure: 'SELF_TEST_FAILURE_AFCI_GFCI',
};

/**
 * Being listed here is what makes a state a trip, and the spread below carries each entry over to
 * the current states.
 */
const tripStateKeys: Record<string, string> = {
  AFCIParallelFault: 'AFCI_PARALLEL_FAULT',
  AFCISerialArc5AFault: 'AFCI_SERIAL_ARC_5A_FAULT',
  AFCISerialArc10AFault: 'AFCI_SERIAL_ARC_10A_FAULT',
  AFCISerialArc15AFault: 'AFCI_SERIAL_ARC_15A_FAULT',
  AFCISerialArc20AFault: 'AFCI_SERIAL_ARC_20A_FAULT',
  AFCISerialArc30AFault: 'AFCI_SERIAL_ARC_30A_FAULT',
  GFCIFault: 'GFCI_FAULT',
  OverCurrentTripPhase1: 'OVER_CURRENT_TRIP_PHASE_1',
  OverCurrentTripPhase2: 'OVER_CURRENT_TRIP_PHASE_2',
  OverloadTrip: 'OVER_LOAD_TRIP',
  ShortCircuitTrip: 'SHORT_CIRCUIT_TRIP',
  SoftwareTrip: 'SOFTWARE_TRIP',
  UpstreamFault: 'UPSTREAM_FAULT',
};

/**
 * NORMAL is more than a text key: hasAbnormalCurrentState compares with it, so a state mapped to
 * it counts as healthy.
 */
const currentStateKeys: Record<string, string> = {
  ...tripStateKeys,
  UNDEFINED: 'NORMAL',
  ManualON: 'NORMAL',
  COMMUNICATING: 'NORMAL',
  AFCIMiswire: 'AFCI_MISWIRE',
  CommunicationFailure: 'COMMUNICATING_FAILURE',
  ManualOFF: 'MANUAL_OFF',
  NotCommunicating: 'NOT_COMMUNICATING',
};

/** Not every hub spells a state with the same capitals. */
function keyOf(keys: Record<string, string>, state?: string | null): string | undefined {
  // A missing state stays undefined and equals no name, so the lookup finds nothing.
  const wanted = state?.toLowerCase();
  return Object.entries(keys).find(([name]) => name.toLowerCase() === wanted)?.[1];
}

/** Whether it was tripped from an app. */
export function isTrippedRemotely(breaker?: Breaker): boolean {
  return keyOf(tripStateKeys, breaker?.currentState) === tripStateKeys['SoftwareTrip'];
}

/** The breaker's self-test. A breaker that has reported nothing counts as abnormal, here and below. */
export function hasAbnormalOperationalState(breaker?: Breaker): boolean {
  // The reported word "undefined" passes as healthy, but a missing state becomes an empty string
  // and counts as abnormal.
  return !['undefined', 'normal'].includes(breaker?.operationalState?.toLowerCase() ?? '');
}

/** Also a breaker that somebody has switched off. */
export function hasAbnormalCurrentState(breaker?: Breaker): boolean {
  return keyOf(currentStateKeys, breaker?.currentState) !== 'NORMAL';
}

export function hasAbnormalState(breaker?: Breaker): boolean {
  // Without a breaker the answer is false, although both checks would say true for undefined.
  return !!breaker && (hasAbnormalOperationalState(breaker) || hasAbnormalCurrentState(breaker));
}

export function hasTrippedState(breaker?: Breaker): boolean {
  // A breaker switched off by hand is abnormal but not tripped, as ManualOFF is not in this table.
  return !!keyOf(tripStateKeys, breaker?.currentState);
}

export function breakerHasError(breaker?: Breaker): boolean {
  return hasAbnormalState(breaker) || requiresHsbmaCorrection(breaker);
}

/** The text key of the gravest thing that can be said of the breaker. */
export function getBreakerStatusKey(breaker?: Breaker): string {
  if (requiresHsbmaCorrection(breaker)) return 'HSBMA_PHASE_MISSING';
  // Only one of the two states is read: EndOfLife with GFCIFault gives END_OF_LIFE, and the trip
  // goes unmentioned.
  const key = hasAbnormalOperationalState(breaker)
    ? keyOf(selfTestKeys, breaker?.operationalState)
    : keyOf(currentStateKeys, breaker?.currentState);
  return key ?? 'UNKNOWN';
}
