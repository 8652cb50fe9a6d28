/*
 * Puts a person's message, the state of the log upload and two choices into one feedback and sends
 * it to the cloud. sendUserFeedback() waits for the session, uploads the log if it is included,
 * then posts the message with the outcome as its last line. Failures on the way end as false and
 * not as an error, and the caller can then show the matching dialog.
 */
import { inject, Injectable, signal } from '@angular/core';
import { cloudCall, replyOrFound } from '../../cloud/cloud-call';
import { PersonApi } from '../../cloud/services';
import { DialogService, plainButton } from '../../core/overlays/dialog.service';
import { getLoggerForName } from '../../core/util/logging';
import { AccountManagerService } from '../../session/account/account-manager.service';
import { AppSessionService } from '../../session/app-session.service';
import { LogManagerService } from './log-manager.service';

const logger = getLoggerForName('SupportService');

export enum FeedbackCategory {
  FeedbackReport = 'FeedbackReport',
  ProblemReport = 'ProblemReport',
}

/** Sends what a person has to tell the makers, with the app's log if they agree. */
@Injectable({ providedIn: 'root' })
export class SupportService {
  private readonly session = inject(AppSessionService);
  private readonly account = inject(AccountManagerService);
  private readonly persons = inject(PersonApi);
  private readonly logManager = inject(LogManagerService);
  private readonly dialogs = inject(DialogService);

  /**
   * The service outlives the pages, so both choices stay as they were left until reset() is
   * called.
   */
  readonly includeLogFiles = signal(true);
  readonly allowSupportResponses = signal(true);

  reset(): void {
    this.includeLogFiles.set(true);
    this.allowSupportResponses.set(true);
  }

  /** Whether the cloud took it. It goes without the log when that can't be uploaded; its last line tells support. */
  async sendUserFeedback(message: string, category = FeedbackCategory.FeedbackReport): Promise<boolean> {
    // Both choices are read before the first await, so a switch moved or a reset() during the
    // upload doesn't change the feedback under way.
    const allowResponse = this.allowSupportResponses();
    const includesLog = this.includeLogFiles();
    try {
      await this.session.waitForBootstrap();
      // sendLogFiles() catches upload errors and gives '', so a failed upload doesn't end the
      // sending here.
      const appLogUrl = includesLog ? await this.sendLogFiles(message) : '';
      // The inner choice needs || and not ??, since a failed upload gives '' and not undefined.
      const status = includesLog ? appLogUrl || 'Log File Upload Failed' : 'upload option disabled';
      const feedback = { message: `${message}\n\nLog Upload Status: ${status}`, allowResponse, category, appLogUrl };
      const id = this.account.personId!;
      // The search compares the whole message, status line included, which is why feedback is
      // built once and used for both.
      await replyOrFound(cloudCall(this.persons.createUserFeedbacks(id, feedback)), async () =>
        (await cloudCall(this.persons.getUserFeedbacks(id, {}))).find((each) => each.message === feedback.message),
      );
      return true;
    } catch (error) {
      logger.error('sendUserFeedback() ERROR: ', error);
      return false;
    }
  }

  showFeedbackSuccessDialog(): Promise<HTMLIonAlertElement> {
    return this.tell('THANKS_FOR_YOUR_FEEDBACK', 'YOUR_FEEDBACK_MESSAGE_WAS_SENT');
  }

  showSubmissionErrorDialog(): Promise<HTMLIonAlertElement> {
    return this.tell('ERROR', 'FEEDBACK_SUBMISSION_ERROR_MESSAGE');
  }

  /** The address of the stored log; empty when the upload failed. */
  private async sendLogFiles(comment: string): Promise<string> {
    try {
      return (await this.logManager.uploadNativeLogFiles(comment))?.dataUrl ?? '';
    } catch (error) {
      logger.warn('failed to upload logs: ', error);
      return '';
    }
  }

  private tell(header: string, message: string): Promise<HTMLIonAlertElement> {
    return this.dialogs.tell({ header, message, buttons: [plainButton('OK')] });
  }
}
