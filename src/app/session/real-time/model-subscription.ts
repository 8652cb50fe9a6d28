import { finalize, Observable, Subject, Subscription } from 'rxjs';
import { assert } from '../../core/util/errors';
import { getLoggerForName } from '../../core/util/logging';
import { BoundTable, ModelEventStreams } from './model-event-streams';
import type { ModelSubscriptionManager } from './model-subscription-manager';
import { ModelId, RealTimeNotification, RealTimeSubscriptionMessageType } from './real-time-message';

const logger = getLoggerForName('ModelSubscription');

/** One record that the cloud reports about for as long as somebody here wants to know. */
export class ModelSubscription extends ModelEventStreams {
  static debug = logger.toReadOnly();

  /** The last thing this subscription tells: afterwards its streams end and the manager forgets it. */
  readonly beforeDelete = this.deletions;

  private readonly subscribers = new Set<unknown>();

  constructor(
    readonly id: ModelId,
    readonly manager: ModelSubscriptionManager,
    private readonly events = new Subject<RealTimeNotification>(),
  ) {
    super(events);
  }

  open(subscriber: unknown): this {
    const wasActive = this.isActive();
    this.subscribers.add(subscriber);
    if (!wasActive) this.sendOpenMessage();
    return this;
  }

  close(subscriber: unknown): this {
    if (this.subscribers.delete(subscriber) && !this.isActive()) this.sendCloseMessage();
    return this;
  }

  getSubscriberCount(): number {
    return this.subscribers.size;
  }

  isActive(): boolean {
    return this.subscribers.size > 0;
  }

  /** The record's updates; the cloud is asked for them while somebody listens. */
  watch(subscriber: unknown = {}): Observable<{ id: ModelId }> {
    return new Observable((observer) => {
      this.open(subscriber);
      return this.updates.pipe(finalize(() => this.close(subscriber))).subscribe(observer);
    });
  }

  /** Lets one table row follow this record. */
  bind(table: BoundTable, open = true): Subscription {
    assert(table, `Cannot bind to non-PivotMap reference: ${table}`);
    const binding = this.updates.subscribe((update) => table.upsertByKey(this.id, update));
    if (open) this.open(binding);
    return binding;
  }

  unbind(binding: Subscription, close = true): void {
    if (close) this.close(binding);
    binding.unsubscribe();
  }

  reset(): void {
    this.subscribers.clear();
    this.sendCloseMessage();
  }

  /** Ends every stream of this record. Whoever closes it later finds nothing to tell the cloud. */
  destroy(): void {
    this.events.complete();
    this.subscribers.clear();
  }

  notify(notification: RealTimeNotification): void {
    this.events.next(notification);
    if (RealTimeNotification.isDelete(notification)) this.manager.remove(this.id, false);
  }

  sendOpenMessage(): void {
    // Before the cloud is ready it would go twice: now and then.
    if (this.manager.realTime.connection.isAlive()) this.sendMessage(RealTimeSubscriptionMessageType.open);
  }

  sendCloseMessage(): void {
    this.sendMessage(RealTimeSubscriptionMessageType.close);
  }

  sendOpenMessageIfActive(): void {
    if (this.isActive()) this.sendOpenMessage();
  }

  /** Without an open socket nothing is lost: every active subscription is sent again once the cloud is ready. */
  private sendMessage(type: RealTimeSubscriptionMessageType): void {
    const { modelName, realTime } = this.manager;
    if (realTime.connection.isConnected()) {
      realTime.connection.send({ type, subscription: { modelName, modelId: this.id } });
    }
  }
}
