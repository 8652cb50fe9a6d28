/*
 * Maps the paths of the public web pages to their components, each fetched only when its route is
 * first opened. The form and the legal pages open without a guard, while the paths under "wa/"
 * pass WebappOnlyGuard first.
 */
import { Routes } from '@angular/router';
import { WebappOnlyGuard } from './guards/webapp-only.guard';

/**
 * One array shared by the guarded routes. A new "wa/" route has to name it too, as nothing applies
 * it by prefix.
 */
const canActivate = [WebappOnlyGuard];

export const webRoutes: Routes = [
  { path: 'wwmh', loadComponent: () => import('./pages/wwmh/wwmh.page').then((m) => m.WwmhPage) },
  { path: 'terms', loadComponent: () => import('./pages/terms/terms.page').then((m) => m.TermsPage) },
  { path: 'privacy', loadComponent: () => import('./pages/privacy/privacy.page').then((m) => m.PrivacyPage) },
  {
    path: 'thirdparty',
    loadComponent: () => import('./pages/third-party/third-party.page').then((m) => m.ThirdPartyPage),
  },
  {
    path: 'open-source',
    loadComponent: () => import('./pages/open-source/open-source.page').then((m) => m.OpenSourcePage),
  },
  {
    path: 'wa/products',
    // The partner form leads here after a successful submission, so this path has to match the one
    // it navigates to.
    loadComponent: () => import('./pages/products/products.page').then((m) => m.ProductsPage),
    canActivate,
  },
  {
    path: 'wa/partners',
    loadComponent: () => import('./pages/partners/partners.page').then((m) => m.PartnersPage),
    canActivate,
  },
  {
    path: 'wa/landing-page',
    loadComponent: () => import('./pages/landing-page/landing-page.page').then((m) => m.LandingPagePage),
    canActivate,
  },
  {
    path: 'wa/marketing-support',
    loadComponent: () => import('./pages/marketing-support/marketing-support.page').then((m) => m.MarketingSupportPage),
    canActivate,
  },
];
