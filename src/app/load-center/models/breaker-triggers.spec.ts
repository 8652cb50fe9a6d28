/*
 * Checks how a panel's stored trigger records are read, replaced and judged. Records built by one
 * small helper go through the lookup, the change and the fault check, and no state passes from one
 * case to the next.
 */
import {
  BreakerCustomNotification,
  CustomNotificationTriggerType as Type,
  findTriggerFault,
  getBreakerTrigger,
  withBreakerTrigger,
} from './breaker-triggers';

const stored = (fields: Partial<BreakerCustomNotification>) =>
  ({ breakerId: 'a', triggerType: Type.ON, enabled: true, ...fields }) as BreakerCustomNotification;

describe('the triggers of a panel', () => {
  it('the later of two records counts, and only what it lacks is filled in', () => {
    const list = [stored({ thresholdValue: 1 }), stored({ thresholdValue: 0 })];
    expect(getBreakerTrigger(list, 'a', Type.ON)).toMatchObject({ thresholdValue: 0, thresholdDuration: 60 });
    // No OFF record is stored, so the result is the defaults alone, and those leave `enabled` out
    // instead of setting it to false.
    expect(getBreakerTrigger(list, 'a', Type.OFF)).not.toHaveProperty('enabled');
  });

  it('the cloud gets no record that is switched off or names no breaker', () => {
    const other = stored({ breakerId: 'b' });
    const list = [stored({}), other, null, stored({ breakerId: '' }), stored({ breakerId: 'c', enabled: false })];
    // The new record takes the place of the stored one for breaker a and, being off, falls out
    // together with c.
    expect(withBreakerTrigger(list, stored({ enabled: false }))).toEqual([other]);
  });

  it.each<[Partial<BreakerCustomNotification>, string | undefined]>([
    [{ thresholdValue: 0 }, undefined],
    [{ name: '', position: 0 }, 'INVALID_NAME'],
    [{ position: 0 }, 'MUST_PROVIDE_POSITION_FOR_CUSTOM_NOTIFICATION'],
    [{ thresholdDuration: 0 }, 'MUST_PROVIDE_THRESHOLD_VALUE_FOR_CUSTOM_NOTIFICATION'],
  ])('switching on %o meets %s', (fields, fault) => {
    // `position: 3` stands before the row's fields so that a row can override it. Faults are
    // looked for in the order name, position, duration, which is why the second row, lacking two,
    // reports only the name.
    expect(findTriggerFault({ ...getBreakerTrigger([], 'a', Type.ON), position: 3, ...fields })).toBe(fault);
  });
});
