import { Injectable } from '@angular/core';
import { CloudStorage, parseStoredText, toStoredText } from './cloud-storage';

/** The browser's local storage. */
@Injectable({ providedIn: 'root' })
export class CloudLocalStorage extends CloudStorage {
  override get(key: string): unknown {
    const text = this.getText(key);
    return text === null ? null : parseStoredText(text);
  }

  /** The text exactly as it is stored. */
  getText(key: string): string | null {
    return localStorage.getItem(key);
  }

  override set(key: string, value: unknown): void {
    localStorage.setItem(key, toStoredText(value));
  }

  override remove(key: string): void {
    if (this.getText(key) === null) console.log('Trying to remove unexisting key: ', key);
    localStorage.removeItem(key);
  }
}
