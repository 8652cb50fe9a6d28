import { inject, Injectable } from '@angular/core';
import { NavController } from '@ionic/angular/nav-controller';
import { TranslateService } from '@ngx-translate/core';
import { AlertButtonRole } from '../../core/util/alert-button-role';
import { AppSessionService } from '../../session/app-session.service';
import { AlertDialogManagerService } from '../../ui/dialogs/alert-dialog-manager.service';

/** The way into the wizard that leaves one breaker on each position. */
@Injectable({ providedIn: 'root' })
export class BreakerPositionConflictWizardUtilityService {
  private readonly session = inject(AppSessionService);
  private readonly navigation = inject(NavController);
  private readonly dialogs = inject(AlertDialogManagerService);
  private readonly translations = inject(TranslateService);

  startWizardForPanelId(panelId: string): Promise<boolean> {
    this.session.residentialBreakerPanels.setFocusByKey(panelId);
    return this.navigation.navigateForward('/load-center/position-conflict-wizard/preflight');
  }

  /** Whether the person wants to resolve the conflict now. */
  showPositionConflictResolutionConfirmationPrompt(position: number): Promise<boolean> {
    return this.dialogs.showConfirmationDialog({
      header: this.translations.instant('POSITIONING_CONFLICT'),
      subHeader: this.translations.instant('POSITION_IS_SHARED_MESSAGE', { position }),
      buttons: [
        { text: this.translations.instant('DO_THIS_LATER'), role: AlertButtonRole.CANCEL },
        { text: this.translations.instant('RESOLVE'), role: AlertButtonRole.CONFIRM },
      ],
    });
  }
}
