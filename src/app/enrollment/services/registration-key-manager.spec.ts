/*
 * Checks that registration keys are replaced, kept apart and removed per serial and category.
 */
import { NgVantraSmartRegistrationKeyManager } from './registration-key-manager';

it('holds the newest key of a serial until it is removed, apart from other serials and kinds of device', () => {
  const manager = new NgVantraSmartRegistrationKeyManager();
  // Looked up anew for every call, so the test also proves that a category keeps its map.
  const switches = () => manager.forCategory('IotSwitch');
  const [former, newest, other] = ['A', 'A', 'B'].map((serial) => switches().regenerateKey(serial));
  expect(new Set([former, newest, other]).size).toBe(3);
  expect(switches().getKey('A')).toBe(newest);
  expect(manager.forCategory('IotBridge').getKey('A')).toBeUndefined();
  switches().removeKey('A');
  expect([switches().getKey('A'), switches().getKey('B')]).toEqual([undefined, other]);
});
