/*
 * Passes the notifications of one model on to single records and to whole tables, and keeps one
 * subscription object per record. A notification goes to the record's subscription, then through
 * the shared subject to the bound tables. Asking for a subscription only creates the object; the
 * cloud hears of it when somebody opens it, and again through `resubscribe` for those still
 * active.
 */
import { Subject, Subscription } from 'rxjs';
import { assert } from '../../core/util/errors';
import { getLoggerForName } from '../../core/util/logging';
import { RxLambda } from '../../core/util/subscriptions';
import type { HardbRealTime } from './hardb-real-time';
import { BoundTable, ModelEventStreams } from './model-event-streams';
import { normalizeModelId } from './model-id';
import { ModelSubscription } from './model-subscription';
import { ModelId, RealTimeNotification } from './real-time-message';

const logger = getLoggerForName('ModelSubscriptionManager');

export interface TableBinding {
  updates: Subscription;
  deletions: Subscription;
}

/** Everything the cloud reports about one model: feeds the subscriptions of single records and the bound tables. */
export class ModelSubscriptionManager extends ModelEventStreams {
  static debug = logger.toReadOnly();

  /**
   * Keyed by the normalized id, so `'12'` and `12` meet in one entry unless the model has text
   * ids.
   */
  private readonly subscriptions = new Map<ModelId, ModelSubscription>();

  /**
   * The subject is a parameter default because the base constructor needs it before fields are
   * initialized.
   */
  constructor(
    readonly modelName: string,
    readonly realTime: HardbRealTime,
    private readonly events = new Subject<RealTimeNotification>(),
  ) {
    super(events);
  }

  forId(id: ModelId): ModelSubscription {
    const key = normalizeModelId(this.modelName, id);
    let subscription = this.subscriptions.get(key);
    if (!subscription) {
      subscription = new ModelSubscription(key, this);
      this.subscriptions.set(key, subscription);
    }
    return subscription;
  }

  hasId(id: ModelId): boolean {
    return this.subscriptions.has(normalizeModelId(this.modelName, id));
  }

  remove(id: ModelId, sendUnsubscribe = true): void {
    if (!this.hasId(id)) return;
    logger.info(`${this.modelName} remove() ${id} (send unsubscribe: ${sendUnsubscribe})`);
    const subscription = this.forId(id);
    // Clears the subscribers without telling the cloud; `reset` then sends the unsubscribe message
    // where it is wanted. A record that the cloud reported as deleted goes without it.
    subscription.destroy();
    if (sendUnsubscribe) subscription.reset();
    this.subscriptions.delete(subscription.id);
  }

  openMap(table: BoundTable): void {
    table.all().forEach((row) => this.forId(table.keyOf(row)!).open(table));
  }

  /**
   * Removal ends the record's streams for its other subscribers as well, not just for the table.
   */
  closeMap(table: BoundTable): void {
    table.all().forEach((row) => this.remove(table.keyOf(row)!));
  }

  /** Lets a table follow the model. Only rows that are there already are asked for at the cloud. */
  bindMap(table: BoundTable, open = true): TableBinding {
    assert(table, `Cannot bind to non-PivotMap reference: ${table}`);
    const updates = this.saves.subscribe(({ modelId, data }) => table.upsertByKey(modelId, data as object));
    const deletions = this.deletions.subscribe(({ modelId }) => table.delete(modelId));
    if (open) this.openMap(table);
    return { updates, deletions };
  }

  unbindMap(table: BoundTable | undefined, binding: TableBinding, close = true): void {
    RxLambda.unsubscribeMap({ ...binding });
    if (!table) logger.warn(`${this.modelName} received malformed unbind argument: `, table);
    else if (close) this.closeMap(table);
  }

  /** The record's own subscribers hear first, then the tables. */
  notify(notification: RealTimeNotification): void {
    const modelId = normalizeModelId(this.modelName, notification.modelId);
    // On a deletion the subscription has removed itself from the map by the time the tables hear
    // of it.
    this.forId(modelId).notify(notification);
    this.events.next({ ...notification, modelId });
  }

  resubscribe(): void {
    this.subscriptions.forEach((subscription) => subscription.sendOpenMessageIfActive());
  }

  /**
   * Sends no unsubscribe messages. Completing the subject also ends the subscriptions of bound
   * tables.
   */
  destroy(): void {
    logger.info(`${this.modelName} destroy()`);
    this.subscriptions.forEach((subscription) => subscription.destroy());
    this.subscriptions.clear();
    this.events.complete();
  }
}
