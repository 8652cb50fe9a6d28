import { inject, Injectable } from '@angular/core';
import { AlertController } from '@ionic/angular/alert-controller';
import { ToastController } from '@ionic/angular/toast-controller';
import { TranslateService } from '@ngx-translate/core';
import { AlertButtonRole } from '../../core/util/alert-button-role';
import { escapeHtml } from '../../core/util/text';
import { presentAlert, showConfirmationAlert } from '../../core/overlays/alerts';
import { errorText } from '../../ui/dialogs/error-text';
import { presentToast } from '../../ui/dialogs/present-toast';

/** What activities, scenes and schedules tell and ask alike. */
@Injectable({ providedIn: 'root' })
export class AutomationDialogsService {
  private readonly alerts = inject(AlertController);
  private readonly toasts = inject(ToastController);
  private readonly translate = inject(TranslateService);

  /** Says that the thing has run. The fallback stands for an empty name. */
  async tellRun(name: string | null | undefined, fallback: string): Promise<void> {
    const message = `${escapeHtml(name?.trim() || fallback)} ${this.translate.instant('RUN_SUCCESSFULLY')}`;
    await presentToast(this.toasts, message, { position: 'bottom', duration: 2000 });
  }

  async tellSaved(what: string): Promise<void> {
    const message = `${escapeHtml(what)} ${this.translate.instant('HAS_BEEN_SAVED_SUCCESSFULLY')}`;
    await presentToast(this.toasts, message, { position: 'bottom', duration: 2500 });
  }

  async tellSaveFailed(error: unknown, subHeaderKey?: string): Promise<void> {
    await presentAlert(this.alerts, {
      header: this.translate.instant('SAVE_ERROR'),
      subHeader: subHeaderKey && this.translate.instant(subHeaderKey),
      message: escapeHtml(errorText(error)),
      buttons: [this.translate.instant('OK')],
    });
  }

  confirmDeletion(headerKey: string, messageKey: string): Promise<boolean> {
    return this.ask(headerKey, messageKey, 'DELETE');
  }

  confirmDiscard(messageKey = 'UNSAVED_CHANGES_MESSAGE', cssClass?: string): Promise<boolean> {
    return this.ask('UNSAVED_CHANGES', messageKey, 'DISCARD', cssClass);
  }

  private ask(headerKey: string, messageKey: string, confirmKey: string, cssClass?: string): Promise<boolean> {
    return showConfirmationAlert(this.alerts, {
      header: this.translate.instant(headerKey),
      message: this.translate.instant(messageKey),
      cssClass,
      buttons: [
        { text: this.translate.instant('CANCEL'), role: AlertButtonRole.CANCEL },
        { text: this.translate.instant(confirmKey), role: AlertButtonRole.CONFIRM },
      ],
    });
  }
}
