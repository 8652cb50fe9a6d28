import { Routes } from '@angular/router';
import { notBuilt } from '../ui/not-built/not-built.page';

export const homekitRoutes: Routes = [
  { path: 'homekit/onboarding', pathMatch: 'full', redirectTo: 'homekit/onboarding/compatibility-info' },
  notBuilt('homekit/onboarding/compatibility-info', 'HomekitOnboardingCompatibilityInfoPage'),
  notBuilt('homekit/onboarding/select-usage-mode', 'HomekitOnboardingSelectUsageModePage'),
  notBuilt('homekit/onboarding/usage-mode-homekit-only', 'HomekitOnboardingUsageModeHomekitOnlyPage'),
  notBuilt('homekit/onboarding/usage-mode-mixed', 'HomekitOnboardingUsageModeMixedPage'),
  notBuilt('homekit/landing', 'HomekitLandingPage'),
  notBuilt('homekit/landing/devices', 'HomekitLandingDevicesPage'),
  notBuilt('homekit/landing/activities', 'HomekitLandingActivitiesPage'),
  notBuilt('homekit/landing/schedules', 'HomekitLandingSchedulesPage'),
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
