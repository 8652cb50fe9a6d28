/*
 * Pins down when a breaker may take an update and which states count as trips, asking the view's
 * properties over partial records.
 */
import type { ResidentialBreaker } from '../../cloud/models/residential-breaker';
import { ResidentialBreakerContext } from './residential-breaker-context';

/**
 * Every update case shares this offer and differs only in the target version and the state.
 */
const offered = { updateAvailability: 'UPDATE_AVAILABLE', firmwareVersionSiLabs: 'KXB7552000105' };

describe('the view of a breaker', () => {
  // The pair holds canUpdate, then canUpdateSilabs. The second requires the first, so false
  // followed by true can't occur.
  it.each<[string, string, string, [canUpdate: boolean, canUpdateSilabs: boolean]]>([
    ['the arc-fault chip waits while the breaker is on', 'KXB7552000107', 'ManualON', [false, false]],
    ['and updates while it is off', 'KXB7552000107', 'ManualOFF', [true, true]],
    ['the radio chip updates while it is on', 'KXB7551000112', 'ManualON', [true, false]],
    ['nothing updates without contact', 'KXB7551000112', 'NotCommunicating', [false, false]],
    ['or without a state', 'KXB7551000112', '', [false, false]],
  ])('%s', (_, updateVersion, currentState, expected) => {
    const context = new ResidentialBreakerContext(
      () => ({ ...offered, updateVersion, currentState }) as ResidentialBreaker,
    );
    expect([context.canUpdate, context.canUpdateSilabs]).toEqual(expected);
  });

  // The state's spelling in lower case still counts, while a miswire is no trip.
  it.each([
    ['softwaretrip', true],
    ['AFCIMiswire', false],
    ['ManualOFF', false],
  ])('%s is a trip: %s', (currentState, isTrip) => {
    expect(new ResidentialBreakerContext(() => ({ currentState }) as ResidentialBreaker).hasTrippedState).toBe(isTrip);
  });
});
