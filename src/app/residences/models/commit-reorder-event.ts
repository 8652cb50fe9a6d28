import { getLoggerForName } from '../../core/util/logging';

const logger = getLoggerForName('ReorderLambdaUtility');

/** The end of a drag in a list: `complete` gives the list with the dragged item at its new place. */
export interface ReorderEvent {
  detail: { complete(items: unknown[]): unknown };
}

/** The new order once it is committed, or the items as they were when that fails. */
export async function commitReorderEvent<T>(
  event: ReorderEvent,
  items: T[],
  commit: (items: T[]) => Promise<unknown>,
): Promise<T[]> {
  try {
    const reordered = event.detail.complete([...items]) as T[];
    await commit(reordered);
    return reordered;
  } catch (error) {
    logger.warn('caught error trying to commit reorder event: ', error);
    return items;
  }
}
