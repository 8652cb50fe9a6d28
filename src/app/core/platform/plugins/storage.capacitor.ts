/*
 * Stores strings through Capacitor Preferences, handing each operation straight on and turning the
 * answer for an absent key into a rejection.
 */
import { Injectable } from '@angular/core';
import { Preferences } from '@capacitor/preferences';
import type { StoragePlugin } from './storage';

@Injectable({ providedIn: 'root' })
export class PreferencesStoragePlugin implements StoragePlugin {
  async getItem(key: string): Promise<string> {
    const { value } = await Preferences.get({ key });
    // Only null counts as absent, so an empty string that was stored is returned like any other
    // value.
    if (value === null) throw new Error('item_not_found');
    return value;
  }

  setItem(key: string, value: string): Promise<void> {
    return Preferences.set({ key, value });
  }

  remove(key: string): Promise<void> {
    return Preferences.remove({ key });
  }

  clear(): Promise<void> {
    return Preferences.clear();
  }

  async keys(): Promise<string[]> {
    return (await Preferences.keys()).keys;
  }
}
