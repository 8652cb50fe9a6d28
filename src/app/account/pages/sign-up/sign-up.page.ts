/*
 * Collects the names, address and password of a new person, creates the account and signs in with
 * it. The credentials are the same object the login page uses, so what is typed on one page
 * appears on the other. createAccount() separates two outcomes that are no errors to the person:
 * signed in, which leads on to the verification or the invitation, and made but not signed in,
 * which leads to the login page. Real failures end in one dialog. Query parameters from an
 * invitation can fill in the address.
 */
import { ChangeDetectionStrategy, Component, computed, inject, signal } from '@angular/core';
import { ActivatedRoute, Params, RouterLink } from '@angular/router';
import { IonButton } from '@ionic/angular/ion-button';
import { IonButtons } from '@ionic/angular/ion-buttons';
import { IonCheckbox } from '@ionic/angular/ion-checkbox';
import { IonContent } from '@ionic/angular/ion-content';
import { IonHeader } from '@ionic/angular/ion-header';
import { IonTitle } from '@ionic/angular/ion-title';
import { IonToolbar } from '@ionic/angular/ion-toolbar';
import { NavController } from '@ionic/angular/nav-controller';
import { TranslatePipe } from '@ngx-translate/core';
import { confirmButton, DialogService } from '../../../core/overlays/dialog.service';
import { errorText, isRefusal, statusOf } from '../../../core/util/errors';
import { liveRecord } from '../../../core/util/live-record';
import { getLoggerForName } from '../../../core/util/logging';
import { RxSubscriptionContext } from '../../../core/util/subscriptions';
import { emailPattern } from '../../../core/util/text';
import { HomeKitFlowService } from '../../../homekit/services/homekit-flow.service';
import { ProService } from '../../../pro/services/pro.service';
import { AccountManagerService } from '../../../session/account/account-manager.service';
import { AppSessionService } from '../../../session/app-session.service';
import { ProjectManagerService } from '../../../session/project-manager.service';
import { CustomBackButtonComponent } from '../../../ui/back/custom-back-button.component';
import { HarlundLogoComponent } from '../../../ui/brand/harlund-logo.component';
import { CommonSquareButtonComponent } from '../../../ui/components/common-square-button.component';
import { InputStackedLabelComponent } from '../../../ui/components/input-stacked-label.component';
import { OrBreakComponent } from '../../../ui/components/or-break.component';
import { AlertDialogManagerService } from '../../../ui/dialogs/alert-dialog-manager.service';
import { errorMessage } from '../../../ui/dialogs/error-text';
import { injectTranslate } from '../../../ui/language/inject-translate';
import { pageAction } from '../../../ui/pages/page-action';
import { WebappViewStateService } from '../../../ui/web-view/webapp-view-state.service';
import { PasswordFieldComponent } from '../../components/password-field.component';
import { PasswordRulesComponent } from '../../components/password-rules.component';
import { RequirementGateValidator as Rules, signUpRules } from '../../models/password-rules';
import { neverReuseRoutesInTestBuilds } from '../../services/fresh-pages';

const logger = getLoggerForName('SignUpPage');

const withoutSpaces = (text: string) => text.replaceAll(' ', '');

/** Creates an account and signs the new person in. */
@Component({
  selector: 'app-sign-up',
  templateUrl: './sign-up.page.html',
  styleUrls: ['../../account-form.scss', './sign-up.page.scss'],
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [
    CommonSquareButtonComponent,
    CustomBackButtonComponent,
    HarlundLogoComponent,
    InputStackedLabelComponent,
    IonButton,
    IonCheckbox,
    IonButtons,
    IonContent,
    IonHeader,
    IonTitle,
    IonToolbar,
    OrBreakComponent,
    PasswordFieldComponent,
    PasswordRulesComponent,
    RouterLink,
    TranslatePipe,
  ],
})
export class SignUpPage {
  private readonly account = inject(AccountManagerService);
  protected readonly viewState = inject(WebappViewStateService);
  private readonly session = inject(AppSessionService);
  private readonly projects = inject(ProjectManagerService);
  private readonly homekitFlow = inject(HomeKitFlowService);
  private readonly route = inject(ActivatedRoute);
  private readonly navigation = inject(NavController);
  private readonly translate = injectTranslate();
  private readonly dialogs = inject(DialogService);
  private readonly alerts = inject(AlertDialogManagerService);
  private readonly action = pageAction();
  private readonly subscriptions = new RxSubscriptionContext();
  /**
   * The query last applied, as JSON. It is undefined at first, so the first delivery is applied
   * even when it has no parameters.
   */
  private appliedQuery?: string;

  protected readonly pro = inject(ProService);
  /**
   * A shared reference, not a copy: setEmail() writes straight into the account service, where
   * createPerson() and login() need the values.
   */
  protected readonly credentials = this.account.loginCredentials;
  protected readonly names = liveRecord({ firstName: '', lastName: '' });
  /**
   * Kept on the page alone, since it serves only the comparison and is not part of the
   * credentials.
   */
  protected readonly repeatedPassword = signal<string | undefined>('');
  protected readonly showPasswords = signal(false);
  protected readonly areTermsAccepted = signal(false);
  protected readonly rules = new Rules(() => this.credentials.password, signUpRules);

  protected readonly doPasswordsMatch = computed(() => this.repeatedPassword() === this.credentials.password);
  /**
   * Tests the trimmed address because createAccount() trims it before sending. The names need only
   * be non-empty, so a single space would pass.
   */
  protected readonly canSignUp = computed(
    () =>
      this.rules.meetsAllRequirements() &&
      this.doPasswordsMatch() &&
      this.areTermsAccepted() &&
      emailPattern().test(this.credentials.email.trim()) &&
      !!this.names.firstName &&
      !!this.names.lastName,
  );

  constructor() {
    neverReuseRoutesInTestBuilds();
  }

  /**
   * Route parameters are delivered on subscribing and at each later change, so a new invitation
   * link also reaches a page that is already open.
   */
  ionViewWillEnter(): void {
    logger.info('initialize()');
    this.subscriptions.set(this.route.queryParams.subscribe((params) => this.applyParams(params)));
  }

  ionViewWillLeave(): void {
    this.subscriptions.clear();
  }

  protected setEmail(text: string): void {
    this.credentials.email = withoutSpaces(text);
  }

  protected signUp(): Promise<void> {
    logger.info('signUp() with appId:', this.projects.currentAppId);
    // The result of createAccount() chooses the way on; only a thrown error reaches the failure
    // dialog.
    return this.action.runCovered(() => this.createAccount(), {
      done: (isSignedIn) => (isSignedIn ? this.goOn() : this.leaveLoginToPerson()),
      failed: (error) => this.handleSignUpError(error),
    });
  }

  protected backToLogin(): Promise<boolean> {
    return this.navigation.navigateBack('/login');
  }

  /** Coming back to the page delivers the same parameters again; what was typed since then stays. */
  private applyParams(params: Params): void {
    const query = JSON.stringify(params);
    if (query === this.appliedQuery) return;
    this.appliedQuery = query;
    const { email, invitationId, invitationType } = params;
    // The first visit without an address empties the field, and with it the address from the login
    // page, because both share the credentials.
    this.setEmail(email ?? '');
    const appId = this.projects.currentAppId;
    logger.info('Registration Url Params: ', { appId, email, invitationId, invitationType });
  }

  /** Whether the new person is signed in as well. */
  private async createAccount(): Promise<boolean> {
    this.account.trimEmail();
    // Kept so that a failed attempt doesn't leave the account service with a person who isn't
    // signed in.
    const formerPerson = this.account.person;
    // Has to be set before createPerson(), which is given nothing but the app id. The spread makes
    // a plain copy, so later typing doesn't change the person.
    this.account.person = { ...this.names };
    try {
      await this.account.createPerson(this.projects.currentAppId);
    } catch (error) {
      this.account.person = formerPerson;
      // A refusal is a clear answer that no account was made, so a login would be pointless.
      if (isRefusal(error)) throw error;
      // The account may have been made all the same. Then its owner can sign in.
      await this.account.login().catch(() => {
        // Throws the error of the creation and not that of the login: the person asked for an
        // account, and a failed login only shows that there is none to use.
        throw error;
      });
      return true;
    }
    // From here on the account exists. A failure must not reach the error dialog, which would
    // invite a second attempt that ends with an account already taken.
    try {
      await this.account.login();
      return true;
    } catch (error) {
      logger.error('the account was made, but the login failed: ', error);
      this.account.person = formerPerson;
      // False sends signUp() to leaveLoginToPerson() instead of goOn().
      return false;
    }
  }

  /** The login page has what was typed here. */
  private async leaveLoginToPerson(): Promise<void> {
    // The navigation comes first, so that the alert opens over the login page, where the person
    // can try again.
    await this.backToLogin();
    await this.alerts.showHcsDisconnectedAlert();
  }

  /**
   * The order matters: the next page is opened first, the passwords are emptied after that, and
   * the session is loaded last, so that slow loading doesn't hold the person here.
   */
  private async goOn(): Promise<void> {
    await this.homekitFlow.disableHomeKitFlow();
    // The search part is read before the navigation begins, so it is still that of this page:
    // '?invitationId=7' leads to 'accept-invitation?invitationId=7'.
    await this.navigation.navigateForward(
      // The invitation page reads the same parameters.
      this.projects.isMyHarlund ? 'registration/verify-email' : `accept-invitation${window.location.search}`,
    );
    // The browser's back button leads here again, and to the login, while the person is signed in.
    this.credentials.password = '';
    // The repetition is a second copy of the password and has to go along with the first.
    this.repeatedPassword.set('');
    // The account exists and its owner is on the next page, which loads what it needs.
    await this.session.initialize().catch((error) => logger.error('could not load the new account: ', error));
  }

  private async handleSignUpError(error: unknown): Promise<void> {
    logger.error('handleSignUpError() with error: ', error);
    const status = statusOf(error);
    // An error with a status is described with its number and the cloud's words, as a literal
    // text. One without a status gets the general message for its kind.
    const message = status ? { literal: this.describe(error, status) } : errorMessage(error);
    // The status 422 is taken to mean that the address already has an account, and the message
    // built above is then dropped.
    const texts =
      status === 422
        ? { header: 'USER_ALREADY_EXISTS_HEADER', message: 'USER_ALREADY_EXISTS_MESSAGE' }
        : { header: 'FAILED_TO_CREATE_USER', message };
    await this.dialogs.ask({ ...texts, buttons: [confirmButton('DIALOGS_OK')] });
  }

  /**
   * With the status 500, the name 'Oops' and the message 'no disk', the text after the translated
   * word is '500: Oops:no disk'. Without a name, errorText() supplies the part after the colon.
   */
  private describe(error: unknown, status: number): string {
    const { name, message } = error as { name?: string; message?: string };
    return `${this.translate('STATUS')} ${status}: ${name ? `${name}:${message}` : errorText(error)}`;
  }
}
