import { inject, Injectable } from '@angular/core';
import { NavController } from '@ionic/angular/nav-controller';

/** The entry of every set-up wizard. */
@Injectable({ providedIn: 'root' })
export class EnrollmentStartupFlowRouterService {
  private readonly navigation = inject(NavController);

  startGenericEnrollmentWizard(): Promise<boolean> {
    return this.navigation.navigateForward('/enrollment/device-type-selection');
  }

  startLoadCenterBleFactoryResetWizard(): Promise<boolean> {
    return this.navigation.navigateForward('/enrollment/load-center/preflight-ble-check');
  }

  /** Sets up a device again that belongs to the residence already. */
  startReconfigurationWizardForDevice(_device: { model?: string | null }): Promise<boolean> {
    return this.navigation.navigateForward('/enrollment/vantra-smart/preflight-check');
  }
}
