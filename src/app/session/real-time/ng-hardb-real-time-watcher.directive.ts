/*
 * Ties the subscription of one record to the life of an element. An effect reacts to the name and
 * id, opens the matching subscription, and each update is written to the two-way `hardbModel`
 * before an event is emitted. Destroying the element closes the subscription, and the cloud is
 * told to stop once no other subscriber is left.
 */
import { DestroyRef, Directive, effect, inject, input, model, output, untracked } from '@angular/core';
import { deepMerge } from '../../core/util/deep-merge';
import { getLoggerForName, LevelFilter } from '../../core/util/logging';
import { RxSubscriptionContext } from '../../core/util/subscriptions';
import { HardbRealTime } from './hardb-real-time';
import { ModelSubscription } from './model-subscription';
import { ModelId, RealTimeNotification } from './real-time-message';

const logger = getLoggerForName('NgHardbRealTimeWatcherDirective', { minLevel: LevelFilter.DEBUG });

type WatchedRecord = Record<string, any>;

export interface RealTimeWatcherEvent {
  watcherId: string;
  modelName: string;
  modelId: ModelId;
  /** The record as the watcher knows it. */
  model: WatchedRecord | undefined;
  /**
   * A save gives the attributes with the id, a deletion the whole notification.
   */
  update: { id: ModelId } | RealTimeNotification;
}

/** Keeps the live changes of one record coming while its element is on a page. */
@Directive({ selector: 'hardb-real-time-watcher' })
export class NgHardbRealTimeWatcherDirective {
  static debug = logger.toReadOnly();

  readonly modelName = input('');
  /**
   * The default of -1 fails the id check, so nothing is watched until a real id arrives.
   */
  readonly modelId = input<ModelId | null | undefined>(-1);
  /** Follows later changes of name and id as well; otherwise the first valid pair stays. */
  readonly dynamicTarget = input(false);
  readonly mergeUpdates = input(false);
  readonly watcherId = input('');
  readonly hardbModel = model<WatchedRecord>();
  readonly modelUpdated = output<RealTimeWatcherEvent>();
  readonly modelDeleted = output<RealTimeWatcherEvent>();

  private readonly realTime = inject(HardbRealTime);
  private readonly notices = new RxSubscriptionContext();
  private target?: ModelSubscription;

  constructor() {
    effect(() => {
      const [modelName, modelId] = [this.modelName(), this.modelId()];
      // Only the name and id may rerun the effect; reads of other signals in here do not count.
      untracked(() => {
        // A pair that failed the check left no target, so a later one is still tried.
        if (this.target && !this.dynamicTarget()) return;
        this.closeTarget();
        this.openTarget(modelName, modelId);
      });
    });
    inject(DestroyRef).onDestroy(() => this.closeTarget());
  }

  private openTarget(modelName: string, modelId: ModelId | null | undefined): void {
    // Accepts `'12'` and `12`; refuses an empty text, null, 0, -1 and 1.5.
    const isValidId = typeof modelId === 'string' ? modelId !== '' : Number.isInteger(modelId) && modelId! > 0;
    if (!isValidId || !this.realTime.isValidModel(modelName)) return;
    const target = this.realTime.forModelName(modelName).forId(modelId!);
    this.notices.setMany(
      target.updates.subscribe((update) => this.takeUpdate(target, update)),
      target.beforeDelete.subscribe((notice) => this.modelDeleted.emit(this.eventOf(target, notice))),
    );
    // The watcher itself is the subscriber, so two watchers of one record count separately and the
    // first to leave does not end it for the other.
    this.target = target.open(this);
  }

  private closeTarget(): void {
    this.notices.clear();
    this.target?.close(this);
    this.target = undefined;
  }

  private takeUpdate(target: ModelSubscription, update: { id: ModelId }): void {
    const current = this.hardbModel();
    this.hardbModel.set(this.mergeUpdates() && current ? deepMerge(current, update) : update);
    this.modelUpdated.emit(this.eventOf(target, update));
  }

  /**
   * Name and id come from the target, as the inputs may have moved on while a fixed target stays.
   */
  private eventOf(target: ModelSubscription, update: RealTimeWatcherEvent['update']): RealTimeWatcherEvent {
    return {
      watcherId: this.watcherId(),
      modelName: target.manager.modelName,
      modelId: target.id,
      model: this.hardbModel(),
      update,
    };
  }
}
