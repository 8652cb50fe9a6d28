/*
 * Runs the start of the app: it readies platform, storage and connection, tries to load the
 * signed-in user, and then opens an entry page, by separate ways for the web app and the phone
 * app. A first navigation begins early, while stored values are still being read, and is kept as a
 * promise that the later entry waits for. It also notes whether the app was opened at its default
 * address, which decides on the loading overlay and the web entry page. Listeners registered on
 * the way outlast the start and hand a resume or a regained connection to the session recovery.
 */
import { Location } from '@angular/common';
import { DOCUMENT, inject, Injectable } from '@angular/core';
import { Router } from '@angular/router';
import { App } from '@capacitor/app';
import { ScreenOrientation } from '@capacitor/screen-orientation';
import { SplashScreen } from '@capacitor/splash-screen';
import { LoadingController } from '@ionic/angular/loading-controller';
import { NavController } from '@ionic/angular/nav-controller';
import { Platform } from '@ionic/angular/platform';
import { filter, fromEvent, take } from 'rxjs';
import { FirstCalls } from '../../cloud/first-calls';
import { injectLater } from '../../core/inject-later';
import { alertDismissedWithConfirm } from '../../core/overlays/alerts';
import { runWithLateLoadingOverlay } from '../../core/overlays/loading-overlay';
import { AppPlatform } from '../../core/platform/app-platform';
import { NativeHttpClient } from '../../core/platform/plugins/native-http-client';
import { AppFingerprintService } from '../../core/storage/app-fingerprint.service';
import { NativeStorageService } from '../../core/storage/native-storage.service';
import { AlertButtonRole } from '../../core/util/alert-button-role';
import { regardless } from '../../core/util/async';
import { profileAsyncAction } from '../../core/util/async-action-profiler';
import { getLoggerForName } from '../../core/util/logging';
import { RxSubscriptionContext } from '../../core/util/subscriptions';
import { AccountManagerService } from '../../session/account/account-manager.service';
import { AppSessionService } from '../../session/app-session.service';
import { BaseUrlManagerService } from '../../session/connection/base-url-manager.service';
import { ConnectionManagerService } from '../../session/connection/connection-manager.service';
import { HttpClientMaskService } from '../../session/connection/http-client-mask.service';
import { NgHardbRealTime } from '../../session/real-time/hardb-real-time';
import { LogManagerService } from '../../support/services/log-manager.service';
import { CustomBackActionService } from '../../ui/back/custom-back-action.service';
import { AppDeeplinksManagerService } from '../../ui/deep-links/app-deeplinks-manager.service';
import { AppIntentManagerService } from '../../ui/deep-links/app-intent-manager.service';
import { WebappNativeDeeplinkUtilityService } from '../../ui/deep-links/webapp-native-deeplink-utility.service';
import { StartDialogsService } from '../../ui/dialogs/start-dialogs.service';
import { AppTranslationManagerService } from '../../ui/language/app-translation-manager.service';
import { WebappViewStateService } from '../../ui/web-view/webapp-view-state.service';
import { isRouteMarked } from '../is-route-marked';
import { fetchHomeScreen } from '../landing-tabs.routes';
import { devicesTab, entryPageFromSplash, splashPage, subRouteUrlPattern, webLandingPage } from './entry-page';
import { EnvironmentDumpService } from './environment-dump.service';
import { IntroductoryFeaturesCarouselService } from './introductory-features-carousel.service';
import { SessionRecoveryService } from './session-recovery.service';

const logger = getLoggerForName('AppBootstrapService');

/** Most starts end sooner. */
const overlayDelay = 500;

/** The app goes on without what fails here. */
async function attempt(name: string, action: () => unknown): Promise<void> {
  // The await inside the try catches a synchronous throw as well as a rejected promise. The
  // returned promise therefore does not reject, which is why callers may drop it with void.
  try {
    await action();
  } catch (error) {
    logger.warn(`${name}() caught error: `, error);
  }
}

/** Starts the app once, leads to the first page, and afterwards listens for pauses, lost networks and the back key. */
@Injectable({ providedIn: 'root' })
export class AppBootstrapService {
  private readonly document = inject(DOCUMENT);
  private readonly platform = inject(Platform);
  private readonly router = inject(Router);
  private readonly navController = inject(NavController);
  private readonly loadings = inject(LoadingController);
  private readonly storage = inject(NativeStorageService);
  private readonly httpMask = inject(HttpClientMaskService);
  private readonly nativeHttp = inject(NativeHttpClient);
  private readonly account = inject(AccountManagerService);
  private readonly session = inject(AppSessionService);
  private readonly connection = inject(ConnectionManagerService);
  private readonly baseUrls = inject(BaseUrlManagerService);
  private readonly realTime = inject(NgHardbRealTime);
  private readonly firstCalls = inject(FirstCalls);
  private readonly translation = inject(AppTranslationManagerService);
  private readonly backActions = inject(CustomBackActionService);
  private readonly viewState = inject(WebappViewStateService);
  private readonly deepLinks = inject(AppDeeplinksManagerService);
  private readonly handOver = inject(WebappNativeDeeplinkUtilityService);
  private readonly intents = inject(AppIntentManagerService);
  private readonly carousel = inject(IntroductoryFeaturesCarouselService);
  private readonly logManager = inject(LogManagerService);
  private readonly fingerprint = inject(AppFingerprintService);
  private readonly environmentDump = inject(EnvironmentDumpService);
  private readonly recovery = inject(SessionRecoveryService);
  private readonly startDialogs = inject(StartDialogsService);
  /**
   * The import runs when the function is first called, which keeps this service out of the code
   * loaded for the first page.
   */
  private readonly rating = injectLater(() =>
    import('../../support/services/app-rating-manager.service').then((m) => m.AppRatingManagerService),
  );
  private readonly appFlip = injectLater(() =>
    import('../../integrations/services/google-app-flip.service').then((m) => m.GoogleAppFlipService),
  );

  private readonly listeners = new RxSubscriptionContext();
  /**
   * Set before the first await of the start and not taken back, so a start that failed is not run
   * a second time.
   */
  private hasStarted = false;
  /**
   * Set after the entry page has been dealt with. SplashScreenPage reads it and navigates by
   * itself from then on.
   */
  private hasEntered = false;
  /**
   * Made by attempt, so waiting for it does not throw. It is still undefined if the start broke
   * off earlier, and the wait then ends at once.
   */
  private firstNavigation?: Promise<void>;
  /**
   * Written by performInitialNavigation before its first await, so it is known when the user is
   * loaded. It may still turn true later, if the address has no page.
   */
  private didStartAtDefaultAddress = false;
  /**
   * The question now on screen, if there is one. handleRootBack compares by identity, because
   * presses of the back key can overlap.
   */
  private exitDialog?: HTMLIonAlertElement;

  get didInitialize(): boolean {
    return this.hasStarted;
  }

  /** Until then the way from page to page is the start's. */
  get didEnterFirstPage(): boolean {
    return this.hasEntered;
  }

  /**
   * A repeated call gets true at once and does not wait for a start that is still running.
   */
  async initialize(): Promise<boolean | void> {
    if (this.hasStarted) {
      logger.warn('session already bootstrapped, ignoring duplicate call');
      return true;
    }
    this.hasStarted = true;
    return this.initializeAppInternal();
  }

  async initializeAppInternal(): Promise<void> {
    logger.info('initializeApp() begin');
    // Stays false if the block below fails before the load has ended, which leads to the recovery
    // at the end.
    let didLoadUserInfo = false;
    const covered = <T>(work: () => Promise<T>) => runWithLateLoadingOverlay(this.loadings, overlayDelay, work);
    // An error in the block is kept in the result and logged below. The start then goes on, so
    // that a page opens even after a failure.
    const block = await profileAsyncAction(async () => {
      await covered(async () => {
        await this.platform.ready();
        // Has to come before the lines below, which choose by AppPlatform.isNativeShell.
        await AppPlatform.setSource(this.platform);
        // Without autoHide the native splash stays until hideSplashScreen is called, so each
        // return from enterPhoneApp calls it.
        if (AppPlatform.isNativeShell) await regardless(SplashScreen.show({ autoHide: false }));
        // The two switches are set before performSandboxInitializeActions reads stored values and
        // sets up the connection.
        this.storage.setUseNativeProxy(AppPlatform.isNativeShell);
        this.httpMask.setUseNativeMask(AppPlatform.isNativeShell);
        await this.performSandboxInitializeActions();
      });
      // Not covered: it may have to ask.
      await attempt('applyDeepLinkQueryParameters', () => this.takeSignInOfLink());
      const load = () => this.recovery.tryToLoadUserInfo();
      // The first page at the default address has a spinner itself.
      didLoadUserInfo = await (this.didStartAtDefaultAddress ? load() : covered(load));
    });
    logger.info(`app initialize block took ${block.elapsed} ms`);
    if (block.hasError) logger.fatal(`caught error on startup! -> ${block.error}`, block.error);
    logger.info('initializeApp() end', didLoadUserInfo);
    // Sent after a failed start too, with false, and before the entry page is chosen.
    this.session.emitAppBootstrap(didLoadUserInfo);
    // Two root navigations at once would leave a wrong page stack.
    await this.firstNavigation;
    await (this.viewState.isWebappActive ? this.enterWebapp() : this.enterPhoneApp());
    this.hasEntered = true;
    this.viewState.setViewAsync();
    // Not awaited: while loads keep failing, the tries go on with growing pauses, and the start
    // would not end.
    if (!didLoadUserInfo) void this.recovery.recoverMissedSession();
  }

  /**
   * The order matters. Native plugins come first, because the first navigation asks whether a link
   * started the app. Listeners come before the connection is initialized, so that a change during
   * that step is heard. The stored cloud address and account values follow, and the user is loaded
   * after this method.
   */
  async performSandboxInitializeActions(): Promise<void> {
    logger.info('performSandboxInitializeActions() start');
    // In a browser this is left running. That is possible because its steps are wrapped in attempt
    // and it does not reject.
    const environment = this.setupEnvironmentConfig();
    // The phone's log files take in what follows; a browser has none, and its first page need not wait.
    if (AppPlatform.isNativeShell) await environment;
    await this.standUpNativePlugins();
    // Runs alongside the steps below, so that a page can appear while they wait.
    // initializeAppInternal waits for its end before it navigates again.
    this.firstNavigation = attempt('performInitialNavigation', () => this.performInitialNavigation());
    this.initializeEventListeners();
    this.translation.loadActiveTranslationTarget();
    void attempt('customBackService.initialize', () => this.backActions.initialize());
    // Not wrapped in attempt, unlike its neighbours: a failure here ends the whole block, and the
    // stored values and the user are not loaded.
    await this.connection.initialize();
    await attempt('loadStoredCloudUrl', () => this.baseUrls.loadStoredCloudUrl());
    await attempt('loadStorageValues', () => this.account.loadStorageValues());
    await attempt('loadFeaturesCarouselStatus', () => this.carousel.loadFeaturesCarouselStatus());
    logger.info('performSandboxInitializeActions() end');
  }

  /**
   * The log manager goes first, so that the dump at the end finds it initialized.
   */
  async setupEnvironmentConfig(): Promise<void> {
    await attempt('logManager.initialize', () => this.logManager.initialize());
    await attempt('appFingerprint.load', () => this.fingerprint.load());
    await attempt('dumpEnvironmentToLogs', () => this.environmentDump.dumpEnvironmentToLogs('START'));
  }

  async standUpNativePlugins(): Promise<boolean> {
    if (!AppPlatform.isNativeShell) {
      logger.info('no native shell, skipping native plugins');
      return false;
    }
    // Opened before the links are initialized, and closed again by enterPhoneApp when the entry
    // page is due.
    this.deepLinks.enableStartupWindow();
    await this.deepLinks.initialize();
    this.nativeHttp.setRequestTimeout(10);
    await attempt('setupOrientation', () => this.setupOrientation());
    // Listens first: the launch intent comes only once.
    await attempt('googleAppFlipService.initialize', async () => (await this.appFlip()).initialize());
    await this.intents.initialize();
    await attempt('appRatingManager.initialize', async () => (await this.rating()).initialize());
    return true;
  }

  async setupOrientation(): Promise<void> {
    // A tablet may turn freely. A refused lock is caught by the caller and does not stop the
    // start.
    if (!AppPlatform.isTablet) await ScreenOrientation.lock({ orientation: 'portrait' });
  }

  /** The stored sign-in and its cloud are read first: the link must not replace them unnoticed. */
  private async takeSignInOfLink(): Promise<void> {
    if (!this.deepLinks.didReceiveDeeplinkOnStartup) return;
    await this.account.loadStoredAuthToken();
    // The assertion relies on didReceiveDeeplinkOnStartup being true just when a link was
    // captured. The caller wraps this method in attempt, so an error here is logged and the user
    // is still loaded.
    await this.handOver.applyDeepLinkQueryParameters(this.deepLinks.lastCapturedDeeplink!.query);
  }

  // The first page

  async performInitialNavigation(): Promise<void> {
    // Cuts the origin off the address and then the /home part: /home#/terms becomes /terms.
    const { origin, href } = this.document.location;
    const subRoute = href.slice(origin.length).replace(subRouteUrlPattern, '');
    // Queries may hold the right to reset a password or a whole sign-in.
    const path = subRoute.split(/[?#]/)[0];
    logger.info(`start address: ${path}`);
    // A link meant for the phone app comes to the browser when the app is not installed.
    const isHandOver = path === `/${WebappNativeDeeplinkUtilityService.webappNativeDeeplinkRoute}`;
    // The first two comparisons take the address with its query, the hand-over just its path,
    // since such a link brings data in the query.
    this.didStartAtDefaultAddress = subRoute === '/' || subRoute === splashPage || isHandOver;

    // enterPhoneApp opens the link later. Entering the splash page here would add a navigation
    // that the link has to replace.
    if (this.deepLinks.didReceiveDeeplinkOnStartup) {
      logger.warn('received app deeplink, aborting initial navigation!');
      return;
    }
    void regardless(this.handOver.applyDeepLinkQueryParametersFromUrl(href));
    // Has to finish before the next line asks which of the two apps is active.
    await this.viewState.setView();
    if (!this.viewState.isWebappActive) {
      await this.enter(splashPage);
      return;
    }
    logger.info(`navigating to webapp ${this.didStartAtDefaultAddress ? 'default page' : `root: ${path}`}`);
    // The web site is for strangers.
    const defaultPage = this.account.hasAccessTokenId ? splashPage : webLandingPage;
    // A deep address keeps its query and loses a slash at the end of its path: /terms/ becomes
    // /terms.
    const page = this.didStartAtDefaultAddress ? defaultPage : Location.stripTrailingSlash(subRoute);
    // When the page cannot be entered, the flag set below makes determineWebappEntryPage choose a
    // default page instead of leaving things as they are.
    const isPageFound = page && (await this.enter(page));
    // The screen is still empty then.
    if (!isPageFound) this.didStartAtDefaultAddress = true;
  }

  /**
   * Used when the splash page is not showing or a start link could not be handled. Somebody
   * verified whose data did not load still gets /login; the e-mail counts only once connection and
   * load are both there.
   */
  determineMobileEntryPage(didLoadUserInfo: boolean, isEmailVerified: boolean): string {
    const isConnected = this.connection.isConnectedRaw;
    logger.warn('determineMobileEntryPage()', { isConnected, didLoadUserInfo, isEmailVerified });
    if (!isConnected || !didLoadUserInfo) return '/login';
    return isEmailVerified ? devicesTab : '/registration/verify-email';
  }

  determineWebappEntryPage(): string {
    logger.warn('determineWebappEntryPage()');
    // Judged by the held token, not by a loaded person. Somebody whose load failed is no stranger,
    // and entryPageFromSplash decides for them.
    const isStranger = !this.account.hasAccessTokenId;
    if (this.didStartAtDefaultAddress || this.isSplashShown)
      return isStranger ? webLandingPage : entryPageFromSplash(this.account, this.session);
    // A stranger may stay on a page open to all and is sent to the login from one marked
    // needsPerson. Others stay where they are.
    return isStranger && isRouteMarked(this.router, 'needsPerson') ? '/login' : '';
  }

  private async enterWebapp(): Promise<void> {
    logger.info('webapp is active, skipping mobile app bootstrapping logic');
    const page = this.determineWebappEntryPage();
    logger.info(`webappDefaultEntryPage = ${page}`);
    if (page) await this.enter(page);
  }

  /**
   * Three ways are tried in turn: the link that started the app, the page for linking the account,
   * and the normal entry page. The first that works ends the method.
   */
  private async enterPhoneApp(): Promise<void> {
    this.deepLinks.disableStartupWindow();
    const isLinkPending = this.deepLinks.didReceiveDeeplinkOnStartup;
    if (isLinkPending) {
      logger.warn('received app deeplink, aborting bootstrap navigation!');
      if (await this.deepLinks.handleStartupDeepLink()) return this.hideSplashScreen();
      logger.warn('deeplink not handled, falling back to standard app bootstrap routing...');
    }
    if (await this.didAppFlipOpen()) return this.hideSplashScreen();
    // With a link that could not be handled, the splash page was not entered at the start, so the
    // page is worked out from connection, load and e-mail.
    const page =
      this.isSplashShown && !isLinkPending
        ? entryPageFromSplash(this.account, this.session)
        : this.determineMobileEntryPage(this.session.didLoadUserInfoOnBootstrap, this.account.personEmailVerified);
    logger.info(`will force navigation to entry page: ${page}`);
    await this.enter(page);
    // Settles before the splash is hidden, so that what it shows is not preceded by a glimpse of
    // the page below.
    await attempt('tryShowWelcomeCarousel', () => this.carousel.tryShowWelcomeCarousel());
    await this.hideSplashScreen();
  }

  /** Whether Google's app started this one to link the account, and the page for that has opened. */
  private async didAppFlipOpen(): Promise<boolean> {
    // In a browser the first test already decides, and the module behind appFlip is not loaded
    // here.
    return AppPlatform.isNativeShell && !!(await regardless(this.appFlip().then((flip) => flip.didIntentOpenPage())));
  }

  private async hideSplashScreen(): Promise<void> {
    await regardless(SplashScreen.hide());
  }

  private get isSplashShown(): boolean {
    // Compares the beginning, so that a query behind the splash address does not matter.
    return this.router.url.startsWith(splashPage);
  }

  /**
   * As the new root, in the browser's history too: its back button leads out of the app, not to the steps of the start.
   * A failure, such as an address without a page, leaves the present page and gives false.
   */
  private async enter(page: string): Promise<boolean> {
    // Going where one is would not end, and the next way forward would count as a root.
    if (page === this.router.url) return true;
    // That the navigation resolves counts as entered, whatever value it gives;
    // performInitialNavigation relies on the false of a rejected one.
    return this.navController.navigateRoot(page, { replaceUrl: true }).then(
      () => true,
      () => false,
    );
  }

  // Pauses, lost networks and the back key

  initializeEventListeners(): void {
    // The input listener filters before it takes one event, so typing on other pages does not use
    // up the single early fetch of the home screen.
    this.listeners.setMany(
      this.platform.pause.subscribe(() => {
        logger.warn('>>>>>>>>>>>>>>>>>>>>>>> PLATFORM PAUSE');
        this.realTime.pause();
      }),
      this.platform.resume.subscribe(() => {
        logger.warn('>>>>>>>>>>>>>>>>>>>>>>> PLATFORM RESUME');
        // Called on each resume, but it writes again only when more than an hour has passed since
        // the last dump.
        void attempt('dumpEnvironmentToLogsAfterExtendedDelay', () =>
          this.environmentDump.dumpEnvironmentToLogsAfterExtendedDelay('RESUME'),
        );
        this.recovery
          .tryKickStartSession()
          .catch((error) => logger.warn(`resume -> tryKickStartSession() error: ${error}`, error));
      }),
      // Whoever types at the login page will want the home.
      fromEvent(this.document, 'input')
        .pipe(
          filter(() => this.router.url.startsWith('/login')),
          take(1),
        )
        .subscribe(() => void regardless(fetchHomeScreen())),
      // From now on live news may be newer than a reply to an early call.
      this.realTime.connection.ready.subscribe(() => this.firstCalls.dropReplies()),
      this.connection.onCoarseConnectionChange
        .pipe(filter(({ internet, hcs }) => internet && hcs))
        .subscribe((state) => {
          // Reached when internet and hcs are both there; internet alone is not enough to load a
          // session.
          logger.warn('EVENT: onConnectionChange() : ', state);
          // May come close to a resume. Calls that overlap share one load, so neither needs to
          // know of the other.
          this.recovery
            .tryKickStartSession()
            .catch((error) => logger.warn(`onConnectionChange -> tryKickStartSession() error: ${error}`, error));
        }),
      this.backActions.onRootBack.subscribe((event) => {
        logger.info('root system backButton triggered. event:', event);
        this.handleRootBack().catch((error) => logger.fatal('handleRootBack() FATAL:', error));
      }),
    );
  }

  // Leaving the app

  /** Android only: asks whether to leave. A second press takes the question back. */
  async handleRootBack(): Promise<void> {
    if (!AppPlatform.isAndroid) return;
    if (this.exitDialog) {
      logger.warn('user pressed back while dialog was active, assuming they want to dismiss');
      // The field is cleared before the wait, so that a further press during the dismissal asks
      // anew instead of dismissing the same dialog twice.
      const shown = this.exitDialog;
      this.exitDialog = undefined;
      // The cancel role makes the earlier call, still waiting for its answer, see no confirmation
      // and return without leaving.
      await shown.dismiss(undefined, AlertButtonRole.CANCEL);
      return;
    }
    const dialog = await this.startDialogs.showExitAppAlert();
    // Two quick presses can both pass the check above while their dialogs are being made. The one
    // that is ready second finds the field taken and removes its own dialog.
    if (this.exitDialog) {
      logger.warn('destroying overlapping dialog...');
      await dialog.dismiss(undefined, AlertButtonRole.CANCEL);
      return;
    }
    this.exitDialog = dialog;
    const isConfirmed = await alertDismissedWithConfirm(dialog);
    // Clears the field only if it still holds this dialog. After a second press it may already
    // hold a newer one, which would otherwise be forgotten while on screen.
    if (this.exitDialog === dialog) this.exitDialog = undefined;
    if (!isConfirmed) return;
    logger.warn('user confirmed exit app, shutting down...');
    await App.exitApp();
  }
}
