import { Observable } from 'rxjs';
import { cloudCall } from '../../cloud/cloud-call';
import { RecordId } from '../../cloud/cloud-model-api';
import { ResidentialAction } from '../../cloud/models/residential-action';
import { mapAsync } from '../../core/util/async';
import { PivotMap } from '../../core/util/pivot-map';

/** Where one kind of automation lives: activities, scenes or schedules. */
export interface ActionOwners {
  table: PivotMap<any>;
  api: {
    getResidentialActions(ownerId: RecordId): Observable<ResidentialAction[]>;
    createManyResidentialActions(ownerId: RecordId, actions: ResidentialAction[]): Observable<ResidentialAction[]>;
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

async function replaceInCloud(
  api: ActionOwners['api'],
  ownerId: number,
  actions: ResidentialAction[],
): Promise<ResidentialAction[]> {
  if (!actions.length) {
    await cloudCall(api.deleteResidentialActions(ownerId), 10000);
    return [];
  }
  const former = await cloudCall(api.getResidentialActions(ownerId));
  const created = await cloudCall(api.createManyResidentialActions(ownerId, actions));
  await mapAsync(former, ({ id }) => cloudCall(api.destroyByIdResidentialActions(ownerId, id!)));
  return created;
}
