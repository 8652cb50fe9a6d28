import { Injectable } from '@angular/core';
import { defer, finalize, from, merge, Observable, Subject, tap } from 'rxjs';
import type { RecordId } from './cloud-model-api';

/** Members of one record that the app has sent to the cloud. */
export interface RecordChange {
  readonly modelName: string;
  readonly id: RecordId;
  /** As they were sent; once the cloud has accepted them, as it stored them. */
  members: Record<string, unknown>;
  /** The cloud has refused it, or nobody waits for its answer any more. */
  hasFailed: boolean;
}

/** The changes that the app sends, for those who must not undo them by what they asked for before. */
@Injectable({ providedIn: 'root' })
export class RecordChanges {
  private readonly open = new Set<RecordChange>();
  private readonly begun = new Subject<RecordChange>();

  /** Those without an answer, then those to come. */
  readonly current: Observable<RecordChange> = defer(() => merge(from([...this.open]), this.begun));

  follow<R>(modelName: string, id: RecordId, members: object, request: Observable<R>): Observable<R> {
    return defer(() => {
      const change: RecordChange = { modelName, id, members: { ...members }, hasFailed: false };
      let isAccepted = false;
      const accept = (reply: R) => {
        isAccepted = true;
        for (const name of Object.keys(members)) {
          const stored = (reply as Record<string, unknown> | null)?.[name];
          if (stored !== undefined) change.members[name] = stored;
        }
      };
      this.open.add(change);
      this.begun.next(change);
      return request.pipe(
        tap(accept),
        finalize(() => {
          change.hasFailed = !isAccepted;
          this.open.delete(change);
        }),
      );
    });
  }
}
