import { Routes } from '@angular/router';
import { notBuilt } from '../ui/not-built/not-built.page';

export const loadCenterRoutes: Routes = [
  { path: 'load-center', pathMatch: 'full', redirectTo: 'load-center/dashboard' },
  notBuilt('load-center/dashboard', 'LoadCenterDashboardPage'),
  notBuilt('load-center/events', 'LoadCenterEventsPage'),
  notBuilt('load-center/settings', 'LoadCenterSettingsPage'),
  notBuilt('load-center/panels', 'LoadCenterPanelsPage'),
  notBuilt('load-center/panel-help-offline', 'LoadCenterPanelHelpOfflinePage'),
  notBuilt('load-center/panel-dashboard/:panelId', 'LoadCenterPanelDashboardPage'),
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
