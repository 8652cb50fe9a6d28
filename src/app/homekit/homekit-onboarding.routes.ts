/*
 * Lists the onboarding pages as flat sibling routes, each fetched by a dynamic import when its
 * path is visited. An empty path goes on to `compatibility-info`; it needs `pathMatch: 'full'`,
 * because an empty path is a prefix of every URL. The table sets no order among the pages, so
 * moving from one to the next is left to navigation elsewhere.
 */
import { Routes } from '@angular/router';

export const homekitOnboardingRoutes: Routes = [
  { path: '', pathMatch: 'full', redirectTo: 'compatibility-info' },
  {
    path: 'compatibility-info',
    loadComponent: () =>
      import('./pages/onboarding/homekit-onboarding-compatibility-info/homekit-onboarding-compatibility-info.page').then(
        (m) => m.HomekitOnboardingCompatibilityInfoPage,
      ),
  },
  {
    path: 'select-usage-mode',
    loadComponent: () =>
      import('./pages/onboarding/homekit-onboarding-select-usage-mode/homekit-onboarding-select-usage-mode.page').then(
        (m) => m.HomekitOnboardingSelectUsageModePage,
      ),
  },
  {
    path: 'usage-mode-homekit-only',
    loadComponent: () =>
      import('./pages/onboarding/homekit-onboarding-usage-mode-homekit-only/homekit-onboarding-usage-mode-homekit-only.page').then(
        (m) => m.HomekitOnboardingUsageModeHomekitOnlyPage,
      ),
  },
  {
    path: 'usage-mode-mixed',
    loadComponent: () =>
      import('./pages/onboarding/homekit-onboarding-usage-mode-mixed/homekit-onboarding-usage-mode-mixed.page').then(
        (m) => m.HomekitOnboardingUsageModeMixedPage,
      ),
  },
];
