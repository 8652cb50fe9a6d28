/*
 * Gathers the services behind the side menu and gives its entries methods that navigate, start a
 * wizard, share logs or sign out. The constructor sets up what lives as long as the menu: the
 * watch on the residences, the early import of the login page, the closing on navigation and the
 * lookup of updates. Since the start of any navigation closes the menu, methods that merely
 * navigate don't close it themselves; choosing a residence and signing out do so explicitly.
 */
import { ChangeDetectionStrategy, Component, effect, inject, signal, untracked } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { NavigationStart, Router } from '@angular/router';
import { ActionSheetController } from '@ionic/angular/action-sheet-controller';
import { LoadingController } from '@ionic/angular/loading-controller';
import { MenuController } from '@ionic/angular/menu-controller';
import { NavController } from '@ionic/angular/nav-controller';
import { TranslatePipe } from '@ngx-translate/core';
import { filter } from 'rxjs';
import { buildEnvironment } from '../../../../environments/build';
import { presentOnce } from '../../../core/overlays/alerts';
import { spokenLoadingName } from '../../../core/overlays/loading-overlay';
import { regardless, sleep } from '../../../core/util/async';
import { getLoggerForName } from '../../../core/util/logging';
import { SystemFirmwareUpdateService } from '../../../firmware/services/system-firmware-update.service';
import { HomeKitFlowService } from '../../../homekit/services/homekit-flow.service';
import { LoadCenterBreakerSetupWizardUtilityService } from '../../../load-center-setup/services/load-center-breaker-setup-wizard-utility.service';
import { ProService } from '../../../pro/services/pro.service';
import {
  ResidenceSetupWizardSourceContext,
  ResidenceSetupWizardUtilityService,
} from '../../../residences/services/residence-setup-wizard-utility.service';
import { ActivityCreationWizardUtilityService } from '../../../scenes/services/activity-creation-wizard-utility.service';
import { ScheduleCreationWizardUtilityService } from '../../../scenes/services/schedule-creation-wizard-utility.service';
import { AccountManagerService } from '../../../session/account/account-manager.service';
import { AppSessionService } from '../../../session/app-session.service';
import { BaseUrlManagerService } from '../../../session/connection/base-url-manager.service';
import { watchRows } from '../../../session/real-time/watch-rows';
import { LogManagerService } from '../../../support/services/log-manager.service';
import { ActivatedRouteCaptureService } from '../../../ui/back/activated-route-capture.service';
import { injectTranslate } from '../../../ui/language/inject-translate';
import { pageAction } from '../../../ui/pages/page-action';
import { LandingPageAddRole, LandingPageTabsService } from '../../../ui/tabs/landing-page-tabs.service';
import { WebappViewStateService } from '../../../ui/web-view/webapp-view-state.service';
import { PageHomeService } from '../../services/page-home.service';
import { SideMenuHomekitComponent } from './side-menu-homekit.component';
import { SideMenuStandardComponent } from './side-menu-standard.component';

const logger = getLoggerForName('SideMenuComponent');

/** The menu of the present mode, with what it shows and what its entries do. */
@Component({
  selector: 'app-side-menu',
  templateUrl: './side-menu.component.html',
  styles: ':host { display: contents; }',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [SideMenuHomekitComponent, SideMenuStandardComponent, TranslatePipe],
})
export class SideMenuComponent {
  private readonly account = inject(AccountManagerService);
  private readonly tabs = inject(LandingPageTabsService);
  private readonly routes = inject(ActivatedRouteCaptureService);
  private readonly translate = injectTranslate();
  private readonly logs = inject(LogManagerService);
  private readonly residenceWizard = inject(ResidenceSetupWizardUtilityService);
  private readonly activityWizard = inject(ActivityCreationWizardUtilityService);
  private readonly scheduleWizard = inject(ScheduleCreationWizardUtilityService);
  private readonly breakerWizard = inject(LoadCenterBreakerSetupWizardUtilityService);
  private readonly pageHome = inject(PageHomeService);
  private readonly menu = inject(MenuController);
  private readonly navController = inject(NavController);
  private readonly loadings = inject(LoadingController);
  private readonly actionSheetController = inject(ActionSheetController);
  private readonly loggingOut = pageAction();
  /**
   * On from the start in development; in production it stays off until toggleShowLogSendButton
   * turns it on.
   */
  private readonly isLogSendButtonActive = signal(!buildEnvironment.production);

  protected readonly session = inject(AppSessionService);
  protected readonly viewState = inject(WebappViewStateService);
  protected readonly updates = inject(SystemFirmwareUpdateService);
  protected readonly pro = inject(ProService);
  protected readonly homekit = inject(HomeKitFlowService);
  protected readonly baseUrls = inject(BaseUrlManagerService);
  protected readonly build = buildEnvironment;

  /**
   * Has to run in an injection context, for inject, effect and takeUntilDestroyed without an
   * argument all depend on one.
   */
  constructor() {
    // The menu outlives every page, so no page can miss a change of a residence.
    watchRows('Residence', () => this.session.residences.values());
    // Who signs out without a connection must not stay on the pages of the home.
    void regardless(import('../../../account/pages/login/login.page'));
    // Some entries are links.
    inject(Router)
      .events.pipe(
        filter((event) => event instanceof NavigationStart),
        takeUntilDestroyed(),
      )
      .subscribe(() => void this.closeMenu());
    // Runs again when a signal read in it changes, be it for the residence or within
    // isUpdateCountNeeded. The lookup is untracked, so signals that it reads can't start the
    // effect again; otherwise a lookup that also writes them could set itself off over and over.
    effect(() => {
      const home = this.session.residenceId;
      // Compares with undefined, so an id of 0 would still count as a residence. Without a
      // residence the second condition isn't evaluated at all.
      if (home !== undefined && this.isUpdateCountNeeded)
        void untracked(() => this.updates.lookUpUpdatableDevices(home));
    });
  }

  get showLogSendButton(): boolean {
    return this.isLogSendButtonActive();
  }

  /** Always on in development builds; otherwise only for people who chose another cloud. */
  toggleShowLogSendButton(): void {
    // In a production build on another cloud, a button that is off gives true and the next press
    // gives false. On the usual cloud the result is false whatever it was before, so a press there
    // also removes a button that was turned on earlier. The cloud is asked at each press, not
    // remembered.
    const isWanted = !this.showLogSendButton && !this.baseUrls.hasProdSelected;
    this.isLogSendButtonActive.set(!buildEnvironment.production || isWanted);
  }

  sendDebugLogFiles(): Promise<void> {
    return this.logs.shareNativeLogFilesWithResultDialog();
  }

  /** Offers the other residences, and to add one. */
  async presentActionSheet(): Promise<void> {
    // The buttons are built from the residences known at this moment; one that arrives while the
    // sheet is open is not listed. A residence without a name gets an empty text.
    await presentOnce(this.actionSheetController, {
      htmlAttributes: { 'aria-label': this.translate('RESIDENCES') },
      buttons: [
        ...[...this.session.residences].map(({ id, name }) => ({
          text: name ?? '',
          // Returns nothing, so that Ionic closes the sheet without waiting for the change of
          // residence. As nobody awaits that change, its failure has to be caught here, or it
          // would end as an unhandled rejection.
          handler: () => {
            void this.closeMenu();
            this.pageHome.choose(id).catch((error) => logger.warn('could not change the residence', error));
          },
        })),
        {
          text: this.translate('ADD_RESIDENCE'),
          handler: () => {
            void this.residenceWizard.startResidenceSetupWizard(ResidenceSetupWizardSourceContext.RESIDENCE_LIST);
          },
        },
        { text: this.translate('CANCEL'), icon: 'close', role: 'cancel' },
      ],
    });
  }

  /**
   * Waits for the choice in the action sheet and acts on its role. The roles exclude each other,
   * so at most one branch runs, and any other role does nothing here.
   */
  async onAddDeviceOrRoom(): Promise<void> {
    const { role } = await this.tabs.promptForDevicesTabActionSheetSelection();
    if (role === LandingPageAddRole.device) await this.navController.navigateForward('/add-device');
    if (role === LandingPageAddRole.room) await this.navController.navigateForward('/room-add');
    if (role === LandingPageAddRole.breakers) {
      const panels = this.session.residentialBreakerPanels;
      // The order matters: the default focus is set before focusKey is read, since that key tells
      // the wizard which panel to start with.
      panels.setDefaultFocusToHead();
      await this.breakerWizard.startStandardBreakerSetupWizard(String(panels.focusKey));
    }
  }

  onAddActivity(): Promise<unknown> {
    return this.activityWizard.onAddActivity();
  }

  onAddSchedule(): Promise<unknown> {
    return this.scheduleWizard.onAddSchedule();
  }

  /**
   * A forward navigation puts the new page on top of Ionic's stack, so the page the person came
   * from remains there to go back to.
   */
  showView(url: string): Promise<boolean> {
    return this.navController.navigateForward(url);
  }

  onGoToSettings(): Promise<boolean> {
    return this.showView('/global-settings');
  }

  /**
   * A root navigation, unlike showView, clears Ionic's stack, so no earlier page remains beneath
   * the login page.
   */
  goToSignIn(): Promise<boolean> {
    return this.navController.navigateRoot('/login');
  }

  /** Whatever fails on the way, the person is signed out here and sees the login page. */
  onLogout(): Promise<void> {
    return this.loggingOut.run(async () => {
      // A failure to create the overlay yields an empty result instead of an exception, hence the
      // checks before it is presented and dismissed.
      const overlay = await regardless(this.loadings.create(spokenLoadingName()));
      if (overlay) await regardless(overlay.present());
      await this.closeMenu();
      // Both outcomes are handled on the spot, so a rejected logout is only logged and the
      // navigation below still follows.
      await this.account.logout().then(
        () => logger.debug('logout success!'),
        (error) => logger.debug('logout failure! -> ', error),
      );
      // The overlay is dismissed only after this navigation has settled, so it covers the old page
      // until then. A failed navigation doesn't leave it standing, because the error is absorbed
      // before the last step.
      await regardless(this.navController.navigateRoot('/login'));
      if (overlay) await regardless(overlay.dismiss());
    });
  }

  /** Wherever the menu can be seen, but for the devices tab: that counts the updates among what it loads. */
  private get isUpdateCountNeeded(): boolean {
    const url = this.routes.lastKnownRoute?.urlAfterRedirects;
    // Has to come before the next test, for '/landing-tabs/devices' begins with '/landing-tabs' as
    // well and would pass it. The lookup is also skipped while no route is known yet or nobody is
    // signed in.
    if (!url || !this.account.isLoggedIn || url.startsWith('/landing-tabs/devices')) return false;
    // On '/landing-tabs/activities' the answer is true in any layout, on '/support' only with the
    // split pane.
    return this.viewState.showSplitPane || url.startsWith('/landing-tabs');
  }

  /**
   * Errors end in the log, so callers may drop the promise or await it in the middle of a sign-out
   * without a guard of their own. If the question about the animation already fails, closing is
   * not tried.
   */
  private async closeMenu(): Promise<void> {
    try {
      // A menu that is still sliding in does not listen.
      while (await this.menu.isAnimating()) await sleep(50);
      await this.menu.close();
    } catch (error) {
      logger.debug('failed to close menu! -> ', error);
    }
  }
}
