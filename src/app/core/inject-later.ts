import { inject, Injector, ProviderToken } from '@angular/core';

/** Like `inject`, for a service whose code stays out of the first load or lies higher up: it comes when it is asked for. */
export function injectLater<T>(load: () => Promise<ProviderToken<T>>): () => Promise<T> {
  const injector = inject(Injector);
  return async () => injector.get(await load());
}
