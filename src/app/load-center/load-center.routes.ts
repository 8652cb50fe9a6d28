import { Routes } from '@angular/router';
import { notBuilt } from '../ui/not-built/not-built.page';
import { loadCenterDashboardEntryGuard } from './guards/dashboard-entry.guard';

export const loadCenterRoutes: Routes = [
  { path: 'load-center', pathMatch: 'full', redirectTo: 'load-center/dashboard' },
  {
    path: 'load-center/dashboard',
    canActivate: [loadCenterDashboardEntryGuard],
    loadComponent: () => import('./pages/dashboard/dashboard.page').then((m) => m.LoadCenterDashboardPage),
  },
  notBuilt('load-center/events', 'LoadCenterEventsPage'),
  notBuilt('load-center/settings', 'LoadCenterSettingsPage'),
  notBuilt('load-center/panels', 'LoadCenterPanelsPage'),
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
  notBuilt('load-center/panel-events/:panelId', 'LoadCenterPanelEventsPage'),
  notBuilt('load-center/panel-settings/:panelId', 'LoadCenterPanelSettingsPage'),
  {
    path: 'load-center/panel-breakers/:panelId',
    loadComponent: () =>
      import('./pages/panel-breakers/panel-breakers.page').then((m) => m.LoadCenterPanelBreakersPage),
  },
  notBuilt('load-center/panel-breakers/:panelId/breaker-settings/:breakerId', 'LoadCenterPanelBreakerSettingsPage'),
  notBuilt(
    'load-center/panel-breakers/:panelId/create-virtual-breaker/:position',
    'LoadCenterCreateVirtualBreakerPage',
  ),
  notBuilt('load-center-utility', 'LoadCenterUtilityPage'),
];
