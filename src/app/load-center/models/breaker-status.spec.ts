/*
 * Checks the slot type of a breaker, which follows from its model and the ids of its halves, and
 * its status key together with the error flag. Each case changes a few fields of one healthy
 * breaker, so a row names just what matters to it.
 */
import { Breaker, BreakerSlotType, getBreakerSlotType } from './breaker';
import { breakerHasError, getBreakerStatusKey } from './breaker-status';

/**
 * A field given as undefined still replaces the default, and the cases without a model or a state
 * rely on that.
 */
const breaker = (fields: Partial<Breaker>): Breaker => ({
  id: 'b',
  name: 'Kitchen',
  position: 1,
  model: 'QBR120',
  currentState: 'ManualON',
  operationalState: 'Normal',
  ...fields,
});

describe('the kind of a breaker', () => {
  // A half is known by its model even when it carries ids, while for a composite the ids outweigh
  // the model. An empty id counts as none, which leaves a composite of one.
  it.each<[string, Partial<Breaker>, BreakerSlotType]>([
    ['a model that the panel reports', {}, BreakerSlotType.SMART],
    ['a model that the app writes', { model: 'NONE-2' }, BreakerSlotType.DUMB],
    ['no model', { model: undefined }, BreakerSlotType.EMPTY],
    ['a metering half, whatever its ids', { model: 'HSBMA', hsbmaId: 'x' }, BreakerSlotType.HSBMA_PHYSICAL_ORPHAN],
    ['a composite of two halves', { model: 'NONE-2', hsbmaId: 'x', hsbmaId2: 'y' }, BreakerSlotType.SMART],
    ['a composite of one', { hsbmaId: '', hsbmaId2: 'y' }, BreakerSlotType.HSBMA_VIRTUAL_COMPOSITE_PARTIAL],
  ])('%s', (_, fields, type) => expect(getBreakerSlotType(breaker(fields))).toBe(type));
});

describe('the status of a breaker', () => {
  // In these rows NORMAL is the one key that goes without an error; a state that is unknown or
  // missing counts as one.
  it.each<[string, Partial<Breaker>, string, boolean]>([
    ['on and healthy', {}, 'NORMAL', false],
    ['not yet known', { currentState: 'UNDEFINED', operationalState: 'UNDEFINED' }, 'NORMAL', false],
    ['a trip in other letters', { currentState: 'GFCIFAULT' }, 'GFCI_FAULT', true],
    ['a state that the app does not know', { currentState: 'Melted' }, 'UNKNOWN', true],
    ['no state', { currentState: undefined }, 'UNKNOWN', true],
    ['switched off', { currentState: 'ManualOFF' }, 'MANUAL_OFF', true],
    [
      'a failed self-test outranks a trip',
      { operationalState: 'EndOfLife', currentState: 'GFCIFault' },
      'END_OF_LIFE',
      true,
    ],
    ['no word of the self-test', { operationalState: null }, 'UNKNOWN', true],
    ['a half without a composite', { model: 'HSBMA' }, 'HSBMA_PHASE_MISSING', true],
    ['a half with one', { model: 'HSBMA', hsbmaVirtualRootId: 'root' }, 'NORMAL', false],
  ])('%s', (_, fields, key, hasError) => {
    expect([getBreakerStatusKey(breaker(fields)), breakerHasError(breaker(fields))]).toEqual([key, hasError]);
  });
});
