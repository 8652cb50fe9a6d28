import { inject, Injectable } from '@angular/core';
import { NavController } from '@ionic/angular/nav-controller';
import { AppSessionService } from '../../session/app-session.service';

/** The way into the wizard that gives breakers without a position their places. */
@Injectable({ providedIn: 'root' })
export class BreakerPositionAssignmentWizardUtilityService {
  private readonly panels = inject(AppSessionService).residentialBreakerPanels;
  private readonly navigation = inject(NavController);

  startWizardForPanelId(panelId: string): Promise<boolean> {
    this.panels.setFocusByKey(panelId);
    return this.navigation.navigateForward('/load-center/position-assignment-wizard/preflight');
  }
}
