import { effect, inject, Injectable, untracked } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { Router } from '@angular/router';
import { NavController } from '@ionic/angular/nav-controller';
import { exhaustMap, filter } from 'rxjs';
import { CloudApiErrorHandler } from '../../cloud/errors';
import { leaveOverlays } from '../../core/overlays/leave-overlays';
import { regardless } from '../../core/util/async';
import {
  ResidenceSetupWizardSourceContext,
  ResidenceSetupWizardUtilityService,
} from '../../residences/services/residence-setup-wizard-utility.service';
import { AccountManagerService } from '../../session/account/account-manager.service';
import { AppSessionService } from '../../session/app-session.service';
import { ActivatedRouteCaptureService } from '../../ui/back/activated-route-capture.service';
import { isRouteMarked } from '../is-route-marked';
import { devicesTab } from './entry-page';
import { WayBackService } from './way-back.service';

/**
 * A page belongs to the home that was chosen when it opened. When another one is chosen beside it, or the home has
 * gone, the page ends, unless its route says with `followsHome` that it shows the next home by itself.
 */
@Injectable({ providedIn: 'root' })
export class PageHomeService {
  private readonly router = inject(Router);
  private readonly navController = inject(NavController);
  private readonly session = inject(AppSessionService);
  private readonly account = inject(AccountManagerService);
  private readonly wizard = inject(ResidenceSetupWizardUtilityService);
  private readonly wayBack = inject(WayBackService);
  private leaving?: Promise<unknown>;

  constructor() {
    const routes = inject(ActivatedRouteCaptureService);
    effect(() => {
      const isMissed =
        routes.lastKnownRoute && this.session.isWithoutResidence && isRouteMarked(this.router, 'needsHome');
      if (isMissed) untracked(() => void regardless(this.leaveFormerHome()));
    });
    this.session.onResidenceLost.pipe(takeUntilDestroyed()).subscribe(() => void regardless(this.leaveFormerHome()));
    // Somebody who is no longer let into a home hears of it only by being refused what is in there.
    inject(CloudApiErrorHandler)
      .onRecordRefused.pipe(
        filter(() => this.session.didBootstrap && this.account.isLoggedIn),
        exhaustMap(() => regardless(this.session.reloadChosenResidence())),
        takeUntilDestroyed(),
      )
      .subscribe();
  }

  async choose(residenceId: number): Promise<void> {
    if (residenceId === this.session.residenceId) return;
    await this.session.setResidenceFocus(residenceId);
    await this.leaveFormerHome();
  }

  /** What covers the page ends too, a question as well as a modal. Whoever is without a home makes one. */
  async leaveFormerHome(): Promise<void> {
    this.leaving ??= leaveOverlays(() => this.openNextHome()).finally(() => (this.leaving = undefined));
    await this.leaving;
  }

  private async openNextHome(): Promise<unknown> {
    this.wayBack.endPage();
    if (this.session.isWithoutResidence && this.account.personEmailVerified)
      return this.wizard.startResidenceSetupWizard(ResidenceSetupWizardSourceContext.NEW_ACCOUNT, 'Root');
    return isRouteMarked(this.router, 'followsHome') || this.navController.navigateRoot(devicesTab);
  }
}
