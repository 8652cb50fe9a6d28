import { inject, Injector, ProviderToken } from '@angular/core';

/** Code that a tap wants, and that didn't come. Where nobody catches it, the person is told and may start the app anew. */
export class MissingCode extends TypeError {}

export function fetchCode<T>(load: () => Promise<T>): Promise<T> {
  return load().catch((error: unknown) => {
    throw new MissingCode(String(error));
  });
}

/** Like `inject`, for a service whose code stays out of the first load or lies higher up: it comes when it is asked for. */
export function injectLater<T>(load: () => Promise<ProviderToken<T>>): () => Promise<T> {
  const injector = inject(Injector);
  return async () => injector.get(await fetchCode(load));
}
