/*
 * Turns a device record into a short status text. The checks run from connection to power to level
 * support to fan model, and the first one that settles the text ends the search, so a disconnected
 * device never shows its stored power.
 */
import type { IotSwitch } from '../../cloud/models/iot-switch';
import { titleCase, type Translate } from '../../core/util/language';
import { parseIntSafe } from '../../core/util/values';
import { isFanSpeedControllerModel } from './device-models';
import { getFanSpeedLevelTextKey, snapFanSpeedLevel } from './fan-speed';
import { isOn } from './on-off-state';

export type DeviceStatusSource = Pick<IotSwitch, 'power' | 'brightness' | 'canSetLevel' | 'connected'> & {
  model?: string;
};

/** "On, 40%", "On, Med", "Off" or "Disconnected". */
export function getDeviceStatusText(device: DeviceStatusSource | null | undefined, translate: Translate): string {
  const word = (key: string) => titleCase(translate(key));
  if (!device?.connected) return word('DISCONNECTED');
  if (!isOn(device.power)) return word('OFF');
  if (!device.canSetLevel) return word('ON');
  if (isFanSpeedControllerModel(device.model)) {
    // Snapping comes first because the key lookup does not snap: 55 becomes 50 and reads Med,
    // while 55 passed straight on would give the key for off.
    return `${word('ON')}, ${translate(getFanSpeedLevelTextKey(snapFanSpeedLevel(device.brightness)))}`;
  }
  const level = parseIntSafe(device.brightness);
  return level === undefined ? word('ON') : `${word('ON')}, ${Math.min(Math.max(level, 0), 100)}%`;
}
