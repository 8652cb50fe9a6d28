import { UpperCasePipe } from '@angular/common';
import { ChangeDetectionStrategy, Component, computed, effect, inject, signal, untracked } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { IonButton } from '@ionic/angular/ion-button';
import { IonButtons } from '@ionic/angular/ion-buttons';
import { IonContent } from '@ionic/angular/ion-content';
import { IonSpinner } from '@ionic/angular/ion-spinner';
import { NavController } from '@ionic/angular/nav-controller';
import { TranslatePipe } from '@ngx-translate/core';
import { filter } from 'rxjs';
import { injectLater } from '../../../core/inject-later';
import { sleep } from '../../../core/util/async';
import { pageLanguage } from '../../../core/util/language';
import { Semver } from '../../../core/util/semver';
import { DeviceDynamicIconNamePipe } from '../../../devices/pipes/device-dynamic-icon-name.pipe';
import { canReachDevices } from '../../../enrollment/guards/enrollment-native-only.guard';
import { AccountManagerService } from '../../../session/account/account-manager.service';
import { AppSessionService } from '../../../session/app-session.service';
import { BaseUrlManagerService } from '../../../session/connection/base-url-manager.service';
import { watchRows } from '../../../session/real-time/watch-rows';
import { ListSpinnerComponent } from '../../../ui/components/list-spinner.component';
import { LoadFailureComponent } from '../../../ui/components/load-failure.component';
import { PageHeaderComponent } from '../../../ui/components/page-header.component';
import { AlertDialogManagerService } from '../../../ui/dialogs/alert-dialog-manager.service';
import { SecretButtonDirective } from '../../../ui/directives/secret-button.directive';
import { injectTranslate } from '../../../ui/language/inject-translate';
import { ModalManagerService } from '../../../ui/modals/modal-manager.service';
import { pageAction } from '../../../ui/pages/page-action';
import { pageLoad } from '../../../ui/pages/page-load';
import { TitleCasePipe } from '../../../ui/pipes/title-case.pipe';
import { AllClearCardComponent } from '../../components/all-clear-card.component';
import { UpdateDeviceCardComponent } from '../../components/update-device-card.component';
import { FirmwareUpdateContext } from '../../models/firmware-update';
import { SystemFirmwareUpdateService } from '../../services/system-firmware-update.service';

const CHECK_DELAY_MS = 1000;
const DAY_MS = 86_400_000;

/** The devices of the chosen residence that have new firmware. */
@Component({
  selector: 'app-system-updates',
  templateUrl: './system-updates.page.html',
  styleUrl: './system-updates.page.scss',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [
    AllClearCardComponent,
    DeviceDynamicIconNamePipe,
    IonButton,
    IonButtons,
    IonContent,
    IonSpinner,
    ListSpinnerComponent,
    LoadFailureComponent,
    PageHeaderComponent,
    SecretButtonDirective,
    TitleCasePipe,
    TranslatePipe,
    UpdateDeviceCardComponent,
    UpperCasePipe,
  ],
})
export class SystemUpdatesPage {
  private readonly session = inject(AppSessionService);
  private readonly translate = injectTranslate();
  private readonly account = inject(AccountManagerService);
  private readonly alerts = inject(AlertDialogManagerService);
  private readonly modals = inject(ModalManagerService);
  private readonly navigation = inject(NavController);
  private readonly flows = injectLater(() =>
    import('../../../enrollment/services/enrollment-startup-flow-router.service').then(
      (m) => m.EnrollmentStartupFlowRouterService,
    ),
  );
  private readonly openingBluetooth = pageAction({ endsWithPage: true });
  private readonly updating = pageAction({ mayOverlap: true });
  private readonly isShown = signal(false);
  private readonly check = pageLoad();
  private readonly rebuild = pageLoad();
  private readonly updatingPanelIds = new Set<string>();
  private visits = 0;

  protected readonly updates = inject(SystemFirmwareUpdateService);
  protected readonly baseUrls = inject(BaseUrlManagerService);
  protected readonly load = pageLoad();
  /** A panel withdraws its offer while it looks for a newer one, and when that or an update has failed. */
  protected readonly isCheckingForUpdates = computed(() => this.check.isLoading || this.doesPanelReport('CHECKING'));
  protected readonly didFail = computed(
    () =>
      [this.load, this.check, this.rebuild].some((work) => work.didFail) ||
      (!this.isCheckingForUpdates() && this.doesPanelReport('ERROR')),
  );

  protected readonly automaticRows = computed(() =>
    this.updates.unfinishedDeviceList.filter((context) => context.isCloudOtaEnabled),
  );
  /** The manual ones come last. */
  protected readonly rows = computed(() => [
    ...this.automaticRows(),
    ...this.updates.unfinishedDeviceList.filter((context) => !context.isCloudOtaEnabled),
  ]);
  protected readonly isUpdateAllActive = computed(
    () => this.automaticRows().length > 0 && this.automaticRows().every((context) => this.updates.isUpdating(context)),
  );
  protected readonly lastCheck = computed(() => {
    const time = this.updates.lastTimeAllDevicesForceChecked;
    return this.updates.timeElapsedSinceLastForceCheck >= DAY_MS
      ? time.toLocaleString(pageLanguage(), { dateStyle: 'short', timeStyle: 'short' })
      : this.translate('TODAY_AT', { time: time.toLocaleTimeString(pageLanguage(), { timeStyle: 'short' }) });
  });

  protected readonly isBluetoothUnlocked = signal(false);
  protected readonly allowBluetoothOtaAccess = computed(
    () => this.isBluetoothUnlocked() || this.account.doesUserHaveAccessToFirmwareSideLoading,
  );

  constructor() {
    const { iotSwitches, iotBridges, iotMmas, residentialBreakerPanels: panels } = this.session;
    const tables = { IotSwitch: iotSwitches, IotBridge: iotBridges, IotMma: iotMmas, ResidentialBreakerPanel: panels };
    for (const [model, table] of Object.entries(tables)) watchRows(model, () => (this.isShown() ? table.values() : []));

    const versionsAndOffers = computed(() =>
      JSON.stringify([
        [...iotSwitches, ...iotBridges].map(({ id, version, downloaded }) => [id, version, downloaded]),
        panels.map((panel) => [
          panel.id,
          panel.packageVer,
          panel.updateVersion,
          panel.updateAvailability,
          panel.status,
        ]),
      ]),
    );
    effect(() => {
      if (!this.isShown() || !this.load.isLoaded) return;
      versionsAndOffers();
      void untracked(() => this.rebuild.run(() => this.updates.loadUpdatableDevices()));
    });

    effect(() => this.checkAgainAfterFruitlessPanelUpdate());

    this.session.onResidenceChange
      .pipe(
        filter(() => this.isShown()),
        takeUntilDestroyed(),
      )
      .subscribe(() => void this.initialize());
  }

  ionViewWillEnter(): Promise<void> {
    this.isShown.set(true);
    return this.initialize();
  }

  ionViewWillLeave(): void {
    this.isShown.set(false);
  }

  /** The list doesn't wait for the check. Without the devices there is nobody to ask. */
  protected async initialize(): Promise<void> {
    const visit = ++this.visits;
    this.isBluetoothUnlocked.set(false);
    const loaded = this.load.run(async () => {
      await this.session.ensureResidence();
      // The choice of a residence in there has begun another visit.
      if (this.session.residenceId === undefined || visit !== this.visits) return;
      await Promise.all([this.updates.loadStorageValues(), this.updates.loadUpdatableDevices(true)]);
    });
    await this.check.run(async () => {
      await loaded;
      if (visit === this.visits && this.load.isLoaded) await this.askDevices();
    });
  }

  protected async checkForSystemUpdates(): Promise<void> {
    if (!this.check.isLoading) await this.check.run(() => this.askDevices());
  }

  protected async update(context: FirmwareUpdateContext): Promise<void> {
    if (this.updates.isUpdating(context)) return;
    await this.updating.run(() =>
      context.isCloudOtaEnabled ? this.triggerDeviceAutoUpdate(context) : this.triggerManualUpdate(context),
    );
  }

  protected triggerAllAutoUpdatesWithNotification(): Promise<void> {
    return this.updating.run(async () => {
      const { startedCount, failures } = await this.updates.triggerAllAutoUpdates();
      if (startedCount && this.isShown()) await this.alerts.showDeviceUpdateInProgressAlert();
      if (failures.length) throw failures[0];
    });
  }

  protected onStartBluetoothOTAFlow(): Promise<void> {
    return this.openingBluetooth.run(async () => (await this.flows()).startVantraSmartWifiGenWizardForBluetoothOTA());
  }

  private doesPanelReport(availability: 'CHECKING' | 'ERROR'): boolean {
    return this.session.residentialBreakerPanels
      .values()
      .some((panel) => panel.online && panel.updateAvailability === availability);
  }

  /** A hub that comes back with its old firmware calls itself up to date until it is asked again. */
  private checkAgainAfterFruitlessPanelUpdate(): void {
    for (const panel of this.session.residentialBreakerPanels.values()) {
      if (panel.updateStatus) this.updatingPanelIds.add(panel.id);
      else if (panel.online && panel.updateAvailability === 'UP_TO_DATE' && this.updatingPanelIds.delete(panel.id)) {
        const isOld = Semver.lt(panel.packageVer, panel.updateVersion);
        if (isOld && this.isShown()) void untracked(() => this.check.run(() => this.askDevices()));
      }
    }
  }

  private async askDevices(): Promise<void> {
    const home = this.session.residenceId;
    await sleep(CHECK_DELAY_MS);
    if (home !== undefined && home === this.session.residenceId) await this.updates.forceCheckAllDevicesForUpdates();
  }

  private async triggerDeviceAutoUpdate(context: FirmwareUpdateContext): Promise<void> {
    const didStart = await this.updates.triggerDeviceUpdateForContext(context);
    if (didStart && this.isShown() && this.updates.doesContextRequireUpdateInProgressAlert(context)) {
      await this.alerts.showDeviceUpdateInProgressAlert();
    }
  }

  private async triggerManualUpdate(context: FirmwareUpdateContext): Promise<void> {
    if (!canReachDevices()) {
      await this.navigation.navigateForward('/enrollment/download-mobile-app?wish=update');
      return;
    }
    const id = context.deviceId as number;
    this.updates.addToActivelyUpdatingDeviceSet(context);
    this.session.iotSwitches.setFocusByKey(id);
    try {
      await (await this.modals.openIotSwitchManualUpdateModal(id)).onWillDismiss();
    } finally {
      this.updates.removeFromCurrentUpdatingList(context.id);
    }
    if (this.isShown()) await this.initialize();
  }
}
