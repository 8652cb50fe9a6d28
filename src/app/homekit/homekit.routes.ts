import { Routes } from '@angular/router';
import { notBuilt } from '../ui/not-built/not-built.page';

export const homekitRoutes: Routes = [
  {
    path: 'homekit/onboarding',
    loadChildren: () => import('./homekit-onboarding.routes').then((m) => m.homekitOnboardingRoutes),
  },
  {
    path: 'homekit/landing',
    loadChildren: () => import('./homekit-landing.routes').then((m) => m.homekitLandingRoutes),
  },
  notBuilt('homekit/system-updates', 'HomekitSystemUpdatesPage'),
  notBuilt('homekit/device-settings/:accessoryId', 'HomekitDeviceSettingsPage'),
  notBuilt('homekit/device-advanced-settings/:accessoryId', 'HomekitDeviceAdvancedSettingsPage'),
  notBuilt('homekit/enrollment/device-type-selection', 'HomekitEnrollmentDeviceTypeSelectionPage'),
  notBuilt('homekit/enrollment/device-generation-selection', 'HomekitEnrollmentDeviceGenerationSelectionPage'),
  notBuilt('homekit/enrollment/preflight-check', 'HomekitEnrollmentPreflightCheckPage'),
  notBuilt('homekit/enrollment/preflight-help', 'HomekitEnrollmentPreflightHelpPage'),
  notBuilt('homekit/enrollment/device-join', 'HomekitEnrollmentDeviceJoinPage'),
  notBuilt('homekit/enrollment/setup-complete', 'HomekitEnrollmentSetupCompletePage'),
  notBuilt('homekit/enrollment/select-bridge-peripheral', 'HomekitEnrollmentSelectBridgePeripheralPage'),
  notBuilt('homekit/enrollment/select-wifi-bridge', 'HomekitEnrollmentSelectWifiBridgePage'),
  notBuilt('homekit/enrollment/bridge-peripheral-join', 'HomekitEnrollmentBridgePeripheralJoinPage'),
];
