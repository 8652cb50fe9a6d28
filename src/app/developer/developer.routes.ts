import { Routes } from '@angular/router';
import { notBuilt } from '../ui/not-built/not-built.page';

export const developerRoutes: Routes = [
  { path: 'development', pathMatch: 'full', redirectTo: 'development/dashboard' },
  notBuilt('development/dashboard', 'DevelopmentDashboardPage'),
  notBuilt('development/load-center-panel-editor/dashboard', 'DashboardPage'),
  notBuilt('development/load-center-panel-editor/panels/:panelId', 'PanelSettingsPage'),
  notBuilt('development/load-center-panel-editor/panels/:panelId/breakers', 'PanelBreakersPage'),
  notBuilt('development/load-center-panel-editor/panels/:panelId/breakers/:breakerId', 'BreakerSettingsPage'),
  {
    path: 'development/load-center-panel-editor',
    pathMatch: 'full',
    redirectTo: 'development/load-center-panel-editor/dashboard',
  },
  notBuilt('development/dev-pages', 'DevPagesPage'),
  notBuilt('development/panel-view-tester', 'PanelViewTesterPage'),
  notBuilt('development/debug-playground', 'DebugPlaygroundPage'),
  notBuilt('development/load-center-graph-testing', 'LoadCenterGraphTestingPage'),
  notBuilt('development/image-roster', 'ImageRosterPage'),
  notBuilt('development/local-wifi-ota', 'LocalWifiOtaPage'),
  notBuilt('development/local-wifi-ota-homekit', 'LocalWifiOtaHomekitPage'),
  notBuilt('development/homekit-testing', 'HomekitTestingPage'),
  notBuilt('development/network-api-discovery', 'NetworkApiDiscoveryPage'),
  notBuilt('development/debug-ble-device-list', 'DebugBleDeviceListPage'),
  notBuilt('development/permissions-testing', 'PermissionsTestingPage'),
  notBuilt('development/rssi-testing', 'RssiTestingPage'),
  notBuilt('development/component-roster', 'ComponentRosterPage'),
  notBuilt('development/iot-switch-mock-list', 'IotSwitchMockListPage'),
  notBuilt('development/iot-switch-mock-settings/:id', 'IotSwitchMockSettingsPage'),
  notBuilt('development/iot-bridge-node-removal/:bridgeId', 'IotBridgeNodeRemovalPage'),
  notBuilt('development/biometrics-testing', 'BiometricsTestingPage'),
  notBuilt('development/error-handler-testing', 'ErrorHandlerTestingPage'),
];
