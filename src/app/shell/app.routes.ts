import { Route, Routes } from '@angular/router';
import { accountRoutes } from '../account/account.routes';
import { webRoutes } from '../web/web.routes';
import { HasResidenceGuard } from './guards/has-residence.guard';
import { HasVerifiedEmailGuard } from './guards/has-verified-email.guard';
import { hasWholeDictionary } from './guards/has-whole-dictionary.guard';
import { closedAfterSignIn } from './guards/way-back.guard';
import { landingTabsRoutes, loadTabsPage } from './landing-tabs.routes';

/** Other names of pages. Targets are relative, so that the query (tokens, invitation ids) travels along. */
const redirects: Record<string, string> = {
  '': 'splash-screen',
  landing: 'landing-tabs',
  'landing-page': 'wa/landing-page',
  integrations: 'connections',
  'add-device': 'enrollment/device-type-selection',
  'accounts/hcs-signup': 'registration/sign-up',
  'accounts/signup': 'registration/sign-up',
  reset: 'reset-password',
  resetpassword: 'reset-password',
  myHarlundInvitation: 'accept-invitation',
  acceptHcsInvitation: 'accept-invitation',
  'eula/privacy': 'privacy',
  'eula/terms': 'terms',
  opensource: 'open-source',
};

/** What is fetched later may name any text. The login page has its own with it. */
function afterTexts(route: Route): Route {
  const isFetched = route.loadComponent ?? route.loadChildren;
  return isFetched ? { ...route, canActivate: [hasWholeDictionary, ...(route.canActivate ?? [])] } : route;
}

/** The pages that a start leads to. All other addresses are fetched when the first of them is asked for. */
const routes: Routes = [
  // First, for the router raises an error for every route that it tries in vain.
  ...closedAfterSignIn(accountRoutes),
  ...Object.entries(redirects).map(([path, redirectTo]) => ({ path, redirectTo, pathMatch: 'full' as const })),
  {
    path: 'splash-screen',
    loadComponent: () => import('./pages/splash-screen/splash-screen.page').then((m) => m.SplashScreenPage),
  },
  {
    path: 'landing-tabs',
    data: { followsHome: true, needsHome: true },
    loadComponent: loadTabsPage,
    canActivate: [HasVerifiedEmailGuard, HasResidenceGuard],
    children: landingTabsRoutes,
  },
  ...webRoutes,
  { path: '', loadChildren: () => import('./feature.routes').then((m) => m.featureRoutes) },
];

export const appRoutes = routes.map(afterTexts);
