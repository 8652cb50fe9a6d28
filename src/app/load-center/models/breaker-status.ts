import { Breaker, requiresHsbmaCorrection } from './breaker';

/** The dictionaries have no texts for these words: they show as they stand. */
const selfTestWords: Record<string, string> = {
  EndOfLife: 'END_OF_LIFE',
  GFCIErrorManualPhase1Failed: 'MANUAL_PHASE_FAILED',
  GFCIErrorManualPhase2Failed: 'MANUAL_PHASE_FAILED_2',
  GFCISCRBFailed: 'GFCI_ERROR_SUBSCRIBE_FAILED',
  GFCIErrorSTFailed: 'GFCI_ERROR_ST_FAILED',
  AFCISelfTestFailure: 'SELF_TEST_FAILURE_AFCI',
  GFCISelfTestFailureWithLVST: 'SELF_TEST_FAILURE_GFCI',
  AFCIGFCISelfTestFailure: 'SELF_TEST_FAILURE_AFCI_GFCI',
};

const currentStateKeys: Record<string, string> = {
  AFCIMiswire: 'AFCI_MISWIRE',
  AFCIParallelFault: 'AFCI_PARALLEL_FAULT',
  AFCISerialArc5AFault: 'AFCI_SERIAL_ARC_5A_FAULT',
  AFCISerialArc10AFault: 'AFCI_SERIAL_ARC_10A_FAULT',
  AFCISerialArc15AFault: 'AFCI_SERIAL_ARC_15A_FAULT',
  AFCISerialArc20AFault: 'AFCI_SERIAL_ARC_20A_FAULT',
  AFCISerialArc30AFault: 'AFCI_SERIAL_ARC_30A_FAULT',
  CommunicationFailure: 'COMMUNICATING_FAILURE',
  GFCIFault: 'GFCI_FAULT',
  ManualOFF: 'MANUAL_OFF',
  NotCommunicating: 'NOT_COMMUNICATING',
  OverCurrentTripPhase1: 'OVER_CURRENT_TRIP_PHASE_1',
  OverCurrentTripPhase2: 'OVER_CURRENT_TRIP_PHASE_2',
  OverloadTrip: 'OVER_LOAD_TRIP',
  ShortCircuitTrip: 'SHORT_CIRCUIT_TRIP',
  SoftwareTrip: 'SOFTWARE_TRIP',
  UpstreamFault: 'UPSTREAM_FAULT',
};

/** The breaker's self-test. A breaker that has reported nothing counts as abnormal, here and below. */
function hasAbnormalOperationalState({ operationalState }: Breaker): boolean {
  return !['UNDEFINED', 'Normal'].includes(operationalState ?? '');
}

function hasAbnormalCurrentState({ currentState }: Breaker): boolean {
  return !['UNDEFINED', 'ManualON', 'COMMUNICATING'].includes(currentState ?? '');
}

/** Also a breaker that somebody has switched off. */
export function breakerHasError(breaker: Breaker): boolean {
  return hasAbnormalOperationalState(breaker) || hasAbnormalCurrentState(breaker) || requiresHsbmaCorrection(breaker);
}

/** The text key of the gravest thing that can be said of the breaker. */
export function getBreakerStatusKey(breaker: Breaker): string {
  if (requiresHsbmaCorrection(breaker)) return 'HSBMA_PHASE_MISSING';
  if (hasAbnormalOperationalState(breaker)) return selfTestWords[breaker.operationalState ?? ''] ?? 'UNKNOWN';
  return currentStateKeys[breaker.currentState ?? ''] ?? 'NORMAL';
}
