import { Routes } from '@angular/router';
import { notBuilt } from '../ui/not-built/not-built.page';

export const firmwareRoutes: Routes = [notBuilt('system-updates', 'SystemUpdatesPage')];
