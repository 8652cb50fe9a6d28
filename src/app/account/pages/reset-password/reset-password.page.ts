/*
 * Sets a new password with the token from the address, or has a mail sent when there is no token.
 * The query parameters feed the token signal, and that signal decides which request submit()
 * makes, whether an address is needed and which texts appear. Both requests share one course: a
 * covered action, then a dialog, and after success the way back to the login. The subscription to
 * the parameters lives only while the page is shown.
 */
import { ChangeDetectionStrategy, Component, computed, inject, signal } from '@angular/core';
import { ActivatedRoute } from '@angular/router';
import { IonContent } from '@ionic/angular/ion-content';
import { NavController } from '@ionic/angular/nav-controller';
import { TranslatePipe } from '@ngx-translate/core';
import { buildEnvironment } from '../../../../environments/build';
import { cloudCall } from '../../../cloud/cloud-call';
import { PersonApi } from '../../../cloud/services';
import { cancelButton, confirmButton, DialogService } from '../../../core/overlays/dialog.service';
import { statusOf } from '../../../core/util/errors';
import { getLoggerForName } from '../../../core/util/logging';
import { RxSubscriptionContext } from '../../../core/util/subscriptions';
import { emailPattern } from '../../../core/util/text';
import { HarlundLogoComponent } from '../../../ui/brand/harlund-logo.component';
import { CommonSquareButtonComponent } from '../../../ui/components/common-square-button.component';
import { InputStackedLabelComponent } from '../../../ui/components/input-stacked-label.component';
import { PageHeaderComponent } from '../../../ui/components/page-header.component';
import { AppDeeplinksManagerService } from '../../../ui/deep-links/app-deeplinks-manager.service';
import { errorMessage } from '../../../ui/dialogs/error-text';
import { pageAction } from '../../../ui/pages/page-action';
import { PasswordFieldComponent } from '../../components/password-field.component';
import { PasswordRulesComponent } from '../../components/password-rules.component';
import { RequirementGateValidator as Rules, resetRules } from '../../models/password-rules';

const logger = getLoggerForName('ResetPasswordPage');

/** Opened by the link of the mail, whose token allows one new password. Without a token it has such a mail sent. */
@Component({
  selector: 'app-reset-password',
  templateUrl: './reset-password.page.html',
  styleUrl: '../../account-form.scss',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [
    CommonSquareButtonComponent,
    HarlundLogoComponent,
    InputStackedLabelComponent,
    IonContent,
    PageHeaderComponent,
    PasswordFieldComponent,
    PasswordRulesComponent,
    TranslatePipe,
  ],
})
export class ResetPasswordPage {
  private readonly personApi = inject(PersonApi);
  private readonly route = inject(ActivatedRoute);
  private readonly navigation = inject(NavController);
  private readonly dialogs = inject(DialogService);
  private readonly links = inject(AppDeeplinksManagerService);
  private readonly action = pageAction();
  private readonly subscriptions = new RxSubscriptionContext();

  /**
   * The snapshot supplies the token for the first rendering, before ionViewWillEnter() subscribes.
   */
  protected readonly token = signal<string | null>(this.route.snapshot.queryParamMap.get('access_token'));
  protected readonly email = signal('');
  protected readonly password = signal<string | undefined>('');
  protected readonly confirmation = signal<string | undefined>('');
  /**
   * Gets a function instead of the value, so the rules are tested against the current password and
   * not against the empty one of the start.
   */
  protected readonly rules = new Rules(() => this.password(), resetRules);

  protected readonly doPasswordsMatch = computed(() => this.password() === this.confirmation());
  /**
   * The address counts only without a token, since the token already stands for the person.
   * submit() doesn't repeat this test, so its caller has to respect it.
   */
  protected readonly canSubmit = computed(
    () =>
      this.rules.meetsAllRequirements() &&
      this.doPasswordsMatch() &&
      (!!this.token() || emailPattern().test(this.email())),
  );

  /**
   * Another link can open the page while it already exists, and then only the parameters change.
   * The subscription delivers the current ones at once and sets the token back to null if they
   * have none.
   */
  ionViewWillEnter(): void {
    this.subscriptions.set(
      this.route.queryParamMap.subscribe((parameters) => this.token.set(parameters.get('access_token'))),
    );
  }

  ionViewWillLeave(): void {
    this.subscriptions.clear();
  }

  protected submit(): Promise<void> {
    // Read once, so that the request and the dialog after it speak of the same case even if the
    // parameters change meanwhile.
    const token = this.token();
    const send = () => (token ? this.applyPassword(token) : this.requestMail());
    return this.action.runCovered(send, {
      done: async () => {
        await this.dialogs.tell({
          header: 'PASSWORD_RESET_DONE',
          message: token ? 'PASSWORD_HAS_BEEN_RESET' : 'RESET_PASSWORD_CHECK_EMAIL',
          buttons: [confirmButton('OK')],
        });
        // Runs once the dialog is open, without waiting for it to be closed.
        await this.navigation.navigateBack('/login');
      },
      // With a token, a failure without a status leaves open whether the password was set, and the
      // text says so. A failure with a status, such as 400, or one without a token gets its own
      // message.
      failed: (error) => {
        logger.error('resetPasswordSubmission', error);
        return this.dialogs.tell({
          header: 'FAILED_TO_RESET_PASSWORD',
          // The link sets one password only, so another try would be refused.
          message: token && !statusOf(error) ? 'PASSWORD_RESET_UNCONFIRMED' : errorMessage(error),
          buttons: [cancelButton('OK')],
        });
      },
    });
  }

  private applyPassword(token: string): Promise<unknown> {
    logger.info('ResetPage - applying password');
    // The link service supplies the hook, which is passed on unchanged so that the request goes to
    // the cloud the link belongs to.
    const request = this.links.requestOfLinkedCloud((hook) =>
      this.personApi.applyPassword(this.password()!, this.confirmation()!, token, hook),
    );
    return cloudCall(request, 30000);
  }

  private requestMail(): Promise<unknown> {
    logger.info('ResetPage - resetting password');
    const viaApp = buildEnvironment.password_reset_client_id;
    // The typed password isn't sent here; only the mail is requested.
    return cloudCall(this.personApi.resetPassword({ email: this.email(), viaApp }), 30000);
  }
}
