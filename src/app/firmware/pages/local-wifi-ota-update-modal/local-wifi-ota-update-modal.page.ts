import { ChangeDetectionStrategy, Component, computed, ElementRef, inject, signal } from '@angular/core';
import { IonButtons } from '@ionic/angular/ion-buttons';
import { TranslatePipe } from '@ngx-translate/core';
import { tap } from 'rxjs';
import { NativeSettingsNavigatorService } from '../../../core/permissions/native-settings-navigator.service';
import { AppPlatform } from '../../../core/platform/app-platform';
import { followToEnd } from '../../../core/util/async';
import { getErrorCode } from '../../../core/util/errors';
import { type Translate } from '../../../core/util/language';
import { ratioOf } from '../../../core/util/ratio';
import { EnrollmentCloseButtonComponent } from '../../../ui/components/enrollment-close-button.component';
import { IllustrationComponent } from '../../../ui/components/illustration.component';
import { WizardPageComponent } from '../../../ui/components/wizard-page.component';
import { AlertDialogManagerService } from '../../../ui/dialogs/alert-dialog-manager.service';
import { injectTranslate } from '../../../ui/language/inject-translate';
import { pageAction } from '../../../ui/pages/page-action';
import { TransferOutcomeComponent } from '../../components/transfer-outcome.component';
import { TransferProgressComponent } from '../../components/transfer-progress.component';
import { LocalOtaTransferState } from '../../models/local-ota-transfer';
import { TransferViewMode } from '../../models/transfer-view-mode';
import { WifiLocalUpdateService } from '../../services/wifi-local-update.service';

const headingKeys: Partial<Record<LocalOtaTransferState, string>> = {
  STARTING: 'WIFI_LOCAL_OTA_STATE.STARTING_TRANSFER',
  DOWNLOADING_FROM_CLOUD: 'WIFI_LOCAL_OTA_STATE.DOWNLOADING',
  TRANSFER_ACTIVE: 'WIFI_LOCAL_OTA_STATE.SENDING_DATA',
  PENDING_DEVICE_ONLINE_STATUS: 'WIFI_LOCAL_OTA_STATE.WAITING_FOR_DEVICE_REBOOT',
};

const errorKeys: Record<string, string | undefined> = {
  FIRMWARE_FILE_DOWNLOAD_FAILURE: 'WIFI_LOCAL_OTA_ERROR.FIRMWARE_FILE_DOWNLOAD_FAILURE',
  LOCAL_WIFI_NETWORK_COMMUNICATION_FAILURE: 'WIFI_LOCAL_OTA_ERROR.LOCAL_WIFI_NETWORK_COMMUNICATION_FAILURE',
  IOT_DEVICE_REBOOT_FAILURE: 'WIFI_LOCAL_OTA_ERROR.IOT_DEVICE_REBOOT_FAILURE',
};

function mobileDeviceName(translate: Translate): string {
  if (AppPlatform.isIOS) return AppPlatform.isIPad ? 'iPad' : 'iPhone';
  return translate(AppPlatform.isAndroid ? 'ANDROID_DEVICE' : 'MOBILE_DEVICE');
}

/** Sends firmware to the device that the local update service is aimed at. The transfer ends with the modal. */
@Component({
  selector: 'app-local-wifi-ota-update-modal',
  templateUrl: './local-wifi-ota-update-modal.page.html',
  styleUrl: '../../../enrollment/components/wizard-text.scss',
  styles: 'app-illustration { display: block; margin-block: var(--app-space-5); }',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [
    EnrollmentCloseButtonComponent,
    IllustrationComponent,
    IonButtons,
    TransferOutcomeComponent,
    TransferProgressComponent,
    TranslatePipe,
    WizardPageComponent,
  ],
})
export class LocalWifiOtaUpdateModalPage {
  private readonly updater = inject(WifiLocalUpdateService);
  private readonly alerts = inject(AlertDialogManagerService);
  private readonly host = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
  private readonly translate = injectTranslate();
  private readonly transfer = pageAction({ endsWithPage: true });
  private readonly closing = pageAction();
  private readonly error = signal<unknown>(undefined);
  private didUserCancel = false;

  protected readonly settings = inject(NativeSettingsNavigatorService);
  protected readonly isIOS = AppPlatform.isIOS;
  protected readonly viewMode = signal<TransferViewMode>('INTRO');
  protected readonly progressRatio = signal(0);
  protected readonly confirmKeys: Record<TransferViewMode, string> = {
    INTRO: 'WIFI_LOCAL_OTA_PREFLIGHT.YES_CONTINUE_UPDATE',
    TRANSFER_ACTIVE: '',
    TRANSFER_COMPLETE: 'DONE',
    TRANSFER_ERROR: 'RETRY',
  };
  protected readonly transferStateDisplayMessageKey = computed(
    () => headingKeys[this.updater.currentTransferState] ?? 'WIFI_LOCAL_OTA_STATE.PROCESSING',
  );
  protected readonly errorKey = computed(
    () => errorKeys[getErrorCode(this.error(), '')] ?? 'WIFI_LOCAL_OTA_ERROR.IOT_DEVICE_OTA_START_FAILURE',
  );
  protected readonly deviceTranslateOptions = computed(() => ({
    mobileDeviceName: mobileDeviceName(this.translate),
    iotDeviceName: this.updater.deviceName,
  }));

  ionViewWillLeave(): Promise<void> {
    return this.updater.stopTransferIfActive();
  }

  protected onStartWifiLocalOTA(): Promise<void> {
    const follow = async (left: AbortSignal) => {
      this.viewMode.set('TRANSFER_ACTIVE');
      this.progressRatio.set(0);
      const started = this.updater
        .startLocalWifiStateMachine()
        .then((progress) => progress.pipe(tap(({ offset, max }) => this.progressRatio.set(ratioOf(offset, max)))));
      await followToEnd(started, left);
      // Following also ends when the modal is left.
      const machine = this.updater.localOtaStateMachine;
      if (machine?.state !== LocalOtaTransferState.TRANSFER_COMPLETE) throw machine?.error;
    };
    return this.transfer.run(follow, {
      done: () => this.viewMode.set('TRANSFER_COMPLETE'),
      failed: (error) => {
        this.error.set(error);
        if (!this.didUserCancel) this.viewMode.set('TRANSFER_ERROR');
      },
    });
  }

  protected dismissWithConfirmation(): Promise<void> {
    return this.closing.run(async () => {
      if (this.transfer.isBusy() && !(await this.alerts.showWifiLocalOtaCancelConfirmation())) return;
      this.didUserCancel = true;
      await this.updater.stopTransferIfActive();
      await this.host.closest('ion-modal')?.dismiss();
    });
  }
}
