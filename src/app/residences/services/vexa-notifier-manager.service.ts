/*
 * Keeps the session's shared notifiers in step with the cloud. Switching changes the shared record
 * while the request is still running, whereas creating waits for the reply.
 */
import { inject, Injectable } from '@angular/core';
import { cloudCall } from '../../cloud/cloud-call';
import type { VexaNotifier } from '../../cloud/models/vexa-notifier';
import { ResidenceApi } from '../../cloud/services';
import { AppSessionService } from '../../session/app-session.service';

/** Makes and switches the notifier that sends a residence's notices. */
@Injectable({ providedIn: 'root' })
export class VexaNotifierManagerService {
  private readonly api = inject(ResidenceApi);
  private readonly notifiers = inject(AppSessionService).vexaNotifiers;

  async toggleNotification(enabled: boolean, residenceId: number, notifierId: number): Promise<VexaNotifier> {
    // Not awaited yet, so the new state shows without waiting for the cloud.
    const saved = cloudCall(this.api.updateByIdVexaNotifiers(residenceId, notifierId, { enabled }));
    this.notifiers.upsertByKey(notifierId, { enabled });
    const reply = await saved;
    // Prefers the shared record; the reply serves when the session holds none under this id.
    return this.notifiers.get(notifierId) ?? reply;
  }

  async createVexaNotifier(residenceId: number, name: string, enabled: boolean): Promise<VexaNotifier> {
    // The record to store comes from the reply, as the arguments hold no notifier id.
    return this.notifiers.upsertFocus(await cloudCall(this.api.createVexaNotifiers(residenceId, { name, enabled })));
  }
}
