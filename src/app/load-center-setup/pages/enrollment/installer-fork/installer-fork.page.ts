/*
 * Splits the flow by whether there is internet at the site. With a connection the person goes on
 * to choose between Wi-Fi and Ethernet; without one the flow router ends the active flow at once,
 * with no question in between. Neither card writes anything to the hub or to the setup, so the
 * choice itself leaves no trace. The panel view leads here after it has finalized the panel.
 */
import { ChangeDetectionStrategy, Component, inject } from '@angular/core';
import { NavController } from '@ionic/angular/nav-controller';
import { TranslatePipe } from '@ngx-translate/core';
import { EnrollmentStartupFlowRouterService } from '../../../../enrollment/services/enrollment-startup-flow-router.service';
import { WizardPageComponent } from '../../../../ui/components/wizard-page.component';
import { AssetPathPipe } from '../../../../ui/pipes/asset-path.pipe';
import { LoadCenterEnrollmentInstallerForkCardComponent } from '../../../components/load-center-enrollment-installer-fork-card.component';
import { setupPage } from '../../../models/enrollment-flow';

/** An installer without internet ends here: the hub keeps the breakers for whoever goes on later. */
@Component({
  selector: 'app-load-center-enrollment-installer-fork',
  template: `
    <app-wizard-page [instruction]="'TO_FINISH_SETUP_AN_INTERNET_CONNECTION_IS_REQUIRED' | translate">
      <app-load-center-enrollment-installer-fork-card
        [title]="'I_HAVE_AN_INTERNET_CONNECTION' | translate"
        [message]="'CONTINUE_SETUP_AND_CONNECT' | translate"
        [iconAssetPath]="'generic/wifi-green.svg' | assetPath: 'icon'"
        (select)="onContinueWithInternetTypeSelection()"
      />
      <app-load-center-enrollment-installer-fork-card
        [title]="'I_DONT_HAVE_INTERNET' | translate"
        [message]="'TAPPING_HERE_WILL_END_SETUP' | translate"
        [iconAssetPath]="'icon-no-wifi/icon-no-wifi.svg' | assetPath: 'icon'"
        (select)="flows.ejectActiveFlow()"
      />
    </app-wizard-page>
  `,
  styles: `
    app-load-center-enrollment-installer-fork-card {
      min-height: 30vh;
    }
  `,
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [AssetPathPipe, LoadCenterEnrollmentInstallerForkCardComponent, TranslatePipe, WizardPageComponent],
})
export class LoadCenterEnrollmentInstallerForkPage {
  private readonly navigation = inject(NavController);
  /**
   * Protected, not private, because the template calls it directly for the card without internet.
   */
  protected readonly flows = inject(EnrollmentStartupFlowRouterService);

  /**
   * Adds a page in front of this one and stores no answer, so whoever comes back can still pick
   * the other card.
   */
  protected onContinueWithInternetTypeSelection(): Promise<boolean> {
    return this.navigation.navigateForward(setupPage('wifi-ethernet-fork'));
  }
}
