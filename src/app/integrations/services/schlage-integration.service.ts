/*
 * Loads, saves and removes Schlage links and the actions that their locks run at a home or away
 * trigger. The loading methods pass straight through to the session. Creating and patching both
 * end in save(), which puts the cloud's version into the session's table, while removals wait for
 * the cloud before the session drops anything.
 */
import { inject, Injectable } from '@angular/core';
import { buildSettings } from '../../../environments/build';
import { cloudCall, replyOrFound } from '../../cloud/cloud-call';
import { deleteAndMakeSure } from '../../cloud/delete-in-cloud';
import { SchlageAction, SchlageIntegration, SchlageLock } from '../../cloud/models/schlage';
import { SchlageIntegrationApi } from '../../cloud/services';
import { getLoggerForName } from '../../core/util/logging';
import { isSameValue } from '../../core/util/values';
import { AppSessionService } from '../../session/app-session.service';
import { SchlageHomeAwayStatus } from '../models/schlage-triggers';

const logger = getLoggerForName('SchlageIntegrationService');

export const SCHLAGE_CLIENT_ID = buildSettings.schlage.clientId;
/**
 * Already has its query started, so whatever is appended must begin with an ampersand.
 */
export const SCHLAGE_AUTHORIZE_URL = `${buildSettings.schlage.baseUrl}/oauth2/authorize?response_type=code`;
/** Goes into the authorization's address as it is: its tail becomes that address's own parameter. */
export const SCHLAGE_REDIRECT_PATH = '/api/SchlageIntegrations/authorization&scope=openid+email';

const removalTimeout = 30000;

@Injectable({ providedIn: 'root' })
export class SchlageIntegrationService {
  private readonly api = inject(SchlageIntegrationApi);
  private readonly session = inject(AppSessionService);

  loadSchlageIntegrationsByResidenceId(residenceId: number): Promise<SchlageIntegration[]> {
    logger.info('loadSchlageIntegrationsByResidenceId(): ', residenceId);
    return this.session.loadSchlageIntegrationsByResidenceId(residenceId);
  }

  loadLocksByIntegrationId(integrationId: number): Promise<SchlageLock[]> {
    logger.info('loadLocksByIntegrationsId(): ', integrationId);
    return this.session.loadSchlageLocksByIntegrationId(integrationId);
  }

  loadActionsByIntegrationsId(integrationId: number): Promise<SchlageAction[]> {
    logger.info('loadActionsByIntegrationsId(): ', integrationId);
    return this.session.loadSchlageActionsByIntegrationId(integrationId);
  }

  /** Resolves with the action as the cloud stored it. */
  patchOrCreateSchlageAction(integrationId: number, action: SchlageAction): Promise<SchlageAction> {
    // An action without an id, or with id 0, counts as new.
    return action.id
      ? this.patchSchlageActionAttributes(integrationId, action.id, action)
      : this.createSchlageAction(integrationId, action);
  }

  createSchlageAction(integrationId: number, action: SchlageAction): Promise<SchlageAction> {
    logger.info('createSchlageAction(): ', integrationId, action);
    // If the stored action has to be looked up, it matches when each field of the sent action
    // agrees with it. The id is set back to the stored one, because an action sent with id:
    // undefined would otherwise overwrite it in the comparison and match nothing.
    const creation = replyOrFound<SchlageAction>(
      cloudCall(this.api.createSchlageActions(integrationId, action)),
      async () =>
        (await cloudCall(this.api.getSchlageActions(integrationId))).find((stored: SchlageAction) =>
          isSameValue({ ...stored, ...action, id: stored.id }, stored),
        ),
    );
    return this.save(integrationId, creation);
  }

  patchSchlageActionAttributes(integrationId: number, actionId: number, action: SchlageAction): Promise<SchlageAction> {
    logger.info('patchSchlageActionAttributes(): ', action);
    return this.save(integrationId, cloudCall(this.api.updateByIdSchlageActions(integrationId, actionId, action)));
  }

  /** From then on the lock does nothing at this trigger. */
  async removeSchlageActions(integrationId: number, trigger: SchlageHomeAwayStatus): Promise<void> {
    const { schlageActions } = this.session;
    // Works one by one: if the second of three deletions fails, the first is gone from cloud and
    // session, and the other two stay in the session for another try.
    for (const { id } of schlageActions.filter(({ isHomeAway }) => isHomeAway === trigger)) {
      await deleteAndMakeSure(this.api.destroyByIdSchlageActions(integrationId, id!), () =>
        this.api.findByIdSchlageActions(integrationId, id!),
      );
      schlageActions.delete(id);
    }
  }

  /** The link stays in the session until the cloud has let go of it: so long its locks still run activities. */
  async removeIntegrationFromResidence(): Promise<void> {
    // Read once before the wait, so a change of focus during the deletion cannot make forgetLink()
    // drop a different link.
    const id = this.session.schlageIntegrations.focusKey;
    if (id === undefined) return;
    await deleteAndMakeSure(this.api.deleteById(id), () => this.api.findById(id), removalTimeout);
    this.session.forgetLink('schlage', id);
  }

  private async save(integrationId: number, request: Promise<SchlageAction>): Promise<SchlageAction> {
    // A rejected request ends here and leaves the session's table as it was.
    const stored = await request;
    // Checked after the reply, as the session may have dropped the integration meanwhile. Its
    // action then goes back to the caller without entering the table.
    return this.session.schlageIntegrations.has(integrationId) ? this.session.schlageActions.upsert(stored) : stored;
  }
}
