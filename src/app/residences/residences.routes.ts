/*
 * Maps the paths of the residence pages to page classes, in four arrays that are registered
 * separately from here. A page's code is fetched with import() when its route is first needed, so
 * a wrong file or class name shows at that route and not at the start. Pages about one record take
 * its id from the path, as residenceId or roomId, and two bare paths redirect to a page below
 * them.
 */
import { Routes } from '@angular/router';

/**
 * Both routes here carry followsHome in their data. The routes of the other three arrays don't, so
 * a reader of the flag finds undefined there.
 */
export const residencesRoutes: Routes = [
  {
    path: 'residence-list',
    data: { followsHome: true },
    // import() resolves with the whole module, so the page class is picked from it by its exported
    // name.
    loadComponent: () => import('./pages/residence-list/residence-list.page').then((m) => m.ResidenceListPage),
  },
  {
    path: 'user-list',
    data: { followsHome: true },
    loadComponent: () => import('./pages/user-list/user-list.page').then((m) => m.UserListPage),
  },
];

/**
 * The redirect stands first and needs pathMatch 'full'. Matching by prefix, it would also catch
 * the longer paths below, such as residence-setup-wizard/all-done, and their pages could not be
 * reached.
 */
export const residenceWizardRoutes: Routes = [
  { path: 'residence-setup-wizard', pathMatch: 'full', redirectTo: 'residence-setup-wizard/residence-name' },
  {
    path: 'residence-setup-wizard/residence-name',
    loadComponent: () =>
      import('./pages/residence-wizard/residence-name/residence-name.page').then((m) => m.ResidenceNamePage),
  },
  {
    path: 'residence-setup-wizard/residence-location-services',
    loadComponent: () =>
      import('./pages/residence-wizard/residence-location-services/residence-location-services.page').then(
        (m) => m.ResidenceLocationServicesPage,
      ),
  },
  {
    path: 'residence-setup-wizard/enter-address',
    loadComponent: () =>
      import('./pages/residence-wizard/enter-address/enter-address.page').then((m) => m.EnterAddressPage),
  },
  {
    path: 'residence-setup-wizard/all-done',
    loadComponent: () => import('./pages/residence-wizard/all-done/all-done.page').then((m) => m.AllDonePage),
  },
];

/** A home's settings and its rooms. */
export const residenceSettingsRoutes: Routes = [
  { path: 'residence-settings', pathMatch: 'full', redirectTo: 'residence-settings/dashboard/null' },
  {
    path: 'residence-settings/dashboard/:residenceId',
    // After the redirect above, residenceId is the text 'null', not a missing parameter. A page
    // that turns it into a number gets NaN.
    loadComponent: () =>
      import('./pages/residence-settings-dashboard/residence-settings-dashboard.page').then(
        (m) => m.ResidenceSettingsDashboardPage,
      ),
  },
  {
    path: 'residence-settings/room-list/:residenceId',
    loadComponent: () =>
      import('./pages/residence-settings-room-list/residence-settings-room-list.page').then(
        (m) => m.ResidenceSettingsRoomListPage,
      ),
  },
  {
    path: 'residence-settings/location/:residenceId',
    loadComponent: () =>
      import('./pages/residence-settings-location/residence-settings-location.page').then(
        (m) => m.ResidenceSettingsLocationPage,
      ),
  },
  {
    path: 'residence-settings/load-center/:residenceId',
    loadComponent: () =>
      import('./pages/residence-settings-load-center/residence-settings-load-center.page').then(
        (m) => m.ResidenceSettingsLoadCenterPage,
      ),
  },
  {
    path: 'residence-settings/home-away/settings/:residenceId',
    // The segment 'settings' keeps this path apart from the set-up steps in homeWizardRoutes,
    // which also begin with residence-settings/home-away.
    loadComponent: () =>
      import('./pages/residence-settings-home-away/residence-settings-home-away.page').then(
        (m) => m.ResidenceSettingsHomeAwayPage,
      ),
  },
  {
    path: 'room-details/:roomId',
    // The path carries the room's id alone; which home the room belongs to can't be read from it.
    loadComponent: () => import('./pages/room-details/room-details.page').then((m) => m.RoomDetailsPage),
  },
  {
    path: 'add-devices-to-room/:roomId',
    // The class is named AddDeviceToRoomPage, in the singular, while the path and the file say
    // devices.
    loadComponent: () =>
      import('./pages/add-devices-to-room/add-devices-to-room.page').then((m) => m.AddDeviceToRoomPage),
  },
];

/** Wizards for a home that there is. */
export const homeWizardRoutes: Routes = [
  { path: 'room-add', loadComponent: () => import('./pages/room-add/room-add.page').then((m) => m.RoomAddPage) },
  {
    path: 'residence-settings/home-away/setup-wizard/select-home-activity/:residenceId',
    loadComponent: () =>
      import('./pages/home-away-setup/home-away-setup-home-activity/home-away-setup-home-activity.page').then(
        (m) => m.HomeAwaySetupHomeActivityPage,
      ),
  },
  {
    path: 'residence-settings/home-away/setup-wizard/select-away-activity/:residenceId',
    loadComponent: () =>
      import('./pages/home-away-setup/home-away-setup-away-activity/home-away-setup-away-activity.page').then(
        (m) => m.HomeAwaySetupAwayActivityPage,
      ),
  },
];
