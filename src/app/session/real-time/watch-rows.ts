import { DestroyRef, effect, inject } from '@angular/core';
import { HardbRealTime } from './hardb-real-time';
import { ModelSubscription } from './model-subscription';
import { ModelId } from './real-time-message';

type Row = { id: ModelId } | undefined;

/**
 * Keeps the live changes of many records coming while the calling component exists: one watcher for a whole page of
 * cards. The cloud is asked after the cards are drawn.
 */
export function watchRows(modelName: string, getRows: () => readonly Row[]): void {
  const realTime = inject(HardbRealTime);
  const watched = new Map<ModelId, ModelSubscription>();
  const subscriber = {};

  const follow = (ids: ReadonlySet<ModelId>) => {
    for (const [id, subscription] of watched) {
      if (ids.has(id)) continue;
      subscription.close(subscriber);
      watched.delete(id);
    }
    for (const id of ids) {
      if (!watched.has(id)) watched.set(id, realTime.forModelName(modelName).forId(id).open(subscriber));
    }
  };

  effect((onCleanup) => {
    const ids = new Set(getRows().flatMap((row) => (row ? [row.id] : [])));
    const timer = setTimeout(() => follow(ids));
    onCleanup(() => clearTimeout(timer));
  });
  inject(DestroyRef).onDestroy(() => follow(new Set()));
}
