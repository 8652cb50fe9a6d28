import { Routes } from '@angular/router';
import { nativeOnly } from '../enrollment/guards/enrollment-native-only.guard';
import { notBuilt } from '../ui/not-built/not-built.page';

export const loadCenterSetupRoutes: Routes = [
  notBuilt(
    'load-center/add-breakers-wizard/breaker-discovery/:panelId',
    'LoadCenterAddBreakersWizardBreakerDiscoveryPage',
  ),
  notBuilt(
    'load-center/add-breakers-wizard/breaker-setup/:iterationIndex',
    'LoadCenterAddBreakersWizardBreakerSetupPage',
  ),
  notBuilt(
    'load-center/add-breakers-wizard/breaker-setup-complete',
    'LoadCenterAddBreakersWizardBreakerSetupCompletePage',
  ),
  {
    path: 'load-center/position-assignment-wizard',
    pathMatch: 'full',
    redirectTo: 'load-center/position-assignment-wizard/preflight',
  },
  notBuilt('load-center/position-assignment-wizard/preflight', 'LoadCenterPositionAssignmentPreflightPage'),
  notBuilt('load-center/position-assignment-wizard/resolver', 'LoadCenterPositionAssignmentResolverPage'),
  {
    path: 'load-center/position-conflict-wizard',
    pathMatch: 'full',
    redirectTo: 'load-center/position-conflict-wizard/preflight',
  },
  notBuilt('load-center/position-conflict-wizard/preflight', 'LoadCenterPositionConflictPreflightPage'),
  notBuilt('load-center/position-conflict-wizard/resolver', 'LoadCenterPositionConflictResolverPage'),
  { path: 'enrollment/load-center', pathMatch: 'full', redirectTo: 'enrollment/load-center/preflight-setup' },
  ...nativeOnly([
    notBuilt('enrollment/load-center/preflight-setup', 'LoadCenterEnrollmentPreflightSetupPage'),
    notBuilt('enrollment/load-center/preflight-ble-check', 'LoadCenterEnrollmentPreflightBleCheckPage'),
    notBuilt('enrollment/load-center/open-wifi-settings', 'LoadCenterEnrollmentOpenWifiSettingsPage'),
    notBuilt('enrollment/load-center/select-direct-connection', 'LoadCenterEnrollmentSelectDirectConnectionPage'),
    notBuilt('enrollment/load-center/load-center-enrollment-not-available', 'LoadCenterEnrollmentNotAvailablePage'),
    notBuilt('enrollment/load-center/factory-reset', 'LoadCenterEnrollmentFactoryResetPage'),
    notBuilt('enrollment/load-center/update-required', 'LoadCenterEnrollmentUpdateRequiredPage'),
    notBuilt('enrollment/load-center/hub-replacement-fork', 'LoadCenterEnrollmentHubReplacementForkPage'),
    notBuilt('enrollment/load-center/wifi-ethernet-fork', 'LoadCenterEnrollmentWifiEthernetForkPage'),
    notBuilt('enrollment/load-center/ethernet-instructions', 'LoadCenterEnrollmentEthernetInstructionsPage'),
    notBuilt('enrollment/load-center/select-wifi-network', 'LoadCenterEnrollmentSelectWifiNetworkPage'),
    notBuilt('enrollment/load-center/enter-wifi-password', 'LoadCenterEnrollmentEnterWifiPasswordPage'),
    notBuilt('enrollment/load-center/network-join/:joinType', 'LoadCenterEnrollmentNetworkJoinPage'),
    notBuilt('enrollment/load-center/weak-wifi-signal-detected', 'LoadCenterEnrollmentWeakWifiSignalDetectedPage'),
    notBuilt('enrollment/load-center/installer-fork', 'LoadCenterEnrollmentInstallerForkPage'),
    notBuilt('enrollment/load-center/select-residence', 'LoadCenterEnrollmentSelectResidencePage'),
    notBuilt('enrollment/load-center/setup-complete', 'LoadCenterEnrollmentSetupCompletePage'),
    notBuilt('enrollment/load-center/breaker-setup-complete', 'LoadCenterEnrollmentBreakerSetupCompletePage'),
    notBuilt('enrollment/load-center/panel-view', 'LoadCenterEnrollmentPanelViewPage'),
  ]),
];
