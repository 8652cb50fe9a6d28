/*
 * Maps the name of each modal page to a function that imports its module and resolves to its
 * class. The import runs only when the function is called, so listing a page here doesn't load its
 * code at the start. A failed import rejects the promise, and the caller has to deal with that.
 * The record type demands an entry for every `ModalPageName` and refuses other keys, so a new name
 * has to join both places.
 */
import type { Type } from '@angular/core';
import type { ModalPageName } from '../ui/modals/modal-modules-bundle';

/** The pages that open as modals, each fetched when it is wanted. A new one joins here, by the alphabet. */
export const modalPages: Record<ModalPageName, () => Promise<Type<unknown>>> = {
  // `import()` resolves to the whole module, so `then` picks the class out of its exports. The
  // path stays a literal string, because the bundler needs to read it to split the page off.
  BreakerNameModalComponent: () =>
    import('../load-center/pages/breaker-name-modal/breaker-name-modal.component').then(
      (m) => m.BreakerNameModalComponent,
    ),
  ConnectionDownModalPage: () =>
    import('../ui/modals/connection-down/connection-down-modal.page').then((m) => m.ConnectionDownModalPage),
  ControlModalPage: () => import('../devices/pages/control-modal/control-modal.page').then((m) => m.ControlModalPage),
  DeveloperRealtimeDiagnosticsModalPage: () =>
    import('../developer/pages/realtime-diagnostics-modal/realtime-diagnostics-modal.page').then(
      (m) => m.DeveloperRealtimeDiagnosticsModalPage,
    ),
  DeviceIconSelectorModalPage: () =>
    import('../devices/pages/device-icon-selector-modal/device-icon-selector-modal.page').then(
      (m) => m.DeviceIconSelectorModalPage,
    ),
  DeviceRoomSelectorModalPage: () =>
    import('../enrollment/pages/device-room-selector-modal/device-room-selector-modal.page').then(
      (m) => m.DeviceRoomSelectorModalPage,
    ),
  DimmerModalPage: () => import('../devices/pages/dimmer-modal/dimmer-modal.page').then((m) => m.DimmerModalPage),
  FanSpeedModalPage: () =>
    import('../devices/pages/fan-speed-modal/fan-speed-modal.page').then((m) => m.FanSpeedModalPage),
  EasyLoginInfoNotePage: () =>
    import('../account/pages/easy-login-info-note/easy-login-info-note.page').then((m) => m.EasyLoginInfoNotePage),
  // The key follows the exported class, not the file: `troubleshooting-modal.page` exports
  // `EnrollmentTroubleshootingModalPage`.
  EnrollmentTroubleshootingModalPage: () =>
    import('../enrollment/pages/troubleshooting-modal/troubleshooting-modal.page').then(
      (m) => m.EnrollmentTroubleshootingModalPage,
    ),
  // This page belongs to the shell itself; the path goes up and comes back into the same folder.
  IntroductoryFeaturesCarouselPage: () =>
    import('../shell/pages/introductory-features-carousel/introductory-features-carousel.page').then(
      (m) => m.IntroductoryFeaturesCarouselPage,
    ),
  LoadCenterBreakerSetupModalPage: () =>
    import('../load-center-setup/pages/breaker-setup-modal/breaker-setup-modal.page').then(
      (m) => m.LoadCenterBreakerSetupModalPage,
    ),
  LoadCenterOfflineWarningPage: () =>
    import('../load-center/pages/offline-warning/offline-warning.page').then((m) => m.LoadCenterOfflineWarningPage),
  LocalWifiOtaUpdateModalPage: () =>
    import('../firmware/pages/local-wifi-ota-update-modal/local-wifi-ota-update-modal.page').then(
      (m) => m.LocalWifiOtaUpdateModalPage,
    ),
  ResidenceDropdownSelectionModalPage: () =>
    import('../residences/pages/residence-dropdown-selection-modal/residence-dropdown-selection-modal.page').then(
      (m) => m.ResidenceDropdownSelectionModalPage,
    ),
  SwitchModalPage: () => import('../devices/pages/switch-modal/switch-modal.page').then((m) => m.SwitchModalPage),
  // The two imports at the top are types only and vanish when compiled, so this map pulls in no
  // modal code by itself.
  WifiBridgeRequiredModalPage: () =>
    import('../enrollment/pages/wifi-bridge-required-modal/wifi-bridge-required-modal.page').then(
      (m) => m.WifiBridgeRequiredModalPage,
    ),
};
