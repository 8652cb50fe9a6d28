/*
 * Gathers the routes under `homekit/`: some paths bring in a child route table, the others load a
 * single page. Each sits behind a dynamic import, so its code is fetched when it is first
 * navigated to. The paths repeat the full prefix instead of sharing a parent route.
 */
import { Routes } from '@angular/router';

export const homekitRoutes: Routes = [
  {
    path: 'homekit/onboarding',
    loadChildren: () => import('./homekit-onboarding.routes').then((m) => m.homekitOnboardingRoutes),
  },
  {
    path: 'homekit/landing',
    loadChildren: () => import('./homekit-landing.routes').then((m) => m.homekitLandingRoutes),
  },
  {
    path: 'homekit/enrollment',
    loadChildren: () => import('./homekit-enrollment.routes').then((m) => m.homekitEnrollmentRoutes),
  },
  {
    path: 'homekit/system-updates',
    loadComponent: () =>
      import('./pages/homekit-system-updates/homekit-system-updates.page').then((m) => m.HomekitSystemUpdatesPage),
  },
  {
    path: 'homekit/device-settings/:accessoryId',
    // `:accessoryId` matches exactly one URL segment, so an id holding a slash has to be encoded.
    loadComponent: () =>
      import('./pages/homekit-device-settings/homekit-device-settings.page').then((m) => m.HomekitDeviceSettingsPage),
  },
  {
    path: 'homekit/device-advanced-settings/:accessoryId',
    loadComponent: () =>
      import('./pages/homekit-device-advanced-settings/homekit-device-advanced-settings.page').then(
        (m) => m.HomekitDeviceAdvancedSettingsPage,
      ),
  },
];
