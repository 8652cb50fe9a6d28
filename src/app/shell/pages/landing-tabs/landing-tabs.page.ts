/*
 * Hosts the tabs, starts what they need on each entry and shows a tour over them on small screens.
 * Ionic calls `ionViewWillEnter()` and `ionViewWillLeave()`, which lead to `initialize()` and
 * `teardown()`. As `initialize()` waits several times, the page may be left meanwhile; `isShown`
 * tells it so, and `wasLeft` tells a return from the first visit. The tour's state lives in
 * `tabsService`, and the getters only look up the matching step.
 */
import { ChangeDetectionStrategy, Component, inject, signal } from '@angular/core';
import { IonTabs } from '@ionic/angular/ion-tabs';
import { TranslatePipe } from '@ngx-translate/core';
import { getLoggerForName } from '../../../core/util/logging';
import { HomeKitFlowService } from '../../../homekit/services/homekit-flow.service';
import { ScheduleService } from '../../../scenes/services/schedule.service';
import { AppSessionService } from '../../../session/app-session.service';
import { CustomBackActionService } from '../../../ui/back/custom-back-action.service';
import { LandingPageTabsService, LandingTabTourSegment } from '../../../ui/tabs/landing-page-tabs.service';
import { LandingTabBarComponent } from '../../../ui/tabs/landing-tab-bar.component';
import { WebappViewStateService } from '../../../ui/web-view/webapp-view-state.service';
import { DisconnectedOverlayComponent } from '../../components/disconnected-overlay.component';
import { LandingTabsTourOverlayComponent } from '../../components/tab-tour/landing-tabs-tour-overlay.component';
import { LandingTabsTourOverlayFooterTabHighlightComponent } from '../../components/tab-tour/landing-tabs-tour-overlay-footer-tab-highlight.component';

const logger = getLoggerForName('LandingTabsPage');

/**
 * The order of the entries counts, since `tourOffset` is the place of a key among them:
 * `residenceTab` gives 0 and `sideMenu` gives 3, the last of the highlight's four columns. For a
 * segment without an entry, `tourStep` is undefined and the offset is -1.
 */
const tourSteps: Partial<Record<LandingTabTourSegment, { titleKey: string; messageKey: string; icon: string }>> = {
  [LandingTabTourSegment.residenceTab]: {
    titleKey: 'LANDING_TABS_TOUR_YOUR_RESIDENCE_TITLE',
    messageKey: 'LANDING_TABS_TOUR_YOUR_RESIDENCE_DESCRIPTION',
    icon: 'home-selected',
  },
  [LandingTabTourSegment.activitiesTab]: {
    titleKey: 'LANDING_TABS_TOUR_ACTIVITIES_TITLE',
    messageKey: 'LANDING_TABS_TOUR_ACTIVITIES_DESCRIPTION',
    icon: 'scenes-selected',
  },
  [LandingTabTourSegment.schedulesTab]: {
    titleKey: 'LANDING_TABS_TOUR_SCHEDULES_TITLE',
    messageKey: 'LANDING_TABS_TOUR_SCHEDULES_DESCRIPTION',
    icon: 'schedule-selected',
  },
  [LandingTabTourSegment.sideMenu]: {
    titleKey: 'LANDING_TABS_TOUR_MENU_TITLE',
    messageKey: 'LANDING_TABS_TOUR_MENU_DESCRIPTION',
    icon: 'menu',
  },
};

/** The home of the app: three tabs and the button of the menu. */
@Component({
  selector: 'app-landing-tabs',
  templateUrl: './landing-tabs.page.html',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [
    DisconnectedOverlayComponent,
    IonTabs,
    LandingTabBarComponent,
    LandingTabsTourOverlayComponent,
    LandingTabsTourOverlayFooterTabHighlightComponent,
    TranslatePipe,
  ],
})
export class LandingTabsPage {
  private readonly session = inject(AppSessionService);
  private readonly schedules = inject(ScheduleService);
  private readonly backActions = inject(CustomBackActionService);
  private readonly homeKit = inject(HomeKitFlowService);
  private readonly isShown = signal(false);
  /**
   * Never set back: after the first leave, every later entry counts as a return.
   */
  private wasLeft = false;

  protected readonly tabsService = inject(LandingPageTabsService);
  protected readonly viewState = inject(WebappViewStateService);

  ionViewWillEnter(): void {
    void this.initialize();
  }

  ionViewWillLeave(): void {
    this.teardown();
  }

  /**
   * Wide layouts show no tour even while the service has one active.
   */
  protected get isTourShown(): boolean {
    return this.tabsService.isTabTourActive && !this.viewState.hasDesktopDimensions;
  }

  protected get tourStep() {
    return tourSteps[this.tabsService.tabTourSegment];
  }

  /** The steps explain the buttons of the tab bar in their order. */
  protected get tourOffset(): number {
    return Object.keys(tourSteps).indexOf(this.tabsService.tabTourSegment);
  }

  /**
   * Runs on each entry, not only the first. The loads go on even if the page is left meanwhile;
   * only the steps that would affect another page ask `isShown` again after a wait.
   */
  private async initialize(): Promise<void> {
    this.isShown.set(true);
    // Done before the first wait, so the back key is handled at once; `teardown()` undoes it.
    this.backActions.enableRootBack();
    try {
      await this.session.waitForBootstrap();
      // HomeKit mode holds the live connection back, and the web header leads here from it.
      if (this.isShown() && this.homeKit.isHomeKitFlowActive) await this.homeKit.disableHomeKitFlow();
      await this.tabsService.loadStorageValues();
      await this.schedules.setSortedSchedules();
    } catch (error) {
      // Goes on after the log, so that a returning tab is woken even when the loads failed.
      logger.error('caught error on initialize: ', error);
    }
    // A tab hears by itself of being chosen, but not of a page that covered all the tabs and is gone.
    if (this.isShown() && this.wasLeft) this.tabsService.selectedTab?.onTabRootViewWillEnter();
  }

  private teardown(): void {
    // Comes first, so an `initialize()` that is still waiting finds the page hidden and doesn't
    // wake the tab.
    this.isShown.set(false);
    this.wasLeft = true;
    this.backActions.disableRootBack();
    try {
      // There may be no selected tab yet. An error in the tab's own handler is logged here and
      // doesn't reach Ionic's lifecycle call.
      this.tabsService.selectedTab?.onTabRootViewWillLeave();
    } catch (error) {
      logger.fatal('teardown() FATAL: ', error);
    }
  }
}
