import { Injectable } from '@angular/core';
import { AppLauncher } from '@capacitor/app-launcher';
import { assert } from '../../util/errors';

@Injectable({ providedIn: 'root' })
export class AppLauncherPlugin {
  /** Hands an address to the app that owns it, which a browser inside this app would not do. */
  async open(url: string): Promise<void> {
    // The plugin's own failure may name the address, and that can carry a token.
    const { completed } = await AppLauncher.openUrl({ url }).catch(() => ({ completed: false }));
    assert(completed, 'address_not_opened');
  }
}
