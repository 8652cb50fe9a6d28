/*
 * Checks a device that is being picked, with a level and power of its own beside the record. A
 * starting level of 0 or none gives way to the device's maximum, so 0 with a maximum of 80 starts
 * at 80.
 */
import { expect, it } from 'vitest';
import type { IotSwitch } from '../../cloud/models/iot-switch';
import { PendingDeviceSelection } from './pending-device-selection';

it.each([
  ['its level', { brightness: 30, maxLevel: 80 }, 30],
  ['its maximum at level 0', { brightness: 0, maxLevel: 80 }, 80],
  ['its maximum without a level', { maxLevel: 80 }, 80],
])('a device starts at %s', (_, device, level) =>
  expect(new PendingDeviceSelection(device as IotSwitch).brightness).toBe(level),
);

it('switches off with the choice, and leaves the record alone', () => {
  const device = { power: 'ON', brightness: 30 } as IotSwitch;
  const selection = new PendingDeviceSelection(device);
  expect([selection.isSelected, selection.isOn]).toEqual([false, true]);
  selection.isSelected = true;
  expect(selection.isOn).toBe(true);
  // Deselecting switches the power off, and selecting again does not bring it back; the record
  // still says ON at 30.
  selection.isSelected = false;
  selection.isSelected = true;
  expect(selection.isOn).toBe(false);
  expect(device).toEqual({ power: 'ON', brightness: 30 });
});
