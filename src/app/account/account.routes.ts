/*
 * Two route tables map paths to the account pages. The login page is bundled with the table
 * itself, while the others sit behind dynamic imports and are fetched when their route is first
 * needed. The bare paths of both groups hold no page and redirect to a first step or a dashboard.
 */
import { Routes } from '@angular/router';
import { LoginPage } from './pages/login/login.page';

/**
 * The redirect needs pathMatch 'full': as a prefix, 'registration' would also match
 * 'registration/verify-email' and catch it before its own entry further down.
 */
export const accountRoutes: Routes = [
  // Most people see it first, so it comes with the app itself.
  { path: 'login', component: LoginPage },
  { path: 'registration', pathMatch: 'full', redirectTo: 'registration/sign-up' },
  {
    path: 'registration/sign-up',
    // The import resolves to the whole module, so the class is picked by its export name; renaming
    // the class means changing it here too.
    loadComponent: () => import('./pages/sign-up/sign-up.page').then((m) => m.SignUpPage),
  },
  {
    path: 'registration/verify-email',
    loadComponent: () => import('./pages/verify-email/verify-email.page').then((m) => m.VerifyEmailPage),
  },
  {
    path: 'registration-successful',
    loadComponent: () =>
      import('./pages/registration-successful/registration-successful.page').then((m) => m.RegistrationSuccessfulPage),
  },
  {
    path: 'forgot-password',
    loadComponent: () => import('./pages/forgot-password/forgot-password.page').then((m) => m.ForgotPasswordPage),
  },
  {
    path: 'reset-password',
    loadComponent: () => import('./pages/reset-password/reset-password.page').then((m) => m.ResetPasswordPage),
  },
  {
    path: 'accept-invitation',
    // The link's data arrive as query parameters, which is why the path has no parameter segment.
    loadComponent: () => import('./pages/accept-invitation/accept-invitation.page').then((m) => m.AcceptInvitationPage),
  },
];

export const globalSettingsRoutes: Routes = [
  { path: 'global-settings', pathMatch: 'full', redirectTo: 'global-settings/dashboard' },
  {
    path: 'global-settings/dashboard',
    loadComponent: () => import('./pages/dashboard/dashboard.page').then((m) => m.DashboardPage),
  },
  {
    path: 'global-settings/edit-my-account',
    loadComponent: () => import('./pages/edit-my-account/edit-my-account.page').then((m) => m.EditMyAccountPage),
  },
  {
    path: 'global-settings/change-my-password',
    loadComponent: () =>
      import('./pages/change-my-password/change-my-password.page').then((m) => m.ChangeMyPasswordPage),
  },
  {
    path: 'global-settings/toggle-biometrics',
    loadComponent: () => import('./pages/toggle-biometrics/toggle-biometrics.page').then((m) => m.ToggleBiometricsPage),
  },
];
