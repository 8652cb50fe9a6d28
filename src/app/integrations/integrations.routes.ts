/*
 * Maps the addresses of the integration pages to their components. Each page is imported when its
 * route is first opened, which keeps its code out of the first download. The app flip route is
 * exported apart from the list, so it can be placed under other conditions.
 */
import { Route, Routes } from '@angular/router';
import { SchlageHomeAwayStatus } from './models/schlage-triggers';

/**
 * Both help addresses load the same page, which can tell them apart by `trigger` in the route
 * data. The topics must agree with the `helpRoute` values in `schlageTriggers`.
 */
const schlageSupport = (topic: string, trigger: SchlageHomeAwayStatus): Route => ({
  path: `schlage/support/${topic}`,
  data: { trigger },
  loadComponent: () => import('./pages/schlage-support/schlage-support.page').then((m) => m.SchlageSupportPage),
});

/**
 * The redirects need the full match: as a prefix, "august" would also catch "august/locks" further
 * down.
 */
export const integrationsRoutes: Routes = [
  {
    path: 'connections',
    loadComponent: () => import('./pages/connections/connections.page').then((m) => m.ConnectionsPage),
  },
  { path: 'august', pathMatch: 'full', redirectTo: 'august/dashboard' },
  {
    path: 'august/dashboard',
    loadComponent: () => import('./pages/august-dashboard/august-dashboard.page').then((m) => m.AugustDashboardPage),
  },
  {
    path: 'august/locks',
    loadComponent: () => import('./pages/august-locks/august-locks.page').then((m) => m.AugustLocksPage),
  },
  { path: 'schlage', pathMatch: 'full', redirectTo: 'schlage/dashboard' },
  { path: 'schlage/support', pathMatch: 'full', redirectTo: 'schlage/dashboard' },
  {
    path: 'schlage/dashboard',
    loadComponent: () => import('./pages/schlage-dashboard/schlage-dashboard.page').then((m) => m.SchlageDashboardPage),
  },
  schlageSupport('arriving-home', SchlageHomeAwayStatus.HOME),
  schlageSupport('leaving-home', SchlageHomeAwayStatus.AWAY),
  {
    path: 'alexa-settings',
    loadComponent: () => import('./pages/alexa-settings/alexa-settings.page').then((m) => m.AlexaSettingsPage),
  },
];

/** Open after a sign-out too: the account is changed from there. */
export const googleAppFlipRoute: Route = {
  path: 'google-app-flip',
  loadComponent: () => import('./pages/google-app-flip/google-app-flip.page').then((m) => m.GoogleAppFlipPage),
};
