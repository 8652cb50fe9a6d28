/*
 * Lays out the child routes under one host page, with an empty child path going on to `devices`.
 * The host is imported statically and so arrives with this table, while the pages inside it are
 * fetched on demand.
 */
import { Routes } from '@angular/router';
import { HomekitLandingPage } from './pages/homekit-landing/homekit-landing.page';
import { HomekitLandingTabType } from './services/homekit-landing-tabs.service';

/**
 * Shared by `activities` and `schedules`, which load the same component and differ in path and
 * `data.tabType`.
 */
const signUpPage = () =>
  import('./pages/homekit-landing-sign-up/homekit-landing-sign-up.page').then((m) => m.HomekitLandingSignUpPage);

export const homekitLandingRoutes: Routes = [
  {
    path: '',
    component: HomekitLandingPage,
    children: [
      { path: '', pathMatch: 'full', redirectTo: 'devices' },
      {
        path: 'devices',
        loadComponent: () =>
          import('./pages/homekit-landing-devices/homekit-landing-devices.page').then(
            (m) => m.HomekitLandingDevicesPage,
          ),
      },
      { path: 'activities', loadComponent: signUpPage, data: { tabType: HomekitLandingTabType.activities } },
      { path: 'schedules', loadComponent: signUpPage, data: { tabType: HomekitLandingTabType.schedules } },
    ],
  },
];
