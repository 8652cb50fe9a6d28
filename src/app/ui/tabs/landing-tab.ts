import { Directive, inject } from '@angular/core';
import { RxSubscriptionContext } from '../../core/util/subscriptions';
import { AppSessionService } from '../../session/app-session.service';
import { LandingPageTabsService, LandingPageTabType, LandingTabPage } from './landing-page-tabs.service';

/** A page behind one of the tabs: loads whenever it is shown, and again when another residence is chosen meanwhile. */
@Directive()
export abstract class LandingTab implements LandingTabPage {
  protected readonly session = inject(AppSessionService);
  protected readonly tabs = inject(LandingPageTabsService);
  protected readonly whileShown = new RxSubscriptionContext();

  abstract readonly landingPageTabType: LandingPageTabType;

  protected abstract initialize(): Promise<void>;

  ionViewWillEnter(): void {
    this.tabs.registerTab(this);
    this.whileShown.set(this.session.onResidenceChange.subscribe(() => void this.initialize()));
    void this.initialize();
  }

  ionViewWillLeave(): void {
    this.whileShown.clear();
  }

  onTabRootViewWillEnter(): void {
    this.ionViewWillEnter();
  }

  onTabRootViewWillLeave(): void {
    this.ionViewWillLeave();
  }
}
