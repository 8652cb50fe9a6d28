import { ChangeDetectionStrategy, Component, inject, signal } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { IonButtons } from '@ionic/angular/ion-buttons';
import { IonContent } from '@ionic/angular/ion-content';
import { IonIcon } from '@ionic/angular/ion-icon';
import { NavController } from '@ionic/angular/nav-controller';
import { TranslatePipe } from '@ngx-translate/core';
import { barcodeOutline } from 'ionicons/icons';
import { getLoggerForName } from '../../../core/util/logging';
import { WifiNetworkPreferencesService } from '../../../device-link/wifi/wifi-network-preferences.service';
import { IotSwitchModelType } from '../../../devices/models/device-models';
import { AccountManagerService } from '../../../session/account/account-manager.service';
import { AppSessionService } from '../../../session/app-session.service';
import { HcsAppManagerService } from '../../../session/hcs-app-manager.service';
import { ContentOverflowGradientComponent } from '../../../ui/components/content-overflow-gradient.component';
import { EnrollmentCloseButtonComponent } from '../../../ui/components/enrollment-close-button.component';
import { PageHeaderComponent } from '../../../ui/components/page-header.component';
import { AlertDialogManagerService } from '../../../ui/dialogs/alert-dialog-manager.service';
import { pageAction } from '../../../ui/pages/page-action';
import { waitingOverlay } from '../../../ui/pages/waiting-overlay';
import { EnrollmentOptionComponent } from '../../components/enrollment-option.component';
import { EnrollmentDeviceTypeOption, getDeviceTypeOptions } from '../../models/device-type-options';
import { EnrollmentStartupFlowRouterService } from '../../services/enrollment-startup-flow-router.service';
import { IotDeviceModelScannerService } from '../../services/iot-device-model-scanner.service';

const logger = getLoggerForName('EnrollmentDeviceTypeSelectionPage');

/** The first step of adding a device: its kind from a list, or its exact model from the barcode on its box. */
@Component({
  selector: 'app-enrollment-device-type-selection',
  template: `
    <ion-header backRoute="/landing-tabs" backAsRoot [heading]="'WHAT_ARE_YOU_SETTING_UP' | translate">
      <ion-buttons slot="end">
        <app-enrollment-close-button (click)="navigation.navigateRoot('/landing-tabs')" />
      </ion-buttons>
    </ion-header>
    <ion-content>
      <div class="app-web">
        <ion-button fill="outline" expand="block" color="app-green-base" (click)="onScan()">
          <ion-icon slot="start" aria-hidden="true" [icon]="barcodeIcon" />
          {{ 'SCAN_BARCODE' | translate }}
        </ion-button>
        @for (option of optionList(); track option.targetModelType) {
          <app-enrollment-option
            [iconName]="option.iconName"
            [name]="option.displayName | translate"
            [enabled]="option.enabled"
            (choose)="select(option)"
          />
        }
      </div>
      <app-content-overflow-gradient />
    </ion-content>
  `,
  styles: `
    ion-button {
      margin: var(--app-space-2) 0 var(--app-space-4);
    }
  `,
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [
    ContentOverflowGradientComponent,
    EnrollmentCloseButtonComponent,
    EnrollmentOptionComponent,
    IonButton,
    IonButtons,
    IonContent,
    IonIcon,
    PageHeaderComponent,
    TranslatePipe,
  ],
})
export class EnrollmentDeviceTypeSelectionPage {
  protected readonly navigation = inject(NavController);
  private readonly behindOverlay = waitingOverlay();
  private readonly session = inject(AppSessionService);
  private readonly account = inject(AccountManagerService);
  private readonly features = inject(HcsAppManagerService);
  private readonly alerts = inject(AlertDialogManagerService);
  private readonly flows = inject(EnrollmentStartupFlowRouterService);
  private readonly scanner = inject(IotDeviceModelScannerService);
  private readonly wifiNetworks = inject(WifiNetworkPreferencesService);
  private readonly start = pageAction({ endsWithPage: true });
  private readonly scanning = pageAction({ endsWithPage: true });

  protected readonly barcodeIcon = barcodeOutline;
  protected readonly optionList = signal<EnrollmentDeviceTypeOption[]>([]);

  async ionViewWillEnter(): Promise<void> {
    try {
      await this.session.waitForBootstrap();
      this.optionList.set(
        getDeviceTypeOptions({
          experimental: this.account.doesUserHaveAccessToExperimentalFeatures,
          motionDimmer: this.features.doesUserHaveMotionDimmerAccess,
          bridge: this.features.doesUserHaveBridgeAccess,
        }),
      );
      await this.wifiNetworks.loadCloudPreferences();
    } catch (error) {
      logger.fatal('initialize() FATAL: ', error);
    }
  }

  protected select({ targetModelType, allowNextGen }: EnrollmentDeviceTypeOption): Promise<void> {
    return this.start.run(() => this.flows.startWizardForModelTypeWithGenerationCheck(targetModelType, allowNextGen));
  }

  protected onScan(): Promise<void> {
    return this.scanning.run(() => this.scanForUPC());
  }

  private async scanForUPC(): Promise<unknown> {
    const { hasPermission, barcode, model } = await this.scanner.scanForModelType();
    if (!hasPermission) return this.scanner.showCameraPermissionsErrorDialog();
    if (barcode?.cancelled) return;
    if (model === IotSwitchModelType.UNKNOWN) return this.offerAnotherScan();
    try {
      return await this.behindOverlay(() => this.flows.startWizardForModelType(model));
    } catch (error) {
      logger.warn('could not start the wizard of the scanned model: ', error);
      return this.offerAnotherScan();
    }
  }

  private async offerAnotherScan(): Promise<void> {
    if (await this.alerts.showBarcodeModelScanErrorDialogWithConfirmation()) await this.scanForUPC();
  }
}
