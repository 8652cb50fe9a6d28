/*
 * Signs a person in by password, fingerprint or face. Entering the page starts a preparation that
 * checks the connection, waits for the session and loads the biometric state; it may then start a
 * biometric login by itself. All logins go through onLogin(), which may first ask about
 * biometrics, then signs in under a loading overlay and leads either into the app or back to where
 * the login was requested. Failures are sorted into dialogs. The biometric service and the shared
 * login credentials carry the state between these steps.
 */
import { ChangeDetectionStrategy, Component, inject, signal } from '@angular/core';
import { Capacitor } from '@capacitor/core';
import { IonButton } from '@ionic/angular/ion-button';
import { IonCheckbox } from '@ionic/angular/ion-checkbox';
import { IonContent } from '@ionic/angular/ion-content';
import { IonIcon } from '@ionic/angular/ion-icon';
import { LoadingController } from '@ionic/angular/loading-controller';
import { NavController } from '@ionic/angular/nav-controller';
import { TranslatePipe } from '@ngx-translate/core';
import { buildEnvironment } from '../../../../environments/build';
import { injectLater } from '../../../core/inject-later';
import { runWithLoadingOverlay } from '../../../core/overlays/loading-overlay';
import { AppPlatform } from '../../../core/platform/app-platform';
import { regardless, sleep } from '../../../core/util/async';
import { getErrorCode, isRefusal, rejectWith, statusOf } from '../../../core/util/errors';
import { getLoggerForName } from '../../../core/util/logging';
import { HomeKitFlowService } from '../../../homekit/services/homekit-flow.service';
import { ProService } from '../../../pro/services/pro.service';
import { AccountManagerService } from '../../../session/account/account-manager.service';
import { AppSessionService } from '../../../session/app-session.service';
import { BaseUrlManagerService } from '../../../session/connection/base-url-manager.service';
import { ConnectionManagerService } from '../../../session/connection/connection-manager.service';
import { LogManagerService } from '../../../support/services/log-manager.service';
import { CustomBackActionService } from '../../../ui/back/custom-back-action.service';
import { HarlundLogoComponent } from '../../../ui/brand/harlund-logo.component';
import { CommonSquareButtonComponent } from '../../../ui/components/common-square-button.component';
import { InputStackedLabelComponent } from '../../../ui/components/input-stacked-label.component';
import { OrBreakComponent } from '../../../ui/components/or-break.component';
import { StartDialogsService } from '../../../ui/dialogs/start-dialogs.service';
import { SecretButtonDirective } from '../../../ui/directives/secret-button.directive';
import { ModalManagerService } from '../../../ui/modals/modal-manager.service';
import { pageAction } from '../../../ui/pages/page-action';
import { WebappViewStateService } from '../../../ui/web-view/webapp-view-state.service';
import { PasswordFieldComponent } from '../../components/password-field.component';
import { BiometricErrorCode } from '../../models/biometrics';
import { BiometricDisplayNamePipe } from '../../pipes/biometric-display-name.pipe';
import { AfterSignInService } from '../../services/after-sign-in.service';
import { BiometricLoginError, BiometricLoginService } from '../../services/biometric-login.service';
import { LoginRoutingService, LoginSourceContext } from '../../services/login-routing.service';

const logger = getLoggerForName('LoginPage');

/** HTTP statuses of a refused login. */
enum LoginErrorStatus {
  /**
   * Also compared with failures of the biometric login, in handleBiometricsError().
   */
  LOGIN_FAILED = 401,
  ACCOUNT_LOCKED = 403,
}

/** Marks every failure of a login by fingerprint or face; the failure itself is the inner `error`. */
const BIOMETRICS_LOGIN_FAILURE = 'BIOMETRICS_LOGIN_FAILURE';

/** ms */
const LONGEST_PREPARATION = 5000;

@Component({
  selector: 'app-login',
  templateUrl: './login.page.html',
  styleUrls: ['../../account-form.scss', './login.page.scss'],
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [
    BiometricDisplayNamePipe,
    CommonSquareButtonComponent,
    HarlundLogoComponent,
    InputStackedLabelComponent,
    IonButton,
    IonCheckbox,
    IonContent,
    IonIcon,
    OrBreakComponent,
    PasswordFieldComponent,
    SecretButtonDirective,
    TranslatePipe,
  ],
})
export class LoginPage {
  /**
   * Set to false, it hides the HomeKit entry on all platforms.
   */
  static readonly allowHomekitFlowAccess: boolean = true;

  private readonly session = inject(AppSessionService);
  protected readonly viewState = inject(WebappViewStateService);
  private readonly connection = inject(ConnectionManagerService);
  private readonly homekitFlow = inject(HomeKitFlowService);
  private readonly startDialogs = inject(StartDialogsService);
  /**
   * The import stands inside a function, so the HomeKit code isn't loaded together with this page
   * but when injectLater() calls for it.
   */
  private readonly homeKitRouter = injectLater(() =>
    import('../../../homekit/services/homekit-experience-startup-router.service').then(
      (m) => m.HomekitExperienceStartupRouterService,
    ),
  );
  private readonly afterSignIn = inject(AfterSignInService);
  private readonly loginRouting = inject(LoginRoutingService);
  private readonly backAction = inject(CustomBackActionService);
  private readonly modals = inject(ModalManagerService);
  private readonly loadings = inject(LoadingController);
  private readonly navigation = inject(NavController);
  /**
   * Set from the moment the modal is requested until it begins to close, so that a second call
   * joins the first instead of stacking another modal.
   */
  private connectionDownModal?: Promise<HTMLIonModalElement>;
  /**
   * The alert last shown for a lost connection, kept so that leaving the page can close it.
   */
  private connectionAlert?: HTMLIonAlertElement;
  /**
   * Shared by the button and the automatic prompt. initialize() asks it whether a login is already
   * running before it starts one.
   */
  private readonly loggingIn = pageAction({ endsWithPage: true });
  /**
   * The latest run of initialize(). It never rejects, because ionViewWillEnter() catches first, so
   * waiting for it can't make a login fail.
   */
  private preparation?: Promise<void>;

  protected readonly account = inject(AccountManagerService);
  protected readonly biometrics = inject(BiometricLoginService);
  protected readonly baseUrl = inject(BaseUrlManagerService);
  protected readonly pro = inject(ProService);
  protected readonly logs = inject(LogManagerService);
  protected readonly showPassword = signal(false);
  protected readonly appVersion = buildEnvironment.version;

  get isOauth(): boolean {
    return this.loginRouting.sourceContext === LoginSourceContext.OAUTH;
  }

  /**
   * Once biometrics are registered, or on a device without them, there is nothing to choose.
   */
  get shouldShowBiometricsCheckbox(): boolean {
    return this.biometrics.deviceCanDoBiometrics && !this.biometrics.userHasRegisteredBiometrics;
  }

  /**
   * In production this is true only in the iOS shell with the plugin present. In a development
   * build it is true in the iOS shell and in a browser, but not in another native shell.
   */
  get shouldShowHomeKit(): boolean {
    const { isNativeShell, isIOS } = AppPlatform;
    // Developers' builds have a pretend HomeKit. The others need the maker's plugin.
    const hasHomeKit = !buildEnvironment.production || Capacitor.isPluginAvailable('HarlundHomeKit');
    return LoginPage.allowHomekitFlowAccess && hasHomeKit && (isNativeShell ? isIOS : !buildEnvironment.production);
  }

  get showDevelopmentNavButton(): boolean {
    return !this.baseUrl.hasProdSelected && !buildEnvironment.production;
  }

  ionViewWillEnter(): void {
    this.preparation = this.initialize().catch((error) => logger.fatal('initialize() FATAL: ', error));
  }

  ionViewWillLeave(): void {
    // Undoes enableRootBack() from initialize(), so that the login's back behaviour doesn't reach
    // the next page.
    this.backAction.disableRootBack();
    // It lies under the modal, which can lead to another page.
    void this.connectionAlert?.dismiss();
  }

  /**
   * Failures of the question, the sign-in and the navigation all arrive in the one catch. The
   * password is emptied only after success, so that after a failed attempt it is still there to be
   * corrected.
   */
  protected onLogin(): Promise<void> {
    return this.loggingIn.run(async () => {
      try {
        // Comes before the overlay, which would otherwise cover the question.
        await this.showBiometricsModalIfNecessary();
        await runWithLoadingOverlay(this.loadings, () => this.afterSignIn.signIn(() => this.performLoginActions()));
        // A link can lead here again while the person is signed in.
        this.account.loginCredentials.password = '';
      } catch (error) {
        logger.error('onLogin() error -> ', error);
        await this.handleLoginError(error);
      }
    });
  }

  protected async loginWithBiometrics(): Promise<void> {
    // performLoginActions() reads this flag to choose the way of signing in, so it must be set
    // before onLogin() starts.
    this.biometrics.isBiometricsActive = true;
    await this.onLogin();
  }

  /**
   * The modal is returned as soon as it is open. Whoever needs the answer has to wait for its
   * dismissal too.
   */
  protected viewInfoNote(isConfirmation = false): Promise<HTMLIonModalElement> {
    return this.modals.openBiometricsInfoModal(isConfirmation, this.biometrics.biometricType);
  }

  protected async onUseHomeKitExperience(): Promise<void> {
    await (await this.homeKitRouter()).openHomekitExperienceFlow();
  }

  protected open(route: string): Promise<boolean> {
    return this.navigation.navigateForward(route);
  }

  private async initialize(): Promise<void> {
    // The page may be the same instance as before, so a password made visible earlier is hidden
    // again.
    this.showPassword.set(false);
    this.backAction.enableRootBack();
    // Only waits until the modal is there, not until it is closed, so the rest of the preparation
    // goes on beneath it.
    if (!this.connection.isConnectedRaw) await this.showConnectionDownModal();
    await this.session.waitForBootstrap();
    await this.homekitFlow.disableHomeKitFlow();
    await this.biometrics.load();
    // The biometric state is valid only after load(). The busy check covers a person who pressed
    // the login button during the waits above.
    if (!this.biometrics.shouldInitializeWithBiometrics || this.loggingIn.isBusy()) return;
    // Set before the prompt opens, so the attempt counts even if it is cancelled or fails.
    this.biometrics.userHasAlreadyBeenAutoPrompted = true;
    // Must not be awaited: in the native shell the login itself waits for this.preparation, which
    // is this very run. The two would hold each other up until the limit of 5000 ms had passed.
    this.loginWithBiometrics().catch((error) => logger.fatal('loginWithBiometrics() FATAL: ', error));
  }

  private async showConnectionDownModal(): Promise<void> {
    if (this.connectionDownModal) {
      logger.warn('disconnected modal already showing, skipping overlapped call');
      await regardless(this.connectionDownModal);
      return;
    }
    // Runs on dismissal as well as on a failed opening. Without the second case a failed modal
    // would block all later ones.
    const forget = () => (this.connectionDownModal = undefined);
    this.connectionDownModal = this.modals.openInternetConnectionDownModal();
    this.connectionDownModal.then((modal) => modal.onWillDismiss()).then(forget, forget);
    // The page goes on without a modal that can't be fetched any more.
    await regardless(this.connectionDownModal);
  }

  /** Offers the login by fingerprint or face once, before the first login. The modal leaves the answer in the service. */
  private async showBiometricsModalIfNecessary(): Promise<void> {
    // Only then is it known whether the phone has a sensor. One that never answers must not keep anybody out.
    if (AppPlatform.isNativeShell) await Promise.race([this.preparation, sleep(LONGEST_PREPARATION)]);
    // With a sensor that never answers, this is read after 5 seconds with whatever the service
    // knows by then. In a browser it is read at once.
    if (!this.biometrics.shouldShowFirstTimeSetupModal) return;
    const modal = await this.viewInfoNote(true);
    // Stored while the question is still open, so it counts as seen even if the app is closed
    // before an answer.
    await this.biometrics.setUserHasSeenInfoModal(true);
    // The login must not go on earlier, because the answer is written just before the modal
    // closes.
    await modal.onDidDismiss();
  }

  private async performLoginActions(): Promise<void> {
    if (this.biometrics.isBiometricsActive) {
      // The wrapper lets handleLoginError() tell this failure from one of the password login, even
      // when both have the status 401.
      await rejectWith(this.biometrics.attemptLoginWithBiometrics(), BIOMETRICS_LOGIN_FAILURE);
    } else {
      // Read before login(), so that renewPassword() gets the very password this login started
      // with, whatever happens to the credentials meanwhile.
      const { password } = this.account.loginCredentials;
      await this.account.login();
      // The person is signed in by now, so a failure to renew the stored password must not turn
      // the login into a failed one.
      await regardless(this.biometrics.renewPassword(password));
    }
    if (this.loginRouting.hasRoute) {
      await this.loginRouting.navigateBackToSourceContext();
      // The next login is an ordinary one again.
      await this.loginRouting.setLoginRoute(LoginSourceContext.STANDARD, false);
      // Someone sent here from elsewhere goes back there and must not be led into the app as well.
      return;
    }
    await this.afterSignIn.enterApp('Forward');
  }

  /**
   * The order decides what is blamed. The biometric failure comes first, then the missing
   * internet, then the HCS connection, and only a refusal by a reachable cloud speaks about the
   * password. With both connections up, a refusal with 401 shows the failed login, and one with
   * 403 offers the way to a new password.
   */
  private async handleLoginError(error: unknown): Promise<void> {
    this.biometrics.resetSetupState();
    if (getErrorCode(error) === BIOMETRICS_LOGIN_FAILURE) {
      // Unpacks what rejectWith() had wrapped, so the next method sees the original failure.
      await this.handleBiometricsError((error as { error: unknown }).error);
    } else if (!this.connection.isInternetConnectedRaw) {
      this.connectionAlert = await this.startDialogs.showInternetDisconnectedAlert();
      await this.showConnectionDownModal();
    } else if (!this.connection.isHcsConnectedRaw) {
      this.connectionAlert = await this.startDialogs.showHcsDisconnectedAlert();
      await this.showConnectionDownModal();
    } else if (!isRefusal(error)) {
      // The password may well be right.
      await this.startDialogs.showHcsDisconnectedAlert();
    } else if (statusOf(error) !== LoginErrorStatus.ACCOUNT_LOCKED) {
      await this.startDialogs.showLoginFailedAlert();
    } else if (await this.startDialogs.showAccountLockedConfirmationDialog()) {
      await this.navigation.navigateForward('/forgot-password');
    }
  }

  private async handleBiometricsError(error: unknown): Promise<void> {
    // An error code wins over a status. A failure with no code and the status 403 therefore ends
    // at ACCOUNT_LOCKED.
    switch (getErrorCode(error) ?? statusOf(error)) {
      case BiometricLoginError.CREDENTIALS_ERROR:
        await this.startDialogs.showNeedCredentialsForFirstTimeBiometricsRegistrationAlert();
        return;
      case LoginErrorStatus.LOGIN_FAILED:
        await this.startDialogs.showCredentialsInvalidForFirstTimeBiometricsRegistrationAlert();
        return;
      case LoginErrorStatus.ACCOUNT_LOCKED:
        await this.startDialogs.showAccountLockedForFirstTimeBiometricsRegistrationAlert();
        return;
    }
    // What is left carries its code one level deeper, in its own error property. Without one the
    // code is undefined, which doesn't count as cancelled and so brings up the general alert.
    const code = (error as { error?: { code?: number } } | undefined)?.error?.code;
    logger.info('diagnosing biometrics verification error: ', code);
    const isCancelled =
      code === BiometricErrorCode.BIOMETRIC_DISMISSED || code === BiometricErrorCode.BIOMETRIC_PIN_OR_PATTERN_DISMISSED;
    if (isCancelled) logger.info('the person cancelled the prompt, no dialog');
    else await this.startDialogs.showBiometricsErrorAlert(code);
  }
}
