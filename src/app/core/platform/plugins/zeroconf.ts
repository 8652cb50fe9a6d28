import { Capacitor } from '@capacitor/core';
import type { ZeroConfWatchRequest, ZeroConfWatchResult } from 'capacitor-zeroconf';
import { Observable } from 'rxjs';

export type ZeroconfEvent = ZeroConfWatchResult;

/** Wrapped, since awaiting a plugin would call its `then`. Its browser side rejects as soon as it is loaded. */
async function load() {
  if (!Capacitor.isNativePlatform()) throw new Error('unimplemented');
  return { plugin: (await import('capacitor-zeroconf')).ZeroConf };
}

/** Browses the local network for services. In a browser it fails with "unimplemented". */
export const zeroconf = {
  /** The phone goes on watching until `unwatch`. */
  watch(request: ZeroConfWatchRequest): Observable<ZeroconfEvent> {
    return new Observable((subscriber) => {
      // The plugin also calls back without a result, when the watch has begun.
      const report = (event?: ZeroconfEvent, error?: unknown) => {
        if (error) subscriber.error(error);
        else if (event?.action) subscriber.next(event);
      };
      load()
        .then(({ plugin }) => (subscriber.closed ? undefined : plugin.watch(request, report)))
        .catch((error) => subscriber.error(error));
    });
  },

  async unwatch(request: ZeroConfWatchRequest): Promise<void> {
    await (await load()).plugin.unwatch(request);
  },
};
