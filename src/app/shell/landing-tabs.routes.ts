/*
 * Maps the addresses of the three tabs to pages that are fetched on demand. The devices loader has
 * a name because the route and `fetchHomeScreen` share it: a module that was fetched ahead isn't
 * fetched again when the route asks for it.
 */
import { Routes } from '@angular/router';

export const loadTabsPage = () => import('./pages/landing-tabs/landing-tabs.page').then((m) => m.LandingTabsPage);
const loadDevicesTab = () =>
  import('../home/pages/landing-tab-devices/landing-tab-devices.page').then((m) => m.LandingTabDevicesPage);

/** The code of the first page of somebody who is signed in. */
export const fetchHomeScreen = () => Promise.all([loadTabsPage(), loadDevicesTab()]);

/**
 * An empty path is a prefix of every address, so 'full' is what keeps the redirect away from
 * 'activities' and 'schedules'.
 */
export const landingTabsRoutes: Routes = [
  { path: '', pathMatch: 'full', redirectTo: 'devices' },
  { path: 'devices', loadComponent: loadDevicesTab },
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
