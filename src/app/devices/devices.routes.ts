/*
 * Maps addresses to the pages for switches, bridges, metering accessories, the button wizards and
 * the engraving wizard. The router compares an address with the entries from top to bottom, and on
 * a match calls that entry's loadComponent, which imports the page's module and hands back the
 * component class. Until then a page's code isn't loaded, so the list itself stays cheap to
 * import. Steps of a wizard are separate entries that share nothing here but the value in their
 * address.
 */
import { Routes } from '@angular/router';

/**
 * The fixed segments differ from entry to entry, so no address fits two of them and their order
 * doesn't matter. That changes once an entry starts with a parameter or a wildcard, which would
 * have to stand after the fixed ones.
 */
export const devicesRoutes: Routes = [
  {
    path: 'devices-on',
    // The import takes a literal path so that the build can split the page into a chunk of its
    // own. A static import of the same page elsewhere in the main bundle would undo that.
    loadComponent: () => import('./pages/devices-on/devices-on.page').then((m) => m.DevicesOnPage),
  },
  {
    path: 'devices-off',
    loadComponent: () => import('./pages/devices-off/devices-off.page').then((m) => m.DevicesOffPage),
  },
  {
    path: 'iot-switch-settings/:id',
    // The id reaches the page as text under the name written in the path. Without it, as in
    // "iot-switch-settings" alone, the address matches no entry.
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
  {
    path: 'reconfigure-button-selection/:id',
    loadComponent: () =>
      import('./pages/button-wizard/reconfigure-button-selection/reconfigure-button-selection.page').then(
        (m) => m.ReconfigureButtonSelectionPage,
      ),
  },
  {
    path: 'button-type-selection/:id',
    loadComponent: () =>
      import('./pages/button-wizard/button-type-selector/button-type-selector.page').then(
        (m) => m.ButtonTypeSelectorPage,
      ),
  },
  {
    path: 'button-summary/:id',
    loadComponent: () =>
      import('./pages/button-wizard/button-summary/button-summary.page').then((m) => m.ButtonSummaryPage),
  },
  {
    path: 'new-activity-wizard/:buttonId',
    // The parameter is called buttonId here and plain id in other wizard steps. A page finds the
    // value only under the name in its own path, so renaming one means changing the page as well.
    loadComponent: () =>
      import('./pages/button-wizard/new-activity-wizard/new-activity-wizard.page').then((m) => m.NewActivityWizardPage),
  },
  {
    path: 'activity-configuration-summary/:buttonId',
    loadComponent: () =>
      import('./pages/button-wizard/activity-configuration-summary/activity-configuration-summary.page').then(
        (m) => m.ActivityConfigurationSummaryPage,
      ),
  },
  {
    path: 'new-group-wizard/:buttonId',
    loadComponent: () =>
      import('./pages/button-wizard/new-group-wizard/new-group-wizard.page').then((m) => m.NewGroupWizardPage),
  },
  {
    path: 'group-configuration-summary/:id',
    // Takes id, although new-group-wizard before it takes buttonId.
    loadComponent: () =>
      import('./pages/button-wizard/group-configuration-summary/group-configuration-summary.page').then(
        (m) => m.GroupConfigurationSummaryPage,
      ),
  },
  {
    path: 'new-toggle-wizard/:buttonId',
    // The class taken from this module ends in Model, unlike the other pages' classes.
    loadComponent: () =>
      import('./pages/button-wizard/new-toggle-wizard/new-toggle-wizard.page').then((m) => m.NewToggleWizardModel),
  },
  {
    path: 'toggle-configuration-summary/:buttonId',
    loadComponent: () =>
      import('./pages/button-wizard/toggle-configuration-summary/toggle-configuration-summary.page').then(
        (m) => m.ToggleConfigurationSummaryPage,
      ),
  },
  {
    path: 'four-button-controller/engraving-wizard/edit-button-names/:id',
    // The whole path is one flat route of four segments, not a nest of child routes, so
    // "four-button-controller" alone leads nowhere in this list.
    loadComponent: () =>
      import('./pages/engraving-wizard/engraving-wizard-edit-button-names/engraving-wizard-edit-button-names.page').then(
        (m) => m.EngravingWizardEditButtonNamesPage,
      ),
  },
  {
    path: 'four-button-controller/engraving-wizard/select-color-change-kit/:id',
    loadComponent: () =>
      import('./pages/engraving-wizard/engraving-wizard-select-color-change-kit/engraving-wizard-select-color-change-kit.page').then(
        (m) => m.EngravingWizardSelectColorChangeKitPage,
      ),
  },
  {
    path: 'enrollment/four-button-controller/button-selection/:id',
    loadComponent: () =>
      import('./pages/button-wizard/four-button-controller-enrollment-button-selection/four-button-controller-enrollment-button-selection.page').then(
        (m) => m.FourButtonControllerEnrollmentButtonSelectionPage,
      ),
  },
];
