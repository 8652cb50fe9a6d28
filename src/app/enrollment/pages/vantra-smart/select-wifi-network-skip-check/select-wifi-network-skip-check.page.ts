/*
 * Lets the person keep the network that the device is already on, or choose another. The answer
 * travels in a flag of the shared enrollment context: keeping the network sets it and goes
 * straight to the join step, while changing leads to the network list, which clears it on entry.
 * So after going back and forth, the last answer counts.
 */
import { ChangeDetectionStrategy, Component, inject } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { IllustrationComponent } from '../../../../ui/components/illustration.component';
import { WizardPageComponent } from '../../../../ui/components/wizard-page.component';
import { LeaveSetupButtonComponent } from '../../../components/leave-setup-button.component';
import { VantraSmartCompositeEnrollmentApiService } from '../../../services/composite-enrollment-api.service';
import { VantraSmartEnrollmentWizardUtilityService } from '../../../services/enrollment-wizard-utility.service';
import { VantraSmartEnrollmentContextService } from '../../../services/vantra-smart-enrollment-context.service';

/** For a device that is on a network already: asks whether it is to stay there. */
@Component({
  selector: 'app-vantra-smart-enrollment-select-wifi-network-skip-check',
  template: `
    <app-wizard-page
      backRoute="/enrollment/vantra-smart/select-wifi-device"
      [heading]="'CONFIRM_WIFI_NETWORK' | translate"
      [confirmText]="'LOOKS_GOOD' | translate"
      [cancelText]="'CHANGE_WIFI_NETWORK' | translate"
      (confirm)="onStayConnected()"
      (cancel)="wizard.navigateTo('select-wifi-network')"
    >
      <ion-buttons appLeaveSetup />
      <app-illustration name="home-wifi-network" size="md" />
      <p>{{ 'WIFI_ALREADY_CONNECTED_MESSAGE' | translate }}</p>
      <h2>{{ api.targetConnectedSsid || ('UNKNOWN' | translate) }}</h2>
      <p>{{ 'WOULD_YOU_LIKE_TO_KEEP_THIS_WIFI' | translate }}</p>
    </app-wizard-page>
  `,
  styleUrl: '../../../components/wizard-text.scss',
  styles: `
    app-illustration {
      margin-block: var(--app-space-5);
    }
    h2 {
      overflow-wrap: anywhere;
    }
  `,
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [IllustrationComponent, LeaveSetupButtonComponent, TranslatePipe, WizardPageComponent],
})
export class VantraSmartEnrollmentSelectWifiNetworkSkipCheckPage {
  protected readonly wizard = inject(VantraSmartEnrollmentWizardUtilityService);
  /**
   * Open to the template for the network's name. `targetConnectedSsid` gives null when the
   * transport isn't one that finishes the configuration, or when it reports no name; the page then
   * shows the translated `UNKNOWN`.
   */
  protected readonly api = inject(VantraSmartCompositeEnrollmentApiService);
  private readonly context = inject(VantraSmartEnrollmentContextService);

  protected onStayConnected(): Promise<boolean> {
    // Has to be set before the navigation, so that the join step finds it when it opens. It stays
    // set in the context after this page has gone.
    this.context.skipWifiCredentialsForJoinProcedure = true;
    return this.wizard.navigateTo('network-join');
  }
}
