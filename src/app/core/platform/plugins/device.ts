import { inject, Injectable } from '@angular/core';
import { AsyncGuard } from '../../util/async';
import type { CryptoAESTranslator } from '../../util/cipher';

/** What the phone says about itself. */
export interface DevicePlugin {
  readonly shellVersion: string;
  readonly isVirtual: boolean;
  readonly manufacturer: string;
  readonly model: string;
  readonly platform: string;
  readonly serial: string;
  readonly uuid: string;
  /** of the operating system */
  readonly version: string;
}

@Injectable({ providedIn: 'root' })
export class NullDevicePlugin implements DevicePlugin {
  readonly shellVersion: string = '';
  readonly isVirtual: boolean = true;
  readonly manufacturer: string = '';
  readonly model: string = '';
  readonly platform: string = '';
  readonly serial: string = '';
  readonly uuid: string = '';
  readonly version: string = '';
}

/** Encrypts for this device only: the key comes from the device's own id. */
export class DevicePluginGuard extends AsyncGuard {
  private cipher?: CryptoAESTranslator;

  constructor(readonly device: DevicePlugin) {
    super();
  }

  /** Without the device's id, so that a logged guard never shows it. */
  toJSON(): Omit<DevicePlugin, 'uuid'> {
    const { shellVersion, model, platform, version, manufacturer, isVirtual, serial } = this.device;
    return { shellVersion, model, platform, version, manufacturer, isVirtual, serial };
  }

  /** The text itself when it cannot be encrypted. */
  async encrypt(text: string): Promise<string> {
    return (await this.loadCipher())?.encrypt(text, text) ?? text;
  }

  /** The text itself when it cannot be decrypted. */
  async decrypt(text: string): Promise<string> {
    if (!text) return text; // most people store nothing, and the cipher is large
    return (await this.loadCipher())?.decrypt(text, text) ?? text;
  }

  /** None while the device's id is unknown: an empty one would give every device the same key. */
  private async loadCipher(): Promise<CryptoAESTranslator | undefined> {
    const { uuid } = this.device;
    if (!this.cipher && uuid) this.cipher = (await import('../../util/cipher')).CryptoAESTranslator.fromUUID(uuid);
    return this.cipher;
  }
}

@Injectable({ providedIn: 'root' })
export class NgDevicePluginGuard extends DevicePluginGuard {
  constructor() {
    super(inject(NullDevicePlugin));
  }
}
