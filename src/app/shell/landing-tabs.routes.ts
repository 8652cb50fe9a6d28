import { Routes } from '@angular/router';

export const landingTabsRoutes: Routes = [
  { path: '', pathMatch: 'full', redirectTo: 'devices' },
  {
    path: 'devices',
    loadComponent: () =>
      import('../devices/pages/landing-tab-devices/landing-tab-devices.page').then((m) => m.LandingTabDevicesPage),
  },
  {
    path: 'activities',
    loadComponent: () =>
      import('../scenes/pages/landing-tab-activities/landing-tab-activities.page').then(
        (m) => m.LandingTabActivitiesPage,
      ),
  },
  {
    path: 'schedules',
    loadComponent: () =>
      import('../scenes/pages/landing-tab-schedules/landing-tab-schedules.page').then((m) => m.LandingTabSchedulesPage),
  },
];
