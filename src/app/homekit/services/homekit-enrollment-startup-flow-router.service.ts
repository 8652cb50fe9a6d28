import { inject, Injectable, signal } from '@angular/core';
import { NavController } from '@ionic/angular/nav-controller';

/** Leads into the wizard that adds an accessory to a HomeKit home. */
@Injectable({ providedIn: 'root' })
export class HomekitEnrollmentStartupFlowRouterService {
  private readonly navigation = inject(NavController);

  /** Testers turn it on, for the rest of the run. */
  readonly allowExperimentalFeatures = signal(false);

  startGenericEnrollmentWizard(): Promise<boolean> {
    return this.navigation.navigateForward('/homekit/enrollment/device-type-selection');
  }
}
