import { inject, Injectable } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { Router } from '@angular/router';
import { LoadingController } from '@ionic/angular/loading-controller';
import { NavController } from '@ionic/angular/nav-controller';
import { exhaustMap, filter, firstValueFrom, fromEvent, race, timer } from 'rxjs';
import { AfterSignInService } from '../../account/services/after-sign-in.service';
import { CloudAuth, CloudTokenKeyPrefix } from '../../cloud/cloud-auth';
import { CloudApiErrorHandler } from '../../cloud/errors';
import { ConnectionReturn } from '../../core/connection-return';
import { leaveOverlays } from '../../core/overlays/leave-overlays';
import { runWithLoadingOverlay } from '../../core/overlays/loading-overlay';
import { regardless, sleep } from '../../core/util/async';
import { getLoggerForName } from '../../core/util/logging';
import { AccountManagerService } from '../../session/account/account-manager.service';
import { AppSessionService } from '../../session/app-session.service';
import { ConnectionManagerService } from '../../session/connection/connection-manager.service';
import { HcsAppManagerService } from '../../session/hcs-app-manager.service';
import { WebappViewStateService } from '../../ui/web-view/webapp-view-state.service';
import { fetchHomeScreen } from '../landing-tabs.routes';
import { splashPage } from './entry-page';

const logger = getLoggerForName('AppBootstrapService');

const verificationPage = '/registration/verify-email';
/** Where the start leaves somebody whose sign-in it could not use. */
const pagesWithoutSession = ['/login', verificationPage, splashPage];
/** Whoever makes an account or a new password there may be somebody else than the stored sign-in's owner. */
const pagesOfNewcomers = /^\/(registration\/sign-up|forgot-password|reset-password|accept-invitation)/;
/** ms. A cloud that leaves the start waiting for longer is asked again from the login page, not behind the overlay. */
const startPatience = 10_000;
/** ms before another try; each one that fails doubles it. */
const recoveryPause = { first: 2000, longest: 60_000 };

const succeeds = (work: Promise<unknown>) =>
  regardless(
    work.then(() => true),
    false,
  );

/** Makes a session of the stored sign-in: at the start, and later when the start could not. Ends a revoked one. */
@Injectable({ providedIn: 'root' })
export class SessionRecoveryService {
  private readonly router = inject(Router);
  private readonly navController = inject(NavController);
  private readonly loadings = inject(LoadingController);
  private readonly auth = inject(CloudAuth);
  private readonly account = inject(AccountManagerService);
  private readonly session = inject(AppSessionService);
  private readonly hcsApps = inject(HcsAppManagerService);
  private readonly connection = inject(ConnectionManagerService);
  private readonly viewState = inject(WebappViewStateService);

  private readonly afterSignIn = inject(AfterSignInService);
  private readonly returns = inject(ConnectionReturn);

  private isRecoveryActive = false;
  private isSessionMissed = false;
  /** The page on which somebody has typed last. */
  private typedOn?: Element | null;

  constructor() {
    inject(CloudApiErrorHandler)
      .onUnauthorized.pipe(
        filter(() => this.session.didBootstrap && this.account.isLoggedIn),
        exhaustMap(() => regardless(this.leaveIfRevoked())),
        takeUntilDestroyed(),
      )
      .subscribe();
    // The browser's tabs share a sign-in, and each hears what another one does to the storage.
    fromEvent<StorageEvent>(window, 'storage')
      .pipe(
        filter(({ key, newValue }) => key === `${CloudTokenKeyPrefix}id` && newValue === null),
        filter(({ oldValue }) => this.account.isLoggedIn && oldValue === this.auth.getAccessTokenId()),
        takeUntilDestroyed(),
      )
      .subscribe(() => void regardless(this.account.forgetSignIn().then(() => this.leaveToLogin())));
    fromEvent(document, 'input')
      .pipe(takeUntilDestroyed())
      .subscribe(({ target }) => (this.typedOn = (target as Element).closest('.ion-page')));
  }

  async tryToLoadUserInfo(): Promise<boolean> {
    try {
      // Without a stored sign-in there is nothing to try again for.
      if (!(await this.account.loadStoredAuthToken())) return false;
      void regardless(fetchHomeScreen());
      const begunAt = Date.now();
      const firstTry = this.account.recoverWithAssertionCheck();
      const load = this.loadSession(firstTry);
      await regardless(load);
      if (await succeeds(firstTry)) return await load.then(() => true);
      if (!this.account.hasAccessTokenId || Date.now() - begunAt > startPatience) return false;
      await sleep(1000);
      if (!(await this.account.recoverWithRetry({ max: 2, delay: 1000 }))) return false;
      await this.loadSession();
      return true;
    } catch (error) {
      logger.error('tryToLoadUserInfo() failure: ', error);
      return false;
    }
  }

  /** Reopens the live connection. Also loads a session that the start could not load. */
  async tryKickStartSession(): Promise<void> {
    const isRecoveryActive = () => this.isRecoveryActive && 'session recovery attempt is already active';
    const isCancelled = (...reasons: (string | false)[]) => {
      const reason = reasons.find((text) => text);
      if (reason) logger.warn(`${reason}, aborting`);
      return !!reason;
    };
    if (isCancelled(isRecoveryActive())) return;
    await this.session.waitForBootstrap();
    const { connection, account, session, viewState } = this;
    if (isCancelled(connection.isDisabled && 'connectionManager is disabled')) return;
    if (isCancelled(!connection.isConnectedRaw && 'no internet connection')) return;
    account
      .attemptRealTimeKickStart()
      .catch((error) => logger.warn(`tryKickStartSession failed to spin up real-time! -> ${error}`, error));
    const isDone = isCancelled(
      session.didLoadUserInfoOnBootstrap && 'user info already loaded on bootstrap',
      viewState.isWebappActive && 'currently running webapp',
      !account.hasAccessTokenId && 'no stored access token available',
      // Who is signed in and still at the login page has no more than that: the rest could not be loaded.
      account.hasPersonModel && !this.router.url.startsWith('/login') && 'we already have a person model loaded',
      !this.isWanted && 'somebody signs in or up',
      isRecoveryActive(),
    );
    if (isDone) return this.returns.next();
    await this.reloadSession(() =>
      runWithLoadingOverlay(this.loadings, () => this.reloadUserInfoOnConnectionRecovery()),
    );
  }

  async reloadUserInfoOnConnectionRecovery(): Promise<boolean> {
    const isSuperseded = this.watchForOtherSignIn();
    const wasSignedIn = this.account.isLoggedIn;
    // Another recovery would also replace the live connection.
    const didLoadUserInfo = wasSignedIn || (await this.account.recoverHeldSignIn());
    logger.warn(`didLoadUserInfo = ${didLoadUserInfo}`);
    if (!didLoadUserInfo || isSuperseded()) return false;
    await this.loadSession();
    if (isSuperseded()) return false;
    if (this.isWaiting) {
      await this.afterSignIn.openFirstPage('Root');
    } else {
      this.viewState.setViewAsync();
      this.enterShownPagesAgain();
    }
    return true;
  }

  /**
   * A cloud that was slow or away for some seconds while the app started tells of no change later on. So the stored
   * sign-in is tried until it is accepted or refused, or somebody signs in by hand.
   */
  async recoverMissedSession(): Promise<void> {
    this.isSessionMissed = this.account.hasAccessTokenId;
    const { connection } = this;
    const isSuperseded = this.watchForOtherSignIn();
    const isMissed = () => this.isSessionMissed && !isSuperseded();
    let pause = recoveryPause.first;
    while (isMissed()) {
      await firstValueFrom(race(timer(pause), this.returns));
      const isReachable = connection.isConnectedRaw && !connection.isDisabled;
      if (isReachable && this.isWanted && isMissed() && !this.isRecoveryActive) {
        await regardless(this.reloadSession(() => this.reloadUserInfoOnConnectionRecovery()));
        pause = Math.min(2 * pause, recoveryPause.longest);
      }
    }
  }

  private get isWaiting(): boolean {
    const { url } = this.router;
    const isAtOwnPage = url === verificationPage && this.account.isLoggedIn && !this.account.personEmailVerified;
    return pagesWithoutSession.includes(url) && !isAtOwnPage;
  }

  private get isWanted(): boolean {
    return !this.afterSignIn.isSigningIn && !pagesOfNewcomers.test(this.router.url);
  }

  /** The requests leave at once, beside those of `signIn`; what they bring counts only after its success. */
  private async loadSession(signIn?: Promise<unknown>): Promise<void> {
    const baseModels = this.session.initialize(signIn);
    await Promise.all([baseModels, this.hcsApps.initialize(baseModels)]);
  }

  private async leaveIfRevoked(): Promise<void> {
    if (await this.account.signOutIfRevoked()) await this.leaveToLogin();
  }

  private leaveToLogin(): Promise<boolean> {
    return leaveOverlays(() => this.navController.navigateRoot('/login'));
  }

  private async reloadSession(reload: () => Promise<boolean>): Promise<void> {
    this.isRecoveryActive = true;
    try {
      this.isSessionMissed = !(await reload());
    } finally {
      this.isRecoveryActive = false;
    }
  }

  /** Tells from now on whether another sign-in, or none, has taken the place of the present one. */
  private watchForOtherSignIn(): () => boolean {
    const tokenId = this.auth.getAccessTokenId();
    return () => this.auth.getAccessTokenId() !== tokenId;
  }

  /** Pages load when they are entered, and there was no session then. What was typed stays: an entry empties forms. */
  private enterShownPagesAgain(): void {
    const pages = document.querySelectorAll('ion-router-outlet > .ion-page:not(.ion-page-hidden)');
    for (const page of pages) if (page !== this.typedOn) page.dispatchEvent(new CustomEvent('ionViewWillEnter'));
  }
}
