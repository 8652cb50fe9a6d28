/*
 * Warns that the chosen network reaches the hub only weakly and lists what can be done about it.
 * The page holds no state and does no check of its own: the network list page measures the
 * strength and opens this one only for a weak network. Confirming accepts the network as it is and
 * goes on to the password page, the same page that a stronger network reaches directly.
 */
import { ChangeDetectionStrategy, Component, inject } from '@angular/core';
import { NavController } from '@ionic/angular/nav-controller';
import { TranslatePipe } from '@ngx-translate/core';
import { LeaveSetupButtonComponent } from '../../../../enrollment/components/leave-setup-button.component';
import { IconComponent } from '../../../../ui/components/icon.component';
import { WizardPageComponent } from '../../../../ui/components/wizard-page.component';
import { setupPage } from '../../../models/enrollment-flow';

/** Advice for a hub that hardly hears the chosen network. */
@Component({
  selector: 'app-load-center-enrollment-weak-wifi-signal-detected',
  template: `
    <app-wizard-page
      backRoute="/landing-tabs"
      backAsRoot
      withoutCancel
      [heading]="'WEAK_WIFI_SIGNAL.TITLE' | translate"
      [confirmText]="'DISMISS_AND_CONTINUE_WITH_WIFI_SETUP' | translate"
      (confirm)="onDismissAndContinueSetup()"
    >
      <ion-buttons appLeaveSetup />
      <app-icon name="generic/icon-no-wifi_white" />
      <h2>{{ 'WEAK_WIFI_SIGNAL.HEADLINE' | translate }}</h2>
      <p>{{ 'WEAK_WIFI_SIGNAL.DESCRIPTION' | translate }}</p>
      <p>{{ 'WEAK_WIFI_SIGNAL.RECOMMENDED.HEADER' | translate }}</p>
      <ul>
        <li>{{ 'WEAK_WIFI_SIGNAL.RECOMMENDED.BULLET_POINT_1' | translate }}</li>
        <li>{{ 'WEAK_WIFI_SIGNAL.RECOMMENDED.BULLET_POINT_2' | translate }}</li>
        <li>{{ 'WEAK_WIFI_SIGNAL.RECOMMENDED.BULLET_POINT_3' | translate }}</li>
      </ul>
    </app-wizard-page>
  `,
  styleUrl: '../../../../enrollment/components/wizard-text.scss',
  styles: `
    app-icon {
      height: 12vh;
      margin-block: var(--app-space-4);
    }
    ul {
      max-width: 22rem;
      margin: 0 auto;
      padding-inline-start: var(--app-space-5);
    }
    li {
      margin-bottom: var(--app-space-2);
    }
  `,
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [IconComponent, LeaveSetupButtonComponent, TranslatePipe, WizardPageComponent],
})
export class LoadCenterEnrollmentWeakWifiSignalDetectedPage {
  private readonly navigation = inject(NavController);

  /**
   * Nothing about the network is handed over, since the list page has already given the choice to
   * the Wi-Fi selection service. The advice does not block the set-up: confirming neither measures
   * the signal again nor changes the chosen network.
   */
  protected onDismissAndContinueSetup(): Promise<boolean> {
    return this.navigation.navigateForward(setupPage('enter-wifi-password'));
  }
}
