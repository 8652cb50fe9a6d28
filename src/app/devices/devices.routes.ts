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
  notBuilt('iot-switch-settings/:id', 'IotSwitchSettingsPage'),
  notBuilt('iot-switch-advanced-settings/:id', 'IotSwitchAdvancedSettingsPage'),
  notBuilt('iot-switch-select-icon/:id', 'IotSwitchSelectIconPage'),
  notBuilt('iot-switch-select-room/:id', 'IotSwitchSelectRoomPage'),
  notBuilt('iot-switches-without-room', 'IotSwitchesWithoutRoomPage'),
  notBuilt('iot-bridges', 'IotBridgesPage'),
  notBuilt('iot-bridge-settings/:id', 'IotBridgeSettingsPage'),
  notBuilt('iot-mma-settings/:id', 'IotMmaSettingsPage'),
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
