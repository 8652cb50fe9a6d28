/*
 * Sets up one breaker per page, chosen by the index in the address. Entering points the shared
 * wizard service at that breaker and makes it blink, and the buttons act on whatever the service
 * then holds. Confirming and removing take the same path: ask if needed, write, then go to the
 * next index or to the end of the walk. Because the next page points the same service at another
 * breaker, this page keeps its own id to end the blinking after it is left.
 */
import { ChangeDetectionStrategy, Component, inject, input } from '@angular/core';
import { IonButtons } from '@ionic/angular/ion-buttons';
import { LoadingController } from '@ionic/angular/loading-controller';
import { NavController } from '@ionic/angular/nav-controller';
import { TranslatePipe } from '@ngx-translate/core';
import { runWithLateLoadingOverlay } from '../../../../core/overlays/loading-overlay';
import { regardless } from '../../../../core/util/async';
import { getLoggerForName } from '../../../../core/util/logging';
import { CustomBackActionService } from '../../../../ui/back/custom-back-action.service';
import { EnrollmentCloseButtonComponent } from '../../../../ui/components/enrollment-close-button.component';
import { WizardPageComponent } from '../../../../ui/components/wizard-page.component';
import { AlertDialogManagerService } from '../../../../ui/dialogs/alert-dialog-manager.service';
import { errorSummary } from '../../../../ui/dialogs/error-text';
import { pageAction } from '../../../../ui/pages/page-action';
import { BreakerIdentifyStatusComponent } from '../../../components/breaker-identify-status.component';
import { BreakerSetupEditorComponent } from '../../../components/breaker-setup-editor.component';
import { BreakerSetupExitCode, BreakerSetupSourceContext, breakerWizardPage } from '../../../models/enrollment-flow';
import { LoadCenterBreakerSetupWizardUtilityService } from '../../../services/load-center-breaker-setup-wizard-utility.service';
import { LoadCenterEnrollmentUtilityService } from '../../../services/load-center-enrollment-utility.service';

const logger = getLoggerForName('LoadCenterAddBreakersWizardBreakerSetupPage');

/** Most writes end sooner, and a panel has dozens of breakers to walk. */
const OVERLAY_DELAY_MS = 200;

/** One breaker of the walk. It blinks while its page shows. */
@Component({
  selector: 'app-load-center-add-breakers-wizard-breaker-setup',
  template: `
    @let title =
      wizard.breakerIsMeteringAccessory ? 'METERING_ACCESSORY_SETUP_ITERATOR_TITLE' : 'BREAKER_SETUP_ITERATOR_TITLE';
    <app-wizard-page
      backRoute="/landing-tabs/devices"
      asksBeforeBack
      [heading]="title | translate: { id: wizard.categoryIndex + 1, count: wizard.categorySetupCount }"
      [confirmText]="advanceText | translate"
      [cancelText]="'I_DONT_SEE_A_FLASHING_LIGHT' | translate"
      [withoutCancel]="!wizard.canIdentifyBreaker"
      (confirm)="onAdvance()"
      (cancel)="removeBreakerAndAdvanceWithConfirmation()"
      (back)="onBack()"
    >
      <ion-buttons slot="end"><app-enrollment-close-button (click)="onTerminateFlow()" /></ion-buttons>
      <app-breaker-setup-editor />
      @if (wizard.canIdentifyBreaker) {
        <app-breaker-identify-status footerStatus />
      }
    </app-wizard-page>
  `,
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [
    BreakerIdentifyStatusComponent,
    BreakerSetupEditorComponent,
    EnrollmentCloseButtonComponent,
    IonButtons,
    TranslatePipe,
    WizardPageComponent,
  ],
})
export class LoadCenterAddBreakersWizardBreakerSetupPage {
  private readonly setup = inject(LoadCenterEnrollmentUtilityService);
  private readonly navigation = inject(NavController);
  private readonly backAction = inject(CustomBackActionService);
  private readonly loadings = inject(LoadingController);
  private readonly alerts = inject(AlertDialogManagerService);
  private readonly action = pageAction();
  protected readonly wizard = inject(LoadCenterBreakerSetupWizardUtilityService);

  readonly iterationIndex = input('');
  /**
   * A copy, since `wizard.breakerId` already belongs to the other page when this one has left.
   */
  private breakerId = '';
  /**
   * The latest request to blink, kept so that leaving can wait for it.
   */
  private isToldToBlink?: Promise<void>;

  protected get advanceText(): string {
    // Goes before the other two texts. The button calls `onAdvance` in each case.
    if (this.wizard.isBreakerUpdateActive) return 'SKIP_FOR_NOW';
    return this.wizard.hasNextIteratorIndex ? 'NEXT' : 'CONTINUE_AND_REVIEW';
  }

  ionViewWillEnter(): void {
    this.wizard.initializeBreakerSetupContextFromIterator(this.iterationIndex());
    // Only right after the line above; before it the service may still hold the breaker of another
    // page.
    this.breakerId = this.wizard.breakerId;
    this.makeBlink();
  }

  /** By whichever way back, the page of the other breaker has been entered by now. */
  async ionViewDidLeave(): Promise<void> {
    // Taken before the wait, because entering the page again meanwhile may set another id.
    const { breakerId, setup } = this;
    // A request to stop that overtook the one to start would leave the breaker blinking.
    await this.isToldToBlink;
    // Nothing to end if the wizard is at this same breaker again, or if the breaker is gone or not
    // blinking.
    if (breakerId === this.wizard.breakerId || !setup.breakers.get(breakerId)?.blinkLED) return;
    await regardless(setup.setBreakerIdentifyStateById(breakerId, false));
  }

  protected onAdvance(): Promise<void> {
    return this.advanceWithAction(() => this.wizard.performBreakerSetupApplyActions());
  }

  protected removeBreakerAndAdvanceWithConfirmation(): Promise<void> {
    // The deletion is passed as a function, so it runs only after a yes.
    return this.advanceWithAction(
      () => this.wizard.performBreakerDeletionActions(),
      () => this.alerts.showMissingBreakerIdentifyConfirmation(),
    );
  }

  protected onBack(): Promise<void> {
    // The first breaker has none before it, so going back means leaving the walk, with its
    // question. From index 3 the way leads to `breaker-setup/2`.
    if (this.wizard.iteratorIndex <= 0) return this.onTerminateFlow();
    const previousPage = breakerWizardPage(`breaker-setup/${this.wizard.iteratorIndex - 1}`);
    return this.action.run(() => this.backAction.execute(previousPage));
  }

  protected onTerminateFlow(): Promise<void> {
    return this.action.run(() => this.alerts.showEnrollmentEjectFlowConfirmationDialog(), {
      // A no leaves the page as it is. A yes ends the wizard with the failure code, even if
      // earlier breakers were already written.
      done: (wantsToLeave) =>
        wantsToLeave && this.wizard.navigateBackToSourceContext(BreakerSetupExitCode.ERROR_BREAKER_SETUP_FAILURE),
    });
  }

  /** Until the question is answered, nothing else on the page does anything. */
  private advanceWithAction(write: () => Promise<void>, ask = async () => true): Promise<void> {
    const work = async () => {
      const isConfirmed = await ask();
      // Only the write is covered, since an overlay started earlier could lie over the question.
      if (isConfirmed) await this.withOverlay(write);
      // A no counts as a normal end and not as an error; `done` gets it and stays on the page.
      return isConfirmed;
    };
    return this.action.run(work, {
      done: (isConfirmed) => isConfirmed && this.navigateForwardDynamic(),
      // The person stays at this breaker and can try again, since moving on happens only in
      // `done`.
      failed: (error) => {
        this.makeBlink(); // the part that was done may have ended it
        return this.setup.showBreakerUpdateErrorDialog(error);
      },
    });
  }

  private makeBlink(): void {
    // The error is caught here, so the promise can be awaited in `ionViewDidLeave` without failing
    // there. A breaker that doesn't blink can still be set up.
    this.isToldToBlink = this.wizard
      .setBreakerIdentifyActive(true)
      .catch((error) => logger.warn('could not make the breaker blink: ', errorSummary(error)));
  }

  private withOverlay(work: () => Promise<unknown>): Promise<unknown> {
    return runWithLateLoadingOverlay(this.loadings, OVERLAY_DELAY_MS, work);
  }

  private navigateForwardDynamic(): Promise<boolean> {
    const { wizard, navigation } = this;
    // From index 2 of a longer walk this leads to `breaker-setup/3`. After the last breaker a
    // panel's set-up gets control back at once, without an exit code; any other source,
    // MOCK_ENROLLMENT included, sees the closing page first.
    if (wizard.hasNextIteratorIndex) {
      return navigation.navigateForward(breakerWizardPage(`breaker-setup/${wizard.iteratorIndex + 1}`));
    }
    return wizard.sourceContext === BreakerSetupSourceContext.ENROLLMENT
      ? wizard.navigateBackToSourceContext()
      : navigation.navigateForward(breakerWizardPage('breaker-setup-complete'));
  }
}
