/*
 * Checks the encrypting store over a plain map, varying only the device's uuid. Serializers built
 * in one test share that map, so one can try to read what another saved. The map is replaced
 * before each test.
 */
import { beforeEach, expect, it } from 'vitest';
import { DevicePluginGuard, NullDevicePlugin } from '../platform/plugins/device';
import { SerializationTransportContext } from '../util/serialization';
import { SecureStorageSerializer } from './secure-storage.service';

let stored: Map<string, string>;
beforeEach(() => void (stored = new Map()));

function secureStorageOn(uuid: string): SecureStorageSerializer {
  const device = new DevicePluginGuard(Object.assign(new NullDevicePlugin(), { uuid }));
  const store = new SerializationTransportContext({
    getItem: async (key) => stored.get(key) ?? '',
    setItem: async (key, value) => stored.set(key, value),
    remove: async (key) => stored.delete(key),
  });
  return new SecureStorageSerializer(store, device);
}

it('keeps texts that only the same device reads', async () => {
  await secureStorageOn('device-1')
    .serializationContext.createSubContext('biometrics$')
    .createEntry('a')
    .save('Schlüssel sesame');
  expect([...stored.keys()]).toEqual(['biometrics$a']);
  expect(stored.get('biometrics$a')).not.toContain('sesame');
  expect(await secureStorageOn('device-1').getItem('biometrics$a')).toBe('Schlüssel sesame');
  // Decryption that fails gives its input back, so another device gets the encrypted text instead
  // of a rejection.
  expect(await secureStorageOn('device-2').getItem('biometrics$a')).toBe(stored.get('biometrics$a'));
  expect(await secureStorageOn('device-1').getItem('absent')).toBe('');
});

it('stores nothing that it cannot encrypt', async () => {
  stored.set('a', 'before');
  // Without a usable uuid, encrypt returns 'secret' unchanged. setItem takes that equality as
  // failure and throws before it touches the store, which keeps 'before' in place.
  const failure = secureStorageOn('').setItem('a', 'secret');
  await expect(failure).rejects.toThrow(SecureStorageSerializer.ERR_ENCRYPTION_FAILED);
  expect(stored.get('a')).toBe('before');
});
