/*
 * Invites a person by e-mail to one residence and holds the address being typed in editingInvitee,
 * which an effect empties when there is no access token. inviteUser first notes what
 * residenceUsers knows of that address in that residence, so that the lookup in the permission
 * list can tell a new invitation from the former one.
 */
import { effect, inject, Injectable } from '@angular/core';
import { cloudCall, replyOrFound } from '../../cloud/cloud-call';
import { ResidenceApi } from '../../cloud/services';
import { liveRecord } from '../../core/util/live-record';
import { AccountManagerService } from '../../session/account/account-manager.service';
import { emailOf } from '../models/residence-users';
import { ResidenceManagerService } from './residence-manager.service';

/** Invites people to residences. */
@Injectable({ providedIn: 'root' })
export class InvitationManagerService {
  private readonly api = inject(ResidenceApi);
  private readonly account = inject(AccountManagerService);
  private readonly residences = inject(ResidenceManagerService);

  /** What is typed into the invitation form. It outlives the form, until the person signs out. */
  readonly editingInvitee = liveRecord<{ email: string | null }>({ email: null });

  constructor() {
    effect(() => {
      if (!this.account.hasAccessTokenId) this.editingInvitee.email = null;
    });
  }

  /** Sends the invitation again when there is one. */
  inviteUser(email: string, residenceId: number): Promise<unknown> {
    const former = this.residences.residenceUsers
      .find((user) => user.email === email)
      ?.residences.find(({ id }) => id === residenceId);
    return replyOrFound<unknown>(cloudCall(this.api.addPerson(residenceId, email), 30000), async () => {
      const { result } = await cloudCall(this.api.listPermissions(residenceId));
      // If the former invitation has id 8, an entry with 8 doesn't count and one with 9 does.
      // Without a former entry the right side is undefined, which null never equals, so the e-mail
      // alone decides.
      return result?.find((entry) => emailOf(entry) === email && (entry.invitationId ?? null) !== former?.invitationId);
    });
  }
}
