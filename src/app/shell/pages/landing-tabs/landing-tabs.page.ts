import { ChangeDetectionStrategy, Component, inject } from '@angular/core';
import { IonTabBar, IonTabButton, IonTabs, MenuController, ViewWillEnter, ViewWillLeave } from '@ionic/angular';
import { TranslatePipe } from '@ngx-translate/core';
import { getLoggerForName } from '../../../core/util/logging';
import { ScheduleService } from '../../../scenes/services/schedule.service';
import { AppSessionService } from '../../../session/app-session.service';
import { IconComponent } from '../../../ui/components/icon.component';
import { CustomBackActionService } from '../../../ui/navigation/custom-back-action.service';
import { LandingPageTabsService, LandingPageTabType } from '../../../ui/navigation/landing-page-tabs.service';
import { WebappViewStateService } from '../../../ui/web-view/webapp-view-state.service';

const logger = getLoggerForName('LandingTabsPage');

const tabs = [
  { type: LandingPageTabType.devices, textKey: 'HOME', icon: 'home' },
  { type: LandingPageTabType.activities, textKey: 'ACTIVITIES', icon: 'scenes' },
  { type: LandingPageTabType.schedules, textKey: 'SCHEDULES', icon: 'schedule' },
];

/** The home of the app: three tabs and the button of the menu. */
@Component({
  selector: 'app-landing-tabs',
  templateUrl: './landing-tabs.page.html',
  styleUrl: './landing-tabs.page.scss',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [IconComponent, IonTabBar, IonTabButton, IonTabs, TranslatePipe],
})
export class LandingTabsPage implements ViewWillEnter, ViewWillLeave {
  private readonly session = inject(AppSessionService);
  private readonly schedules = inject(ScheduleService);
  private readonly backActions = inject(CustomBackActionService);
  private readonly menu = inject(MenuController);
  private isShown = false;
  private wasLeft = false;

  protected readonly tabsService = inject(LandingPageTabsService);
  protected readonly viewState = inject(WebappViewStateService);
  protected readonly tabs = tabs.map((tab) => ({ ...tab, name: LandingPageTabType[tab.type] }));

  ionViewWillEnter(): void {
    this.initialize();
  }

  ionViewWillLeave(): void {
    this.teardown();
  }

  protected toggleMenu(): void {
    this.menu.toggle().catch((error) => logger.warn('could not toggle the menu: ', error));
  }

  private async initialize(): Promise<void> {
    this.isShown = true;
    this.backActions.enableRootBack();
    try {
      await this.session.waitForBootstrap();
      await this.tabsService.loadStorageValues();
      await this.schedules.setSortedSchedules();
    } catch (error) {
      logger.error('caught error on initialize: ', error);
    }
    // A tab hears by itself of being chosen, but not of a page that covered all the tabs and is gone.
    if (this.isShown && this.wasLeft) this.tabsService.selectedTab?.onTabRootViewWillEnter?.();
  }

  private teardown(): void {
    this.isShown = false;
    this.wasLeft = true;
    this.backActions.disableRootBack();
    try {
      this.tabsService.selectedTab?.onTabRootViewWillLeave?.();
    } catch (error) {
      logger.fatal('teardown() FATAL: ', error);
    }
  }
}
