import { inject } from '@angular/core';
import { Routes } from '@angular/router';
import { AccountManagerService } from '../../session/account/account-manager.service';
import { guarded } from './guarded';

/** The records of a person who signed out are held until the next one signs in. */
export function isSignedOut(account: AccountManagerService): boolean {
  return !!account.person && !account.isLoggedIn;
}

/**
 * Pages that show a person's records. The browser's back button doesn't lead to them after a sign-out, and a start at
 * such an address leads to the login when nobody is signed in.
 */
export function closedAfterSignOut(routes: Routes): Routes {
  const marked = routes.map((route) => ({ ...route, data: { ...route.data, needsPerson: true } }));
  return guarded(marked, () => !isSignedOut(inject(AccountManagerService)));
}
