import { Directive, inject } from '@angular/core';
import { HomeKitLandingTabsService, HomekitLandingTabType } from '../services/homekit-landing-tabs.service';

/** A tab hears by itself of being chosen, but not of a page that covers all the tabs: the soft triggers tell it. */
@Directive()
export abstract class HomekitLandingTabBase {
  private readonly tabs = inject(HomeKitLandingTabsService);
  private isVisible = false;

  abstract readonly tabType: () => HomekitLandingTabType;

  get isLandingPageVisible(): boolean {
    return this.isVisible;
  }

  ionViewWillEnter(): void {
    this.isVisible = true;
    this.tabs.registerTab(this);
  }

  ionViewWillLeave(): void {
    this.isVisible = false;
  }

  softTriggerViewEntry(): void {
    if (!this.isVisible) this.ionViewWillEnter();
  }

  softTriggerViewExit(): void {
    if (this.isVisible) this.ionViewWillLeave();
  }
}
