/*
 * Lets the person pick one of two ways of using voice assistants and then goes to the page of that
 * choice. The choice is kept in a signal as the whole entry, so continuing needs no second lookup.
 */
import { ChangeDetectionStrategy, Component, inject, signal } from '@angular/core';
import { IonButtons } from '@ionic/angular/ion-buttons';
import { NavController } from '@ionic/angular/nav-controller';
import { TranslatePipe } from '@ngx-translate/core';
import { EnrollmentCloseButtonComponent } from '../../../../ui/components/enrollment-close-button.component';
import { WizardPageComponent } from '../../../../ui/components/wizard-page.component';
import { EjectActiveHomekitFlowDirective } from '../../../components/eject-active-homekit-flow.directive';

/**
 * Pairs the text of an option with the route that it leads to.
 */
interface UsageMode {
  textKey: string;
  page: string;
}

/** Asks whether Siri is the only voice assistant: any other needs an account. */
@Component({
  selector: 'app-homekit-onboarding-select-usage-mode',
  templateUrl: './homekit-onboarding-select-usage-mode.page.html',
  styleUrl: './homekit-onboarding-select-usage-mode.page.scss',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [
    EjectActiveHomekitFlowDirective,
    EnrollmentCloseButtonComponent,
    IonButtons,
    TranslatePipe,
    WizardPageComponent,
  ],
})
export class HomekitOnboardingSelectUsageModePage {
  private readonly navigation = inject(NavController);

  protected readonly usageModes: UsageMode[] = [
    { textKey: 'SIRI_ONLY', page: '/homekit/onboarding/usage-mode-homekit-only' },
    { textKey: 'SIRI_AND_OTHER', page: '/homekit/onboarding/usage-mode-mixed' },
  ];
  /**
   * Starts undefined, so no option is chosen for the person beforehand.
   */
  protected readonly selectedMode = signal<UsageMode | undefined>(undefined);

  protected onContinue(): void {
    const mode = this.selectedMode();
    // Without a choice nothing happens and the page stays. After 'SIRI_ONLY' it goes to the step
    // that asks for the permission and loads the homes.
    if (mode) this.navigation.navigateForward(mode.page);
  }
}
