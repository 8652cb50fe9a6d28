/*
 * Checks both directions between devices and actions: a device or selection turned into the value
 * that an action stores, and a stored value laid back over a device or room. The cases are
 * variations of one dimmer. Stored values are compared as text, so even the order of the JSON keys
 * counts.
 */
import { describe, expect, it } from 'vitest';
import type { IotSwitch } from '../../cloud/models/iot-switch';
import type { ResidentialAction } from '../../cloud/models/residential-action';
import type { ResidentialRoom } from '../../cloud/models/residential-room';
import { PivotMap } from '../../core/util/pivot-map';
import { PendingDeviceSelection } from '../../devices/models/pending-device-selection';
import { actionTarget, deviceToAction, dressDevice, selectionToAction } from './actions';

/**
 * Level 80 and limit 90 differ, so a result shows which of them was taken.
 */
const dimmer = { id: 5, name: 'Lamp', canSetLevel: true, power: 'ON', brightness: 80, maxLevel: 90 } as IotSwitch;
const action = (targetProperty: string, targetValue: unknown, targetModelName = 'IotSwitch') =>
  ({ targetModelName, targetModelId: 5, targetProperty, targetValue }) as ResidentialAction;

describe('storing a state', () => {
  // JSON leaves out a key whose value is undefined, hence the expected texts with `power` alone.
  it.each([
    ['a dimmer that is on', dimmer, 'properties', '{"power":"ON","brightness":80}'],
    ['a dimmer that is off', { ...dimmer, power: 'OFF' }, 'properties', '{"power":"OFF"}'],
    ['a dimmer without a level', { ...dimmer, brightness: undefined }, 'properties', '{"power":"ON"}'],
    ['a plain switch', { ...dimmer, canSetLevel: false }, 'power', 'ON'],
  ])('%s', (_, device, targetProperty, targetValue) =>
    expect(deviceToAction(device)).toMatchObject({ targetModelId: 5, targetProperty, targetValue }),
  );

  it('keeps the chosen level also while off', () => {
    // A level of 0 is none to keep, so the selection is expected to offer the limit, 90.
    const selection = new PendingDeviceSelection({ ...dimmer, brightness: 0 });
    selection.isOn = false;
    // The strict comparison also shows that the given parent is the only one, without the null
    // activity that `deviceToAction` adds.
    expect(selectionToAction(selection, { residentialSceneId: 7 })).toEqual({
      ...action('properties', '{"power":"OFF","brightness":90}'),
      residentialSceneId: 7,
    });
  });
});

describe('reading a state', () => {
  // The state is spread over the device. JSON without a level still yields a `brightness` key, and
  // its undefined replaces the 80; a bare power yields no such key, so the 80 stays.
  it.each([
    ['power and level', 'properties', '{"power":"OFF","brightness":20}', { power: 'OFF', brightness: 20 }],
    ['power alone drops the level', 'properties', '{"power":"OFF"}', { power: 'OFF', brightness: undefined }],
    ['a bare power keeps the level', 'power', 'OFF', { power: 'OFF', brightness: 80 }],
    ['a bare power under the wrong property', 'properties', 'OFF', { power: 'OFF', brightness: 80 }],
    ['a structured value', 'properties', { power: 'OFF', brightness: 20 }, { power: 'OFF', brightness: 20 }],
    ['an unreadable value', 'properties', '{"power"', { power: 'ON', brightness: 80 }],
    ['no value', 'power', undefined, { power: 'ON', brightness: 80 }],
  ])('%s', (_, property, value, state) => {
    const dressed = dressDevice(dimmer, action(property, value));
    expect({ power: dressed.power, brightness: dressed.brightness }).toEqual(state);
    // The rows share this object, so a change to it would also spoil the rows after.
    expect(dimmer).toMatchObject({ power: 'ON', brightness: 80 });
  });
});

it('shows an action with a copy of its target, and none for a target that is gone', () => {
  const devices = new PivotMap<IotSwitch>();
  const rooms = new PivotMap<ResidentialRoom>();
  devices.upsert(dimmer);
  // Has the same id as the dimmer, so only the model name decides which of the two is found.
  rooms.upsert({ id: 5, name: 'Kitchen' } as ResidentialRoom);
  const target = (change: Partial<ResidentialAction>) =>
    actionTarget({ ...action('power', 'OFF'), ...change }, devices, rooms);
  expect(target({})).toMatchObject({ ...dimmer, power: 'OFF' });
  expect(target({ targetModelName: 'ResidentialRoom' })).toMatchObject({ name: 'Kitchen', power: 'OFF' });
  expect(target({ targetModelId: 6 })).toBeUndefined();
});
