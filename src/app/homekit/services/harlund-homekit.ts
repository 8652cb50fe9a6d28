import { Capacitor, PluginListenerHandle, registerPlugin } from '@capacitor/core';
import { Observable } from 'rxjs';
import { buildEnvironment } from '../../../environments/build';
import type { HomeKitPluginApiStateChangeEvent } from '../models/hm-change-events';
import { argumentNames, HomeKitOperations, homeKitOperations, HomeKitPluginApi } from '../models/homekit-plugin-api';

interface NativeHomeKit extends HomeKitOperations {
  addListener(
    event: 'stateChange',
    listener: (event: HomeKitPluginApiStateChangeEvent) => void,
  ): Promise<PluginListenerHandle>;
}

const plugin = registerPlugin<NativeHomeKit>('HarlundHomeKit', {
  // Also the side that a played iPhone gets.
  web: async () => {
    if (buildEnvironment.production || Capacitor.getPlatform() !== 'ios') throw new Error('unimplemented');
    return (await import('./simulated-homekit')).playHomeKit();
  },
});

const failureOf = (error: unknown) =>
  (error as { code?: unknown })?.code === 'UNIMPLEMENTED' ? new Error('unimplemented') : error;

export interface HarlundHomeKit extends HomeKitPluginApi {}

/** The maker's own plugin, which exists on iOS alone. Without it every operation fails with "unimplemented". */
export class HarlundHomeKit {
  onStateChange(): Observable<HomeKitPluginApiStateChangeEvent> {
    return new Observable((subscriber) => {
      // Until it is removed the listener may still be called, but a closed subscriber passes nothing on.
      const listening = plugin
        .addListener('stateChange', (event) => subscriber.next(event))
        .catch((error) => subscriber.error(failureOf(error)));
      return () => void listening.then((handle) => handle?.remove());
    });
  }
}

for (const name of homeKitOperations) {
  (HarlundHomeKit.prototype as unknown as HomeKitOperations)[name] = (...args) => {
    const options = Object.fromEntries(argumentNames[name].map((argument, place) => [argument, args[place]]));
    return plugin[name](options).catch((error) => Promise.reject(failureOf(error)));
  };
}
