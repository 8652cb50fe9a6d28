import { inject, Injectable } from '@angular/core';
import { NavController } from '@ionic/angular/nav-controller';
import { AppSessionService } from '../../session/app-session.service';

const dashboard = '/pro-user/dashboard';

/** How the pro pages are entered and left. */
@Injectable({ providedIn: 'root' })
export class ProNavigationService {
  private readonly session = inject(AppSessionService);
  private readonly navigation = inject(NavController);

  backToDashboard(): Promise<boolean> {
    return this.navigation.navigateBack(dashboard);
  }

  /** Leaves a page that has nothing to show, so that the browser's back button doesn't lead to it again. */
  turnAway(to = dashboard): Promise<boolean> {
    return this.navigation.navigateBack(to, { replaceUrl: true });
  }

  /**
   * Waits for the start-up and focuses the organization that a page is about, by default the focused one.
   * Whether the person is in it; if not they are led to the dashboard.
   */
  async enterOrganization(id?: number): Promise<boolean> {
    const organizations = this.session.residentialOrganizations;
    await this.session.ensureBaseModels();
    if (organizations.isEmpty()) await this.session.loadResidentialOrganizationsFromPermissions();
    id ??= organizations.focusKey;
    const isMember = organizations.has(id);
    if (isMember) organizations.setFocusByKey(id);
    else await this.turnAway();
    return isMember;
  }
}
