import { Routes } from '@angular/router';
import { notBuilt } from '../ui/not-built/not-built.page';

export const supportRoutes: Routes = [
  { path: 'support', pathMatch: 'full', redirectTo: 'support/dashboard' },
  notBuilt('support/dashboard', 'SupportDashboardPage'),
  notBuilt('support/submit-feedback', 'SupportSubmitFeedbackPage'),
  notBuilt('support/contact-us', 'SupportContactUsPage'),
  notBuilt('contact', 'ContactPage'),
];
