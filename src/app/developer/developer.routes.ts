import { Route, Routes } from '@angular/router';
import { notBuilt } from '../ui/not-built/not-built.page';
import { DevelopmentAccessGuard } from './guards/development-access.guard';

const missing = (path: string, pageName: string): Route => ({ ...notBuilt(`development/${path}`, pageName), path });

const pages: Routes = [
  { path: '', pathMatch: 'full', redirectTo: 'dashboard' },
  {
    path: 'dashboard',
    loadComponent: () =>
      import('./pages/development-dashboard/development-dashboard.page').then((m) => m.DevelopmentDashboardPage),
  },
  { path: 'dev-pages', loadComponent: () => import('./pages/dev-pages/dev-pages.page').then((m) => m.DevPagesPage) },
  {
    path: 'permissions-testing',
    loadComponent: () =>
      import('./pages/permissions-testing/permissions-testing.page').then((m) => m.PermissionsTestingPage),
  },
  {
    path: 'rssi-testing',
    loadComponent: () => import('./pages/rssi-testing/rssi-testing.page').then((m) => m.RssiTestingPage),
  },
  { path: 'load-center-panel-editor', pathMatch: 'full', redirectTo: 'load-center-panel-editor/dashboard' },
  missing('load-center-panel-editor/dashboard', 'DashboardPage'),
  missing('load-center-panel-editor/panels/:panelId', 'PanelSettingsPage'),
  missing('load-center-panel-editor/panels/:panelId/breakers', 'PanelBreakersPage'),
  missing('load-center-panel-editor/panels/:panelId/breakers/:breakerId', 'BreakerSettingsPage'),
  missing('panel-view-tester', 'PanelViewTesterPage'),
  missing('debug-playground', 'DebugPlaygroundPage'),
  missing('load-center-graph-testing', 'LoadCenterGraphTestingPage'),
  missing('image-roster', 'ImageRosterPage'),
  missing('local-wifi-ota', 'LocalWifiOtaPage'),
  missing('local-wifi-ota-homekit', 'LocalWifiOtaHomekitPage'),
  missing('homekit-testing', 'HomekitTestingPage'),
  missing('network-api-discovery', 'NetworkApiDiscoveryPage'),
  {
    path: 'debug-ble-device-list',
    loadComponent: () =>
      import('./pages/debug-ble-device-list/debug-ble-device-list.page').then((m) => m.DebugBleDeviceListPage),
  },
  missing('component-roster', 'ComponentRosterPage'),
  missing('iot-switch-mock-list', 'IotSwitchMockListPage'),
  missing('iot-switch-mock-settings/:id', 'IotSwitchMockSettingsPage'),
  missing('iot-bridge-node-removal/:bridgeId', 'IotBridgeNodeRemovalPage'),
  missing('biometrics-testing', 'BiometricsTestingPage'),
  missing('error-handler-testing', 'ErrorHandlerTestingPage'),
];

export const developerRoutes: Routes = [
  {
    path: 'development',
    canMatch: [DevelopmentAccessGuard],
    canActivate: [DevelopmentAccessGuard],
    canActivateChild: [DevelopmentAccessGuard],
    children: pages,
  },
];
