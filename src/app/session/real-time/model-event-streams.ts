import { filter, map, Observable } from 'rxjs';
import { AnyTable } from '../../core/util/pivot-map';
import { ModelId, RealTimeNotification } from './real-time-message';

export type BoundTable = AnyTable;

/** Notifications of a model or of one record, sorted by what happened. */
export abstract class ModelEventStreams {
  readonly saves: Observable<RealTimeNotification>;
  readonly deletions: Observable<RealTimeNotification>;
  /** Saved attributes together with the record's id. */
  readonly updates: Observable<{ id: ModelId }>;

  constructor(events: Observable<RealTimeNotification>) {
    this.saves = events.pipe(filter(RealTimeNotification.isSave));
    this.deletions = events.pipe(filter(RealTimeNotification.isDelete));
    this.updates = this.saves.pipe(map(RealTimeNotification.toModel));
  }
}
