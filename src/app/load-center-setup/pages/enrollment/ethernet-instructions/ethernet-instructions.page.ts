/*
 * Shows a picture of the wired connection and asks whether the cable is plugged in. Confirming is
 * the person's word alone: the page reads no state of the hub and goes straight on to the join. A
 * missing cable can thus come to light only in the steps that follow.
 */
import { ChangeDetectionStrategy, Component, inject } from '@angular/core';
import { NavController } from '@ionic/angular/nav-controller';
import { TranslatePipe } from '@ngx-translate/core';
import { LeaveSetupButtonComponent } from '../../../../enrollment/components/leave-setup-button.component';
import { IllustrationComponent } from '../../../../ui/components/illustration.component';
import { WizardPageComponent } from '../../../../ui/components/wizard-page.component';
import { setupPage } from '../../../models/enrollment-flow';

/** Asks for the hub's cable. The app can't check it. */
@Component({
  selector: 'app-load-center-enrollment-ethernet-instructions',
  template: `
    <app-wizard-page
      backRoute="/landing-tabs"
      backAsRoot
      withoutCancel
      [heading]="'ADD_PANEL_TO_NETWORK' | translate"
      [instruction]="'DATA_HUB_CONNECTION_BY_HARD_WIRE' | translate"
      [confirmText]="'YES_CONTINUE' | translate"
      (confirm)="onContinue()"
    >
      <ion-buttons appLeaveSetup />
      <app-illustration name="load-center-ethernet-connection.png" size="lg" />
      <h2>{{ 'IS_ETHERNET_CONNECTED_TO_SMART_HUB' | translate }}</h2>
    </app-wizard-page>
  `,
  styleUrl: '../../../../enrollment/components/wizard-text.scss',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [IllustrationComponent, LeaveSetupButtonComponent, TranslatePipe, WizardPageComponent],
})
export class LoadCenterEnrollmentEthernetInstructionsPage {
  private readonly navigation = inject(NavController);

  /**
   * Nothing has to be stored first, as a wired join needs neither a network name nor a password
   * from the phone.
   */
  protected onContinue(): Promise<boolean> {
    // The last part of the path tells the join which kind of network to order. The password page
    // leads to the same step with wifi in its place.
    return this.navigation.navigateForward(setupPage('network-join/ethernet'));
  }
}
