import { ChangeDetectionStrategy, Component, inject } from '@angular/core';
import { IonButtons } from '@ionic/angular/ion-buttons';
import { NavController } from '@ionic/angular/nav-controller';
import { TranslatePipe } from '@ngx-translate/core';
import { EnrollmentCloseButtonComponent } from '../../../../ui/components/enrollment-close-button.component';
import { WizardPageComponent } from '../../../../ui/components/wizard-page.component';
import { EjectActiveHomekitFlowDirective } from '../../../components/eject-active-homekit-flow.directive';
import { RestrictedDeviceGenerationNoteComponent } from '../../../components/restricted-device-generation-note.component';

/** Sends people with another voice assistant beside Siri to make an account. */
@Component({
  selector: 'app-homekit-onboarding-usage-mode-mixed',
  templateUrl: './homekit-onboarding-usage-mode-mixed.page.html',
  styleUrl: './homekit-onboarding-usage-mode-mixed.page.scss',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [
    EjectActiveHomekitFlowDirective,
    EnrollmentCloseButtonComponent,
    IonButtons,
    RestrictedDeviceGenerationNoteComponent,
    TranslatePipe,
    WizardPageComponent,
  ],
})
export class HomekitOnboardingUsageModeMixedPage {
  protected readonly navigation = inject(NavController);

  protected navigateToGen2SupportPage(): Promise<boolean> {
    return this.navigation.navigateForward('/enrollment/vantra-smart/preflight-help-generation', {
      queryParams: { showGeneralCatalogInfo: true },
    });
  }
}
