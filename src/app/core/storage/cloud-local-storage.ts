import { Injectable } from '@angular/core';
import { optNiceTry } from '../util/errors';
import { getLoggerForName } from '../util/logging';
import { CloudStorage, parseStoredText, toStoredText } from './cloud-storage';

const logger = getLoggerForName('CloudLocalStorage');

/** The browser's local storage. What a browser refuses, because storage is forbidden or full, lasts until a reload. */
@Injectable({ providedIn: 'root' })
export class CloudLocalStorage extends CloudStorage {
  private readonly refused = new Map<string, string>();

  override get(key: string): unknown {
    const text = this.getText(key);
    return text === null ? null : parseStoredText(text);
  }

  /** The text exactly as it is stored. */
  getText(key: string): string | null {
    return this.refused.get(key) ?? optNiceTry(() => localStorage.getItem(key), null);
  }

  override set(key: string, value: unknown): void {
    const text = toStoredText(value);
    try {
      localStorage.setItem(key, text);
      this.refused.delete(key);
    } catch (error) {
      logger.warn(`the browser does not store "${key}": `, error);
      // A former value would come back with the next start.
      optNiceTry(() => localStorage.removeItem(key));
      this.refused.set(key, text);
    }
  }

  override remove(key: string): void {
    if (this.getText(key) === null) logger.debug('Trying to remove unexisting key: ', key);
    this.refused.delete(key);
    optNiceTry(() => localStorage.removeItem(key));
  }
}
