import type { AccountManagerService } from '../../session/account/account-manager.service';
import type { AppSessionService } from '../../session/app-session.service';

export const webLandingPage = '/wa/landing-page';
export const splashPage = '/splash-screen';
export const devicesTab = '/landing-tabs/devices';

/** Where the splash page leads once start-up has ended. */
export function entryPageFromSplash(account: AccountManagerService, session: AppSessionService): string {
  if (!account.isLoggedIn) return '/login';
  session.residences.setDefaultFocusToHead();
  // Before the residence: who has just signed up has none yet.
  if (!account.personEmailVerified) return '/registration/verify-email';
  return session.residences.focusKey === undefined && !session.isWithoutResidence ? '/login' : '/landing';
}

/** A former version of the web app kept its pages behind "/home", most of them behind "/home#". */
export const subRouteUrlPattern = /^\/home(?=$|[/#?])(?:.*#)?/s;
