import { effect, inject, Injectable } from '@angular/core';
import { cloudCall } from '../../cloud/cloud-call';
import { ResidenceApi } from '../../cloud/services';
import { liveRecord } from '../../core/util/live-record';
import { AccountManagerService } from '../../session/account/account-manager.service';

/** Invites people to residences. */
@Injectable({ providedIn: 'root' })
export class InvitationManagerService {
  private readonly api = inject(ResidenceApi);
  private readonly account = inject(AccountManagerService);

  /** What is typed into the invitation form. It outlives the form, until the person signs out. */
  readonly editingInvitee = liveRecord<{ email: string | null }>({ email: null });

  constructor() {
    effect(() => {
      if (!this.account.hasAccessTokenId) this.editingInvitee.email = null;
    });
  }

  /** Sends the invitation again when there is one. */
  inviteUser(email: string, residenceId: number): Promise<unknown> {
    return cloudCall(this.api.addPerson(residenceId, email), 30000);
  }
}
