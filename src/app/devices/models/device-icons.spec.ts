/*
 * Pins down which icon a device gets from its chosen type and its model, and which name is
 * proposed for it. The names are compared in English.
 */
import { expect, it } from 'vitest';
import { toEnglish } from '../../ui/language/english.testing';
import { getDeviceIconName, getDeviceIconNameForRecord, getSuggestedDeviceName } from './device-icons';

// An empty or null type lets the model decide, while an unknown one gives the default icon even
// for a model that has its own.
it.each([
  ['', 'QFN02', 'ceiling-fan'],
  ['pendant', 'QFN02', 'pendant'],
  ['no-such-icon', 'QFN02', 'default'],
  [null, 'QDM04', 'default'],
  [null, 'QSW03', 'default'],
  [null, 'QMS01', 'dimmer'],
  [null, 'QHB', 'load-center'],
  [null, 'QMA01', 'load-center'],
  [null, 'QBR01', 'bridge'],
])('the icon of "%s" on a %s is %s', (customType, model, icon) =>
  expect(getDeviceIconName(customType, model)).toBe(icon),
);

it('draws a missing record with the default icon', () => expect(getDeviceIconNameForRecord(undefined)).toBe('default'));

it.each([
  ['pendant', 'Pendant Light'],
  ['torchiere-lamp', 'Torchiere Lamp'],
  ['', ''],
  [undefined, ''],
])('suggests a name for %s', (icon, name) => expect(getSuggestedDeviceName(icon, toEnglish)).toBe(name));
