/*
 * Shows the result for a hub whose breakers are known: the panel's name and how many of its
 * breakers have a valid place. The name, the size and the breakers come from the shared enrollment
 * service; the page holds no copy and writes nothing back. From here the person either goes on to
 * the panel view or, with the alternative button, has the breaker wizard start a new discovery.
 * The leave button and the way back to the landing tabs belong to the template.
 */
import { ChangeDetectionStrategy, Component, computed, inject } from '@angular/core';
import { NavController } from '@ionic/angular/nav-controller';
import { TranslatePipe } from '@ngx-translate/core';
import { LeaveSetupButtonComponent } from '../../../../enrollment/components/leave-setup-button.component';
import { isValidPanelPosition } from '../../../../load-center/models/panel';
import { IllustrationComponent } from '../../../../ui/components/illustration.component';
import { WizardPageComponent } from '../../../../ui/components/wizard-page.component';
import { setupPage } from '../../../models/enrollment-flow';
import { LoadCenterBreakerSetupWizardUtilityService } from '../../../services/load-center-breaker-setup-wizard-utility.service';
import { LoadCenterEnrollmentUtilityService } from '../../../services/load-center-enrollment-utility.service';

/** For a hub that knows all its breakers already. */
@Component({
  selector: 'app-load-center-enrollment-breaker-setup-complete',
  template: `
    <app-wizard-page
      backRoute="/landing-tabs"
      backAsRoot
      withoutCancel
      [heading]="'DEVICE_CONNECTED' | translate"
      [confirmText]="'CONTINUE' | translate"
      [alternativeText]="'REDISCOVER_BREAKERS' | translate"
      (confirm)="onContinue()"
      (alternative)="wizard.startEnrollmentBreakerSetupWizard()"
    >
      <ion-buttons appLeaveSetup />
      <app-illustration name="enrollment/flashing-LED-breaker" size="md" />
      <h2>{{ 'CONNECTED_TO' | translate }} {{ setup.panelName || ('UNKNOWN_BREAKER_PANEL' | translate) }}</h2>
      <p>{{ 'CONNECTED_TO_LOAD_CENTER_MESSAGE' | translate: { count: placedBreakerCount() } }}</p>
      <p>{{ 'VIEW_CURRENT_CONFIG' | translate }}</p>
    </app-wizard-page>
  `,
  styleUrl: '../../../../enrollment/components/wizard-text.scss',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [IllustrationComponent, LeaveSetupButtonComponent, TranslatePipe, WizardPageComponent],
})
export class LoadCenterEnrollmentBreakerSetupCompletePage {
  private readonly navigation = inject(NavController);
  protected readonly setup = inject(LoadCenterEnrollmentUtilityService);
  protected readonly wizard = inject(LoadCenterBreakerSetupWizardUtilityService);

  /**
   * Only breakers whose position is valid for this panel's size are counted, so the number can be
   * lower than that of the breakers known. Of five breakers with one at a refused position, the
   * message says 4.
   */
  protected readonly placedBreakerCount = computed(
    () => this.setup.breakers.filter(({ position }) => isValidPanelPosition(this.setup.panelSize, position)).length,
  );

  /**
   * Passes nothing along, since the panel view reads the same enrollment service and loads the
   * breakers itself.
   */
  protected onContinue(): Promise<boolean> {
    return this.navigation.navigateForward(setupPage('panel-view'));
  }
}
