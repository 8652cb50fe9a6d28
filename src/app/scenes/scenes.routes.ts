/*
 * Maps addresses to the pages that create, show and edit activities, scenes and schedules. One
 * list holds the steps of the setup wizards, the other the remaining pages. Each page is imported
 * when its route is first opened, so none of them adds to the code loaded at the start. The routes
 * carry ids at most; what a wizard has gathered so far has to be kept elsewhere.
 */
import { Routes } from '@angular/router';

/**
 * Pages repeat these paths as plain strings when they navigate, for example
 * '/activities/setup-wizard/select-activity-icon' in the device step. The compiler does not
 * connect the two, so a path renamed here must be renamed there as well.
 */
export const automationWizardRoutes: Routes = [
  {
    path: 'activities/setup-wizard/select-device-actions',
    loadComponent: () =>
      import('./pages/setup-wizard/setup-wizard-select-device-actions/setup-wizard-select-device-actions.page').then(
        (m) => m.SetupWizardSelectDeviceActionsPage,
      ),
  },
  {
    path: 'activities/setup-wizard/select-activity-icon',
    // Opened without chosen devices, this page sends the user back to the route above.
    loadComponent: () =>
      import('./pages/setup-wizard/setup-wizard-select-activity-icon/setup-wizard-select-activity-icon.page').then(
        (m) => m.SetupWizardSelectActivityIconPage,
      ),
  },
  {
    path: 'activities/setup-wizard/enter-activity-name',
    loadComponent: () =>
      import('./pages/setup-wizard/setup-wizard-enter-activity-name/setup-wizard-enter-activity-name.page').then(
        (m) => m.SetupWizardEnterActivityNamePage,
      ),
  },
  {
    path: 'scenes/setup-wizard/select-scene-icon/:id',
    // The id is that of the room, since the scene does not exist yet.
    loadComponent: () =>
      import('./pages/setup-wizard/setup-wizard-select-scene-icon/setup-wizard-select-scene-icon.page').then(
        (m) => m.SetupWizardSelectSceneIconPage,
      ),
  },
  {
    path: 'scenes/setup-wizard/enter-scene-name/:id',
    // Again the room's id, appended by the icon step when it navigates here.
    loadComponent: () =>
      import('./pages/setup-wizard/setup-wizard-enter-scene-name/setup-wizard-enter-scene-name.page').then(
        (m) => m.SetupWizardEnterSceneNamePage,
      ),
  },
  { path: 'schedule-wizard', pathMatch: 'full', redirectTo: 'schedule-wizard/add-devices' },
  {
    path: 'schedule-wizard/add-devices',
    // The bare 'schedule-wizard' address leads here. Its redirect needs the full match, as a
    // prefix match would also catch 'schedule-wizard/set-times' and the other steps below it.
    loadComponent: () =>
      import('./pages/schedule-wizard/schedule-wizard-add-devices/schedule-wizard-add-devices.page').then(
        (m) => m.AddDevicesPage,
      ),
  },
  {
    path: 'schedule-wizard/set-times',
    loadComponent: () =>
      import('./pages/schedule-wizard/schedule-wizard-set-times/schedule-wizard-set-times.page').then(
        (m) => m.SetTimesPage,
      ),
  },
  {
    path: 'schedule-wizard/set-name',
    loadComponent: () =>
      import('./pages/schedule-wizard/schedule-wizard-set-name/schedule-wizard-set-name.page').then(
        (m) => m.SetNamePage,
      ),
  },
];

/**
 * No two of these patterns fit the same address, so their order does not matter now. The router
 * takes the first match, so a new pattern such as 'activities/:id' would have to stand after
 * 'activities/add-devices'.
 */
export const scenesRoutes: Routes = [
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
    // A different class from the `AddDevicesPage` of the schedule wizard; only the import path
    // tells them apart.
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
  {
    path: 'add-schedule',
    loadComponent: () => import('./pages/add-schedule/add-schedule.page').then((m) => m.AddSchedulePage),
  },
  {
    path: 'schedules/schedule-settings/:scheduleId',
    loadComponent: () => import('./pages/schedule-settings/schedule-settings.page').then((m) => m.SchedulePage),
  },
  {
    path: 'schedules/set-times/:scheduleId',
    // Shares its class name with the wizard's `SetTimesPage`, but comes from another module.
    loadComponent: () => import('./pages/schedule-set-times/schedule-set-times.page').then((m) => m.SetTimesPage),
  },
  {
    path: 'schedules/manage-devices/:scheduleId',
    loadComponent: () =>
      import('./pages/schedule-manage-devices/schedule-manage-devices.page').then((m) => m.ManageDevicesPage),
  },
];
