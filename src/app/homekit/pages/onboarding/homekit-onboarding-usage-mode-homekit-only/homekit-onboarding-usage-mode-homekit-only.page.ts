/*
 * Takes the person from onboarding into HomeKit mode. Continuing turns the mode on, obtains the
 * permission, loads the homes and then opens the landing page, and each step depends on the one
 * before. A missing permission ends in an alert on this page, while homes that do not load lead
 * back to the login page. The manager holds the state of the mode, and the page checks it again
 * after the long wait.
 */
import { ChangeDetectionStrategy, Component, inject, signal } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { IonButtons } from '@ionic/angular/ion-buttons';
import { NavController } from '@ionic/angular/nav-controller';
import { TranslatePipe } from '@ngx-translate/core';
import { regardless } from '../../../../core/util/async';
import { EnrollmentCloseButtonComponent } from '../../../../ui/components/enrollment-close-button.component';
import { WizardPageComponent } from '../../../../ui/components/wizard-page.component';
import { AlertDialogManagerService } from '../../../../ui/dialogs/alert-dialog-manager.service';
import { pageAction } from '../../../../ui/pages/page-action';
import { waitingOverlay } from '../../../../ui/pages/waiting-overlay';
import { EjectActiveHomekitFlowDirective } from '../../../components/eject-active-homekit-flow.directive';
import { VantraHomeKitAccessoryManagerService } from '../../../services/vantra-home-kit-accessory-manager.service';

/** The last step into HomeKit mode: gets the permission and loads the homes. */
@Component({
  selector: 'app-homekit-onboarding-usage-mode-homekit-only',
  templateUrl: './homekit-onboarding-usage-mode-homekit-only.page.html',
  styleUrl: './homekit-onboarding-usage-mode-homekit-only.page.scss',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [
    EjectActiveHomekitFlowDirective,
    EnrollmentCloseButtonComponent,
    IonButton,
    IonButtons,
    TranslatePipe,
    WizardPageComponent,
  ],
})
export class HomekitOnboardingUsageModeHomekitOnlyPage {
  private readonly alerts = inject(AlertDialogManagerService);
  private readonly behindOverlay = waitingOverlay();
  private readonly navigation = inject(NavController);
  /**
   * Shared by both buttons. It ends with the page and hands its work a signal that is aborted when
   * the page is left.
   */
  private readonly action = pageAction({ endsWithPage: true });

  private readonly manager = inject(VantraHomeKitAccessoryManagerService);
  /**
   * True while the homes load, and not during the request for the permission, which has its
   * overlay.
   */
  protected readonly isStarting = signal(false);

  protected onContinue(): Promise<void> {
    return this.action.run(async (left) => {
      // After a reload nobody has turned the mode on, and with it chosen between the plugin and its mock.
      await this.manager.enableHomeKitFlow();
      if (await this.obtainPermission()) await this.navigateToHomeKitLanding(left);
      else await this.alerts.showHomeDataPermissionRequirementErrorAlert();
    });
  }

  protected onOpenHomeApp(): Promise<void> {
    return this.action.run(() => this.manager.openHomeApp());
  }

  private async obtainPermission(): Promise<boolean> {
    // A permission that is already known saves the request and its overlay.
    if (await this.manager.loadCachedPermissionStatus()) return true;
    return regardless(
      this.behindOverlay(() => this.manager.requireAccess()),
      false,
    );
  }

  private async navigateToHomeKitLanding(left: AbortSignal): Promise<void> {
    this.isStarting.set(true);
    // The finally resets the flag before the outcome is looked at, and also when initialize
    // rejects. In that case the error goes on to the action and nothing below runs.
    const didStart = await this.manager.initialize().finally(() => this.isStarting.set(false));
    // The page can be left or closed while the homes load.
    if (left.aborted || !this.manager.isHomeKitFlowActive) return;
    if (didStart) {
      await this.navigation.navigateForward('/homekit/landing');
    } else {
      // Awaited, so the login page does not open before the alert call has resolved.
      await this.alerts.showNoHomekitHomesAlert();
      // Makes the login page the root, so that going back does not lead into the onboarding again.
      await this.navigation.navigateRoot('/login');
    }
  }
}
