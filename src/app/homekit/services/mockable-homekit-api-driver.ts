import { Injectable } from '@angular/core';
import { HomeKitApiDriver } from '../models/homekit-api-driver';
import type { VantraSmartMockPluginApi } from '../models/vantra-smart-mock-plugin-api';
import { HarlundHomeKit } from './harlund-homekit';

/** The app's one driver. It stands on the phone's plugin, and in developers' browsers on the mock. */
@Injectable({ providedIn: 'root' })
export class MockableHomeKitApiDriver extends HomeKitApiDriver {
  declare mockApi?: VantraSmartMockPluginApi;

  constructor() {
    super(new HarlundHomeKit());
  }

  /** A published app never comes here, and so never fetches the mock. */
  async useMock(): Promise<void> {
    if (!this.mockApi) {
      const { VantraSmartMockPluginApi } = await import('../models/vantra-smart-mock-plugin-api');
      this.mockApi ??= new VantraSmartMockPluginApi(() => this);
    }
    this.setMocked(true);
  }
}
