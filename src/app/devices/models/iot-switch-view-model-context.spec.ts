/*
 * Checks the view of a switch record through plain partial records: values are cleaned on their
 * way in, defaults stand in for what is missing, and the guidelight schedule makes a round trip
 * through its two time contexts. The tests look at the record itself as well as the view, since
 * writes are meant to land there.
 */
import { describe, expect, it } from 'vitest';
import type { IotSwitch } from '../../cloud/models/iot-switch';
import { IotSwitchViewModelContext } from './iot-switch-view-model-context';

const view = (record: Partial<IotSwitch>) => new IotSwitchViewModelContext(() => record);

describe('IotSwitchViewModelContext', () => {
  it('writes into the record what the record can hold', () => {
    const record: Partial<IotSwitch> = { minLevel: 10, maxLevel: 90 };
    const device = view(record);
    // The casts get past the property types to try values that a page could pass at run time. Only
    // the exact text ON counts as on, so the lower-case one is stored as OFF.
    (device as { power: unknown }).power = 'on';
    device.isMotionControlActive = false;
    (device as { motionMode: unknown }).motionMode = 7;
    (device as { presetLevel: unknown }).presetLevel = '42';
    expect(record).toMatchObject({ power: 'OFF', motionDisable: true, motionMode: 0, presetLevel: 42 });
    expect([device.setClampedBrightness(5), record.brightness]).toEqual([10, 10]);
  });

  // A missing bound sets no limit, so 140 stays 140 until a maximum of 90 is given.
  it.each([
    ['no bounds', {}, 140, 140],
    ['an upper bound only', { maxLevel: 90 }, 140, 90],
  ])('clamps a level with %s', (_, record, level, kept) => expect(view(record).setClampedBrightness(level)).toBe(kept));

  it.each([
    [5, true],
    [0, false],
    [null, false],
    [-1, false],
    ['5', false],
  ])('room id %s: in a room %s', (residentialRoomId, expected) =>
    expect(view({ residentialRoomId } as Partial<IotSwitch>).isAssignedToRoom).toBe(expected),
  );

  it('shows the version as stored for the first generation only', () => {
    expect(['QSW01', 'QSW02'].map((model) => view({ model, version: 'v1.4-b7' }).displayedVersion)).toEqual([
      'v1.4-b7',
      '1.4.0',
    ]);
  });

  it('has a default for everything without a record', () => {
    const device = new IotSwitchViewModelContext(() => undefined);
    // With no record to hold it, the name is dropped and reads as the empty default again.
    device.name = 'Lamp';
    expect([
      device.name,
      device.brightness,
      device.isDimmable,
      device.supportsAutoOff,
      device.residentialRoomId,
    ]).toEqual(['', 0, false, false, null]);
  });

  it('reads the guidelight schedule and writes it back', () => {
    const record: Partial<IotSwitch> = { motionNightBegin: 1822 };
    const device = view(record);
    device.syncMotionScheduleContexts();
    // 1822 unpacks to 7:30; the missing end is read as 0, which is midnight.
    expect([device.motionNightBeginContext.hours, device.motionNightEndContext.hours]).toEqual([7, 0]);
    device.motionNightEndContext.isSunrise = true;
    device.applyMotionScheduleContexts();
    // Sunrise is hour 25 with no minutes, packed as 25 * 256 = 6400.
    expect(record).toEqual({ motionNightBegin: 1822, motionNightEnd: 6400 });
  });
});
