import { Routes } from '@angular/router';

export const firmwareRoutes: Routes = [
  {
    path: 'system-updates',
    data: { followsHome: true },
    loadComponent: () => import('./pages/system-updates/system-updates.page').then((m) => m.SystemUpdatesPage),
  },
];
