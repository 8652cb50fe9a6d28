import { inject } from '@angular/core';
import { Routes } from '@angular/router';
import { AccountManagerService } from '../../session/account/account-manager.service';
import { guarded } from './guarded';

/** The records of a person who signed out are held until the next one signs in. */
export function isSignedOut(account: AccountManagerService): boolean {
  return !!account.person && !account.isLoggedIn;
}

/** Pages that show a person's records: the browser's back button doesn't lead to them after a sign-out. */
export function closedAfterSignOut(routes: Routes): Routes {
  return guarded(routes, () => !isSignedOut(inject(AccountManagerService)));
}
