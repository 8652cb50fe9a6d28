/*
 * Removes an August link, or swaps the actions stored under one for a single unlock action. Each
 * change goes to the cloud first and to the session's tables after it, so a rejected cloud call
 * skips the session step that would follow. Deletions hand deleteAndMakeSure() a second request
 * that looks the same record up.
 */
import { inject, Injectable } from '@angular/core';
import { cloudCall, replyOrFound } from '../../cloud/cloud-call';
import { deleteAndMakeSure } from '../../cloud/delete-in-cloud';
import { AugustAction } from '../../cloud/models/august';
import { AugustIntegrationApi } from '../../cloud/services';
import { getLoggerForName } from '../../core/util/logging';
import { isSameValue } from '../../core/util/values';
import { AppSessionService } from '../../session/app-session.service';

const logger = getLoggerForName('AugustIntegrationService');

@Injectable({ providedIn: 'root' })
export class AugustIntegrationService {
  private readonly api = inject(AugustIntegrationApi);
  private readonly session = inject(AppSessionService);

  async removeIntegrationById(id: number): Promise<true> {
    logger.info('removeIntegrationById(): ', id);
    await deleteAndMakeSure(this.api.deleteById(id), () => this.api.findById(id));
    this.session.forgetLink('august', id);
    return true;
  }

  /**
   * Makes this the integration's only action. The old ones go last, so a failure on the way loses nothing, and doing it
   * again also clears what the failed try has left.
   */
  async createActionForActivity(activityId: number, integrationId: number, lockId: string): Promise<AugustAction> {
    const action: AugustAction = {
      lockId,
      residentialActivityId: activityId,
      augustIntegrationId: integrationId,
      eventType: 'operation',
      event: 'unlocked',
    };
    logger.info('createActionForActivity() will overwrite actions with: ', action);
    const { augustIntegrations, augustActions } = this.session;
    const load = () => cloudCall(this.api.getAugustActions(integrationId));
    const former = await load();
    // The search reads the list again and ignores fields that only the cloud adds, such as the id.
    // An equal action from an earlier try may already be in former, so its id must be new to count
    // as this creation.
    const created = await replyOrFound<AugustAction>(
      cloudCall(this.api.createAugustActions(integrationId, action)),
      async () =>
        (await load()).find(
          (stored: AugustAction) =>
            isSameValue({ ...stored, ...action }, stored) && !former.some(({ id }) => id === stored.id),
        ),
    );
    // With former ids 4 and 5 and a new 9, the table holds 4, 5 and 9, then loses 4 and 5 as each
    // deletion succeeds.
    if (augustIntegrations.has(integrationId)) augustActions.resetMany([...former, created]);
    for (const { id } of former) {
      await deleteAndMakeSure(this.api.destroyByIdAugustActions(integrationId, id!), () =>
        this.api.findByIdAugustActions(integrationId, id!),
      );
      augustActions.delete(id);
    }
    return created;
  }
}
