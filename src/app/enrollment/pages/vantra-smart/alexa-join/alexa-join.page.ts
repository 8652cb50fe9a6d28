/*
 * Takes the voice dimmer through its Amazon login, starting an attempt whenever the page is
 * entered. Success leads to 'alexa-setup-complete'; failure replaces the spinner with a message,
 * where the person may retry or skip. Signals carry the state from the running attempt to the
 * template, and every attempt clears the failure and the slowness of the one before.
 */
import { ChangeDetectionStrategy, Component, inject, signal } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { untilAborted } from '../../../../core/util/async';
import { WizardPageComponent } from '../../../../ui/components/wizard-page.component';
import { pageAction } from '../../../../ui/pages/page-action';
import { EnrollmentProgressSpinnerComponent } from '../../../components/enrollment-progress-spinner.component';
import { NothingFoundComponent } from '../../../components/nothing-found.component';
import { VantraSmartEnrollmentWizardUtilityService } from '../../../services/enrollment-wizard-utility.service';
import { VoiceDimmerAmazonLoginService } from '../../../services/voice-dimmer-amazon-login.service';

const OFFER_SKIP_AFTER_MS = 30_000;

/** Runs the voice dimmer's login at Amazon. */
@Component({
  selector: 'app-vantra-smart-enrollment-alexa-join',
  template: `
    <app-wizard-page
      withoutCancel
      [instruction]="didFail() ? '' : ('VANTRA_VOICE_DISCOVERY_IN_PROGRESS' | translate)"
      [confirmText]="didFail() && canRetry() ? ('RETRY' | translate) : ''"
      [alternativeText]="didFail() || isSlow() ? ('SKIP_FOR_NOW' | translate) : ''"
      (confirm)="performLoginWithAmazonActions()"
      (alternative)="wizard.navigateTo('setup-complete')"
    >
      @if (didFail()) {
        <app-nothing-found
          titleKey=""
          [messageKey]="canRetry() ? 'ALEXA_TOKEN_SET_FAILED' : 'DIMMER_LOST_IN_AMAZON_LOGIN'"
        />
      } @else {
        <app-enrollment-progress-spinner />
      }
    </app-wizard-page>
  `,
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [EnrollmentProgressSpinnerComponent, NothingFoundComponent, TranslatePipe, WizardPageComponent],
})
export class VantraSmartEnrollmentAlexaJoinPage {
  protected readonly wizard = inject(VantraSmartEnrollmentWizardUtilityService);
  private readonly amazon = inject(VoiceDimmerAmazonLoginService);
  private readonly login = pageAction({ endsWithPage: true });

  protected readonly didFail = signal(false);
  /**
   * Read by the template once didFail is set, so its starting value does not show. False leaves
   * skipping as the one way on and changes the message to the one about a lost dimmer.
   */
  protected readonly canRetry = signal(true);
  protected readonly isSlow = signal(false);

  ionViewWillEnter(): Promise<void> {
    return this.performLoginWithAmazonActions();
  }

  protected performLoginWithAmazonActions(): Promise<void> {
    const attempt = (left: AbortSignal) => {
      this.didFail.set(false);
      this.isSlow.set(false);
      // Does not end the attempt: after 30 seconds the skip button appears beside the running
      // spinner, and a login that succeeds later still leads onwards.
      const timer = setTimeout(() => this.isSlow.set(true), OFFER_SKIP_AFTER_MS);
      // Clearing the timer on success, failure and abort alike keeps an old attempt from marking a
      // later one as slow.
      return untilAborted(this.amazon.launchLoginWithAmazonFlow(left), left).finally(() => clearTimeout(timer));
    };
    return this.login.run(attempt, {
      done: () => this.wizard.navigateTo('alexa-setup-complete'),
      failed: () => {
        // Asked after the failure, since the login itself may have cost the link to the dimmer. It
        // is set before didFail so that both take effect together.
        this.canRetry.set(this.amazon.isDimmerLinked);
        this.didFail.set(true);
      },
    });
  }
}
