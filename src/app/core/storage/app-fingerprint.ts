import { inject, Injectable } from '@angular/core';
import { getLoggerForName } from '../util/logging';
import { NativeStorageService } from './native-storage.service';

const validUuid = /^[0-9a-f]{8}-[0-9a-f]{4}-[1-5][0-9a-f]{3}-[89ab][0-9a-f]{3}-[0-9a-f]{12}$/i;

/** A random id that names this installation from its first start on. */
export class AppFingerprint {
  private readonly logger = getLoggerForName('AppFingerprint');
  private readonly entry;

  constructor(storage: NativeStorageService, storageKey: string) {
    this.entry = storage.serializationContext.createEntry(storageKey);
  }

  /** Empty until it was loaded. */
  get uuid(): string {
    return this.entry.value;
  }

  async load(): Promise<string> {
    const stored = await this.entry.load();
    if (validUuid.test(stored)) return stored;
    const uuid = crypto.randomUUID();
    await this.entry.save(uuid);
    this.logger.info(`generated new UUID for app instance: ${uuid}`);
    return uuid;
  }
}

@Injectable({ providedIn: 'root' })
export class HarlundAppFingerprintManager extends AppFingerprint {
  static readonly storageKey = 'HarlundAppInstanceUUID';

  constructor() {
    super(inject(NativeStorageService), HarlundAppFingerprintManager.storageKey);
  }
}
