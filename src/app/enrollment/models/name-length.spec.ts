import { createFakeDeviceSerial, toHex4 } from './fake-serial';
import { isNameLongEnough, isNameShortEnough, truncateName } from './name-length';

const letters = (count: number) => 'a'.repeat(count);

it.each([
  ['a', false],
  ['💡', false],
  ['ab', true],
  [letters(31) + '💡', true],
  [letters(33), false],
])('%s is a name: %s', (name, isName) => expect(isNameLongEnough(name) && isNameShortEnough(name)).toBe(isName));

it.each([
  [letters(40), letters(32)],
  [letters(31) + '💡b', letters(31) + '💡'],
  [7, '7'],
  [null, ''],
])('%s is cut to %s', (value, name) => expect(truncateName(value)).toBe(name));

it('pads made-up serials, and never cuts them', () => {
  expect([createFakeDeviceSerial(10), toHex4(0x1ffff)]).toEqual(['9999_0000_000A', '1FFFF']);
});
