import { Injectable, signal } from '@angular/core';
import type { HomekitLandingTabBase } from '../components/homekit-landing-tab-base';

export enum HomekitLandingTabType {
  devices,
  activities,
  schedules,
}

/** Knows the tab on show. Each landing page has its own, so none tells the tabs of a former one to load. */
@Injectable()
export class HomeKitLandingTabsService {
  private readonly selectedTab = signal<HomekitLandingTabBase | undefined>(undefined);

  get selectedTabType(): HomekitLandingTabType {
    return this.selectedTab()?.tabType() ?? HomekitLandingTabType.devices;
  }

  /** A tab registers whenever it is entered, whether by its button or by its address. */
  registerTab(tab: HomekitLandingTabBase): void {
    this.selectedTab.set(tab);
  }

  onContainerEntry(): void {
    this.selectedTab()?.softTriggerViewEntry();
  }

  onContainerExit(): void {
    this.selectedTab()?.softTriggerViewExit();
  }
}
