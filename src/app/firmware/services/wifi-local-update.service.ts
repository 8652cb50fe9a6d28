import { Injectable, signal } from '@angular/core';

export interface LocalUpdateTarget {
  kind: 'IotSwitch' | 'HomeKit';
  id: number | string;
}

/** Knows which device gets its firmware from the phone, over the home's own Wi-Fi. */
@Injectable({ providedIn: 'root' })
export class WifiLocalUpdateService {
  private readonly currentTarget = signal<LocalUpdateTarget | undefined>(undefined);

  get target(): LocalUpdateTarget | undefined {
    return this.currentTarget();
  }

  async initializeIotSwitchUpdateContext(id: number): Promise<void> {
    this.currentTarget.set({ kind: 'IotSwitch', id });
  }

  async initializeHomeKitUpdateContext(id: number | string): Promise<void> {
    this.currentTarget.set({ kind: 'HomeKit', id });
  }
}
