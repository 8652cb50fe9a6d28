import { Injectable } from '@angular/core';
import { CloudStorage, parseStoredText } from '../core/storage/cloud-storage';

const longAgo = 'Thu, 01 Jan 1970 00:00:01 GMT';

/** Cookies of the page, with what was read or written kept in memory. */
@Injectable({ providedIn: 'root' })
export class CloudCookieStorage extends CloudStorage {
  private readonly cache = new Map<string, unknown>();

  override get(key: string): unknown {
    const cached = this.cache.get(key);
    if (cached) return cached;
    const cookie = document.cookie
      .split('; ')
      .filter((text) => text.split('=', 1)[0] === key)
      .at(-1);
    if (cookie === undefined) return null;
    const value = this.parse(cookie.slice(key.length + 1));
    this.cache.set(key, value);
    return value;
  }

  override set(key: string, value: unknown, expires?: Date | null): void {
    this.cache.set(key, value);
    // A bare ";" would end the value and turn the rest of it into cookie attributes.
    const text = encodeURI(String(value)).replaceAll(';', '%3B');
    document.cookie = `${key}=${text}; path=/${expires ? `; expires=${expires.toUTCString()}` : ''}`;
  }

  override remove(key: string): void {
    document.cookie = `${key}=; path=/; expires=${longAgo};`;
    this.cache.delete(key);
  }

  private parse(text: string): unknown {
    try {
      return parseStoredText(decodeURIComponent(text));
    } catch {
      return text;
    }
  }
}
