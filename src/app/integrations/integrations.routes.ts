import { Routes } from '@angular/router';
import { notBuilt } from '../ui/not-built/not-built.page';

export const integrationsRoutes: Routes = [
  notBuilt('connections', 'ConnectionsPage'),
  { path: 'august', pathMatch: 'full', redirectTo: 'august/dashboard' },
  notBuilt('august/dashboard', 'AugustDashboardPage'),
  notBuilt('august/locks', 'AugustLocksPage'),
  { path: 'schlage', pathMatch: 'full', redirectTo: 'schlage/dashboard' },
  notBuilt('schlage/dashboard', 'SchlageDashboardPage'),
  notBuilt('schlage/support/arriving-home', 'SchlageSupportArrivingHomePage'),
  notBuilt('schlage/support/leaving-home', 'SchlageSupportLeavingHomePage'),
  notBuilt('alexa-settings', 'AlexaSettingsPage'),
  notBuilt('google-app-flip', 'GoogleAppFlipPage'),
];
