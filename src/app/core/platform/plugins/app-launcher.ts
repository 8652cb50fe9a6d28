import { Injectable } from '@angular/core';
import { AppLauncher } from '@capacitor/app-launcher';
import { assert } from '../../util/errors';

/**
 * Hands an address to the app that owns it, which a browser inside this app would not do. Unlike `window.open`, which
 * an iPhone's web view ignores except in answer to a tap, it works at any time and fails when nothing was opened.
 */
export async function launchApp(url: string): Promise<void> {
  // The plugin's own failure may name the address, and that can carry a token.
  const { completed } = await AppLauncher.openUrl({ url }).catch(() => ({ completed: false }));
  assert(completed, 'address_not_opened');
}

@Injectable({ providedIn: 'root' })
export class AppLauncherPlugin {
  readonly open = launchApp;
}
