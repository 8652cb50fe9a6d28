import { Routes } from '@angular/router';
import { notBuilt } from '../ui/not-built/not-built.page';

export const accountRoutes: Routes = [
  { path: 'login', loadComponent: () => import('./pages/login/login.page').then((m) => m.LoginPage) },
  { path: 'registration', pathMatch: 'full', redirectTo: 'registration/sign-up' },
  notBuilt('registration/sign-up', 'SignUpPage'),
  notBuilt('registration/verify-email', 'VerifyEmailPage'),
  notBuilt('registration-successful', 'RegistrationSuccessfulPage'),
  notBuilt('forgot-password', 'ForgotPasswordPage'),
  notBuilt('reset-password', 'ResetPasswordPage'),
  notBuilt('accept-invitation', 'AcceptInvitationPage'),
  { path: 'global-settings', pathMatch: 'full', redirectTo: 'global-settings/dashboard' },
  notBuilt('global-settings/dashboard', 'DashboardPage'),
  notBuilt('global-settings/edit-my-account', 'EditMyAccountPage'),
  notBuilt('global-settings/change-my-password', 'ChangeMyPasswordPage'),
  notBuilt('global-settings/toggle-biometrics', 'ToggleBiometricsPage'),
];
