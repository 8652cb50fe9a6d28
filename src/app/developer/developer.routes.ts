/*
 * Defines two separate sets of lazily loaded pages, both below the path "development" and both
 * wrapped by the same guard. Each is exported on its own, so a router can register one without the
 * other. If both are registered, an address that fits no child of the first is tried against the
 * second. A new page belongs in one of the two lists; behindGate then covers it without further
 * work.
 */
import { Routes } from '@angular/router';
import { DevelopmentAccessGuard } from './guards/development-access.guard';

/**
 * An empty path is a prefix of every address, so pathMatch "full" is what limits the redirect to
 * the bare "/development".
 */
const pages: Routes = [
  { path: '', pathMatch: 'full', redirectTo: 'dashboard' },
  {
    path: 'dashboard',
    // The import runs when the route is first opened, which keeps the page out of the code loaded
    // at the start. Its module has a named export, so `then` has to pick the class.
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
  {
    path: 'panel-view-tester',
    loadComponent: () => import('./pages/panel-view-tester/panel-view-tester.page').then((m) => m.PanelViewTesterPage),
  },
  {
    path: 'debug-playground',
    loadComponent: () => import('./pages/debug-playground/debug-playground.page').then((m) => m.DebugPlaygroundPage),
  },
  {
    path: 'load-center-graph-testing',
    loadComponent: () =>
      import('./pages/load-center-graph-testing/load-center-graph-testing.page').then(
        (m) => m.LoadCenterGraphTestingPage,
      ),
  },
  {
    path: 'image-roster',
    loadComponent: () => import('./pages/image-roster/image-roster.page').then((m) => m.ImageRosterPage),
  },
  {
    path: 'local-wifi-ota-homekit',
    // Segments are compared whole, so this path and "local-wifi-ota" among the record pages don't
    // catch each other's addresses.
    loadComponent: () =>
      import('./pages/local-wifi-ota-homekit/local-wifi-ota-homekit.page').then((m) => m.LocalWifiOtaHomekitPage),
  },
  {
    path: 'homekit-testing',
    loadComponent: () => import('./pages/homekit-testing/homekit-testing.page').then((m) => m.HomekitTestingPage),
  },
  {
    path: 'network-api-discovery',
    loadComponent: () =>
      import('./pages/network-api-discovery/network-api-discovery.page').then((m) => m.NetworkApiDiscoveryPage),
  },
  {
    path: 'debug-ble-device-list',
    loadComponent: () =>
      import('./pages/debug-ble-device-list/debug-ble-device-list.page').then((m) => m.DebugBleDeviceListPage),
  },
  {
    path: 'component-roster',
    loadComponent: () => import('./pages/component-roster/component-roster.page').then((m) => m.ComponentRosterPage),
  },
  {
    path: 'biometrics-testing',
    loadComponent: () =>
      import('./pages/biometrics-testing/biometrics-testing.page').then((m) => m.BiometricsTestingPage),
  },
  {
    path: 'error-handler-testing',
    loadComponent: () =>
      import('./pages/error-handler-testing/error-handler-testing.page').then((m) => m.ErrorHandlerTestingPage),
  },
];

/**
 * The redirect comes first and would also seize the longer addresses below it, the dashboard's
 * included, if it matched by prefix.
 */
const recordPages: Routes = [
  { path: 'load-center-panel-editor', pathMatch: 'full', redirectTo: 'load-center-panel-editor/dashboard' },
  {
    path: 'load-center-panel-editor/dashboard',
    loadComponent: () =>
      import('./pages/load-center-panel-editor/dashboard/dashboard.page').then((m) => m.DashboardPage),
  },
  {
    path: 'load-center-panel-editor/panels/:panelId',
    // "panels/A/breakers" also begins like this path but leaves a segment over. A route without
    // children doesn't match then, and the router goes on to the next one.
    loadComponent: () =>
      import('./pages/load-center-panel-editor/panel-settings/panel-settings.page').then((m) => m.PanelSettingsPage),
  },
  {
    path: 'load-center-panel-editor/panels/:panelId/breakers',
    loadComponent: () =>
      import('./pages/load-center-panel-editor/panel-breakers/panel-breakers.page').then((m) => m.PanelBreakersPage),
  },
  {
    path: 'load-center-panel-editor/panels/:panelId/breakers/:breakerId',
    // "panels/A/breakers/7" hands over panelId "A" and breakerId "7", both as text.
    loadComponent: () =>
      import('./pages/load-center-panel-editor/breaker-settings/breaker-settings.page').then(
        (m) => m.BreakerSettingsPage,
      ),
  },
  {
    path: 'local-wifi-ota',
    loadComponent: () => import('./pages/local-wifi-ota/local-wifi-ota.page').then((m) => m.LocalWifiOtaPage),
  },
  {
    path: 'iot-switch-mock-list',
    loadComponent: () =>
      import('./pages/iot-switch-mock-list/iot-switch-mock-list.page').then((m) => m.IotSwitchMockListPage),
  },
  {
    path: 'iot-switch-mock-settings/:id',
    loadComponent: () =>
      import('./pages/iot-switch-mock-settings/iot-switch-mock-settings.page').then((m) => m.IotSwitchMockSettingsPage),
  },
  {
    path: 'iot-bridge-node-removal/:bridgeId',
    // The router hands the value over under the name written here: bridgeId, whereas the mock
    // settings use id.
    loadComponent: () =>
      import('./pages/iot-bridge-node-removal/iot-bridge-node-removal.page').then((m) => m.IotBridgeNodeRemovalPage),
  },
];

/**
 * The three hooks cover different moments. canMatch decides whether the path exists at all,
 * canActivate runs on entering the area, and canActivateChild runs on moving between its pages,
 * when the parent route stays active and canActivate isn't asked again. Dropping the last would
 * leave an already opened area open after a change of cloud.
 */
const behindGate = (children: Routes): Routes => [
  {
    path: 'development',
    canMatch: [DevelopmentAccessGuard],
    canActivate: [DevelopmentAccessGuard],
    canActivateChild: [DevelopmentAccessGuard],
    children,
  },
];

export const developerRoutes = behindGate(pages);
/** The pages that show a person's own records. */
export const developerRecordRoutes = behindGate(recordPages);
