import { Routes } from '@angular/router';
import { notBuilt } from '../ui/not-built/not-built.page';

export const landingTabsRoutes: Routes = [
  { path: '', pathMatch: 'full', redirectTo: 'devices' },
  notBuilt('devices', 'LandingTabDevicesPage'),
  notBuilt('activities', 'LandingTabActivitiesPage'),
  notBuilt('schedules', 'LandingTabSchedulesPage'),
];
