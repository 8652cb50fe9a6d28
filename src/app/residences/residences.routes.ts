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
  notBuilt('residence-settings/room-list/:residenceId', 'ResidenceSettingsRoomListPage'),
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
  notBuilt('room-add', 'RoomAddPage'),
  notBuilt('room-details/:roomId', 'RoomDetailsPage'),
  notBuilt('add-devices-to-room/:roomId', 'AddDeviceToRoomPage'),
];
