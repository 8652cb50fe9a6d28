/*
 * Lets a person pick a kind of feedback, write a message and send both through SupportService. Two
 * signals hold the input, and whether it can be sent is derived from them. Sending ends in one of
 * two ways: a dialog of thanks followed by the return to the dashboard, or an error dialog, after
 * which the page stays open with the message still in place.
 */
import { ChangeDetectionStrategy, Component, computed, inject, signal } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { IonCheckbox } from '@ionic/angular/ion-checkbox';
import { IonContent } from '@ionic/angular/ion-content';
import { IonRadio } from '@ionic/angular/ion-radio';
import { IonRadioGroup } from '@ionic/angular/ion-radio-group';
import { IonTextarea } from '@ionic/angular/ion-textarea';
import { NavController } from '@ionic/angular/nav-controller';
import { TranslatePipe } from '@ngx-translate/core';
import { getLoggerForName } from '../../../core/util/logging';
import { CustomBackTriggerDirective } from '../../../ui/back/custom-back-trigger.directive';
import { PageHeaderComponent } from '../../../ui/components/page-header.component';
import { pageAction } from '../../../ui/pages/page-action';
import { FeedbackCategory, SupportService } from '../../services/support.service';

const logger = getLoggerForName('SupportSubmitFeedbackPage');

type FeedbackSubmissionType = 'device' | 'idea' | 'other';

@Component({
  selector: 'app-support-submit-feedback',
  templateUrl: './support-submit-feedback.page.html',
  styleUrls: ['../../support-form.scss', './support-submit-feedback.page.scss'],
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [
    CustomBackTriggerDirective,
    IonButton,
    IonCheckbox,
    IonContent,
    IonRadio,
    IonRadioGroup,
    IonTextarea,
    PageHeaderComponent,
    TranslatePipe,
  ],
})
export class SupportSubmitFeedbackPage {
  private readonly navigation = inject(NavController);
  private readonly action = pageAction();

  protected readonly support = inject(SupportService);
  protected readonly submissionTypes: { type: FeedbackSubmissionType; text: string }[] = [
    { type: 'device', text: 'A_PROBLEM_WITH_A_DEVICE' },
    { type: 'idea', text: 'AN_IDEA_FOR_THE_APP' },
    { type: 'other', text: 'OTHER' },
  ];
  /**
   * Undefined until a kind is picked, which keeps canSubmitFeedback false.
   */
  protected readonly submissionType = signal<FeedbackSubmissionType | undefined>(undefined);
  protected readonly feedbackMessage = signal('');
  /**
   * Both parts are needed: "idea" with an empty message gives false.
   */
  protected readonly canSubmitFeedback = computed(() => !!this.submissionType() && !!this.feedbackMessage());

  /**
   * Ionic can keep a page alive between visits, so the constructor does not run each time. This
   * hook does, and clears the message of the visit before.
   */
  ionViewWillEnter(): void {
    this.feedbackMessage.set('');
    this.support.reset();
  }

  protected reportFeedback(): Promise<void> {
    const { ProblemReport, FeedbackReport } = FeedbackCategory;
    // Three kinds are offered but two categories are sent: "idea" and "other" both become a
    // FeedbackReport.
    const category = this.submissionType() === 'device' ? ProblemReport : FeedbackReport;
    const send = () => this.support.sendUserFeedback(this.feedbackMessage(), category);
    // Takes both sorts of failure: a rejected call with its error, and a call that went through
    // but was answered with no, for which done passes a text.
    const failed = (error?: unknown) => {
      logger.error('failed to send user feedback: ', error);
      return this.support.showSubmissionErrorDialog();
    };
    // Waits for the dialog call before it leaves, so the navigation does not start while that call
    // is still pending.
    const thank = async () => {
      await this.support.showFeedbackSuccessDialog();
      await this.leave();
    };
    return this.action.runCovered(send, {
      // A resolved call is not yet a success: a false result goes to failed() as well. The catch
      // covers the dialog of thanks and the navigation after it.
      done: (isSent) => (isSent ? thank().catch(failed) : failed('the cloud did not take it')),
      failed,
    });
  }

  protected leave(): Promise<boolean> {
    return this.navigation.navigateBack('/support/dashboard');
  }
}
