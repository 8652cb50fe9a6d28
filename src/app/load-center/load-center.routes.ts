/*
 * Maps the load center's addresses to pages that are loaded on demand. The paths are flat and
 * written out in full, with the panel, breaker or position as a parameter where a page needs one.
 * The bare path leads to the dashboard, whose guard can send the visit on to the dashboard of a
 * single panel.
 */
import { Route, Routes } from '@angular/router';
import { loadCenterDashboardEntryGuard } from './guards/dashboard-entry.guard';

/**
 * The redirect needs the full match: by default a path matches as a prefix, and this first entry
 * would then also catch load-center/events and the other paths below it.
 */
export const loadCenterRoutes: Routes = [
  { path: 'load-center', pathMatch: 'full', redirectTo: 'load-center/dashboard' },
  {
    path: 'load-center/dashboard',
    data: { followsHome: true },
    canActivate: [loadCenterDashboardEntryGuard],
    // Activation loads this page only after the guard has let the visit through.
    loadComponent: () => import('./pages/dashboard/dashboard.page').then((m) => m.LoadCenterDashboardPage),
  },
  {
    path: 'load-center/events',
    loadComponent: () => import('./pages/events/events.page').then((m) => m.LoadCenterEventsPage),
  },
  {
    path: 'load-center/settings',
    loadComponent: () => import('./pages/settings/settings.page').then((m) => m.LoadCenterSettingsPage),
  },
  {
    path: 'load-center/panels',
    data: { followsHome: true },
    loadComponent: () => import('./pages/panels/panels.page').then((m) => m.LoadCenterPanelsPage),
  },
  {
    path: 'load-center/panel-help-offline',
    loadComponent: () =>
      import('./pages/panel-help-offline/panel-help-offline.page').then((m) => m.LoadCenterPanelHelpOfflinePage),
  },
  {
    path: 'load-center/panel-dashboard/:panelId',
    loadComponent: () =>
      import('./pages/panel-dashboard/panel-dashboard.page').then((m) => m.LoadCenterPanelDashboardPage),
  },
  {
    path: 'load-center/panel-events/:panelId',
    // The same page as load-center/events, here with the id of one panel in the path.
    loadComponent: () => import('./pages/events/events.page').then((m) => m.LoadCenterEventsPage),
  },
  {
    path: 'load-center/panel-settings/:panelId',
    loadComponent: () =>
      import('./pages/panel-settings/panel-settings.page').then((m) => m.LoadCenterPanelSettingsPage),
  },
  {
    path: 'load-center/panel-breakers/:panelId',
    loadComponent: () =>
      import('./pages/panel-breakers/panel-breakers.page').then((m) => m.LoadCenterPanelBreakersPage),
  },
  {
    path: 'load-center/panel-breakers/:panelId/breaker-settings/:breakerId',
    loadComponent: () =>
      import('./pages/breaker-settings/breaker-settings.page').then((m) => m.LoadCenterPanelBreakerSettingsPage),
  },
  {
    path: 'load-center/panel-breakers/:panelId/create-virtual-breaker/:position',
    // Path parameters are text, so position 7 arrives as the string "7".
    loadComponent: () =>
      import('./pages/create-virtual-breaker/create-virtual-breaker.page').then(
        (m) => m.LoadCenterCreateVirtualBreakerPage,
      ),
  },
];

/** A panel's directory can be typed in, so this page needs no home. */
export const panelDirectoryRoute: Route = {
  path: 'load-center-utility',
  loadComponent: () => import('./pages/utility/utility.page').then((m) => m.LoadCenterUtilityPage),
};
