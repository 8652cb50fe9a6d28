/*
 * Checks how feed events are grouped into days and put into words, and how a hub's error code is
 * resolved. Plain objects go in and results are compared whole, with nothing shared between cases.
 */
import { createFeedGroupingsByDay, getFeedItemActionText, getFeedItemPosition } from './feed';
import { ncmErrorCodesValue } from './load-center-definitions';

describe('the feed', () => {
  it('parts days at local midnight, newest first', () => {
    const times = [new Date(2025, 2, 1, 23, 59), new Date(2025, 2, 2, 0, 1), new Date(2025, 2, 1, 8)];
    // An id is the index in `times`, so [0, 2] means that 23:59 comes before 8:00 of the same day.
    const items = times.map((time, id) => ({ id, created: time.toISOString(), model: '', action: '' }));
    const days = createFeedGroupingsByDay(items).map((day) => [day.groupingDate, day.items.map(({ id }) => id)]);
    expect(days).toEqual([
      [new Date(2025, 2, 2), [1]],
      [new Date(2025, 2, 1), [0, 2]],
    ]);
  });

  // "constructor" is a name that every plain object inherits; it must come back as text and not be
  // taken for a table entry.
  it.each([
    ['ResidentialBreaker', 0, 'OverloadTrip', ['UNSET', 'Overload Trip']],
    ['ResidentialBreaker', '7', 'constructor', ['7', 'constructor']],
    ['ResidentialBreaker', undefined, 'ManualOFF', ['', 'OFF']],
    ['ResidentialBreakerPanel', 3, 'READY', ['', 'Connected']],
    ['IotSwitch', 3, 'READY', ['', 'READY']],
  ])('an event of a %s at %s with %s', (model, position, value, texts) => {
    expect([getFeedItemPosition({ model, position }), getFeedItemActionText({ model, value })]).toEqual(texts);
  });
});

// BSM_TIMEOUT has no Spanish wording of its own and shows the English one, while an unknown code
// stays a bare string.
it.each([
  ['BSM_INVALID_RESPONSE', { code: 'BSM_INVALID_RESPONSE', message: 'Respuesta inválida de BSM' }],
  ['BSM_TIMEOUT', { code: 'BSM_TIMEOUT', message: 'Timeout from BSM' }],
  ['NEW_CODE', 'NEW_CODE'],
])("a hub's error %s in Spanish", (code, value) => expect(ncmErrorCodesValue(code, 'es')).toEqual(value));
