/*
 * Checks a typed password change, sends it to the cloud under a loading overlay and tells the
 * person when it could not be made. The typed values sit in one live record that the rules read
 * and changePassword takes its input from. A failed check or request leaves that record as it is,
 * so the person can correct it; success or a missing access token empties it.
 */
import { effect, inject, Injectable } from '@angular/core';
import { LoadingController } from '@ionic/angular/loading-controller';
import { cloudCall, replyOrFound } from '../../cloud/cloud-call';
import { PersonApi } from '../../cloud/services';
import { DialogService, plainButton } from '../../core/overlays/dialog.service';
import { runWithLoadingOverlay, showMessageOverlay } from '../../core/overlays/loading-overlay';
import { regardless } from '../../core/util/async';
import { liveRecord } from '../../core/util/live-record';
import { getLoggerForName } from '../../core/util/logging';
import { AccountManagerService } from '../../session/account/account-manager.service';
import { errorMessage } from '../../ui/dialogs/error-text';
import {
  changeRules,
  EditingPasswords,
  meetsPasswordChangeRule,
  RequirementGateValidator as Rules,
} from '../models/password-rules';
import { BiometricLoginService } from './biometric-login.service';

const logger = getLoggerForName('PasswordManagerService');

/** Changes the signed-in person's password, for every page that offers it. */
@Injectable({ providedIn: 'root' })
export class PasswordManagerService {
  private readonly personApi = inject(PersonApi);
  private readonly account = inject(AccountManagerService);
  private readonly loadings = inject(LoadingController);
  private readonly dialogs = inject(DialogService);
  private readonly biometrics = inject(BiometricLoginService);

  /** What the pages type into. Kept until the change succeeded or the person signed out. */
  readonly editingPasswords = liveRecord<EditingPasswords>({});

  constructor() {
    // This service lives as long as the app, so without this the typed passwords would outlast the
    // sign-in.
    effect(() => {
      if (!this.account.hasAccessTokenId) this.forgetPasswords();
    });
  }

  /** The rules that the pages show for the new password. */
  createRules(): Rules {
    // Given as a function, so that the rules read what is typed now and not what was there when
    // they were made.
    return new Rules(() => this.editingPasswords.newPassword1, changeRules);
  }

  /** Whether the cloud took the new password. The person has been told when it didn't. */
  async changePassword(): Promise<boolean> {
    // Taken once, so typing during the request changes nothing below. An untouched field counts as
    // empty text: two untouched new passwords are equal and go on to the rule check.
    const { currentPassword = '', newPassword1 = '', newPassword2 = '' } = this.editingPasswords;
    if (newPassword1 !== newPassword2) {
      await this.warnDiffNewPasswords();
      return false;
    }
    if (!meetsPasswordChangeRule(newPassword1)) {
      await this.warnPasswordRules();
      return false;
    }
    try {
      await runWithLoadingOverlay(this.loadings, () =>
        replyOrFound<unknown>(
          cloudCall(this.personApi.changePassword(currentPassword, newPassword1), 30000),
          // The cloud takes the new password for the present one only if it is.
          () => cloudCall(this.personApi.changePassword(newPassword1, newPassword1)).then(() => true),
        ),
      );
    } catch (error) {
      logger.warn('changePassword(): ', error);
      // Waits for the text but not for the overlay, so the caller gets its false without waiting
      // for the message.
      void this.sendAlert(await this.dialogs.text(errorMessage(error)));
      return false;
    }
    // The cloud has the new password by now, so the biometric login needs it too.
    await regardless(this.biometrics.renewPassword(newPassword1));
    this.forgetPasswords();
    return true;
  }

  async sendAlert(text: string): Promise<void> {
    await showMessageOverlay(this.loadings, text, 1000);
  }

  warnDiffNewPasswords(): Promise<HTMLIonAlertElement> {
    return this.dialogs.tell({ message: 'NEW_PASSWORDS_DO_NOT_MATCH', buttons: [plainButton('DIALOGS_OK')] });
  }

  warnPasswordRules(): Promise<HTMLIonAlertElement> {
    return this.dialogs.tell({ message: 'PASSWORD_RESET_REQUIREMENT', buttons: [plainButton('DIALOGS_OK')] });
  }

  private forgetPasswords(): void {
    // Writes into the existing record instead of replacing it, because the rules and pages hold on
    // to that object.
    Object.assign(this.editingPasswords, { currentPassword: '', newPassword1: '', newPassword2: '' });
  }
}
