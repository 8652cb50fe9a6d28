import { Injectable } from '@angular/core';
import { randomString } from '../../core/util/text';

const KEY_LENGTH = 12;

/** At most one key a serial. The device gets it with its network, the cloud with the claim. */
export class RegistrationKeyMap {
  private readonly keys = new Map<string, string>();

  getKey(serial: string): string | undefined {
    return this.keys.get(serial);
  }

  regenerateKey(serial: string): string {
    const key = randomString(KEY_LENGTH);
    this.keys.set(serial, key);
    return key;
  }

  removeKey(serial: string): void {
    this.keys.delete(serial);
  }
}

/** The registration keys of this run of the app. They are never stored. */
@Injectable({ providedIn: 'root' })
export class NgVantraSmartRegistrationKeyManager {
  private readonly categories = new Map<string, RegistrationKeyMap>();

  /** A category is a cloud model's name: "IotSwitch", "IotBridge" or "IotMma". */
  forCategory(category: string): RegistrationKeyMap {
    if (!this.categories.has(category)) this.categories.set(category, new RegistrationKeyMap());
    return this.categories.get(category)!;
  }
}
