/*
 * Takes the Wi-Fi password and leads on to the join. The form, this page and the join page share
 * the network selection service, so the password is never put into the route. The confirm button
 * stays off until the password is long enough.
 */
import { ChangeDetectionStrategy, Component, inject } from '@angular/core';
import { NavController } from '@ionic/angular/nav-controller';
import { TranslatePipe } from '@ngx-translate/core';
import { WifiNetworkSelectionService } from '../../../../device-link/wifi/wifi-network-selection.service';
import { LeaveSetupButtonComponent } from '../../../../enrollment/components/leave-setup-button.component';
import { WifiPasswordFormComponent } from '../../../../enrollment/components/wifi-password-form.component';
import { WizardPageComponent } from '../../../../ui/components/wizard-page.component';
import { setupPage } from '../../../models/enrollment-flow';

/** The password of the chosen network. A hub needs one for an open network too. */
@Component({
  selector: 'app-load-center-enrollment-enter-wifi-password',
  template: `
    <app-wizard-page
      backRoute="/landing-tabs"
      backAsRoot
      withoutCancel
      [heading]="'ENTER_WIFI_PASSWORD' | translate"
      [confirmText]="'NEXT' | translate"
      [isConfirmDisabled]="wifi.wifiPassword.length < minLength"
      (confirm)="onContinue()"
    >
      <ion-buttons appLeaveSetup />
      <app-wifi-password-form />
    </app-wizard-page>
  `,
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [LeaveSetupButtonComponent, TranslatePipe, WifiPasswordFormComponent, WizardPageComponent],
})
export class LoadCenterEnrollmentEnterWifiPasswordPage {
  private readonly navigation = inject(NavController);
  protected readonly wifi = inject(WifiNetworkSelectionService);

  /**
   * The least length that enables the button: two characters keep it disabled, three enable it. An
   * empty password is therefore refused here as well.
   */
  protected readonly minLength = 3;

  /**
   * Ionic calls this on every entry, also when it shows a kept page again and the constructor does
   * not run. The flag lives in the shared service, so without the reset a password made visible
   * earlier would be readable at once.
   */
  ionViewWillEnter(): void {
    this.wifi.isWifiPasswordVisible = false;
  }

  protected onContinue(): Promise<boolean> {
    return this.navigation.navigateForward(setupPage('network-join/wifi'));
  }
}
