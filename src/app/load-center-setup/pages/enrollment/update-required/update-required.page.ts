/*
 * Runs the forced firmware update of a hub and shows a countdown while it lasts. The update starts
 * on entry without a button press, and the confirm button repeats it after a failure. Events from
 * the update are only logged: the countdown comes from a timer with a fixed estimate, and it is
 * the end of the event stream that opens the completion page.
 */
import { ChangeDetectionStrategy, Component, computed, inject, signal } from '@angular/core';
import { NavController } from '@ionic/angular/nav-controller';
import { TranslatePipe } from '@ngx-translate/core';
import { fromEvent, takeUntil } from 'rxjs';
import { EstimatedProgressTimer } from '../../../../core/util/estimated-progress-timer';
import { getLoggerForName } from '../../../../core/util/logging';
import { EnrollmentProgressSpinnerComponent } from '../../../../enrollment/components/enrollment-progress-spinner.component';
import { LeaveSetupButtonComponent } from '../../../../enrollment/components/leave-setup-button.component';
import { NothingFoundComponent } from '../../../../enrollment/components/nothing-found.component';
import { EnrollmentStartupFlowRouterService } from '../../../../enrollment/services/enrollment-startup-flow-router.service';
import { WizardPageComponent } from '../../../../ui/components/wizard-page.component';
import { pageAction } from '../../../../ui/pages/page-action';
import { setupPage } from '../../../models/enrollment-flow';
import { LoadCenterEnrollmentUtilityService } from '../../../services/load-center-enrollment-utility.service';

const logger = getLoggerForName('LoadCenterEnrollmentUpdateRequiredPage');

/**
 * Fifteen minutes, or 900,000 ms. It feeds both the timer and the time left, which must use the
 * same total.
 */
const ESTIMATED_UPDATE_MS = 15 * 60_000;

/** A hub in bootloader mode gets its firmware through the cloud. There is no way out while that runs. */
@Component({
  selector: 'app-load-center-enrollment-update-required',
  template: `
    <app-wizard-page
      [heading]="'CRITICAL_UPDATE_REQUIRED' | translate"
      [confirmText]="didFail() ? ('TRY_AGAIN' | translate) : ''"
      [cancelText]="'EXIT_SETUP' | translate"
      (confirm)="performCriticalUpdateActions()"
      (cancel)="flows.ejectActiveFlowWithConfirmation()"
    >
      @if (didFail()) {
        <ion-buttons appLeaveSetup />
      }
      @if (didFail()) {
        <app-nothing-found titleKey="GENERIC_ERROR" messageKey="" />
      } @else {
        <p>{{ 'LOAD_CENTER_CRITICAL_UPDATE_DETECTED' | translate }}</p>
        <app-enrollment-progress-spinner height="12vh" />
        <p role="timer">
          {{ 'ESTIMATED_TIME_REMAINING' | translate }}
          <span class="time">{{ timeLeft() }}</span>
        </p>
      }
    </app-wizard-page>
  `,
  styleUrl: '../../../../enrollment/components/wizard-text.scss',
  styles: `
    [role='timer'] {
      margin-top: var(--app-space-5);
    }
    .time {
      display: block;
      font: var(--app-type-readout-xl);
      color: var(--app-text);
    }
  `,
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [
    EnrollmentProgressSpinnerComponent,
    LeaveSetupButtonComponent,
    NothingFoundComponent,
    TranslatePipe,
    WizardPageComponent,
  ],
})
export class LoadCenterEnrollmentUpdateRequiredPage {
  private readonly setup = inject(LoadCenterEnrollmentUtilityService);
  private readonly navigation = inject(NavController);
  private readonly action = pageAction({ endsWithPage: true });
  protected readonly flows = inject(EnrollmentStartupFlowRouterService);

  private readonly timer = new EstimatedProgressTimer(ESTIMATED_UPDATE_MS);
  /** "mm:ss" */
  protected readonly timeLeft = computed(() => {
    // Rounds up, so a second that has begun is still shown in full. After 61,500 ms, 838,500 ms
    // remain; that is 838.5 s, rounded to 839, which gives 13 minutes and 59 seconds, or "13:59".
    const seconds = Math.ceil((ESTIMATED_UPDATE_MS - this.timer.elapsedMs) / 1000);
    return [Math.floor(seconds / 60), seconds % 60].map((part) => String(part).padStart(2, '0')).join(':');
  });
  /**
   * Switches the template between countdown and error view, and brings in the retry text and the
   * leave button.
   */
  protected readonly didFail = signal(false);

  ionViewWillEnter(): void {
    void this.performCriticalUpdateActions();
  }

  protected performCriticalUpdateActions(): Promise<void> {
    // The finally stops the timer on success, failure and abort alike, and passes the outcome on
    // unchanged, so done and failed still see the real result.
    return this.action.run((left) => this.update(left).finally(() => this.timer.stop()), {
      done: () => this.navigation.navigateForward(setupPage('setup-complete')),
      failed: () => this.didFail.set(true),
    });
  }

  private async update(left: AbortSignal): Promise<void> {
    // Cleared at the start of each attempt, so a retry replaces the error view with the countdown
    // again.
    this.didFail.set(false);
    this.timer.start();
    // The promise from forEach resolves when the stream completes and rejects when it errors. An
    // abort makes takeUntil unsubscribe from the update and complete the stream, so leaving the
    // page ends the wait without counting as a failed update.
    await this.setup
      .startForcedUpdateProcess()
      .pipe(takeUntil(fromEvent(left, 'abort')))
      .forEach((event) => logger.info('consumeProgressEvent(): ', event));
  }
}
