/*
 * Puts the questions and error notices of the breaker pages on screen and hands the answers back
 * as promises. Confirmations and the save error go through DialogService, while the energy rate
 * goes through AlertDialogManagerService because its typed number has to be read. The rate prompt
 * works as a loop: it shows a rate, checks the reply, saves it through ResidenceManagerService and
 * starts again with the typed number if that fails. The session supplies the present rate and
 * tells which residence the question is about.
 */
import { inject, Injectable } from '@angular/core';
import { cancelButton, confirmButton, DialogService } from '../../core/overlays/dialog.service';
import { AlertButtonRole } from '../../core/util/alert-button-role';
import { errorText } from '../../core/util/errors';
import { ResidenceManagerService } from '../../residences/services/residence-manager.service';
import { AppSessionService } from '../../session/app-session.service';
import { AlertDialogManagerService } from '../../ui/dialogs/alert-dialog-manager.service';
import { injectTranslate } from '../../ui/language/inject-translate';
import { Breaker } from '../models/breaker';

/**
 * A number is given even when the prompt was cancelled, so look at confirmed before using it.
 */
export interface KwhPromptResult {
  confirmed: boolean;
  /** dollars a kWh */
  value: number;
}

/** The questions and notices of the breaker pages, and the prompt for the energy rate. */
@Injectable({ providedIn: 'root' })
export class LoadCenterDialogsService {
  private readonly session = inject(AppSessionService);
  private readonly residences = inject(ResidenceManagerService);
  private readonly dialogs = inject(DialogService);
  private readonly alerts = inject(AlertDialogManagerService);
  /**
   * Used for the rate prompt, whose texts are handed over finished. DialogService is given bare
   * keys instead, with params where a name or reason has to be filled in.
   */
  private readonly translate = injectTranslate();

  showDiscardChangesConfirmationDialog(): Promise<boolean> {
    return this.dialogs.ask({
      header: 'UNSAVED_CHANGES',
      subHeader: 'UNSAVED_CHANGES_MESSAGE',
      buttons: [cancelButton(), confirmButton('DISCARD')],
    });
  }

  showTripBreakerConfirmationDialog(): Promise<boolean> {
    return this.dialogs.ask({
      header: 'WARNING',
      subHeader: 'TRIP_BREAKER_MESSAGE',
      buttons: [cancelButton(), confirmButton('TRIP')],
    });
  }

  showDeleteBreakerConfirmationDialog(): Promise<boolean> {
    return this.dialogs.ask({
      header: 'DELETE_BREAKER',
      subHeader: 'DELETE_BREAKER_WARNING',
      buttons: [cancelButton(), confirmButton('DELETE')],
    });
  }

  showBreakerReplacementConfirmationDialog(name: string): Promise<boolean> {
    return this.dialogs.ask({
      header: 'POSITIONING_CONFLICT',
      message: { key: 'POSITIONING_CONFLICT_MESSAGE', params: { name } },
      buttons: [cancelButton(), confirmButton('YES_CONTINUE')],
    });
  }

  /** Asks whether these breakers may lose their positions; of none, nothing is asked. */
  async confirmDisplacing(breakers: readonly Breaker[]): Promise<boolean> {
    // A breaker without a name appears by its id: an unnamed A1 and a B1 called Oven give "A1,
    // Oven".
    const names = breakers.map(({ id, name }) => name || id).join(', ');
    return !breakers.length || this.showBreakerReplacementConfirmationDialog(names);
  }

  showGenericBreakerSaveErrorDialog(error: unknown): Promise<HTMLIonAlertElement> {
    const reason = errorText(error);
    return this.dialogs.tell({
      header: 'ERROR',
      subHeader: reason ? { key: 'BREAKER_SAVE_ERROR', params: { reason } } : 'GENERIC_ERROR_TRY_AGAIN_LATER',
      buttons: [cancelButton('OK')],
    });
  }

  /** Asks for the residence's rate and saves it. A negative rate or a failed save asks again with what was typed. */
  async setKwhWithPrompt(shownRate = this.session.targetKwhRate): Promise<KwhPromptResult> {
    // Taken before the first await, because another residence can be chosen while the prompt or
    // the error alert is open.
    const { residenceId } = this.session;
    const answer = await this.showChangeKwhPromptForResult(shownRate);
    if (!answer.confirmed) return answer;
    // The input's min does not keep a negative number from being typed, so it is caught here,
    // before any request.
    if (answer.value < 0) return this.setKwhWithPrompt(answer.value);
    try {
      await this.residences.setKwhRate(answer.value);
      return answer;
    } catch (error) {
      // The next prompt waits until this alert is dismissed, otherwise the two would lie on top of
      // each other.
      const notice = await this.alerts.showLoadCenterPropertyChangeErrorAlert(error);
      await notice.onDidDismiss();
      // What was typed is no rate for another home that was chosen meanwhile.
      return this.session.residenceId === residenceId
        ? this.setKwhWithPrompt(answer.value)
        : { ...answer, confirmed: false };
    }
  }

  async showChangeKwhPromptForResult(shownRate = this.session.targetKwhRate): Promise<KwhPromptResult> {
    const { cancelled, result } = await this.alerts.showAlertDialogForResult<{ values?: { kwh?: string } }>({
      header: this.translate('CHANGE_ENERGY_RATE'),
      message: this.translate('KWH_RATE'),
      backdropDismiss: false,
      inputs: [
        {
          name: 'kwh',
          type: 'number',
          min: 0,
          max: 10,
          value: String(shownRate),
          attributes: { step: 0.01, inputmode: 'decimal', 'aria-label': this.translate('KWH_RATE') },
        },
      ],
      buttons: [
        { text: this.translate('CANCEL'), role: AlertButtonRole.CANCEL },
        { text: this.translate('SAVE'), role: AlertButtonRole.CONFIRM },
      ],
    });
    // An emptied field parses to NaN and yields the session's present rate, not shownRate; "0.15"
    // yields 0.15.
    const typed = parseFloat(result?.values?.kwh ?? '');
    return { confirmed: !cancelled, value: Number.isFinite(typed) ? typed : this.session.targetKwhRate };
  }
}
