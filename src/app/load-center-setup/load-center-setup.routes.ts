/*
 * Maps the set-up URLs to pages in two lists: wizards for the breakers of an existing panel, and
 * the enrollment of a panel. Each page sits behind a dynamic import, so its code can be split from
 * the routes and fetched on demand. Where a guard is listed, it runs before the page is activated
 * and may answer with another URL. The bare wizard paths redirect to their preflight page with
 * pathMatch "full"; by prefix they would also catch the longer paths that follow them.
 */
import { Routes } from '@angular/router';
import { nativeOnly } from '../enrollment/guards/enrollment-native-only.guard';
import { breakerWalkGuard, chosenPanelGuard } from './guards/wizard-entry.guards';

/** The wizards for the breakers of a panel in the cloud. */
export const breakerWizardRoutes: Routes = [
  {
    path: 'load-center/add-breakers-wizard/breaker-discovery/:panelId',
    // Has no breakerWalkGuard, because that guard sends the user to the discovery when the found
    // breakers are lost; guarding this page the same way could redirect it to itself. The panel id
    // is in the URL, so a reload still knows which panel to search.
    loadComponent: () =>
      import('./pages/add-breakers/breaker-discovery/breaker-discovery.page').then(
        (m) => m.LoadCenterAddBreakersWizardBreakerDiscoveryPage,
      ),
  },
  {
    path: 'load-center/add-breakers-wizard/breaker-setup/:iterationIndex',
    canActivate: [breakerWalkGuard],
    // The guard checks that there are breakers to set up and that they belong to the remembered
    // panel. It does not look at iterationIndex, which arrives as text, so its range is for the
    // page to check. After a reload with panel "P1" in the history but no entries, the guard leads
    // to the discovery for "P1"; without a panel id it leads to the list of devices.
    loadComponent: () =>
      import('./pages/add-breakers/breaker-setup/breaker-setup.page').then(
        (m) => m.LoadCenterAddBreakersWizardBreakerSetupPage,
      ),
  },
  {
    path: 'load-center/add-breakers-wizard/breaker-setup-complete',
    canActivate: [breakerWalkGuard],
    // Guarded like the step before it, since it too depends on results that live in memory and are
    // gone after a reload.
    loadComponent: () =>
      import('./pages/add-breakers/breaker-setup-complete/breaker-setup-complete.page').then(
        (m) => m.LoadCenterAddBreakersWizardBreakerSetupCompletePage,
      ),
  },
  {
    path: 'load-center/position-assignment-wizard',
    pathMatch: 'full',
    redirectTo: 'load-center/position-assignment-wizard/preflight',
  },
  {
    path: 'load-center/position-assignment-wizard/preflight',
    canActivate: [chosenPanelGuard],
    // The guard waits for the session and, if no panel has the focus, loads the panels. It then
    // prefers the panel id kept in the history entry, provided that panel is known, and writes the
    // focused id back for the next reload. If there is still no focus, the user lands on the list
    // of devices.
    loadComponent: () =>
      import('./pages/position-assignment/preflight/preflight.page').then(
        (m) => m.LoadCenterPositionAssignmentPreflightPage,
      ),
  },
  {
    path: 'load-center/position-assignment-wizard/resolver',
    canActivate: [chosenPanelGuard],
    // Carries the guard itself because the routes are siblings: a reload here does not pass
    // through the preflight. Nothing in the routes forces the preflight to come first.
    loadComponent: () =>
      import('./pages/position-assignment/resolver/resolver.page').then(
        (m) => m.LoadCenterPositionAssignmentResolverPage,
      ),
  },
  {
    path: 'load-center/position-conflict-wizard',
    pathMatch: 'full',
    redirectTo: 'load-center/position-conflict-wizard/preflight',
  },
  {
    path: 'load-center/position-conflict-wizard/preflight',
    canActivate: [chosenPanelGuard],
    // The URL names no panel, so the page relies on the focus that the guard has set.
    loadComponent: () =>
      import('./pages/position-conflict/preflight/preflight.page').then(
        (m) => m.LoadCenterPositionConflictPreflightPage,
      ),
  },
  {
    path: 'load-center/position-conflict-wizard/resolver',
    canActivate: [chosenPanelGuard],
    loadComponent: () =>
      import('./pages/position-conflict/resolver/resolver.page').then((m) => m.LoadCenterPositionConflictResolverPage),
  },
];

/**
 * The redirect stands outside nativeOnly, but its target is inside, so the short path ends at a
 * wrapped route too. A new enrollment page belongs in the inner list, or it misses what nativeOnly
 * applies. The order of the entries is not the order of the steps, as the paths are distinct and
 * the router takes the one that matches.
 */
export const loadCenterSetupRoutes: Routes = [
  { path: 'enrollment/load-center', pathMatch: 'full', redirectTo: 'enrollment/load-center/preflight-setup' },
  ...nativeOnly([
    {
      path: 'enrollment/load-center/preflight-setup',
      // The target of the redirect above; changing this path means changing redirectTo as well.
      loadComponent: () =>
        import('./pages/enrollment/preflight-setup/preflight-setup.page').then(
          (m) => m.LoadCenterEnrollmentPreflightSetupPage,
        ),
    },
    {
      path: 'enrollment/load-center/preflight-ble-check',
      loadComponent: () =>
        import('./pages/enrollment/preflight-ble-check/preflight-ble-check.page').then(
          (m) => m.LoadCenterEnrollmentPreflightBleCheckPage,
        ),
    },
    {
      path: 'enrollment/load-center/open-wifi-settings',
      loadComponent: () =>
        import('./pages/enrollment/open-wifi-settings/open-wifi-settings.page').then(
          (m) => m.LoadCenterEnrollmentOpenWifiSettingsPage,
        ),
    },
    {
      path: 'enrollment/load-center/select-direct-connection',
      loadComponent: () =>
        import('./pages/enrollment/select-direct-connection/select-direct-connection.page').then(
          (m) => m.LoadCenterEnrollmentSelectDirectConnectionPage,
        ),
    },
    {
      path: 'enrollment/load-center/load-center-enrollment-not-available',
      // The last part of the path is longer than the page's folder name, so links must use the
      // path as written here.
      loadComponent: () =>
        import('./pages/enrollment/not-available/not-available.page').then(
          (m) => m.LoadCenterEnrollmentNotAvailablePage,
        ),
    },
    {
      path: 'enrollment/load-center/factory-reset',
      loadComponent: () =>
        import('./pages/enrollment/factory-reset/factory-reset.page').then(
          (m) => m.LoadCenterEnrollmentFactoryResetPage,
        ),
    },
    {
      path: 'enrollment/load-center/update-required',
      loadComponent: () =>
        import('./pages/enrollment/update-required/update-required.page').then(
          (m) => m.LoadCenterEnrollmentUpdateRequiredPage,
        ),
    },
    {
      path: 'enrollment/load-center/hub-replacement-fork',
      loadComponent: () =>
        import('./pages/enrollment/hub-replacement-fork/hub-replacement-fork.page').then(
          (m) => m.LoadCenterEnrollmentHubReplacementForkPage,
        ),
    },
    {
      path: 'enrollment/load-center/wifi-ethernet-fork',
      loadComponent: () =>
        import('./pages/enrollment/wifi-ethernet-fork/wifi-ethernet-fork.page').then(
          (m) => m.LoadCenterEnrollmentWifiEthernetForkPage,
        ),
    },
    {
      path: 'enrollment/load-center/ethernet-instructions',
      loadComponent: () =>
        import('./pages/enrollment/ethernet-instructions/ethernet-instructions.page').then(
          (m) => m.LoadCenterEnrollmentEthernetInstructionsPage,
        ),
    },
    {
      path: 'enrollment/load-center/select-wifi-network',
      loadComponent: () =>
        import('./pages/enrollment/select-wifi-network/select-wifi-network.page').then(
          (m) => m.LoadCenterEnrollmentSelectWifiNetworkPage,
        ),
    },
    {
      path: 'enrollment/load-center/enter-wifi-password',
      loadComponent: () =>
        import('./pages/enrollment/enter-wifi-password/enter-wifi-password.page').then(
          (m) => m.LoadCenterEnrollmentEnterWifiPasswordPage,
        ),
    },
    {
      path: 'enrollment/load-center/network-join/:joinType',
      // The parameter is a required segment: "network-join" alone does not match this route. Any
      // text is accepted as joinType, so the page has to deal with values it does not know.
      loadComponent: () =>
        import('./pages/enrollment/network-join/network-join.page').then((m) => m.LoadCenterEnrollmentNetworkJoinPage),
    },
    {
      path: 'enrollment/load-center/weak-wifi-signal-detected',
      loadComponent: () =>
        import('./pages/enrollment/weak-wifi-signal-detected/weak-wifi-signal-detected.page').then(
          (m) => m.LoadCenterEnrollmentWeakWifiSignalDetectedPage,
        ),
    },
    {
      path: 'enrollment/load-center/installer-fork',
      loadComponent: () =>
        import('./pages/enrollment/installer-fork/installer-fork.page').then(
          (m) => m.LoadCenterEnrollmentInstallerForkPage,
        ),
    },
    {
      path: 'enrollment/load-center/select-residence',
      loadComponent: () =>
        import('./pages/enrollment/select-residence/select-residence.page').then(
          (m) => m.LoadCenterEnrollmentSelectResidencePage,
        ),
    },
    {
      path: 'enrollment/load-center/setup-complete',
      loadComponent: () =>
        import('./pages/enrollment/setup-complete/setup-complete.page').then(
          (m) => m.LoadCenterEnrollmentSetupCompletePage,
        ),
    },
    {
      path: 'enrollment/load-center/breaker-setup-complete',
      // A different page from the one at load-center/add-breakers-wizard/breaker-setup-complete,
      // and without breakerWalkGuard, so the check for found breakers does not happen here.
      loadComponent: () =>
        import('./pages/enrollment/breaker-setup-complete/breaker-setup-complete.page').then(
          (m) => m.LoadCenterEnrollmentBreakerSetupCompletePage,
        ),
    },
    {
      path: 'enrollment/load-center/panel-view',
      loadComponent: () =>
        import('./pages/enrollment/panel-view/panel-view.page').then((m) => m.LoadCenterEnrollmentPanelViewPage),
    },
  ]),
];
