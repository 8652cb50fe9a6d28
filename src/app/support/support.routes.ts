/*
 * Maps the support and contact addresses to pages whose code is loaded when the address is first
 * opened.
 */
import { Routes } from '@angular/router';

/**
 * The redirect needs pathMatch 'full': by prefix it would, standing first, catch
 * support/contact-us and the other longer addresses too.
 */
export const supportRoutes: Routes = [
  { path: 'support', pathMatch: 'full', redirectTo: 'support/dashboard' },
  {
    path: 'support/dashboard',
    loadComponent: () => import('./pages/support-dashboard/support-dashboard.page').then((m) => m.SupportDashboardPage),
  },
  {
    path: 'support/submit-feedback',
    loadComponent: () =>
      import('./pages/support-submit-feedback/support-submit-feedback.page').then((m) => m.SupportSubmitFeedbackPage),
  },
  {
    path: 'support/contact-us',
    loadComponent: () =>
      import('./pages/support-contact-us/support-contact-us.page').then((m) => m.SupportContactUsPage),
  },
  { path: 'contact', loadComponent: () => import('./pages/contact/contact.page').then((m) => m.ContactPage) },
];
