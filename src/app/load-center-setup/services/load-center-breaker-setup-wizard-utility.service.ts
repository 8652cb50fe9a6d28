import { inject, Injectable } from '@angular/core';
import { NavController } from '@ionic/angular/nav-controller';
import { isPanelInBootloaderMode } from '../../load-center/models/panel';
import { AppSessionService } from '../../session/app-session.service';
import { AlertDialogManagerService } from '../../ui/dialogs/alert-dialog-manager.service';

@Injectable({ providedIn: 'root' })
export class LoadCenterBreakerSetupWizardUtilityService {
  private readonly navigation = inject(NavController);
  private readonly session = inject(AppSessionService);
  private readonly dialogs = inject(AlertDialogManagerService);

  /** Opens the search for new breakers of that panel. */
  startStandardBreakerSetupWizard(panelId: string): Promise<boolean> {
    return this.navigation.navigateForward(['/load-center/add-breakers-wizard/breaker-discovery', panelId]);
  }

  /** The same, but a hub that can't search yet is offered its update instead. */
  async startBreakerSetupWizardWithSafeGuards(panelId: string): Promise<boolean> {
    if (!isPanelInBootloaderMode(this.session.residentialBreakerPanels.get(panelId))) {
      return this.startStandardBreakerSetupWizard(panelId);
    }
    const wantsUpdate = await this.dialogs.showLoadCenterBootloaderModeCriticalUpdateConfirmation();
    return wantsUpdate && this.navigation.navigateForward('/system-updates');
  }
}
