import { Routes } from '@angular/router';
import { notBuilt } from '../ui/not-built/not-built.page';
import { nativeOnly } from './guards/enrollment-native-only.guard';

export const enrollmentRoutes: Routes = [
  { path: 'enrollment', pathMatch: 'full', redirectTo: 'enrollment/device-type-selection' },
  { path: 'enrollment/vantra-smart', pathMatch: 'full', redirectTo: 'enrollment/vantra-smart/preflight-check' },
  {
    path: 'enrollment/generation-selection',
    loadComponent: () =>
      import('./pages/generation-selection/generation-selection.page').then(
        (m) => m.EnrollmentDeviceGenerationSelectionPage,
      ),
  },
  {
    path: 'enrollment/download-mobile-app',
    loadComponent: () =>
      import('./pages/download-mobile-app/download-mobile-app.page').then((m) => m.EnrollmentDownloadMobileAppPage),
  },
  ...nativeOnly([
    {
      path: 'enrollment/device-type-selection',
      loadComponent: () =>
        import('./pages/device-type-selection/device-type-selection.page').then(
          (m) => m.EnrollmentDeviceTypeSelectionPage,
        ),
    },
    notBuilt('enrollment/vantra-smart/preflight-check', 'VantraSmartEnrollmentPreflightCheckPage'),
    notBuilt('enrollment/vantra-smart/preflight-help', 'VantraSmartEnrollmentPreflightHelpPage'),
    notBuilt('enrollment/vantra-smart/preflight-help-generation', 'VantraSmartEnrollmentPreflightHelpGenerationPage'),
    notBuilt('enrollment/vantra-smart/open-wifi-settings', 'VantraSmartEnrollmentOpenWifiSettingsPage'),
    notBuilt('enrollment/vantra-smart/select-wifi-device', 'VantraSmartEnrollmentSelectWifiDevicePage'),
    notBuilt(
      'enrollment/vantra-smart/select-wifi-network-skip-check',
      'VantraSmartEnrollmentSelectWifiNetworkSkipCheckPage',
    ),
    notBuilt('enrollment/vantra-smart/select-wifi-network', 'VantraSmartEnrollmentSelectWifiNetworkPage'),
    notBuilt('enrollment/vantra-smart/enter-wifi-password', 'VantraSmartEnrollmentEnterWifiPasswordPage'),
    notBuilt('enrollment/vantra-smart/network-join', 'VantraSmartEnrollmentNetworkJoinPage'),
    notBuilt('enrollment/vantra-smart/select-iot-bridge', 'VantraSmartEnrollmentSelectIotBridgePage'),
    notBuilt(
      'enrollment/vantra-smart/select-iot-bridge-peripheral',
      'VantraSmartEnrollmentSelectIotBridgePeripheralPage',
    ),
    notBuilt('enrollment/vantra-smart/bridge-peripheral-join', 'VantraSmartEnrollmentBridgePeripheralJoinPage'),
    notBuilt('enrollment/vantra-smart/bridge-peripherals-found', 'VantraSmartEnrollmentBridgePeripheralsFoundPage'),
    notBuilt('enrollment/vantra-smart/select-device-settings/:index', 'VantraSmartEnrollmentSelectDeviceSettingsPage'),
    notBuilt('enrollment/vantra-smart/enter-device-name', 'VantraSmartEnrollmentEnterDeviceNamePage'),
    notBuilt('enrollment/vantra-smart/select-device-icon', 'VantraSmartEnrollmentSelectDeviceIconPage'),
    notBuilt('enrollment/vantra-smart/select-device-room', 'VantraSmartEnrollmentSelectDeviceRoomPage'),
    notBuilt('enrollment/vantra-smart/login-with-amazon', 'VantraSmartEnrollmentLoginWithAmazonPage'),
    notBuilt('enrollment/vantra-smart/alexa-join', 'VantraSmartEnrollmentAlexaJoinPage'),
    notBuilt('enrollment/vantra-smart/alexa-setup-complete', 'VantraSmartEnrollmentAlexaSetupCompletePage'),
    notBuilt('enrollment/vantra-smart/setup-complete', 'VantraSmartEnrollmentSetupCompletePage'),
    notBuilt('enrollment/vantra-smart/bluetooth-ota', 'VantraSmartEnrollmentBluetoothOtaPage'),
  ]),
];
