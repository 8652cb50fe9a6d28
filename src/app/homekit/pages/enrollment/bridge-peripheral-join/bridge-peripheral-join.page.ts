/*
 * Enrolls the peripherals held in the shared context as soon as the page is entered, with a timer
 * feeding the progress display meanwhile. Success leads to the setup-complete step. A failure
 * stores an error code, which switches the view to its failed state and brings up the button to
 * leave; the view's recover event then runs the same method again.
 */
import { ChangeDetectionStrategy, Component, inject, signal } from '@angular/core';
import { NavController } from '@ionic/angular/nav-controller';
import { TranslatePipe } from '@ngx-translate/core';
import { getErrorCode } from '../../../../core/util/errors';
import { EstimatedProgressTimer } from '../../../../core/util/estimated-progress-timer';
import { JoinViewComponent } from '../../../../enrollment/components/join-view.component';
import { pageAction } from '../../../../ui/pages/page-action';
import { LeaveHomekitSetupButtonComponent } from '../../../components/leave-homekit-setup-button.component';
import { HomekitEnrollmentApiService } from '../../../services/homekit-enrollment-api.service';
import { HomekitEnrollmentContextService } from '../../../services/homekit-enrollment-context.service';
import { HomekitEnrollmentStartupFlowRouterService } from '../../../services/homekit-enrollment-startup-flow-router.service';

/** Has the bridges enroll the chosen two-wire devices. */
@Component({
  selector: 'app-homekit-enrollment-bridge-peripheral-join',
  template: `
    <app-join-view
      [heading]="'CONNECTING_TO_SMART_BRIDGE' | translate"
      [state]="joinError() ? 'failed' : 'joining'"
      [progress]="timer.elapsedRatio"
      [progressMessage]="'TRANSFERRING_BRIDGE_SETTINGS_TO_DEVICES' | translate"
      [failureMessage]="'COULD_NOT_CONNECT_BRIDGE_TO_DEVICE' | translate"
      [joinError]="joinError() | translate"
      [startOverText]="'RESTART_SETUP' | translate"
      (recover)="performPeripheralJoinActions()"
      (startOver)="flows.returnToDeviceTypeSelection()"
      (contactSupport)="navigation.navigateForward('/support/contact-us')"
    >
      @if (joinError()) {
        <ion-buttons appLeaveHomekitSetup />
      }
    </app-join-view>
  `,
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [JoinViewComponent, LeaveHomekitSetupButtonComponent, TranslatePipe],
})
export class HomekitEnrollmentBridgePeripheralJoinPage {
  private readonly api = inject(HomekitEnrollmentApiService);
  private readonly context = inject(HomekitEnrollmentContextService);
  private readonly join = pageAction({ endsWithPage: true });
  protected readonly flows = inject(HomekitEnrollmentStartupFlowRouterService);
  protected readonly navigation = inject(NavController);

  protected readonly timer = new EstimatedProgressTimer(60_000);
  /**
   * Holds a translation key. The empty string means no error, and the template derives both the
   * joining or failed state and the leave button from it.
   */
  protected readonly joinError = signal('');

  ionViewWillEnter(): Promise<void> {
    return this.performPeripheralJoinActions();
  }

  ionViewWillLeave(): void {
    // Stops the timer even when the join is still unsettled as the page goes.
    this.timer.stop();
  }

  /** Sends the whole list, also those that an earlier try has enrolled. */
  protected performPeripheralJoinActions(): Promise<void> {
    return this.join.run(
      () => {
        // Cleared before the new try, so that a retry turns the view from failed back to joining.
        this.joinError.set('');
        this.timer.start();
        // The timer completes on success and failure alike, and finally passes the outcome on, so
        // the handlers below still see the result or the error.
        return this.api
          .enrollManyBridgePeripherals(this.context.targetBridgePeripherals)
          .finally(() => this.timer.complete());
      },
      {
        done: () => this.flows.navigateTo('setup-complete'),
        // The fallback is the key handed to getErrorCode for errors without a usable code. The
        // stored text has to be non-empty, or the view would stay at joining.
        failed: (error) => this.joinError.set(getErrorCode(error, 'UNKNOWN_ERROR_OCCURRED')),
      },
    );
  }
}
