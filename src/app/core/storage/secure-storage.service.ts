import { inject, Injectable } from '@angular/core';
import { NgDevicePluginGuard } from '../platform/plugins/device';
import { codedError } from '../util/errors';
import { SerializationTransport, SerializationTransportContext } from '../util/serialization';
import { NativeStorageService } from './native-storage.service';

/** Both give their input back unchanged when they fail. */
interface Translator {
  encrypt(text: string): Promise<string>;
  decrypt(text: string): Promise<string>;
}

/** Keeps texts encrypted in another store. */
export class SecureStorageSerializer implements SerializationTransport {
  static readonly ERR_ENCRYPTION_FAILED = 'SecureStorageSerializer.ERR_ENCRYPTION_FAILED';

  readonly serializationContext = new SerializationTransportContext(this);

  constructor(
    private readonly source: SerializationTransport,
    private readonly translator: Translator,
  ) {}

  async getItem(key: string): Promise<string> {
    return this.translator.decrypt(await this.source.getItem(key));
  }

  /** Rejects and leaves the stored value alone when the text cannot be encrypted. */
  async setItem(key: string, value: string): Promise<void> {
    const encrypted = await this.translator.encrypt(value);
    if (encrypted === value) throw codedError(SecureStorageSerializer.ERR_ENCRYPTION_FAILED);
    await this.source.setItem(key, encrypted);
  }

  async remove(key: string): Promise<void> {
    await this.source.remove(key);
  }
}

/** For credentials: what it stores can be read on this device only. */
@Injectable({ providedIn: 'root' })
export class SecureStorageService extends SecureStorageSerializer {
  constructor() {
    super(inject(NativeStorageService).serializationContext, inject(NgDevicePluginGuard));
  }
}
