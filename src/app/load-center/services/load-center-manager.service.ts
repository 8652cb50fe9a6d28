import { inject, Injectable } from '@angular/core';
import { TranslateService } from '@ngx-translate/core';
import type { ResidentialBreaker } from '../../cloud/models/residential-breaker';
import type { ResidentialBreakerPanel } from '../../cloud/models/residential-breaker-panel';
import { AlertButtonRole } from '../../core/util/alert-button-role';
import { ResidenceManagerService } from '../../residences/services/residence-manager.service';
import { AppSessionService } from '../../session/app-session.service';
import { AlertDialogManagerService } from '../../ui/dialogs/alert-dialog-manager.service';
import {
  createBreakerGroupContext,
  getDisplayableBreakersFromGroupContext,
  linkCompositeComponentsToRoots,
} from '../models/breaker-groups';

export interface KwhPromptResult {
  confirmed: boolean;
  /** dollars a kWh */
  value: number;
}

/** The panels and breakers of the session, and the rate that their energy is charged at. */
@Injectable({ providedIn: 'root' })
export class LoadCenterManagerService {
  private readonly session = inject(AppSessionService);
  private readonly residences = inject(ResidenceManagerService);
  private readonly dialogs = inject(AlertDialogManagerService);
  private readonly translations = inject(TranslateService);

  get targetPanel(): ResidentialBreakerPanel | undefined {
    return this.session.residentialBreakerPanels.focus;
  }

  isPanelUpdating(panel: ResidentialBreakerPanel | undefined): boolean {
    return !!panel?.updateStatus;
  }

  /** What the panel's grid shows. It also tells each metering half its composite, so no template may call it. */
  getCachedDisplayableBreakersByPanelId(panelId: string): ResidentialBreaker[] {
    const groups = createBreakerGroupContext(
      this.session.residentialBreakers.filter((breaker) => breaker.residentialBreakerPanelId === panelId),
    );
    linkCompositeComponentsToRoots(groups);
    return getDisplayableBreakersFromGroupContext(groups);
  }

  /** Asks for the residence's rate and saves it. A failed save says so and asks again with what was typed. */
  async setKwhWithPrompt(shownRate = this.session.targetKwhRate): Promise<KwhPromptResult> {
    const answer = await this.showChangeKwhPromptForResult(shownRate);
    if (!answer.confirmed) return answer;
    try {
      await this.residences.setKwhRate(answer.value);
      return answer;
    } catch (error) {
      const notice = await this.dialogs.showLoadCenterPropertyChangeErrorAlert(error);
      await notice.onDidDismiss();
      return this.setKwhWithPrompt(answer.value);
    }
  }

  private async showChangeKwhPromptForResult(shownRate: number): Promise<KwhPromptResult> {
    const text = (key: string) => this.translations.instant(key);
    const { cancelled, result } = await this.dialogs.showAlertDialogForResult<{ values?: { kwh?: string } }>({
      header: text('CHANGE_ENERGY_RATE'),
      message: text('KWH_RATE'),
      backdropDismiss: false,
      inputs: [
        {
          name: 'kwh',
          type: 'number',
          min: 0,
          max: 10,
          value: String(shownRate),
          attributes: { step: 0.01, inputmode: 'decimal', 'aria-label': text('KWH_RATE') },
        },
      ],
      buttons: [
        { text: text('CANCEL'), role: AlertButtonRole.CANCEL },
        { text: text('SAVE'), role: AlertButtonRole.CONFIRM },
      ],
    });
    const typed = parseFloat(result?.values?.kwh ?? '');
    return { confirmed: !cancelled, value: Number.isFinite(typed) ? typed : this.session.targetKwhRate };
  }
}
