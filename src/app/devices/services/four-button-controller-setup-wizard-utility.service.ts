/*
 * Opens and leaves the engraving wizard for one controller. Both ways empty the shared engraving
 * entries before they navigate, because the service that holds them lives as long as the app and
 * would otherwise bring the texts of an earlier order into the next.
 */
import { inject, Injectable } from '@angular/core';
import { NavController } from '@ionic/angular/nav-controller';
import { getLoggerForName } from '../../core/util/logging';
import { FourButtonControllerEngravingUtility } from './four-button-controller-engraving-utility.service';

const logger = getLoggerForName('FourButtonControllerSetupWizardUtilityService');

/** Leads from a controller's settings into the order of engraved button caps and back. */
@Injectable({ providedIn: 'root' })
export class FourButtonControllerSetupWizardUtilityService {
  private readonly navigation = inject(NavController);
  private readonly engraving = inject(FourButtonControllerEngravingUtility);

  /** Begins a new order. */
  startOrderEngravedButtonsWizard(iotSwitchId: number): Promise<boolean> {
    logger.debug('startOrderEngravedButtonsWizard() ', iotSwitchId);
    this.clearButtonEngravingTextData();
    return this.navigation.navigateForward(['/four-button-controller/engraving-wizard/edit-button-names', iotSwitchId]);
  }

  /** Gives the order up. */
  navigateBackToSourceContext(iotSwitchId: number): Promise<boolean> {
    this.clearButtonEngravingTextData();
    return this.navigation.navigateBack(['/iot-switch-settings', iotSwitchId]);
  }

  clearButtonEngravingTextData(): void {
    // Only the texts go; the chosen colour change kit stays for the next order.
    this.engraving.engravingTextData = [];
  }
}
