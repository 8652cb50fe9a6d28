/*
 * Runs the key-value store over an in-memory phone plugin and over the browser's own storage. On
 * the phone side a storage built by storageOn is switched to the native path, so values land in
 * its memory first and in the plugin's map later. A second storage over the same plugin starts
 * with empty memory, which is how the tests play an app restart. The browser tests leave the
 * switch alone and rely on the platform reporting no native shell.
 */
import { beforeEach, describe, expect, it } from 'vitest';
import { NullStoragePlugin, StoragePlugin, StoragePluginGuard } from '../platform/plugins/storage';
import { CloudLocalStorage } from './cloud-local-storage';
import { NativeStorageProxyBase, useNullDefaultMarker } from './native-storage.service';

class PhoneStorage implements StoragePlugin {
  constructor(readonly stored = new Map<string, string>()) {}

  async getItem(key: string) {
    const text = this.stored.get(key);
    // An absent key rejects with a bare string instead of resolving to undefined, so reads of
    // absent keys below also show that such a rejection ends as the default.
    if (text === undefined) throw 'item_not_found';
    return text;
  }
  async setItem(key: string, value: string) {
    this.stored.set(key, value);
  }
  async remove(key: string) {
    this.stored.delete(key);
  }
  async clear() {
    this.stored.clear();
  }
  async keys() {
    return this.stored.keys();
  }
}

function storageOn(plugin: StoragePlugin): NativeStorageProxyBase {
  const storage = new NativeStorageProxyBase(new StoragePluginGuard(plugin), new CloudLocalStorage());
  // Has to come before the first get or set, which would otherwise go to localStorage.
  storage.setUseNativeProxy(true);
  return storage;
}

describe('storage on a phone', () => {
  let phone: PhoneStorage;
  let storage: NativeStorageProxyBase;

  beforeEach(() => {
    phone = new PhoneStorage(new Map([['kept', '42']]));
    storage = storageOn(phone);
  });

  it('answers what was written at once, and what was stored after it was loaded', async () => {
    storage.set('new', 1);
    // The plugin already holds 'kept', but get looks in memory only and never asks the phone.
    expect([storage.get('new'), storage.get('kept')]).toEqual([1, undefined]);
    // The stored text '42' comes back as the number 42. The marker for the absent key is put in
    // memory too, so get repeats it on the next line.
    expect(await storage.load(['kept', 'absent'])).toEqual([42, '<default>absent']);
    expect([storage.get('kept'), storage.get('absent')]).toEqual([42, '<default>absent']);
    expect(await storage.load(['other'], useNullDefaultMarker)).toEqual([null]);
  });

  it('survives a restart', async () => {
    storage.set('record', { a: 1 });
    storage.set('text', 'abc');
    storage.set('gone', true);
    storage.remove('gone');
    // set and remove return before the plugin has finished. Waiting for a later driver call lets
    // the earlier writes reach the shared map before the second storage reads it.
    await storage.driver.keys();
    expect(await storageOn(phone).load(['record', 'text', 'gone'], useNullDefaultMarker)).toEqual([
      { a: 1 },
      'abc',
      null,
    ]);
  });

  it.each<[string, (storage: NativeStorageProxyBase) => void, unknown]>([
    ['a value written', (storage) => storage.set('kept', 'new'), 'new'],
    ['a removal', (storage) => storage.remove('kept'), 'default'],
  ])('%s while a read is under way is not undone by it', async (_, change, expected) => {
    // Runs up to its await at once and notes the change count, still undefined. The change then
    // raises it to 1, so the loaded 42 is discarded and the answer comes from memory or the
    // default.
    const read = storage.getItemOrDefault('kept', 'default');
    change(storage);
    expect(await read).toBe(expected);
    expect(storage.get('kept') ?? 'default').toBe(expected);
  });

  it('gives saved texts back as they were', async () => {
    const entry = storage.serializationContext.createSubContext('lamp$').createEntry('name');
    await entry.save('007');
    await storage.getItemOrDefault('lamp$name', '');
    // Loading an entry asks the driver for the text itself and skips memory, so '007' must keep
    // its zeros.
    expect(await storageOn(phone).serializationContext.createEntry('lamp$name').load()).toBe('007');
    expect(await storage.serializationContext.createEntry('absent').load()).toBe('');
  });

  it('keeps working without the plugin', async () => {
    const bare = storageOn(new NullStoragePlugin());
    bare.set('a', 1);
    expect([bare.get('a'), await bare.getItemOrDefault('b', 2)]).toEqual([1, 2]);
  });
});

describe('storage in a browser', () => {
  it('gives the default for an absent key and remembers nothing', async () => {
    const storage = new NativeStorageProxyBase(
      new StoragePluginGuard(new NullStoragePlugin()),
      new CloudLocalStorage(),
    );
    expect(await storage.getItemOrDefault('absent', 5)).toBe(5);
    // In a browser the default is returned without being put in memory, so the key still reads as
    // null.
    expect(storage.get('absent')).toBeNull();
    storage.set('text', '42');
    expect(localStorage.getItem('text')).toBe('42');
    expect(await storage.serializationContext.createEntry('text').load()).toBe('42');
  });
  // The first case makes every access to localStorage throw; the second still allows reading and
  // fails only on writing.
  it.each([
    ['forbidden', () => vi.spyOn(window, 'localStorage', 'get')],
    ['full', () => vi.spyOn(Storage.prototype, 'setItem')],
  ])('goes on from memory where it is %s', (_, refuse) => {
    // Written before the mock is in place. In the full case this old value stays readable, so get
    // must prefer the one held in memory.
    localStorage.setItem('id', 'former');
    const refusal = refuse().mockImplementation(() => {
      throw new DOMException('no');
    });
    // Restores the mock even when an expectation fails, so that later tests find a working
    // localStorage.
    onTestFinished(() => refusal.mockRestore());
    const storage = new CloudLocalStorage();
    storage.set('id', 'new');
    expect(storage.get('id')).toBe('new');
    storage.remove('id');
    expect(storage.get('id')).toBeNull();
  });
});
