import { Routes } from '@angular/router';
import { notBuilt } from '../ui/not-built/not-built.page';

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
  notBuilt('schedules', 'LandingTabSchedulesPage'),
];
