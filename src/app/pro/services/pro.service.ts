import { inject, Injectable, signal } from '@angular/core';
import { Browser } from '@capacitor/browser';
import { cloudCall } from '../../cloud/cloud-call';
import { ResidentialOrganization } from '../../cloud/models/residential-organization';
import { ResidentialOrganizationApi } from '../../cloud/services';
import { getLoggerForName } from '../../core/util/logging';
import { AppSessionService } from '../../session/app-session.service';
import { BaseUrlManagerService } from '../../session/connection/base-url-manager.service';

const logger = getLoggerForName('ProService');

/** The installer organization that the signed-in person works for. */
@Injectable({ providedIn: 'root' })
export class ProService {
  private readonly session = inject(AppSessionService);
  private readonly organizations = inject(ResidentialOrganizationApi);
  private readonly baseUrl = inject(BaseUrlManagerService);
  private readonly totalPoints = signal(0);

  constructor() {
    this.session
      .waitForBootstrap()
      .then(() => this.organizationId && this.getTotalPoints(this.organizationId))
      .catch((error) => logger.fatal('[Constructor] loadOrganizationData ERROR: ', error));
  }

  get organization(): ResidentialOrganization | undefined {
    return this.session.residentialOrganizations.focus;
  }

  get organizationId(): number | null {
    return this.organization?.id ?? null;
  }

  /** The chosen home is a job of this organization, not the person's own home. */
  get isCurrentResidenceAnInstall(): boolean {
    const residence = this.session.residences.focus;
    return !!residence && (this.organizationId ?? 0) > 0 && residence.residentialOrganizationId === this.organizationId;
  }

  get targetTotalPoints(): number {
    return this.totalPoints();
  }

  async getTotalPoints(organizationId: number): Promise<number> {
    const { total } = await cloudCall(this.organizations.getAvailableRewardPointsTotal(organizationId), 10_000);
    this.totalPoints.set(total ?? 0);
    return this.totalPoints();
  }

  /** The programme's web page, where installers join and redeem their points. */
  openRewardsForm(): void {
    Browser.open({ url: `${this.baseUrl.currentBaseUrl}/pro`, windowName: '_blank' }).catch((error) =>
      logger.warn('openRewardsForm()', error),
    );
  }
}
