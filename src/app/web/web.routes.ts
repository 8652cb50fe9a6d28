import { Routes } from '@angular/router';
import { notBuilt } from '../ui/not-built/not-built.page';

export const webRoutes: Routes = [
  notBuilt('wwmh', 'WwmhPage'),
  notBuilt('terms', 'TermsPage'),
  notBuilt('privacy', 'PrivacyPage'),
  notBuilt('thirdparty', 'ThirdPartyPage'),
  notBuilt('open-source', 'OpenSourcePage'),
  notBuilt('wa/products', 'ProductsPage'),
  notBuilt('wa/partners', 'PartnersPage'),
  notBuilt('wa/landing-page', 'LandingPagePage'),
  notBuilt('wa/marketing-support', 'MarketingSupportPage'),
];
