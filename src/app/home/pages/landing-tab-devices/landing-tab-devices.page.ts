/*
 * Runs the home screen: loads the residence with its tables, decides what may be shown, tries
 * again after failures and answers taps. The centre is initialize(), which is called on resume, by
 * the retry timer and by tryAgain(); it numbers its runs so that only the newest records an
 * outcome. The outcome goes into the loaded signal, and shown passes it on only while it belongs
 * to the present residence. The rows themselves live in tables of the session, from which the
 * computed lists are derived. Energy costs, scene preferences and the like load on the side and
 * don't change the outcome.
 */
import { ChangeDetectionStrategy, Component, computed, inject, linkedSignal, signal } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { IonButtons } from '@ionic/angular/ion-buttons';
import { IonContent } from '@ionic/angular/ion-content';
import { IonHeader } from '@ionic/angular/ion-header';
import { IonIcon } from '@ionic/angular/ion-icon';
import { IonTitle } from '@ionic/angular/ion-title';
import { IonToolbar } from '@ionic/angular/ion-toolbar';
import { NavController } from '@ionic/angular/nav-controller';
import { TranslatePipe } from '@ngx-translate/core';
import { Subscription, timer } from 'rxjs';
import { buildEnvironment } from '../../../../environments/build';
import { FirstCalls } from '../../../cloud/first-calls';
import { cancelButton, confirmButton, DialogService } from '../../../core/overlays/dialog.service';
import { AppPlatform } from '../../../core/platform/app-platform';
import { getLoggerForName } from '../../../core/util/logging';
import { IotDeviceCardComponent } from '../../../devices/components/iot-device-card.component';
import { IotBridgeStatusPipe } from '../../../devices/pipes/iot-bridge-status.pipe';
import { IotSwitchManagerService } from '../../../devices/services/iot-switch-manager.service';
import { EnrollmentStartupFlowRouterService } from '../../../enrollment/services/enrollment-startup-flow-router.service';
import { SystemFirmwareUpdateService } from '../../../firmware/services/system-firmware-update.service';
import { ResidenceEnergyConsumptionService } from '../../../load-center/services/residence-energy-consumption.service';
import { LoadCenterBreakerSetupWizardUtilityService } from '../../../load-center-setup/services/load-center-breaker-setup-wizard-utility.service';
import { HomeAwayComponent } from '../../../residences/components/home-away.component';
import { ResidenceOverviewComponent } from '../../../residences/components/residence-overview.component';
import { ResidenceOccupancyStatus } from '../../../residences/models/residence-occupancy-status';
import { ResidenceManagerService } from '../../../residences/services/residence-manager.service';
import { RoomManagerService } from '../../../residences/services/room-manager.service';
import { SortOrderPreferencesService } from '../../../residences/services/sort-order-preferences.service';
import { ScenePreferencesService } from '../../../scenes/services/scene-preferences.service';
import { AccountManagerService } from '../../../session/account/account-manager.service';
import { watchRows } from '../../../session/real-time/watch-rows';
import { AppRatingManagerService, AppRatingState } from '../../../support/services/app-rating-manager.service';
import { EmptyListCardComponent } from '../../../ui/components/empty-list-card.component';
import { EmptyListCardContentComponent } from '../../../ui/components/empty-list-card-content.component';
import { FlexOverlayComponent } from '../../../ui/components/flex-overlay.component';
import { LoadFailureComponent } from '../../../ui/components/load-failure.component';
import { TapFailureService } from '../../../ui/dialogs/tap-failure.service';
import { ModalManagerService } from '../../../ui/modals/modal-manager.service';
import { PageLoad } from '../../../ui/pages/page-load';
import { LandingPageAddRole, LandingPageTabType } from '../../../ui/tabs/landing-page-tabs.service';
import { LandingTab } from '../../../ui/tabs/landing-tab';
import { LandingTabsAddButtonDirective } from '../../../ui/tabs/landing-tabs-add-button.directive';
import { HomeDevicesComponent } from './home-devices.component';
import { HomeLoadCenterComponent } from './home-load-center.component';
import { HomeRoomComponent } from './home-room.component';

/** ms before another try; each one that fails doubles it. */
const retryDelay = { first: 5000, longest: 60_000 };

const logger = getLoggerForName('LandingTabDevicesPage');

/** The home screen: the chosen residence with its rooms and everything in them. */
@Component({
  selector: 'app-landing-tab-devices',
  templateUrl: './landing-tab-devices.page.html',
  styleUrl: './landing-tab-devices.page.scss',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [
    EmptyListCardComponent,
    EmptyListCardContentComponent,
    FlexOverlayComponent,
    HomeAwayComponent,
    HomeDevicesComponent,
    HomeLoadCenterComponent,
    HomeRoomComponent,
    IonButton,
    IonButtons,
    IonContent,
    IonHeader,
    IonIcon,
    IonTitle,
    IonToolbar,
    IotBridgeStatusPipe,
    IotDeviceCardComponent,
    LandingTabsAddButtonDirective,
    LoadFailureComponent,
    ResidenceOverviewComponent,
    TranslatePipe,
  ],
})
export class LandingTabDevicesPage extends LandingTab {
  readonly landingPageTabType = LandingPageTabType.devices;

  protected readonly devices = inject(IotSwitchManagerService);
  private readonly taps = inject(TapFailureService);
  protected readonly firmware = inject(SystemFirmwareUpdateService);
  protected readonly modals = inject(ModalManagerService);
  protected readonly navigation = inject(NavController);
  private readonly account = inject(AccountManagerService);
  private readonly residences = inject(ResidenceManagerService);
  private readonly roomManager = inject(RoomManagerService);
  private readonly orders = inject(SortOrderPreferencesService);
  private readonly scenePreferences = inject(ScenePreferencesService);
  private readonly enrollment = inject(EnrollmentStartupFlowRouterService);
  private readonly breakerSetup = inject(LoadCenterBreakerSetupWizardUtilityService);
  private readonly rating = inject(AppRatingManagerService);
  private readonly energy = inject(ResidenceEnergyConsumptionService);
  private readonly dialogs = inject(DialogService);
  private readonly firstCalls = inject(FirstCalls);

  /**
   * Number of the newest run of initialize(). A run compares its own number after its awaits, and
   * an older one that ends late leaves the outcome alone.
   */
  private runs = 0;
  /**
   * Tries scheduled since the last success, used as the exponent of the delay. Only a successful
   * newest run sets it back to 0, so a resume in between doesn't shorten the wait.
   */
  private retries = 0;
  /**
   * The waiting try, if there is one. Each run of initialize() cancels it first, so two never wait
   * side by side.
   */
  private retry?: Subscription;

  protected readonly watermark = buildEnvironment.production ? '' : buildEnvironment.build_watermark;
  /** What has come shows as soon as all loads of a home have ended. It is whole once all of them have succeeded. */
  private readonly loaded = signal<{ home?: number; isWhole: boolean; isTryingAgain?: boolean } | undefined>(undefined);
  /**
   * Switching homes hides the old outcome at once: with home 7 recorded and 9 chosen this is
   * undefined until 9 has been loaded. If getting a residence failed and the session has no id,
   * home is undefined too; the two match, and the failure still gets through.
   */
  protected readonly shown = computed(() =>
    this.loaded()?.home === this.session.residenceId ? this.loaded() : undefined,
  );
  /**
   * Has a state of its own, so that cost figures that fail to load leave the outcome of the home
   * as it is.
   */
  protected readonly energyLoad = new PageLoad(logger);
  /** The status of the home, or a pick while the person is asked whether to set it up. */
  protected readonly shownStatus = linkedSignal<ResidenceOccupancyStatus | null | undefined>(
    () => this.session.residenceStatus,
  );

  protected readonly rooms = computed(() => this.orders.localSortRooms(this.roomManager.getRooms()));
  protected readonly unassignedDevices = computed(() =>
    this.orders.localSortUnassignedRoomIotSwitches(this.roomManager.getUnassignedRoomIotSwitches()),
  );
  protected readonly hasLoadCenterSystem = computed(() => !this.session.residentialBreakerPanels.isEmpty());
  /**
   * Also tells tryAgain() whether there is anything on screen worth keeping.
   */
  protected readonly hasNoDevicesOrRooms = computed(
    () =>
      !this.rooms().length &&
      !this.unassignedDevices().length &&
      !this.hasLoadCenterSystem() &&
      this.session.iotBridges.isEmpty(),
  );
  /**
   * Field initialisers run before the constructor's body, which goes through this list to watch
   * both tables. The session is set by then, as the base class comes first.
   */
  protected readonly accessories = [
    {
      title: 'WIFI_BRIDGES',
      modelName: 'IotBridge',
      table: this.session.iotBridges,
      settings: '/iot-bridge-settings',
    },
    { title: 'HSMMAs', modelName: 'IotMma', table: this.session.iotMmas, settings: '/iot-mma-settings' },
  ];

  constructor() {
    super();
    // These are functions because the residence and its rows may arrive or change long after
    // construction; a value taken here would go stale.
    watchRows('Residence', () => [this.session.residence]);
    watchRows('ResidentialRoom', () => this.rooms());
    watchRows('IotSwitch', () => this.session.iotSwitches.values());
    this.accessories.forEach(({ modelName, table }) => watchRows(modelName, () => table.values()));
  }

  protected get firstName(): string | undefined {
    return this.account.person?.firstName;
  }

  override ionViewWillEnter(): void {
    super.ionViewWillEnter();
    // Ionic keeps a page alive beneath others, so the listener is tied to whileShown rather than
    // to the life of the component.
    this.whileShown.add(AppPlatform.resumeCycle.subscribe(() => void this.initialize()));
  }

  protected async onAddDeviceOrRoom(): Promise<void> {
    // A role that is none of the three below does nothing.
    const { role } = await this.tabs.promptForDevicesTabActionSheetSelection();
    if (role === LandingPageAddRole.device) this.onAddIotSwitch();
    else if (role === LandingPageAddRole.room) this.navigation.navigateForward('/room-add');
    else if (role === LandingPageAddRole.breakers) this.onAddBreakers();
  }

  protected onAddIotSwitch(): void {
    void this.enrollment.startGenericEnrollmentWizard();
  }

  protected openTimeZoneSettings(): void {
    this.navigation.navigateForward(['/residence-settings/location', this.session.residenceId]);
  }

  protected loadEnergy(): void {
    void this.energyLoad.run(() => this.energy.loadConsumptionData());
  }

  /**
   * With both the home and the away activity on, the pick is sent right away. With either of them
   * off nothing is sent: the person is asked whether to set them up, and the pick is dropped.
   */
  protected async onResidenceStatusChange(status: ResidenceOccupancyStatus): Promise<void> {
    const { residence, residenceStatus } = this.session;
    if (!residence) return;
    // The home's present status is sent too: the other one may be on its way to the cloud.
    if (residence.isOnHomeActivityEnabled && residence.isOnAwayActivityEnabled) {
      return this.taps.watch(this.residences.updateResidenceStatus(residence.id, status));
    }
    // Compared only on this path, where choosing the present status again would ask about the
    // setup for no reason.
    if (status === residenceStatus) return;
    const wantsSetup = await this.confirmHomeAwaySetup();
    // Undoes the pick whatever the answer was. A linked signal recomputes only when its source
    // changes, and the session's status may not have. It is read anew because it may have changed
    // while the dialog was open.
    this.shownStatus.set(this.session.residenceStatus);
    // The residence was taken before the dialog opened, so the settings are those of the home the
    // person tapped on, even if another has been chosen since.
    if (wantsSetup) this.navigation.navigateForward(['/residence-settings/home-away/settings', residence.id]);
  }

  private onAddBreakers(): void {
    const { residentialBreakerPanels } = this.session;
    // Comes first because focusKey is read right after it and is taken to be set.
    residentialBreakerPanels.setDefaultFocusToHead();
    void this.breakerSetup.startStandardBreakerSetupWizard(residentialBreakerPanels.focusKey!);
  }

  private confirmHomeAwaySetup(): Promise<boolean> {
    const buttons = [cancelButton(), confirmButton('OK')];
    return this.dialogs.ask({ header: 'SETUP_HOME_AND_AWAY', message: 'SETUP_HOME_AND_AWAY_MESSAGE', buttons });
  }

  /** Later runs refresh what is on screen. */
  protected async initialize(): Promise<void> {
    this.tabs.selectTab(this.landingPageTabType);
    // A run begun for another reason takes the place of the waiting one; otherwise the timer would
    // soon load everything again.
    this.retry?.unsubscribe();
    // Whoever goes back to the former home finds only a part of it in the tables.
    if (!this.shown()) this.loaded.set(undefined);
    // Taken before the first await, so that a run started during the loads makes this one
    // outdated.
    const run = ++this.runs;
    let isLoaded = false;
    try {
      await this.session.ensureResidence();
      if (this.session.residence) await this.loadModels();
      // Also reached when there is no residence, as there is then nothing to load.
      isLoaded = true;
    } catch (error) {
      logger.warn('could not load the home: ', error);
    }
    // A newer run goes on, or the person is on the way to making a home.
    if (run !== this.runs || this.session.isWithoutResidence) return;
    // A failed refresh doesn't take wholeness back: a home that was whole stays so, while one
    // whose first load fails is recorded as not whole. The new object also drops isTryingAgain.
    this.loaded.set({ home: this.session.residenceId, isWhole: isLoaded || !!this.shown()?.isWhole });
    if (isLoaded) this.retries = 0;
    else this.tryAgainLater();
    if (!this.session.residence) return;
    // Nothing from here on is awaited, and it runs even if a table failed to load, as long as
    // there is a residence.
    this.loadExtra('scene preferences', this.scenePreferences.loadScenePreferences());
    this.loadExtra('display order', this.orders.initialize(true));
    // Must come after loadModels(), which fills the table of panels that this condition looks at.
    if (this.hasLoadCenterSystem()) this.loadEnergy();
    // Held back after a failed load, so the rating service hears of the home only when everything
    // has come.
    if (isLoaded) this.rating.emitStateChange(AppRatingState.HOME_DEVICES);
  }

  private tryAgainLater(): void {
    if (!this.whileShown.isActive()) return;
    // The exponent is read first and raised after. Successive failures wait 5000, 10000, 20000 and
    // 40000 ms; the fifth would give 80000 and is cut to 60000, as are those that follow.
    const delay = Math.min(retryDelay.first * 2 ** this.retries++, retryDelay.longest);
    this.retry = timer(delay).subscribe(() => void this.initialize());
    // Ties the wait to the showing of the page, so that a page that has been left doesn't go on
    // loading.
    this.whileShown.add(this.retry);
  }

  /**
   * With nothing to show, the outcome is cleared and the page is back in its state before a first
   * load. Otherwise the rows stay and are only marked as being tried again, until initialize()
   * records a new outcome.
   */
  protected tryAgain(): void {
    this.loaded.update((loaded) => (this.hasNoDevicesOrRooms() ? undefined : { ...loaded!, isTryingAgain: true }));
    void this.initialize();
  }

  /** A table that can't be loaded stays as it was. */
  private async loadModels(): Promise<void> {
    // Calling the methods starts the loads, so all five run side by side from here.
    const loads: Promise<unknown>[] = [
      this.session.loadIotSwitches(),
      this.session.loadResidentialRooms(),
      this.session.loadIotBridges(),
      this.session.loadIotMmas(),
      this.session.loadResidentialBreakerPanelsAndBreakers(),
    ];
    // Waits for every load even if one fails early, so that no outcome is recorded while others
    // are still under way. It doesn't reject itself; Promise.all below does so if any load failed,
    // and initialize() then counts the run as failed.
    await Promise.allSettled(loads);
    this.firstCalls.end();
    // Started before the failure check below, so one failed table doesn't keep it from running.
    this.loadExtra('updatable devices', this.firmware.loadUpdatableDevices());
    await Promise.all(loads);
  }

  /**
   * For loads the page can do without. The error ends here in the log, since no caller waits for
   * the promise and a rejection would otherwise go unhandled.
   */
  private loadExtra(name: string, load: Promise<unknown>): void {
    load.catch((error) => logger.error(`could not load the ${name}: `, error));
  }
}
