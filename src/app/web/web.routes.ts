import { Routes } from '@angular/router';
import { notBuilt } from '../ui/not-built/not-built.page';
import { WebappOnlyGuard } from './guards/webapp-only.guard';

const canActivate = [WebappOnlyGuard];

export const webRoutes: Routes = [
  notBuilt('wwmh', 'WwmhPage'),
  { path: 'terms', loadComponent: () => import('./pages/terms/terms.page').then((m) => m.TermsPage) },
  { path: 'privacy', loadComponent: () => import('./pages/privacy/privacy.page').then((m) => m.PrivacyPage) },
  notBuilt('thirdparty', 'ThirdPartyPage'),
  {
    path: 'open-source',
    loadComponent: () => import('./pages/open-source/open-source.page').then((m) => m.OpenSourcePage),
  },
  { ...notBuilt('wa/products', 'ProductsPage'), canActivate },
  { ...notBuilt('wa/partners', 'PartnersPage'), canActivate },
  {
    path: 'wa/landing-page',
    loadComponent: () => import('./pages/landing-page/landing-page.page').then((m) => m.LandingPagePage),
    canActivate,
  },
  { ...notBuilt('wa/marketing-support', 'MarketingSupportPage'), canActivate },
];
