/*
 * Runs the dialogs and cloud work around giving and withdrawing access to residences. Inviting and
 * revoking follow one path: ask, work behind the waiting overlay, reload the users, then report.
 * Their results have three states, so callers must tell false, meaning it was tried and not fully
 * done, from undefined, meaning nothing was tried.
 */
import { inject, Injectable } from '@angular/core';
import { cancelButton, confirmButton, DialogService, plainButton } from '../../core/overlays/dialog.service';
import { mapAsync } from '../../core/util/async';
import { getLoggerForName } from '../../core/util/logging';
import { AppSessionService } from '../../session/app-session.service';
import { injectTranslate } from '../../ui/language/inject-translate';
import { waitingOverlay } from '../../ui/pages/waiting-overlay';
import { InvitationManagerService } from './invitation-manager.service';
import { ResidenceManagerService } from './residence-manager.service';

const logger = getLoggerForName('UserAccessService');

/** Lets people into the person's own residences and out of them. It asks first, and loads the users again afterwards. */
@Injectable({ providedIn: 'root' })
export class UserAccessService {
  private readonly session = inject(AppSessionService);
  private readonly residences = inject(ResidenceManagerService);
  private readonly invitations = inject(InvitationManagerService);
  private readonly dialogs = inject(DialogService);
  private readonly behindOverlay = waitingOverlay();
  private readonly translate = injectTranslate();

  async loadUsers(): Promise<void> {
    try {
      // Loading the users has to wait until the session has finished its bootstrap.
      await this.session.waitForBootstrap();
      await this.residences.setResidenceUsers();
    } catch (error) {
      // The error ends here, so callers can await a reload without it changing their own outcome.
      logger.fatal('could not load the users: ', error);
    }
  }

  /** Whether all invitations were sent; nothing when the person thought better of it. */
  async invite(email: string | null, residenceIds: readonly number[]): Promise<boolean | undefined> {
    // A light check: null and text without an @ are turned down, while `a@` passes. The address is
    // checked before the residences, so a person sees one message at a time.
    if (!email?.includes('@')) return this.refuse('ENTER_VALID_EMAIL');
    if (!residenceIds.length) return this.refuse('SELECT_RESIDENCE_TO_INVITE_USER');
    const buttons = [cancelButton(), confirmButton('OK')];
    if (!(await this.dialogs.ask({ header: 'INVITE_A_USER', message: 'INVITE_USER_MESSAGE', buttons })))
      return undefined;
    return this.behindOverlay(() => this.sendInvitations(email, residenceIds));
  }

  /**
   * `invite` shows no result itself; its caller passes the outcome here. The address goes between
   * two translated pieces.
   */
  tellInvited(email: string | null, isSent: boolean): Promise<void> {
    return this.tell(
      isSent
        ? this.translate('INVITATION_SENT_TO_WITH_SPACE') + email + this.translate('SUCCESSFULLY_EXCLAMATION')
        : this.translate('INVITATION_SENDING_FAILED'),
    );
  }

  /** Whether the user has lost the access or the invitation; nothing when the person thought better of it. */
  async revoke(email: string, residenceId: number): Promise<boolean | undefined> {
    if (!(await this.residences.showDeleteWarning('DELETE_USER', 'DELETE_USER_WARNING'))) return undefined;
    return this.behindOverlay(async () => {
      // Awaited before the reload, so that the list is fetched after the deletion has been
      // answered.
      const isRemoved = await this.residences.deleteUser(residenceId, email, true, false);
      await this.loadUsers();
      // Turns an empty reply into false, keeping undefined for a declined warning.
      return !!isRemoved;
    });
  }

  /** The list shows also what a partly failed round has sent. */
  private async sendInvitations(email: string, residenceIds: readonly number[]): Promise<boolean> {
    try {
      // One failure makes the whole round false: with residences 4 and 9, a rejected 9 gives false
      // even if 4 was invited.
      await mapAsync(residenceIds, (id) => this.invitations.inviteUser(email, id));
      return true;
    } catch (error) {
      logger.warn('could not send all invitations: ', error);
      return false;
    } finally {
      // Runs after success and failure alike. Since `loadUsers` catches its own errors, the true
      // or false returned above stands.
      await this.loadUsers();
    }
  }

  /**
   * Resolves to undefined, so `invite` can return it directly and a refusal looks like a cancelled
   * dialog to the caller.
   */
  private async refuse(reason: string): Promise<undefined> {
    await this.tell(this.translate(reason));
  }

  private async tell(message: string): Promise<void> {
    // The text is already translated, hence `literal`; `invite` hands its dialog plain keys
    // instead.
    await this.dialogs.tell({ message: { literal: message }, buttons: [plainButton('DIALOGS_OK')] });
  }
}
