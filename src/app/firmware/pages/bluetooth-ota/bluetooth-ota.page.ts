import { ChangeDetectionStrategy, Component, computed, inject, OnDestroy, signal } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { IonItem } from '@ionic/angular/ion-item';
import { IonLabel } from '@ionic/angular/ion-label';
import { IonList } from '@ionic/angular/ion-list';
import { IonSegment } from '@ionic/angular/ion-segment';
import { IonSegmentButton } from '@ionic/angular/ion-segment-button';
import { TranslatePipe } from '@ngx-translate/core';
import { Subscription } from 'rxjs';
import { errorText, getErrorCode } from '../../../core/util/errors';
import { getLoggerForName } from '../../../core/util/logging';
import { ratioOf } from '../../../core/util/ratio';
import { EjectActiveEnrollmentFlowDirective } from '../../../enrollment/components/eject-active-enrollment-flow.directive';
import { EnrollmentProgressSpinnerComponent } from '../../../enrollment/components/enrollment-progress-spinner.component';
import { LeaveSetupButtonComponent } from '../../../enrollment/components/leave-setup-button.component';
import { EnrollmentStartupFlowRouterService } from '../../../enrollment/services/enrollment-startup-flow-router.service';
import { VantraSmartEnrollmentWizardUtilityService } from '../../../enrollment/services/enrollment-wizard-utility.service';
import { BaseUrlManagerService } from '../../../session/connection/base-url-manager.service';
import { LoadFailureComponent } from '../../../ui/components/load-failure.component';
import { WizardPageComponent } from '../../../ui/components/wizard-page.component';
import { AlertDialogManagerService } from '../../../ui/dialogs/alert-dialog-manager.service';
import { pageLoad } from '../../../ui/pages/page-load';
import { TransferOutcomeComponent } from '../../components/transfer-outcome.component';
import { TransferProgressComponent } from '../../components/transfer-progress.component';
import { BleOtaProcessState } from '../../models/ble-ota';
import { TransferViewMode } from '../../models/transfer-view-mode';
import { VantraSmartBleOtaService } from '../../services/vantra-smart-ble-ota.service';

const logger = getLoggerForName('VantraSmartEnrollmentBluetoothOtaPage');

const headingKeys: Partial<Record<BleOtaProcessState, string>> = {
  READ_DEVICE_ATTRS: 'WIFI_LOCAL_OTA_STATE.DOWNLOADING',
  INITIALIZE_OTA_STATE: 'WIFI_LOCAL_OTA_STATE.DOWNLOADING',
  LOAD_FIRMWARE_IMAGE_SIGNATURE_DATA: 'WIFI_LOCAL_OTA_STATE.DOWNLOADING',
  LOAD_FIRMWARE_IMAGE_DATA: 'WIFI_LOCAL_OTA_STATE.DOWNLOADING',
  PUBLISH_MANIFEST: 'WIFI_LOCAL_OTA_STATE.STARTING_TRANSFER',
  FILE_SERVER_START: 'WIFI_LOCAL_OTA_STATE.SENDING_DATA',
  DATA_TRANSFER: 'WIFI_LOCAL_OTA_STATE.SENDING_DATA',
  FILE_SERVER_END: 'WIFI_LOCAL_OTA_STATE.SENDING_DATA',
  APPLY_DOWNLOADED_IMAGE: 'WIFI_LOCAL_OTA_STATE.WAITING_FOR_DEVICE_REBOOT',
  BLE_RECONNECT: 'WIFI_LOCAL_OTA_STATE.WAITING_FOR_DEVICE_REBOOT',
  VERIFY_DEVICE_VERSION: 'WIFI_LOCAL_OTA_STATE.VERIFYING_UPDATE',
};

/** The last step of the wizard when it was started for a firmware update. */
@Component({
  selector: 'app-vantra-smart-enrollment-bluetooth-ota',
  templateUrl: './bluetooth-ota.page.html',
  styleUrl: './bluetooth-ota.page.scss',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [
    EjectActiveEnrollmentFlowDirective,
    EnrollmentProgressSpinnerComponent,
    IonButton,
    IonItem,
    IonLabel,
    IonList,
    IonSegment,
    IonSegmentButton,
    LeaveSetupButtonComponent,
    LoadFailureComponent,
    TransferOutcomeComponent,
    TransferProgressComponent,
    TranslatePipe,
    WizardPageComponent,
  ],
})
export class VantraSmartEnrollmentBluetoothOtaPage implements OnDestroy {
  private readonly alerts = inject(AlertDialogManagerService);
  private readonly transferState = signal(BleOtaProcessState.NONE);
  private process?: Subscription;

  protected readonly ota = inject(VantraSmartBleOtaService);
  protected readonly flows = inject(EnrollmentStartupFlowRouterService);
  protected readonly wizard = inject(VantraSmartEnrollmentWizardUtilityService);
  protected readonly baseUrls = inject(BaseUrlManagerService);
  protected readonly load = pageLoad();
  protected readonly didStartProcess = signal(false);
  protected readonly viewMode = signal<TransferViewMode>('INTRO');
  protected readonly transferProgressRatio = signal(0);
  protected readonly transferErrorText = signal('');
  protected readonly transferStateMessageKey = computed(
    () => headingKeys[this.transferState()] ?? 'WIFI_LOCAL_OTA_STATE.PROCESSING',
  );
  protected readonly confirmKey = computed(() => {
    if (!this.didStartProcess()) return 'START_UPDATE';
    return this.viewMode() === 'TRANSFER_COMPLETE' ? 'DONE' : '';
  });
  protected readonly facts = computed(() => [
    { key: 'SERIAL_NUMBER', value: this.ota.deviceSerial },
    { key: 'CURRENT_VERSION', value: this.ota.deviceVersion },
    { key: 'AVAILABLE_VERSION', value: this.ota.updateVersion },
  ]);

  ionViewWillEnter(): Promise<void> {
    this.didStartProcess.set(false);
    this.viewMode.set('INTRO');
    this.ota.reset();
    return this.loadDevice();
  }

  ionViewWillLeave(): void {
    this.process?.unsubscribe();
    this.ota.reset();
  }

  /** A page can go without being left, as at a sign-out. */
  ngOnDestroy(): void {
    if (this.process?.closed === false) this.ionViewWillLeave();
  }

  protected loadDevice(): Promise<void> {
    return this.load.run(() => this.ota.initializeFromConnectedDevice());
  }

  protected async onTarballSelectionChange(file: File | undefined): Promise<void> {
    try {
      await this.ota.overwriteCustomResourcesFromTarball(file);
    } catch (error) {
      logger.warn('could not load the tarball: ', error);
      if (file) await this.alerts.showGenericErrorAlert();
    }
  }

  protected onStartTransfer(): void {
    if (this.didStartProcess()) return;
    this.didStartProcess.set(true);
    this.process = this.ota.runTransferProcess().subscribe({
      next: ({ state, progress, max }) => {
        this.viewMode.set('TRANSFER_ACTIVE');
        this.transferState.set(state);
        // In whole percents, or each of some thousand frames would redraw the page.
        this.transferProgressRatio.set(Math.round(100 * ratioOf(progress, max)) / 100);
      },
      error: (error) => {
        this.transferErrorText.set(errorText(error) || getErrorCode(error, ''));
        this.viewMode.set('TRANSFER_ERROR');
      },
      complete: () => this.viewMode.set('TRANSFER_COMPLETE'),
    });
  }
}
