import { inject, Injectable } from '@angular/core';
import type { AlertButton, AlertOptions } from '@ionic/angular';
import { AlertController } from '@ionic/angular/alert-controller';
import { TranslateService } from '@ngx-translate/core';
import { firstValueFrom } from 'rxjs';
import { AlertButtonRole } from '../util/alert-button-role';
import { getLoggerForName } from '../util/logging';
import { presentOnce, showConfirmationAlert } from './alerts';

const logger = getLoggerForName('DialogService');

/** A text of the dictionaries with its parameters, or one that is the same in every language. */
export type DialogText = string | { key: string; params: Record<string, unknown> } | { literal: string };
export type DialogButton = { text: DialogText; role?: string };

export interface Dialog {
  header?: DialogText;
  subHeader?: DialogText;
  message?: DialogText;
  buttons: DialogButton[];
  /** The quiet variant: a white card. */
  dark?: true;
}

export const plainButton = (text: DialogText): DialogButton => ({ text });
export const confirmButton = (text: DialogText): DialogButton => ({ text, role: AlertButtonRole.CONFIRM });
export const cancelButton = (text: DialogText = 'CANCEL'): DialogButton => ({ text, role: AlertButtonRole.CANCEL });

/** Shows alerts from their texts' keys. All texts are plain; a line break in one is a line break on screen. */
@Injectable({ providedIn: 'root' })
export class DialogService {
  private readonly alerts = inject(AlertController);
  private readonly translations = inject(TranslateService);

  /** Resolves with whether the person chose the confirming button. */
  async ask(dialog: Dialog): Promise<boolean> {
    const options = await this.render(dialog);
    logger.debug('showConfirmationDialog(): ', options);
    return showConfirmationAlert(this.alerts, options);
  }

  /** Resolves as soon as the dialog is on screen. */
  async tell(dialog: Dialog): Promise<HTMLIonAlertElement> {
    const options = await this.render(dialog);
    logger.debug('showAlertDialog(): ', options);
    return presentOnce(this.alerts, options);
  }

  /** For a dialog that needs more than texts and buttons, such as a field. */
  async render({ header, subHeader, message, buttons, dark }: Dialog): Promise<AlertOptions> {
    return {
      header: header && (await this.text(header)),
      subHeader: subHeader && (await this.text(subHeader)),
      message: message && (await this.text(message)),
      cssClass: dark && 'app-alert-dark',
      buttons: await Promise.all(
        buttons.map(async ({ text, role }): Promise<AlertButton> => ({ text: await this.text(text), role })),
      ),
    };
  }

  async text(text: DialogText): Promise<string> {
    if (typeof text === 'object' && 'literal' in text) return text.literal;
    const { key, params } = typeof text === 'string' ? { key: text, params: {} } : text;
    try {
      // Waits for a dictionary that is still loading: an early failure must not be told in bare keys.
      return await firstValueFrom(this.translations.get(key, params));
    } catch {
      return this.translations.instant(key, params);
    }
  }
}
