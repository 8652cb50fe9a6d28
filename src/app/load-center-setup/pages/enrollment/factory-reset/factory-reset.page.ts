/*
 * Runs the factory reset as a small state machine on a single page. The mode signal picks one
 * entry of a table, and the template takes its title, message, button and picture from there. It
 * starts at INTRO, goes to ACTIVE while the reset runs, and ends at SUCCESS or ERROR; from ERROR
 * the confirm button starts the reset again. Confirming after SUCCESS ends the flow at once,
 * whereas cancelling asks first.
 */
import { ChangeDetectionStrategy, Component, inject, signal } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { errorText } from '../../../../core/util/errors';
import { EnrollmentProgressSpinnerComponent } from '../../../../enrollment/components/enrollment-progress-spinner.component';
import { EnrollmentStartupFlowRouterService } from '../../../../enrollment/services/enrollment-startup-flow-router.service';
import { IllustrationComponent } from '../../../../ui/components/illustration.component';
import { WizardPageComponent } from '../../../../ui/components/wizard-page.component';
import { pageAction } from '../../../../ui/pages/page-action';
import { LoadCenterCompositeEnrollmentApiService } from '../../../services/load-center-composite-enrollment-api.service';

/**
 * The keys are also the type of the mode, so a further state needs an entry here. An empty picture
 * makes the template show the spinner instead, and the empty button of ACTIVE gives the wizard
 * page no confirm text.
 */
const views = {
  INTRO: {
    title: 'FACTORY_RESET',
    message: 'FACTORY_RESET_PANEL_DESCRIPTION',
    button: 'RUN_FACTORY_RESET',
    picture: 'enrollment/flashing-LED-breaker',
  },
  ACTIVE: { title: 'RUNNING_FACTORY_RESET', message: 'FACTORY_RESET_PANEL_PROCESSING', button: '', picture: '' },
  SUCCESS: {
    title: 'FACTORY_RESET_SUCCESS',
    message: 'FACTORY_RESET_PANEL_SUCCESS_MESSAGE',
    button: 'FINISH',
    picture: 'enrollment/setup-complete/setup-complete@3x.png',
  },
  ERROR: {
    title: 'FACTORY_RESET_FAIL',
    message: 'FACTORY_RESET_PANEL_ERROR_MESSAGE',
    button: 'RETRY',
    picture: 'communication-error',
  },
};

/** Resets the hub that is linked over Bluetooth, and takes its panel out of the cloud. */
@Component({
  selector: 'app-load-center-enrollment-factory-reset',
  template: `
    @let view = views[mode()];
    <app-wizard-page
      [heading]="view.title | translate"
      [instruction]="view.message | translate"
      [confirmText]="view.button | translate"
      [isConfirmDestructive]="mode() === 'INTRO'"
      [withoutCancel]="mode() === 'SUCCESS'"
      (confirm)="mode() === 'SUCCESS' ? flows.ejectActiveFlow() : performFactoryResetActions()"
      (cancel)="flows.ejectActiveFlowWithConfirmation()"
    >
      @if (mode() === 'ERROR') {
        <p>{{ 'ERROR' | translate }}: {{ processError() | translate }}</p>
      }
      @if (view.picture) {
        <app-illustration size="lg" [name]="view.picture" />
      } @else {
        <app-enrollment-progress-spinner height="25vh" />
      }
    </app-wizard-page>
  `,
  styleUrl: '../../../../enrollment/components/wizard-text.scss',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [EnrollmentProgressSpinnerComponent, IllustrationComponent, TranslatePipe, WizardPageComponent],
})
export class LoadCenterEnrollmentFactoryResetPage {
  private readonly api = inject(LoadCenterCompositeEnrollmentApiService);
  private readonly action = pageAction({ endsWithPage: true });
  protected readonly flows = inject(EnrollmentStartupFlowRouterService);

  protected readonly views = views;
  protected readonly mode = signal<keyof typeof views>('INTRO');
  /**
   * A retry does not clear it. The old text stays unseen, because the template reads it in ERROR
   * only, and each failure writes it anew before that mode is set.
   */
  protected readonly processError = signal('');

  /**
   * Serves both the first run and the retry, since the template calls it in each mode but SUCCESS.
   */
  protected performFactoryResetActions(): Promise<void> {
    this.mode.set('ACTIVE');
    // Leaving ACTIVE is up to these two callbacks: done is the only way to SUCCESS, failed the
    // only way to ERROR.
    return this.action.run(() => this.api.factoryResetPanel(), {
      done: () => this.mode.set('SUCCESS'),
      failed: (error) => {
        // The template sends this through the translate pipe, so the fallback is a translation
        // key. It steps in when the error yields an empty text, which would leave nothing after
        // the colon.
        this.processError.set(errorText(error) || 'UNEXPECTED_ERROR_OCCURRED');
        this.mode.set('ERROR');
      },
    });
  }
}
