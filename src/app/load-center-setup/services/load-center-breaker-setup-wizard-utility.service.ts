import { inject, Injectable } from '@angular/core';
import { NavController } from '@ionic/angular/nav-controller';

@Injectable({ providedIn: 'root' })
export class LoadCenterBreakerSetupWizardUtilityService {
  private readonly navigation = inject(NavController);

  /** Opens the search for new breakers of that panel. */
  startStandardBreakerSetupWizard(panelId: string): Promise<boolean> {
    return this.navigation.navigateForward(['/load-center/add-breakers-wizard/breaker-discovery', panelId]);
  }
}
