import { Injectable } from '@angular/core';
import { HomeKitApiDriver } from '../models/homekit-api-driver';
import { VantraSmartMockPluginApi } from '../models/vantra-smart-mock-plugin-api';
import { HarlundHomeKit } from './harlund-homekit';

/** The app's one driver. It starts on the phone's plugin; entering HomeKit mode may choose the mock. */
@Injectable({ providedIn: 'root' })
export class MockableHomeKitApiDriver extends HomeKitApiDriver {
  override readonly mockApi: VantraSmartMockPluginApi = new VantraSmartMockPluginApi(() => this);

  constructor() {
    super(new HarlundHomeKit());
    this.mockApi.initializeDatabase();
  }
}
