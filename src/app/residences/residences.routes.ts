import { Routes } from '@angular/router';
import { notBuilt } from '../ui/not-built/not-built.page';

export const residencesRoutes: Routes = [
  notBuilt('residence-list', 'ResidenceListPage'),
  notBuilt('user-list', 'UserListPage'),
  { path: 'residence-setup-wizard', pathMatch: 'full', redirectTo: 'residence-setup-wizard/residence-name' },
  notBuilt('residence-setup-wizard/residence-name', 'ResidenceNamePage'),
  notBuilt('residence-setup-wizard/residence-location-services', 'ResidenceLocationServicesPage'),
  notBuilt('residence-setup-wizard/enter-address', 'EnterAddressPage'),
  notBuilt('residence-setup-wizard/all-done', 'AllDonePage'),
  { path: 'residence-settings', pathMatch: 'full', redirectTo: 'residence-settings/dashboard/null' },
  notBuilt('residence-settings/dashboard/:residenceId', 'ResidenceSettingsDashboardPage'),
  {
    path: 'residence-settings/room-list/:residenceId',
    loadComponent: () =>
      import('./pages/residence-settings-room-list/residence-settings-room-list.page').then(
        (m) => m.ResidenceSettingsRoomListPage,
      ),
  },
  notBuilt('residence-settings/location/:residenceId', 'ResidenceSettingsLocationPage'),
  notBuilt('residence-settings/load-center/:residenceId', 'ResidenceSettingsLoadCenterPage'),
  notBuilt('residence-settings/home-away/settings/:residenceId', 'ResidenceSettingsHomeAwayPage'),
  notBuilt(
    'residence-settings/home-away/setup-wizard/select-home-activity/:residenceId',
    'HomeAwaySetupHomeActivityPage',
  ),
  notBuilt(
    'residence-settings/home-away/setup-wizard/select-away-activity/:residenceId',
    'HomeAwaySetupAwayActivityPage',
  ),
  { path: 'room-add', loadComponent: () => import('./pages/room-add/room-add.page').then((m) => m.RoomAddPage) },
  {
    path: 'room-details/:roomId',
    loadComponent: () => import('./pages/room-details/room-details.page').then((m) => m.RoomDetailsPage),
  },
  {
    path: 'add-devices-to-room/:roomId',
    loadComponent: () =>
      import('./pages/add-devices-to-room/add-devices-to-room.page').then((m) => m.AddDeviceToRoomPage),
  },
];
