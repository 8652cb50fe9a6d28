import { Routes } from '@angular/router';
import { notBuilt } from '../ui/not-built/not-built.page';

export const scenesRoutes: Routes = [
  {
    path: 'activities/setup-wizard/select-device-actions',
    loadComponent: () =>
      import('./pages/setup-wizard-select-device-actions/setup-wizard-select-device-actions.page').then(
        (m) => m.SetupWizardSelectDeviceActionsPage,
      ),
  },
  {
    path: 'activities/setup-wizard/select-activity-icon',
    loadComponent: () =>
      import('./pages/setup-wizard-select-activity-icon/setup-wizard-select-activity-icon.page').then(
        (m) => m.SetupWizardSelectActivityIconPage,
      ),
  },
  {
    path: 'activities/setup-wizard/enter-activity-name',
    loadComponent: () =>
      import('./pages/setup-wizard-enter-activity-name/setup-wizard-enter-activity-name.page').then(
        (m) => m.SetupWizardEnterActivityNamePage,
      ),
  },
  {
    path: 'activities/activity-details/:activityId',
    loadComponent: () => import('./pages/activity-details/activity-details.page').then((m) => m.ActivityDetailsPage),
  },
  {
    path: 'activities/edit-activity-wizard/:activityId',
    loadComponent: () =>
      import('./pages/edit-activity-wizard/edit-activity-wizard.page').then((m) => m.EditActivityWizardPage),
  },
  {
    path: 'activities/add-devices',
    loadComponent: () => import('./pages/activity-add-devices/activity-add-devices.page').then((m) => m.AddDevicesPage),
  },
  {
    path: 'activity-select-icon/:id',
    loadComponent: () =>
      import('./pages/activity-select-icon/activity-select-icon.page').then((m) => m.ActivitySelectIconPage),
  },
  {
    path: 'add-activity',
    loadComponent: () => import('./pages/add-activity/add-activity.page').then((m) => m.AddActivityPage),
  },
  {
    path: 'scenes/setup-wizard/select-scene-icon/:id',
    loadComponent: () =>
      import('./pages/setup-wizard-select-scene-icon/setup-wizard-select-scene-icon.page').then(
        (m) => m.SetupWizardSelectSceneIconPage,
      ),
  },
  {
    path: 'scenes/setup-wizard/enter-scene-name/:id',
    loadComponent: () =>
      import('./pages/setup-wizard-enter-scene-name/setup-wizard-enter-scene-name.page').then(
        (m) => m.SetupWizardEnterSceneNamePage,
      ),
  },
  {
    path: 'scenes/scene-details/:id',
    loadComponent: () => import('./pages/scene-details/scene-details.page').then((m) => m.SceneDetailsPage),
  },
  {
    path: 'scenes/edit-scene-wizard/:id',
    loadComponent: () => import('./pages/edit-scene-wizard/edit-scene-wizard.page').then((m) => m.EditSceneWizardPage),
  },
  {
    path: 'scene-select-icon/:id',
    loadComponent: () => import('./pages/scene-select-icon/scene-select-icon.page').then((m) => m.SceneSelectIconPage),
  },
  { path: 'schedule-wizard', pathMatch: 'full', redirectTo: 'schedule-wizard/add-devices' },
  notBuilt('schedule-wizard/add-devices', 'AddDevicesPage'),
  notBuilt('schedule-wizard/set-times', 'SetTimesPage'),
  notBuilt('schedule-wizard/set-name', 'SetNamePage'),
  notBuilt('add-schedule', 'AddSchedulePage'),
  notBuilt('schedules/schedule-settings/:scheduleId', 'SchedulePage'),
  notBuilt('schedules/set-times/:scheduleId', 'SetTimesPage'),
  notBuilt('schedules/manage-devices/:scheduleId', 'ManageDevicesPage'),
];
