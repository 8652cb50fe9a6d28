import { inject, Injectable } from '@angular/core';
import { Router } from '@angular/router';
import { LoadingController } from '@ionic/angular/loading-controller';
import { NavController } from '@ionic/angular/nav-controller';
import { CloudAuth } from '../../cloud/cloud-auth';
import { runWithLoadingOverlay } from '../../core/overlays/loading-overlay';
import { regardless, sleep } from '../../core/util/async';
import { getLoggerForName } from '../../core/util/logging';
import { AccountManagerService } from '../../session/account/account-manager.service';
import { AppSessionService } from '../../session/app-session.service';
import { ConnectionManagerService } from '../../session/connection/connection-manager.service';
import { HcsAppManagerService } from '../../session/hcs-app-manager.service';
import { WebappViewStateService } from '../../ui/web-view/webapp-view-state.service';
import { devicesTab, webLandingPage } from './entry-page';

const logger = getLoggerForName('AppBootstrapService');

/** Where the start leaves somebody whose sign-in it could not use. */
const pagesWithoutSession = ['/login', '/registration/verify-email', webLandingPage];
const recoveryPause = 2000;

/** Makes a session of the stored sign-in: at the start, and later when the start could not. */
@Injectable({ providedIn: 'root' })
export class SessionRecoveryService {
  private readonly router = inject(Router);
  private readonly navController = inject(NavController);
  private readonly loadingController = inject(LoadingController);
  private readonly auth = inject(CloudAuth);
  private readonly account = inject(AccountManagerService);
  private readonly session = inject(AppSessionService);
  private readonly hcsApps = inject(HcsAppManagerService);
  private readonly connection = inject(ConnectionManagerService);
  private readonly viewState = inject(WebappViewStateService);

  private isRecoveryActive = false;
  private isSessionMissed = false;

  async tryToLoadUserInfo(): Promise<boolean> {
    try {
      // Without a stored sign-in there is nothing to try again for.
      const isRecovered = (await this.account.loadStoredAuthToken()) && (await this.account.recoverWithRetry());
      logger.info(`account session was recovered: ${isRecovered}`);
      if (!isRecovered) return false;
      await this.session.initialize();
      await this.hcsApps.initialize();
      return true;
    } catch (error) {
      logger.error('tryToLoadUserInfo() failure: ', error);
      return false;
    }
  }

  /** Reopens the live connection. Also loads a session that the start could not load, and leads home. */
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
      isRecoveryActive(),
    );
    if (isDone) return;
    await this.reloadSession(() =>
      runWithLoadingOverlay(this.loadingController, () => this.reloadUserInfoOnConnectionRecovery()),
    );
  }

  async reloadUserInfoOnConnectionRecovery(): Promise<boolean> {
    const isSuperseded = this.watchForOtherSignIn();
    const didLoadUserInfo = await this.account.recoverHeldSignIn();
    logger.warn(`didLoadUserInfo = ${didLoadUserInfo}`);
    if (!didLoadUserInfo || isSuperseded()) return false;
    await this.session.initialize();
    await this.hcsApps.initialize();
    if (isSuperseded()) return false;
    await this.navController.navigateForward(devicesTab);
    await this.account.attemptRealTimeKickStart();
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
    while (isMissed()) {
      await sleep(recoveryPause);
      const isReachable = connection.isConnectedRaw && !connection.isDisabled;
      // Who has gone on to another page is left alone there.
      const isWaiting = pagesWithoutSession.includes(this.router.url);
      if (isReachable && isWaiting && isMissed() && !this.isRecoveryActive) {
        await regardless(this.reloadSession(() => this.reloadUserInfoOnConnectionRecovery()));
      }
    }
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
}
