import { Routes } from '@angular/router';
import { notBuilt } from '../ui/not-built/not-built.page';
import { WebappOnlyGuard } from './webapp-only.guard';

const canActivate = [WebappOnlyGuard];

export const webRoutes: Routes = [
  notBuilt('wwmh', 'WwmhPage'),
  notBuilt('terms', 'TermsPage'),
  notBuilt('privacy', 'PrivacyPage'),
  notBuilt('thirdparty', 'ThirdPartyPage'),
  notBuilt('open-source', 'OpenSourcePage'),
  { ...notBuilt('wa/products', 'ProductsPage'), canActivate },
  { ...notBuilt('wa/partners', 'PartnersPage'), canActivate },
  { ...notBuilt('wa/landing-page', 'LandingPagePage'), canActivate },
  { ...notBuilt('wa/marketing-support', 'MarketingSupportPage'), canActivate },
];
