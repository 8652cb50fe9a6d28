/*
 * Takes the password for the chosen Wi-Fi network and opens the way to 'network-join' once it is
 * plausible. The form and this page share the selection service: the form gets no inputs here, and
 * the button follows what the service holds.
 */
import { ChangeDetectionStrategy, Component, computed, inject } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { WifiNetworkSelectionService } from '../../../../device-link/wifi/wifi-network-selection.service';
import { WizardPageComponent } from '../../../../ui/components/wizard-page.component';
import { LeaveSetupButtonComponent } from '../../../components/leave-setup-button.component';
import { WifiPasswordFormComponent } from '../../../components/wifi-password-form.component';
import { VantraSmartCompositeEnrollmentApiService } from '../../../services/composite-enrollment-api.service';
import { VantraSmartEnrollmentWizardUtilityService } from '../../../services/enrollment-wizard-utility.service';

/**
 * Compared with the length alone: two characters keep the button disabled, three enable it.
 */
const MIN_PASSWORD_LENGTH = 3;

@Component({
  selector: 'app-vantra-smart-enrollment-enter-wifi-password',
  template: `
    <app-wizard-page
      backRoute="/enrollment/vantra-smart/select-wifi-network"
      withoutCancel
      [heading]="'ENTER_WIFI_PASSWORD' | translate"
      [confirmText]="'NEXT' | translate"
      [isConfirmDisabled]="!canContinue()"
      (confirm)="wizard.navigateTo('network-join')"
    >
      <ion-buttons appLeaveSetup />
      <app-wifi-password-form />
    </app-wizard-page>
  `,
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [LeaveSetupButtonComponent, TranslatePipe, WifiPasswordFormComponent, WizardPageComponent],
})
export class VantraSmartEnrollmentEnterWifiPasswordPage {
  protected readonly wizard = inject(VantraSmartEnrollmentWizardUtilityService);
  private readonly selection = inject(WifiNetworkSelectionService);
  private readonly api = inject(VantraSmartCompositeEnrollmentApiService);

  protected readonly canContinue = computed(() => {
    // The strict comparison matters: a network whose security is not known is undefined, not
    // false, and still requires a password. An open network also needs a target that accepts such
    // networks.
    const needsNone = this.selection.isSecurityTypeEncrypted === false && this.api.doesTargetAcceptOpenNetworks;
    return needsNone || this.selection.wifiPassword.length >= MIN_PASSWORD_LENGTH;
  });

  ionViewWillEnter(): void {
    // Every visit starts with the password hidden, even if it was made visible on an earlier one.
    // The password itself is not touched.
    this.selection.isWifiPasswordVisible = false;
  }
}
