import { Routes } from '@angular/router';
import { notBuilt } from '../ui/not-built/not-built.page';

export const devicesRoutes: Routes = [
  {
    path: 'devices-on',
    loadComponent: () => import('./pages/devices-on/devices-on.page').then((m) => m.DevicesOnPage),
  },
  {
    path: 'devices-off',
    loadComponent: () => import('./pages/devices-off/devices-off.page').then((m) => m.DevicesOffPage),
  },
  {
    path: 'iot-switch-settings/:id',
    loadComponent: () =>
      import('./pages/iot-switch-settings/iot-switch-settings.page').then((m) => m.IotSwitchSettingsPage),
  },
  {
    path: 'iot-switch-advanced-settings/:id',
    loadComponent: () =>
      import('./pages/iot-switch-advanced-settings/iot-switch-advanced-settings.page').then(
        (m) => m.IotSwitchAdvancedSettingsPage,
      ),
  },
  {
    path: 'iot-switch-select-icon/:id',
    loadComponent: () =>
      import('./pages/iot-switch-select-icon/iot-switch-select-icon.page').then((m) => m.IotSwitchSelectIconPage),
  },
  {
    path: 'iot-switch-select-room/:id',
    loadComponent: () =>
      import('./pages/iot-switch-select-room/iot-switch-select-room.page').then((m) => m.IotSwitchSelectRoomPage),
  },
  {
    path: 'iot-switches-without-room',
    loadComponent: () =>
      import('./pages/iot-switches-without-room/iot-switches-without-room.page').then(
        (m) => m.IotSwitchesWithoutRoomPage,
      ),
  },
  {
    path: 'iot-bridges',
    loadComponent: () => import('./pages/iot-bridges/iot-bridges.page').then((m) => m.IotBridgesPage),
  },
  {
    path: 'iot-bridge-settings/:id',
    loadComponent: () =>
      import('./pages/iot-bridge-settings/iot-bridge-settings.page').then((m) => m.IotBridgeSettingsPage),
  },
  {
    path: 'iot-mma-settings/:id',
    loadComponent: () => import('./pages/iot-mma-settings/iot-mma-settings.page').then((m) => m.IotMmaSettingsPage),
  },
  notBuilt('reconfigure-button-selection/:id', 'ReconfigureButtonSelectionPage'),
  notBuilt('button-type-selection/:id', 'ButtonTypeSelectorPage'),
  notBuilt('button-summary/:id', 'ButtonSummaryPage'),
  notBuilt('new-activity-wizard/:buttonId', 'NewActivityWizardPage'),
  notBuilt('activity-configuration-summary/:buttonId', 'ActivityConfigurationSummaryPage'),
  notBuilt('new-group-wizard/:buttonId', 'NewGroupWizardPage'),
  notBuilt('group-configuration-summary/:id', 'GroupConfigurationSummaryPage'),
  notBuilt('new-toggle-wizard/:buttonId', 'NewToggleWizardModel'),
  notBuilt('toggle-configuration-summary/:buttonId', 'ToggleConfigurationSummaryPage'),
  notBuilt('four-button-controller/engraving-wizard/edit-button-names/:id', 'EngravingWizardEditButtonNamesPage'),
  notBuilt(
    'four-button-controller/engraving-wizard/select-color-change-kit/:id',
    'EngravingWizardSelectColorChangeKitPage',
  ),
  notBuilt(
    'enrollment/four-button-controller/button-selection/:id',
    'FourButtonControllerEnrollmentButtonSelectionPage',
  ),
];
