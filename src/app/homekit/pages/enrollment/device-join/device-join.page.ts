/*
 * Starts the accessory wizard on entry and shows a spinner until it settles. Success moves on to
 * the setup-complete step. On failure the error signal replaces the spinner with an illustration
 * and a message, gives the page its confirm button, and an alert is shown as well. Confirming runs
 * the same method again.
 */
import { ChangeDetectionStrategy, Component, inject, signal } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { getErrorCode } from '../../../../core/util/errors';
import { EnrollmentProgressSpinnerComponent } from '../../../../enrollment/components/enrollment-progress-spinner.component';
import { IllustrationComponent } from '../../../../ui/components/illustration.component';
import { WizardPageComponent } from '../../../../ui/components/wizard-page.component';
import { AlertDialogManagerService } from '../../../../ui/dialogs/alert-dialog-manager.service';
import { pageAction } from '../../../../ui/pages/page-action';
import { LeaveHomekitSetupButtonComponent } from '../../../components/leave-homekit-setup-button.component';
import { HomekitEnrollmentApiService } from '../../../services/homekit-enrollment-api.service';
import { HomekitEnrollmentStartupFlowRouterService } from '../../../services/homekit-enrollment-startup-flow-router.service';

/** Waits while the phone's own accessory setup runs. */
@Component({
  selector: 'app-homekit-enrollment-device-join',
  template: `
    <app-wizard-page
      backRoute="/homekit/enrollment/device-type-selection"
      withoutCancel
      [confirmText]="joinError() && ('TRY_AGAIN' | translate)"
      (confirm)="performEnrollmentActions()"
    >
      <ion-buttons appLeaveHomekitSetup />
      @if (joinError()) {
        <app-illustration name="communication-error" size="lg" />
        <p role="status">{{ 'ERROR' | translate }}: {{ joinError() | translate }}</p>
      } @else {
        <p>{{ 'COMMUNICATING_WITH_HOMEKIT' | translate }}</p>
        <app-enrollment-progress-spinner />
      }
    </app-wizard-page>
  `,
  styleUrl: '../../../../enrollment/components/wizard-text.scss',
  styles: `
    app-illustration {
      margin-bottom: var(--app-space-4);
    }
  `,
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [
    EnrollmentProgressSpinnerComponent,
    IllustrationComponent,
    LeaveHomekitSetupButtonComponent,
    TranslatePipe,
    WizardPageComponent,
  ],
})
export class HomekitEnrollmentDeviceJoinPage {
  private readonly api = inject(HomekitEnrollmentApiService);
  private readonly flows = inject(HomekitEnrollmentStartupFlowRouterService);
  private readonly alerts = inject(AlertDialogManagerService);
  private readonly join = pageAction({ endsWithPage: true });

  /**
   * A translation key, or the empty string while there is no error. The confirm text is bound to
   * the same signal, so there is a text to try again only after a failure.
   */
  protected readonly joinError = signal('');

  ionViewWillEnter(): Promise<void> {
    // Runs on each entry, not just when the component is created, so coming back to a page that
    // Ionic kept in its stack starts the wizard anew.
    return this.performEnrollmentActions();
  }

  protected performEnrollmentActions(): Promise<void> {
    return this.join.run(
      () => {
        // Without this reset a retry would run behind the old error message instead of the
        // spinner.
        this.joinError.set('');
        return this.api.runHomeKitAccessoryWizard();
      },
      {
        done: () => this.flows.navigateTo('setup-complete'),
        failed: (error) => {
          // The code is stored first, so the page under the alert already offers the retry. When
          // the error yields no code of its own, the fallback key is shown.
          this.joinError.set(getErrorCode(error, 'COULD_NOT_ADD_DEVICE_TO_HOME'));
          // Not awaited: the handler ends at once and leaves the alert to itself.
          void this.alerts.showGenericErrorAlert(error);
        },
      },
    );
  }
}
