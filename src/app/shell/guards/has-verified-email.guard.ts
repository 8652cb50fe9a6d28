import { inject, Injectable } from '@angular/core';
import { CanActivate, CanActivateChild } from '@angular/router';
import { NavController } from '@ionic/angular/nav-controller';
import { getLoggerForName } from '../../core/util/logging';
import { AccountManagerService } from '../../session/account/account-manager.service';
import { AppSessionService } from '../../session/app-session.service';

const logger = getLoggerForName('HasVerifiedEmailGuard');

@Injectable({ providedIn: 'root' })
export class HasVerifiedEmailGuard implements CanActivate, CanActivateChild {
  private readonly account = inject(AccountManagerService);
  private readonly session = inject(AppSessionService);
  private readonly navController = inject(NavController);

  async canActivate(): Promise<boolean> {
    logger.debug('canActivate()');
    await this.session.waitForBootstrap();
    if (this.isPassed()) return true;
    logger.info('canActivate(): email not verified');
    // Only somebody who is signed in has an address to verify.
    const target = this.account.isLoggedIn ? '/registration/verify-email' : '/login';
    // In a later task: the refused navigation has to end first, or the page stack keeps its direction.
    setTimeout(() => void this.navController.navigateBack(target).catch(() => undefined));
    return false;
  }

  canActivateChild(): Promise<boolean> {
    return this.canActivate();
  }

  /** Whether a signed-in person with a verified address would pass now. */
  isPassed(): boolean {
    return this.account.isLoggedIn && this.account.personEmailVerified;
  }
}
