import { Observable } from 'rxjs';
import { cloudCall, replyOrFound } from '../../cloud/cloud-call';
import { RecordId } from '../../cloud/cloud-model-api';
import { deleteAndMakeSure } from '../../cloud/delete-in-cloud';
import { ResidentialAction } from '../../cloud/models/residential-action';
import { mapAsync } from '../../core/util/async';
import { PivotMap } from '../../core/util/pivot-map';
import { lookUp } from '../../core/util/timed-request';

/** Where one kind of automation lives: activities, scenes or schedules. */
export interface ActionOwners {
  table: PivotMap<any>;
  api: {
    getResidentialActions(ownerId: RecordId): Observable<ResidentialAction[]>;
    createManyResidentialActions(ownerId: RecordId, actions: ResidentialAction[]): Observable<ResidentialAction[]>;
    findByIdResidentialActions(ownerId: RecordId, actionId: RecordId): Observable<unknown>;
    destroyByIdResidentialActions(ownerId: RecordId, actionId: RecordId): Observable<unknown>;
    deleteResidentialActions(ownerId: RecordId): Observable<unknown>;
  };
}

/**
 * Gives an automation exactly these actions. The old ones go last, so a failure on the way loses nothing, and doing it
 * again also clears what the failed try has left.
 */
export async function replaceActions(
  session: { residentialActions: PivotMap<ResidentialAction> },
  { api, table }: ActionOwners,
  ownerId: number,
  actions: ResidentialAction[],
): Promise<ResidentialAction[]> {
  const created = await replaceInCloud(api, ownerId, actions);
  session.residentialActions.resetMany(created);
  if (table.has(ownerId)) table.upsertByKey(ownerId, { residentialActions: created });
  return created;
}

/** What was done without an answer is found in the cloud. */
async function replaceInCloud(
  api: ActionOwners['api'],
  ownerId: number,
  actions: ResidentialAction[],
): Promise<ResidentialAction[]> {
  const list = () => cloudCall(api.getResidentialActions(ownerId));
  if (!actions.length) {
    await replyOrFound<unknown>(
      cloudCall(api.deleteResidentialActions(ownerId), 10000),
      async () => !(await list()).length,
    );
    return [];
  }
  const former = await lookUp(list);
  const created = await replyOrFound(cloudCall(api.createManyResidentialActions(ownerId, actions)), async () => {
    const added = (await list()).filter(({ id }) => !former.some((action) => action.id === id));
    return added.length === actions.length ? added : undefined;
  });
  // Two people may save at once: each removes what was there before theirs, so the later choice stays.
  const first = Math.min(...created.map(({ id }) => id!));
  const older = (await lookUp(list)).filter(({ id }) => id! < first);
  await mapAsync(older, ({ id }) =>
    deleteAndMakeSure(api.destroyByIdResidentialActions(ownerId, id!), () =>
      api.findByIdResidentialActions(ownerId, id!),
    ),
  );
  return created;
}
