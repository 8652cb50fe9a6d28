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
  notBuilt('activities/setup-wizard/select-activity-icon', 'SetupWizardSelectActivityIconPage'),
  notBuilt('activities/setup-wizard/enter-activity-name', 'SetupWizardEnterActivityNamePage'),
  notBuilt('activities/activity-details/:activityId', 'ActivityDetailsPage'),
  notBuilt('activities/edit-activity-wizard/:activityId', 'EditActivityWizardPage'),
  notBuilt('activities/add-devices', 'AddDevicesPage'),
  notBuilt('activity-select-icon/:id', 'ActivitySelectIconPage'),
  notBuilt('add-activity', 'AddActivityPage'),
  notBuilt('scenes/setup-wizard/select-scene-icon/:id', 'SetupWizardSelectSceneIconPage'),
  notBuilt('scenes/setup-wizard/enter-scene-name/:id', 'SetupWizardEnterSceneNamePage'),
  notBuilt('scenes/scene-details/:id', 'SceneDetailsPage'),
  notBuilt('scenes/edit-scene-wizard/:id', 'EditSceneWizardPage'),
  notBuilt('scene-select-icon/:id', 'SceneSelectIconPage'),
  { path: 'schedule-wizard', pathMatch: 'full', redirectTo: 'schedule-wizard/add-devices' },
  notBuilt('schedule-wizard/add-devices', 'AddDevicesPage'),
  notBuilt('schedule-wizard/set-times', 'SetTimesPage'),
  notBuilt('schedule-wizard/set-name', 'SetNamePage'),
  notBuilt('add-schedule', 'AddSchedulePage'),
  notBuilt('schedules/schedule-settings/:scheduleId', 'SchedulePage'),
  notBuilt('schedules/set-times/:scheduleId', 'SetTimesPage'),
  notBuilt('schedules/manage-devices/:scheduleId', 'ManageDevicesPage'),
];
