/*
 * Checks the room helpers behind name suggestions and device pickers: which default names remain,
 * how devices fall into rooms, and how actions turn into selections.
 */
import { describe, expect, it } from 'vitest';
import type { IotSwitch } from '../../cloud/models/iot-switch';
import type { ResidentialAction } from '../../cloud/models/residential-action';
import { toEnglish } from '../../ui/language/english.testing';
import { createDeviceSelections, getAvailableRoomPresets, groupDeviceSelectionsByRoom } from './rooms';

const device = (id: number, residentialRoomId?: number | null) =>
  ({ id, residentialRoomId, power: 'ON', brightness: 70 }) as IotSwitch;

describe('rooms', () => {
  // The comparison is case-sensitive, so "living room" does not use up "Living Room", while
  // "Kitchen" and "Porch" drop out.
  it('offers a default name unless a room bears exactly it', () =>
    expect(getAvailableRoomPresets(['Kitchen', 'living room', 'Porch'], toEnglish)).toEqual([
      'Living Room',
      'Bedroom',
      'Entryway',
      'Bathroom',
    ]));

  // Null, undefined and 0 all land in group -1, which sorts last despite its low number. Within a
  // group the devices keep their given order.
  it('groups devices by rising room id, those without a room last', () => {
    const devices = [device(1, null), device(2, 12), device(3, 7), device(4), device(5, 12), device(6, 0)];
    const groups = groupDeviceSelectionsByRoom(createDeviceSelections(devices, []));
    expect(groups.map((group) => [group.roomId, group.roomDeviceContextList.map((item) => item.device.id)])).toEqual([
      [7, [3]],
      [12, [2, 5]],
      [-1, [1, 4, 6]],
    ]);
  });

  it('selects what the actions target, in their state, and leaves the devices alone', () => {
    const devices = [device(1), device(2), device(3)];
    const target = { targetModelName: 'IotSwitch', targetProperty: 'properties' };
    // The first action sets a state. The second has a value that cannot be read, so device 2 is
    // selected but stays on at 70. The third shares an id with device 3 but targets a room, so
    // that device remains unselected.
    const actions = [
      { ...target, targetModelId: 1, targetValue: '{"power":"OFF","brightness":30}' },
      { ...target, targetModelId: 2, targetValue: 'no state' },
      { ...target, targetModelId: 3, targetModelName: 'ResidentialRoom', targetValue: '{"power":"ON"}' },
    ] as ResidentialAction[];
    const selections = createDeviceSelections(devices, actions);
    expect(selections.map(({ isSelected, isOn, brightness }) => [isSelected, isOn, brightness])).toEqual([
      [true, false, 30],
      [true, true, 70],
      [false, false, 70],
    ]);
    // Device 2 is the one whose action gave no state, so this shows that even then the selection
    // holds a copy.
    selections[1].device.power = 'OFF';
    expect(devices).toEqual([device(1), device(2), device(3)]);
  });
});
