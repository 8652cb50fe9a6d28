import { Route, Routes } from '@angular/router';
import { nativeOnly } from './guards/enrollment-native-only.guard';
import { withinFlow } from './guards/running-flow.guard';

function step(name: string, loadComponent: Route['loadComponent']): Route {
  return { path: `enrollment/vantra-smart/${name}`, loadComponent };
}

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
    step('preflight-help', () =>
      import('./pages/vantra-smart/preflight-help/preflight-help.page').then(
        (m) => m.VantraSmartEnrollmentPreflightHelpPage,
      ),
    ),
    step('preflight-help-generation', () =>
      import('./pages/vantra-smart/preflight-help-generation/preflight-help-generation.page').then(
        (m) => m.VantraSmartEnrollmentPreflightHelpGenerationPage,
      ),
    ),
    step('select-device-icon', () =>
      import('./pages/vantra-smart/select-device-icon/select-device-icon.page').then(
        (m) => m.VantraSmartEnrollmentSelectDeviceIconPage,
      ),
    ),
    step('setup-complete', () =>
      import('./pages/vantra-smart/setup-complete/setup-complete.page').then(
        (m) => m.VantraSmartEnrollmentSetupCompletePage,
      ),
    ),
    ...withinFlow([
      step('preflight-check', () =>
        import('./pages/vantra-smart/preflight-check/preflight-check.page').then(
          (m) => m.VantraSmartEnrollmentPreflightCheckPage,
        ),
      ),
      step('open-wifi-settings', () =>
        import('./pages/vantra-smart/open-wifi-settings/open-wifi-settings.page').then(
          (m) => m.VantraSmartEnrollmentOpenWifiSettingsPage,
        ),
      ),
      step('select-wifi-device', () =>
        import('./pages/vantra-smart/select-wifi-device/select-wifi-device.page').then(
          (m) => m.VantraSmartEnrollmentSelectWifiDevicePage,
        ),
      ),
      step('select-wifi-network-skip-check', () =>
        import('./pages/vantra-smart/select-wifi-network-skip-check/select-wifi-network-skip-check.page').then(
          (m) => m.VantraSmartEnrollmentSelectWifiNetworkSkipCheckPage,
        ),
      ),
      step('select-wifi-network', () =>
        import('./pages/vantra-smart/select-wifi-network/select-wifi-network.page').then(
          (m) => m.VantraSmartEnrollmentSelectWifiNetworkPage,
        ),
      ),
      step('enter-wifi-password', () =>
        import('./pages/vantra-smart/enter-wifi-password/enter-wifi-password.page').then(
          (m) => m.VantraSmartEnrollmentEnterWifiPasswordPage,
        ),
      ),
      step('network-join', () =>
        import('./pages/vantra-smart/network-join/network-join.page').then(
          (m) => m.VantraSmartEnrollmentNetworkJoinPage,
        ),
      ),
      step('select-iot-bridge', () =>
        import('./pages/vantra-smart/select-iot-bridge/select-iot-bridge.page').then(
          (m) => m.VantraSmartEnrollmentSelectIotBridgePage,
        ),
      ),
      step('select-iot-bridge-peripheral', () =>
        import('./pages/vantra-smart/select-iot-bridge-peripheral/select-iot-bridge-peripheral.page').then(
          (m) => m.VantraSmartEnrollmentSelectIotBridgePeripheralPage,
        ),
      ),
      step('bridge-peripheral-join', () =>
        import('./pages/vantra-smart/bridge-peripheral-join/bridge-peripheral-join.page').then(
          (m) => m.VantraSmartEnrollmentBridgePeripheralJoinPage,
        ),
      ),
      step('bridge-peripherals-found', () =>
        import('./pages/vantra-smart/bridge-peripherals-found/bridge-peripherals-found.page').then(
          (m) => m.VantraSmartEnrollmentBridgePeripheralsFoundPage,
        ),
      ),
      step('select-device-settings/:index', () =>
        import('./pages/vantra-smart/select-device-settings/select-device-settings.page').then(
          (m) => m.VantraSmartEnrollmentSelectDeviceSettingsPage,
        ),
      ),
      step('enter-device-name', () =>
        import('./pages/vantra-smart/enter-device-name/enter-device-name.page').then(
          (m) => m.VantraSmartEnrollmentEnterDeviceNamePage,
        ),
      ),
      step('select-device-room', () =>
        import('./pages/vantra-smart/select-device-room/select-device-room.page').then(
          (m) => m.VantraSmartEnrollmentSelectDeviceRoomPage,
        ),
      ),
      step('login-with-amazon', () =>
        import('./pages/vantra-smart/login-with-amazon/login-with-amazon.page').then(
          (m) => m.VantraSmartEnrollmentLoginWithAmazonPage,
        ),
      ),
      step('alexa-join', () =>
        import('./pages/vantra-smart/alexa-join/alexa-join.page').then((m) => m.VantraSmartEnrollmentAlexaJoinPage),
      ),
      step('alexa-setup-complete', () =>
        import('./pages/vantra-smart/alexa-setup-complete/alexa-setup-complete.page').then(
          (m) => m.VantraSmartEnrollmentAlexaSetupCompletePage,
        ),
      ),
      step('bluetooth-ota', () =>
        import('../firmware/pages/bluetooth-ota/bluetooth-ota.page').then(
          (m) => m.VantraSmartEnrollmentBluetoothOtaPage,
        ),
      ),
    ]),
  ]),
];
