/*
 * Lists the steps of the HomeKit enrollment wizard, each loading its page only when it is first
 * opened. Apart from the first, every step has a guard that checks the enrollment context for what
 * an earlier step chose and otherwise leads back to the start.
 */
import { Routes } from '@angular/router';
import { needsChoice } from './guards/needs-choice.guard';

/**
 * Shared by the steps that need nothing beyond the model. The function reads the context each time
 * a guard runs, not when this list is built.
 */
const needsModel = needsChoice((context) => context.targetModelType);

export const homekitEnrollmentRoutes: Routes = [
  {
    path: 'device-type-selection',
    // This step has no guard because the others redirect to it; one that failed here would
    // redirect to itself.
    loadComponent: () =>
      import('./pages/enrollment/device-type-selection/device-type-selection.page').then(
        (m) => m.HomekitEnrollmentDeviceTypeSelectionPage,
      ),
  },
  {
    path: 'device-generation-selection',
    canActivate: needsChoice((context) => context.preliminaryModelType),
    // Checks the preliminary model, not the target model that most later steps require.
    loadComponent: () =>
      import('./pages/enrollment/device-generation-selection/device-generation-selection.page').then(
        (m) => m.HomekitEnrollmentDeviceGenerationSelectionPage,
      ),
  },
  {
    path: 'preflight-check',
    canActivate: needsModel,
    loadComponent: () =>
      import('./pages/enrollment/preflight-check/preflight-check.page').then(
        (m) => m.HomekitEnrollmentPreflightCheckPage,
      ),
  },
  {
    path: 'preflight-help',
    canActivate: needsModel,
    loadComponent: () =>
      import('./pages/enrollment/preflight-help/preflight-help.page').then((m) => m.HomekitEnrollmentPreflightHelpPage),
  },
  {
    path: 'device-join',
    canActivate: needsModel,
    loadComponent: () =>
      import('./pages/enrollment/device-join/device-join.page').then((m) => m.HomekitEnrollmentDeviceJoinPage),
  },
  {
    path: 'select-bridge-peripheral',
    canActivate: needsModel,
    loadComponent: () =>
      import('./pages/enrollment/select-bridge-peripheral/select-bridge-peripheral.page').then(
        (m) => m.HomekitEnrollmentSelectBridgePeripheralPage,
      ),
  },
  {
    path: 'select-wifi-bridge',
    canActivate: needsChoice((context) => context.targetAccessory),
    // Needs the accessory itself; a chosen model alone doesn't open this step.
    loadComponent: () =>
      import('./pages/enrollment/select-wifi-bridge/select-wifi-bridge.page').then(
        (m) => m.HomekitEnrollmentSelectWifiBridgePage,
      ),
  },
  {
    path: 'bridge-peripheral-join',
    canActivate: needsChoice((context) => context.targetBridgePeripherals.length),
    // The guard tests for truthiness, and an empty array is truthy, hence the length: 0 leads back
    // to the start, 2 lets the step open.
    loadComponent: () =>
      import('./pages/enrollment/bridge-peripheral-join/bridge-peripheral-join.page').then(
        (m) => m.HomekitEnrollmentBridgePeripheralJoinPage,
      ),
  },
  {
    path: 'setup-complete',
    canActivate: needsModel,
    loadComponent: () =>
      import('./pages/enrollment/setup-complete/setup-complete.page').then((m) => m.HomekitEnrollmentSetupCompletePage),
  },
];
