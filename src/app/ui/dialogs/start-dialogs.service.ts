/*
 * Shows the dialogs around signing in, biometrics and leaving the app, and is the base that
 * AlertDialogManagerService extends. Both share the injected `dialogs`, the role-less buttons
 * exported here and `report`, which logs an error before showing its dialog. `tell` resolves with
 * the dialog once it is shown, `ask` with the answer.
 */
import { inject, Injectable } from '@angular/core';
import { biometricErrorMessageKey } from '../../account/models/biometrics';
import { alertDismissedWithConfirm } from '../../core/overlays/alerts';
import { cancelButton, confirmButton, Dialog, DialogService, plainButton } from '../../core/overlays/dialog.service';
import { getLoggerForName } from '../../core/util/logging';
import { errorSummary } from './error-text';

/**
 * The same logger name as in the subclass's file, so the lines of both appear under one name in
 * the log.
 */
const logger = getLoggerForName('AlertDialogManagerService');

/**
 * These three differ in label only: in English they read "Ok", "OKAY" and "OK". None has a role,
 * so they suit notices, not questions.
 */
export const ok = plainButton('OK');
export const okay = plainButton('OKAY');
export const capitalOk = plainButton('DIALOGS_OK');

/** The questions and notices that can come before anybody has signed in, or without a connection: part of the first load. */
@Injectable({ providedIn: 'root' })
export class StartDialogsService {
  protected readonly dialogs = inject(DialogService);

  showGenericErrorAlert(error?: unknown) {
    // The error is optional: TapFailureService calls this without one, as it has already logged
    // the failure itself.
    return this.report({ header: 'ERROR', subHeader: 'GENERIC_ERROR_ALT', buttons: [okay] }, error);
  }

  /** For who has left the page on which the change was made. */
  showChangeNotSavedAlert() {
    return this.dialogs.tell({ header: 'ERROR', subHeader: 'CHANGE_NOT_SAVED', buttons: [okay] });
  }

  // Signing in

  showLoginFailedAlert() {
    return this.dialogs.tell({ header: 'LOGIN_ERROR_TITLE', subHeader: 'UNABLE_TO_LOGIN', buttons: [capitalOk] });
  }

  showHcsDisconnectedAlert() {
    return this.dialogs.tell({
      header: 'LOGIN_ERROR_TITLE',
      subHeader: 'LOGIN_ERROR_HCS_DISCONNECTED_MSG',
      buttons: [capitalOk],
    });
  }

  showInternetDisconnectedAlert() {
    return this.dialogs.tell({
      header: 'LOGIN_ERROR_TITLE',
      subHeader: 'LOGIN_ERROR_INTERNET_DISCONNECTED_MSG',
      buttons: [capitalOk],
    });
  }

  showInternetStillDisconnectedAlert() {
    return this.dialogs.tell({
      header: 'LOGIN_ATTEMPT_NO_INTERNET_TITLE',
      subHeader: 'LOGIN_ATTEMPT_NO_INTERNET_MESSAGE',
      buttons: [capitalOk],
    });
  }

  showAccountLockedConfirmationDialog() {
    // True means that the person wants to reset the password; opening that page is up to the
    // caller.
    return this.dialogs.ask({
      header: 'LOGIN_ERROR_TITLE',
      subHeader: 'TOO_MANY_LOGIN_ATTEMPTS',
      buttons: [cancelButton(), confirmButton('RESET_PASSWORD')],
    });
  }

  showBiometricsErrorAlert(code?: number) {
    logger.debug('showBiometricsErrorAlert(): ', code);
    // The code only selects the message. With -104 the English text says that no biometrics are
    // available for this device.
    return this.dialogs.tell({
      header: 'BIOMETRICS_DESCRIPTION_CONTENT.VERIFICATION_FAILED',
      message: biometricErrorMessageKey(code),
      buttons: [ok],
    });
  }

  showNeedCredentialsForFirstTimeBiometricsRegistrationAlert() {
    return this.dialogs.tell({
      header: 'BIOMETRICS_DESCRIPTION_CONTENT.NEED_CREDS_FOR_FIRST_USE_TITLE',
      message: 'BIOMETRICS_DESCRIPTION_CONTENT.NEED_CREDS_FOR_FIRST_USE',
      buttons: [ok],
    });
  }

  showCredentialsInvalidForFirstTimeBiometricsRegistrationAlert() {
    return this.dialogs.tell({
      header: 'BIOMETRICS_DESCRIPTION_CONTENT.NEED_VALID_CREDS_FOR_FIRST_USE_TITLE',
      message: 'BIOMETRICS_DESCRIPTION_CONTENT.NEED_VALID_CREDS_FOR_FIRST_USE',
      buttons: [ok],
    });
  }

  showAccountLockedForFirstTimeBiometricsRegistrationAlert() {
    return this.dialogs.tell({
      header: 'BIOMETRICS_DESCRIPTION_CONTENT.ACCOUNT_LOCKED_FOR_FIRST_USE_TITLE',
      message: 'BIOMETRICS_DESCRIPTION_CONTENT.ACCOUNT_LOCKED_FOR_FIRST_USE',
      buttons: [ok],
    });
  }

  // Leaving the app

  async showExitAppConfirmation(): Promise<boolean> {
    // Waits twice: until the dialog is shown, then until it is closed. Only the role "confirm"
    // gives true, so a tap on the backdrop keeps the app open.
    return alertDismissedWithConfirm(await this.showExitAppAlert());
  }

  showExitAppAlert() {
    // Hands out the dialog itself for callers that need more than the answer. The yes button must
    // keep its confirming role, since `showExitAppConfirmation` judges by it.
    return this.dialogs.tell({ header: 'EXIT_THE_APP', buttons: [confirmButton('YES'), cancelButton()] });
  }

  /** The person reads the dialog, support reads the error. */
  protected report(dialog: Dialog, error: unknown): Promise<HTMLIonAlertElement> {
    // The sub-header labels the log line, so pass a plain key there; an object would be printed as
    // "[object Object]". Logging comes first, so the error is recorded even if the dialog can't be
    // shown.
    logger.debug(`${dialog.subHeader}: `, errorSummary(error));
    return this.dialogs.tell(dialog);
  }
}
