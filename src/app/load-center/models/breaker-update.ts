/** What the rules of a firmware update read of a breaker's record. */
interface UpdatableBreaker {
  currentState?: string;
  firmwareVersionSiLabs?: string;
  updateAvailability?: string;
  updateStatus?: string | null;
  updateVersion?: string;
}

/** "KXB" and four digits tell which chip a firmware is for. */
const CHIP_PREFIX_LENGTH = 7;

export const isBreakerUpdating = (breaker?: UpdatableBreaker) => breaker?.updateStatus === 'UPDATING';
export const hasAvailableUpdate = (breaker?: UpdatableBreaker) => breaker?.updateAvailability === 'UPDATE_AVAILABLE';
export const isUpdateErrorStatus = (status: unknown) => status === 'ERROR';

/** The SiLabs chip watches for arc faults, so it takes no update while the breaker is on. */
export function hasSilabsUpdate(breaker?: UpdatableBreaker): boolean {
  const chip = breaker?.firmwareVersionSiLabs?.slice(0, CHIP_PREFIX_LENGTH);
  return !!chip && chip === breaker?.updateVersion?.slice(0, CHIP_PREFIX_LENGTH);
}

export function currentStateIsValidForUpdate(breaker?: UpdatableBreaker): boolean {
  const state = breaker?.currentState?.toLowerCase() ?? '';
  if (['', 'undefined', 'notcommunicating', 'communicationfailure'].includes(state)) return false;
  return state !== 'manualon' || !hasSilabsUpdate(breaker);
}

export function canUpdateBreaker(breaker?: UpdatableBreaker): boolean {
  return hasAvailableUpdate(breaker) && currentStateIsValidForUpdate(breaker);
}
