import { Injectable } from '@angular/core';
import { Device } from '@capacitor/device';
import type { DevicePlugin } from './device';

const ownIdKey = 'deviceUuid';

/** Read once before the app starts, since its readers cannot wait. */
@Injectable({ providedIn: 'root' })
export class CapacitorDevicePlugin implements DevicePlugin {
  shellVersion = '';
  isVirtual = true;
  manufacturer = '';
  model = '';
  platform = '';
  readonly serial = '';
  uuid = '';
  version = '';

  async load(): Promise<void> {
    const [id, info] = await Promise.all([Device.getId(), Device.getInfo()]);
    this.uuid = id.identifier || this.ownId();
    this.shellVersion = info.webViewVersion;
    this.isVirtual = info.isVirtual;
    this.manufacturer = info.manufacturer;
    this.model = info.model;
    this.platform = info.platform;
    this.version = info.osVersion;
  }

  /** For the few devices that give no id. It must stay the same: credentials are encrypted with it. */
  private ownId(): string {
    const id = localStorage.getItem(ownIdKey) ?? crypto.randomUUID();
    localStorage.setItem(ownIdKey, id);
    return id;
  }
}
