import { Routes } from '@angular/router';
import { accountRoutes, globalSettingsRoutes } from '../account/account.routes';
import { developerRoutes } from '../developer/developer.routes';
import { devicesRoutes } from '../devices/devices.routes';
import { enrollmentRoutes } from '../enrollment/enrollment.routes';
import { firmwareRoutes } from '../firmware/firmware.routes';
import { homekitRoutes } from '../homekit/homekit.routes';
import { integrationsRoutes } from '../integrations/integrations.routes';
import { loadCenterRoutes } from '../load-center/load-center.routes';
import { loadCenterSetupRoutes } from '../load-center-setup/load-center-setup.routes';
import { proRoutes } from '../pro/pro.routes';
import { residencesRoutes } from '../residences/residences.routes';
import { scenesRoutes } from '../scenes/scenes.routes';
import { supportRoutes } from '../support/support.routes';
import { webRoutes } from '../web/web.routes';
import { HasResidenceGuard } from './has-residence.guard';
import { HasVerifiedEmailGuard } from './has-verified-email.guard';
import { landingTabsRoutes } from './landing-tabs.routes';
import { closedAfterSignOut } from './signed-out.guard';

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

export const appRoutes: Routes = [
  ...Object.entries(redirects).map(([path, redirectTo]) => ({ path, redirectTo, pathMatch: 'full' as const })),
  {
    path: 'splash-screen',
    loadComponent: () => import('./pages/splash-screen/splash-screen.page').then((m) => m.SplashScreenPage),
  },
  {
    path: 'landing-tabs',
    loadComponent: () => import('./pages/landing-tabs/landing-tabs.page').then((m) => m.LandingTabsPage),
    canActivate: [HasVerifiedEmailGuard, HasResidenceGuard],
    children: landingTabsRoutes,
  },
  ...accountRoutes,
  ...closedAfterSignOut([...globalSettingsRoutes, ...residencesRoutes, ...devicesRoutes, ...scenesRoutes]),
  ...enrollmentRoutes,
  ...loadCenterSetupRoutes,
  ...loadCenterRoutes,
  ...firmwareRoutes,
  ...homekitRoutes,
  ...integrationsRoutes,
  ...proRoutes,
  ...supportRoutes,
  ...webRoutes,
  ...developerRoutes,
];
