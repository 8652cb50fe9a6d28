import type { AccountManagerService } from '../session/account-manager.service';
import type { AppSessionService } from '../session/app-session.service';

/** Where the splash page leads once start-up has ended. */
export function entryPageFromSplash(account: AccountManagerService, session: AppSessionService): string {
  if (!account.isLoggedIn) return '/login';
  session.residences.setDefaultFocusToHead();
  if (session.residences.focusKey === undefined) return '/login';
  return account.personEmailVerified ? '/landing' : '/registration/verify-email';
}

/** A former version of the web app kept its pages behind "/home", most of them behind "/home#". */
export const subRouteUrlPattern = /^\/home(?=$|[/#?])(?:.*#)?/s;
