import { inject, Injectable } from '@angular/core';
import { cloudCall } from '../../cloud/cloud-call';
import { ResidenceApi } from '../../cloud/services';
import { liveRecord } from '../../core/util/live-record';

/** Invites people to residences. */
@Injectable({ providedIn: 'root' })
export class InvitationManagerService {
  private readonly api = inject(ResidenceApi);

  /** What is typed into the invitation form. It outlives the form. */
  readonly editingInvitee = liveRecord<{ email: string | null }>({ email: null });

  /** Sends the invitation again when there is one. */
  inviteUser(email: string, residenceId: number): Promise<unknown> {
    return cloudCall(this.api.addPerson(residenceId, email), 30000);
  }
}
