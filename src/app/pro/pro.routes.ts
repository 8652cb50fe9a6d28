/*
 * Maps the addresses under pro-user to their pages and loads the code of a page only when its
 * address is opened. The bare address leads on to the dashboard. Parameters in the paths, such as
 * the id of a job or an organization, tell a page what it is about.
 */
import { Routes } from '@angular/router';

/**
 * Two addresses share this page; the heading in the data of the route tells finishing a job from
 * sending it again.
 */
const transferPage = () => import('./pages/transfer/transfer.page').then((m) => m.TransferPage);

/**
 * Without its full match, the redirect would also catch the longer addresses that begin with
 * pro-user.
 */
export const proRoutes: Routes = [
  { path: 'pro-user', pathMatch: 'full', redirectTo: 'pro-user/dashboard' },
  {
    path: 'pro-user/dashboard',
    loadComponent: () => import('./pages/dashboard/dashboard.page').then((m) => m.DashboardPage),
  },
  { path: 'pro-user/rewards', loadComponent: () => import('./pages/rewards/rewards.page').then((m) => m.RewardsPage) },
  {
    path: 'pro-user/redeemed',
    loadComponent: () => import('./pages/redeemed/redeemed.page').then((m) => m.RedeemedPage),
  },
  {
    path: 'pro-user/redeem/:giftCards',
    loadComponent: () => import('./pages/redeem/redeem.page').then((m) => m.RedeemPage),
  },
  { path: 'pro-user/transfer/:residenceId', loadComponent: transferPage, data: { heading: 'FINISH_JOB' } },
  { path: 'pro-user/resend/:residenceId', loadComponent: transferPage, data: { heading: 'RESEND_JOB' } },
  {
    path: 'pro-user/pending/:residenceId',
    loadComponent: () => import('./pages/pending/pending.page').then((m) => m.PendingPage),
  },
  {
    path: 'pro-user/organization-details/:residentialOrganizationId',
    loadComponent: () =>
      import('./pages/organization-details/organization-details.page').then((m) => m.OrganizationDetailsPage),
  },
  {
    path: 'pro-user/users/:residentialOrganizationId',
    // The route has no children, so it matches only when nothing follows the id, and
    // invite-installer still reaches the next entry.
    loadComponent: () => import('./pages/users/users.page').then((m) => m.UsersPage),
  },
  {
    path: 'pro-user/users/:residentialOrganizationId/invite-installer',
    loadComponent: () => import('./pages/invite-installer/invite-installer.page').then((m) => m.InviteInstallerPage),
  },
  {
    path: 'pro-user/contractor-create-residence',
    loadComponent: () =>
      import('./pages/contractor-create-residence/contractor-create-residence.page').then(
        (m) => m.ResidenceSetupWizardPage,
      ),
  },
];
