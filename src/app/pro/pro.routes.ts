import { Routes } from '@angular/router';
import { notBuilt } from '../ui/not-built/not-built.page';

export const proRoutes: Routes = [
  { path: 'pro-user', pathMatch: 'full', redirectTo: 'pro-user/dashboard' },
  notBuilt('pro-user/dashboard', 'DashboardPage'),
  notBuilt('pro-user/rewards', 'RewardsPage'),
  notBuilt('pro-user/redeemed', 'RedeemedPage'),
  notBuilt('pro-user/redeem/:giftCards', 'RedeemPage'),
  notBuilt('pro-user/transfer/:residenceId', 'TransferPage'),
  notBuilt('pro-user/resend/:residenceId', 'ResendPage'),
  notBuilt('pro-user/pending/:residenceId', 'PendingPage'),
  notBuilt('pro-user/organization-details/:residentialOrganizationId', 'OrganizationDetailsPage'),
  notBuilt('pro-user/users/:residentialOrganizationId', 'UsersPage'),
  notBuilt('pro-user/users/:residentialOrganizationId/invite-installer', 'InviteInstallerPage'),
  notBuilt('pro-user/contractor-create-residence', 'ResidenceSetupWizardPage'),
];
