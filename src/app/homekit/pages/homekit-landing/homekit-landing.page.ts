/*
 * Holds the tabs of HomeKit mode and turns the mode on when the page is entered. The tabs service
 * is provided by this component, so it lives as long as the page does, and it is told of each
 * entry and exit.
 */
import { ChangeDetectionStrategy, Component, inject } from '@angular/core';
import { IonTabs } from '@ionic/angular/ion-tabs';
import { getLoggerForName } from '../../../core/util/logging';
import { AppSessionService } from '../../../session/app-session.service';
import { LandingTabBarComponent } from '../../../ui/tabs/landing-tab-bar.component';
import { HomeKitLandingTabsService } from '../../services/homekit-landing-tabs.service';
import { VantraHomeKitAccessoryManagerService } from '../../services/vantra-home-kit-accessory-manager.service';

const logger = getLoggerForName('HomekitLandingPage');

/** The home of HomeKit mode: three tabs and the button of the menu. */
@Component({
  selector: 'app-homekit-landing',
  template: `
    <ion-tabs>
      <app-landing-tab-bar route="/homekit/landing" [selectedType]="tabs.selectedTabType" />
    </ion-tabs>
  `,
  providers: [HomeKitLandingTabsService],
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [IonTabs, LandingTabBarComponent],
})
export class HomekitLandingPage {
  private readonly session = inject(AppSessionService);
  private readonly manager = inject(VantraHomeKitAccessoryManagerService);
  /**
   * Tells the pending start, which cannot be cancelled, whether the page is still wanted.
   */
  private isShown = false;

  protected readonly tabs = inject(HomeKitLandingTabsService);

  ionViewWillEnter(): void {
    this.isShown = true;
    this.tabs.onContainerEntry();
    // The lifecycle hook does not wait for the start, so a failure has to be caught here or it
    // would become an unhandled rejection.
    this.initialize().catch((error) => logger.fatal('initialize() FATAL: ', error));
  }

  ionViewWillLeave(): void {
    this.isShown = false;
    this.tabs.onContainerExit();
  }

  /** After a reload nobody has turned the mode on, and without it there is no menu. */
  private async initialize(): Promise<void> {
    await this.session.waitForBootstrap();
    // Checked after the wait, as the person may have left during the bootstrap. Without the check
    // the mode would be turned on behind another page.
    if (this.isShown) await this.manager.enableHomeKitFlow();
  }
}
