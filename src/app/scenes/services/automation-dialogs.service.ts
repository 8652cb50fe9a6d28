/*
 * Turns the outcome of a run or save, or a question before a deletion or discard, into a toast or
 * dialog. Success goes to a toast that closes after its duration, failure and doubt to a dialog
 * with an OK button, and questions resolve to a boolean. A run or watched save goes through
 * TapFailureService, because the person may have changed by the time it ends; tellSaved and
 * tellSaveFailed called directly make no such check.
 */
import { inject, Injectable } from '@angular/core';
import { ToastController } from '@ionic/angular/toast-controller';
import { cancelButton, confirmButton, Dialog, DialogService, plainButton } from '../../core/overlays/dialog.service';
import { statusOf } from '../../core/util/errors';
import { errorMessage } from '../../ui/dialogs/error-text';
import { presentToast } from '../../ui/dialogs/present-toast';
import { TapFailureService } from '../../ui/dialogs/tap-failure.service';
import { injectTranslate } from '../../ui/language/inject-translate';

/** What activities, scenes and schedules tell and ask alike. */
@Injectable({ providedIn: 'root' })
export class AutomationDialogsService {
  private readonly toasts = inject(ToastController);
  private readonly translate = injectTranslate();
  private readonly dialogs = inject(DialogService);
  private readonly taps = inject(TapFailureService);

  /**
   * Says that the thing has run, or that it may have, where no answer came. Fails with any other answer. The text of the
   * key stands for an empty name.
   */
  async tellRun(run: Promise<unknown>, name: string | null | undefined, fallbackKey: string): Promise<void> {
    // Taken before the wait, so that the check after it compares with whoever started the run.
    const isForSamePerson = this.taps.rememberPerson();
    const didAnswer = await run.then(
      () => true,
      (error) => {
        // An error with a status is the cloud's own answer and goes to the caller. Without one the
        // run may still have happened, so it counts as unconfirmed, not as failed.
        if (statusOf(error)) throw error;
        return false;
      },
    );
    if (!isForSamePerson()) return;
    // With || a name of blanks such as '  ' also gives way to the translated key, which ?? would
    // let through.
    const what = name?.trim() || this.translate(fallbackKey);
    if (didAnswer) {
      const message = `${what} ${this.translate('RUN_SUCCESSFULLY')}`;
      await presentToast(this.toasts, message, { position: 'bottom', duration: 2000 });
    } else {
      const buttons = [plainButton('DIALOGS_OK')];
      await this.dialogs.tell({ header: { literal: what }, message: 'RUN_UNCONFIRMED', buttons });
    }
  }

  async tellSaved(what: string, duration = 2500): Promise<void> {
    const message = `${what} ${this.translate('HAS_BEEN_SAVED_SUCCESSFULLY')}`;
    await presentToast(this.toasts, message, { position: 'bottom', duration });
  }

  /** Never rejects: a failure is told, though not to somebody who has signed in meanwhile. */
  watchSave(save: Promise<unknown>, subHeader?: string): Promise<void> {
    return this.taps.watch(save, undefined, (error) => this.tellSaveFailed(error, subHeader));
  }

  async tellSaveFailed(error: unknown, subHeader?: string): Promise<void> {
    const message = errorMessage(error);
    await this.dialogs.tell({ header: 'SAVE_ERROR', subHeader, message, buttons: [plainButton('DIALOGS_OK')] });
  }

  confirmDeletion(header: string, message: string): Promise<boolean> {
    return this.dialogs.ask({ header, message, buttons: [cancelButton(), confirmButton('DELETE')] });
  }

  confirmDiscard(message = 'UNSAVED_CHANGES_MESSAGE', look: Pick<Dialog, 'dark'> = {}): Promise<boolean> {
    const buttons = [cancelButton(), confirmButton('DISCARD')];
    return this.dialogs.ask({ header: 'UNSAVED_CHANGES', message, buttons, ...look });
  }
}
