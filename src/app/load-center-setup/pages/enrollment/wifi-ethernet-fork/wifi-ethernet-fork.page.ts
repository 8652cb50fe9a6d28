/*
 * Offers Wi-Fi and Ethernet as two cards in a wizard page and opens the setup page that belongs to
 * the chosen one. A card's select event runs its handler, which asks Ionic's navigation controller
 * to move forward. No choice is kept here: which way was taken shows only in the page that opens
 * next.
 */
import { ChangeDetectionStrategy, Component, inject } from '@angular/core';
import { NavController } from '@ionic/angular/nav-controller';
import { TranslatePipe } from '@ngx-translate/core';
import { LeaveSetupButtonComponent } from '../../../../enrollment/components/leave-setup-button.component';
import { WizardPageComponent } from '../../../../ui/components/wizard-page.component';
import { AssetPathPipe } from '../../../../ui/pipes/asset-path.pipe';
import { LoadCenterEnrollmentInstallerForkCardComponent } from '../../../components/load-center-enrollment-installer-fork-card.component';
import { setupPage } from '../../../models/enrollment-flow';

/** How the hub is to reach the internet. */
@Component({
  selector: 'app-load-center-enrollment-wifi-ethernet-fork',
  template: `
    <app-wizard-page backRoute="/landing-tabs" backAsRoot [heading]="'INTERNET_CONNECTION' | translate">
      <ion-buttons appLeaveSetup />
      <p>{{ 'LOAD_CENTER_CONNECT_TO_CLOUD' | translate }}</p>
      <p>{{ 'SELECT_YOUR_INTERNET_CONNECTION_BELOW' | translate }}</p>
      <app-load-center-enrollment-installer-fork-card
        [title]="'CONNECT_WITH_WIFI' | translate"
        [iconAssetPath]="'generic/wifi-gray.svg' | assetPath: 'icon'"
        (select)="onWifiOptionSelected()"
      />
      <app-load-center-enrollment-installer-fork-card
        [title]="'CONNECT_WITH_ETHERNET' | translate"
        [iconAssetPath]="'generic/ethernet-cap.svg' | assetPath: 'icon'"
        (select)="onEthernetOptionSelected()"
      />
    </app-wizard-page>
  `,
  styleUrl: '../../../../enrollment/components/wizard-text.scss',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [
    AssetPathPipe,
    LeaveSetupButtonComponent,
    LoadCenterEnrollmentInstallerForkCardComponent,
    TranslatePipe,
    WizardPageComponent,
  ],
})
export class LoadCenterEnrollmentWifiEthernetForkPage {
  private readonly navigation = inject(NavController);

  /**
   * Ionic puts the next page on top of this one in its stack, so a step back returns to the two
   * cards and the other way can still be taken.
   */
  protected onWifiOptionSelected(): Promise<boolean> {
    return this.navigation.navigateForward(setupPage('select-wifi-network'));
  }

  /**
   * Leads to instructions, where the Wi-Fi way leads to the choice of a network. The promise goes
   * back to the template's event binding, which doesn't wait for it.
   */
  protected onEthernetOptionSelected(): Promise<boolean> {
    return this.navigation.navigateForward(setupPage('ethernet-instructions'));
  }
}
