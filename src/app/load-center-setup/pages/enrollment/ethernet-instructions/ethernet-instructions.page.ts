import { ChangeDetectionStrategy, Component, inject } from '@angular/core';
import { IonButtons } from '@ionic/angular/ion-buttons';
import { NavController } from '@ionic/angular/nav-controller';
import { TranslatePipe } from '@ngx-translate/core';
import { EjectActiveEnrollmentFlowDirective } from '../../../../enrollment/components/eject-active-enrollment-flow.directive';
import { EnrollmentCloseButtonComponent } from '../../../../ui/components/enrollment-close-button.component';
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
      <ion-buttons slot="end"><app-enrollment-close-button appEjectActiveEnrollmentFlow /></ion-buttons>
      <app-illustration name="load-center-ethernet-connection.png" size="lg" />
      <h2>{{ 'IS_ETHERNET_CONNECTED_TO_SMART_HUB' | translate }}</h2>
    </app-wizard-page>
  `,
  styleUrl: '../../../../enrollment/components/wizard-text.scss',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [
    EjectActiveEnrollmentFlowDirective,
    EnrollmentCloseButtonComponent,
    IllustrationComponent,
    IonButtons,
    TranslatePipe,
    WizardPageComponent,
  ],
})
export class LoadCenterEnrollmentEthernetInstructionsPage {
  private readonly navigation = inject(NavController);

  protected onContinue(): Promise<boolean> {
    return this.navigation.navigateForward(setupPage('network-join/ethernet'));
  }
}
