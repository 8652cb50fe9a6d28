import { ChangeDetectionStrategy, Component, computed, inject, signal } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { IonContent } from '@ionic/angular/ion-content';
import { IonItem } from '@ionic/angular/ion-item';
import { IonLabel } from '@ionic/angular/ion-label';
import { IonList } from '@ionic/angular/ion-list';
import { IonNote } from '@ionic/angular/ion-note';
import { getLoggerForName } from '../../../core/util/logging';
import { DeviceIconComponent } from '../../../devices/components/device-icon.component';
import { DeviceFirmwareMetadataService } from '../../../firmware/services/device-firmware-metadata.service';
import { HarlundHomeKitAccessory } from '../../../homekit/models/harlund-homekit-accessory';
import { VantraHomeKitAccessoryManagerService } from '../../../homekit/services/vantra-home-kit-accessory-manager.service';
import { ChoiceFieldComponent } from '../../../load-center/components/choice-field.component';
import { ContentOverflowGradientComponent } from '../../../ui/components/content-overflow-gradient.component';
import { FlexImageComponent } from '../../../ui/components/flex-image.component';
import { PageHeaderComponent } from '../../../ui/components/page-header.component';
import { AlertDialogManagerService } from '../../../ui/dialogs/alert-dialog-manager.service';
import { ModalManagerService } from '../../../ui/modals/modal-manager.service';
import { waitingOverlay } from '../../../ui/pages/waiting-overlay';
import { AssetPathPipe } from '../../../ui/pipes/asset-path.pipe';

const logger = getLoggerForName('LocalWifiOtaHomekitPage');

/** The steps of a HomeKit accessory's update over the home's Wi-Fi, one by one. It leaves the app in HomeKit mode. */
@Component({
  selector: 'app-local-wifi-ota-homekit',
  template: `
    <ion-header heading="Local Wifi OTA (HomeKit)" backRoute="/development/dashboard" />
    <ion-content>
      <div class="page">
        @if (homeChoices().length) {
          <app-choice-field
            class="inset"
            label="Home"
            [choices]="homeChoices()"
            [value]="homeKit.currentHome?.id"
            (valueChange)="chooseHome($event)"
          />
          <ion-button expand="block" color="app-devtool" (click)="loadAccessoriesForCurrentHome()"
            >Load Accessories</ion-button
          >
        } @else {
          <p class="centred">No Homes Found</p>
        }
        @for (accessory of accessories(); track accessory.id) {
          <ion-list class="app-rows">
            <ion-item button detail (click)="modals.openHomeKitAccessoryManualUpdateModal(accessory.id)">
              @if (accessory.isReachable) {
                <app-device-icon slot="start" state="on" [model]="accessory.model" />
              } @else {
                <app-flex-image
                  slot="start"
                  height="35px"
                  [src]="'icon-no-wifi/icon-no-wifi.svg' | assetPath: 'icon'"
                />
              }
              <ion-label>
                <div>{{ accessory.name }}</div>
                <ion-note>IPV4 Address: {{ accessory.localIP || 'Unknown' }}</ion-note>
              </ion-label>
            </ion-item>
          </ion-list>
          <div class="inset button-pair" role="group" [attr.aria-label]="accessory.name">
            <ion-button color="app-devtool" (click)="loadAccessoryIP(accessory)">Load IP</ion-button>
            <ion-button color="app-devtool" (click)="startAccessoryOtaServer(accessory)">Start OTA Server</ion-button>
          </div>
        } @empty {
          <p class="centred">No Harlund Accessories Found</p>
        }
        <ion-button expand="block" color="app-devtool" (click)="loadHomeKitFirmware()"
          >Load HomeKit Firmware</ion-button
        >
      </div>
      <app-content-overflow-gradient />
    </ion-content>
  `,
  styles: "[slot='start'] { width: 35px; height: 35px; }",
  styleUrl: '../../developer-page.scss',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [
    AssetPathPipe,
    ChoiceFieldComponent,
    ContentOverflowGradientComponent,
    DeviceIconComponent,
    FlexImageComponent,
    IonButton,
    IonContent,
    IonItem,
    IonLabel,
    IonList,
    IonNote,
    PageHeaderComponent,
  ],
})
export class LocalWifiOtaHomekitPage {
  private readonly firmware = inject(DeviceFirmwareMetadataService);
  private readonly alerts = inject(AlertDialogManagerService);
  private readonly behindOverlay = waitingOverlay();
  protected readonly homeKit = inject(VantraHomeKitAccessoryManagerService);
  protected readonly modals = inject(ModalManagerService);

  protected readonly homeChoices = computed(() =>
    this.homeKit.homes.map(({ id, name }) => ({ value: id, label: name })),
  );
  /** Of the home that was the current one when they were loaded. */
  protected readonly accessories = signal<HarlundHomeKitAccessory[]>([]);

  async ionViewWillEnter(): Promise<void> {
    try {
      await this.behindOverlay(() => this.homeKit.initialize(true));
    } catch (error) {
      logger.fatal('initialize() FATAL: ', error);
    }
  }

  /** The person's preferred home stays as it is. */
  protected chooseHome(id: string): void {
    this.homeKit.currentHome = this.homeKit.homes.find((home) => home.id === id);
  }

  protected loadAccessoriesForCurrentHome(): Promise<void> {
    return this.attempt('loadAccessoriesForCurrentHome() error: ', async () => {
      const all = await this.behindOverlay(() => this.homeKit.getAllHarlundAccessoriesInCurrentHome());
      this.accessories.set(all.filter((accessory) => accessory.isManuallyUpdatable));
    });
  }

  protected loadAccessoryIP({ id, name }: HarlundHomeKitAccessory): Promise<void> {
    return this.attempt(`failed to load network info for accessory: ${name}`, () =>
      this.homeKit.loadLocalNetworkInfoForAccessoryById(id),
    );
  }

  protected startAccessoryOtaServer(accessory: HarlundHomeKitAccessory): Promise<void> {
    return this.attempt(`failed to start OTA server for accessory: ${accessory.name}`, async () => {
      await accessory.loadConfiguration();
      await accessory.startLocalOtaServer();
    });
  }

  protected loadHomeKitFirmware(): Promise<void> {
    return this.attempt('loadHomeKitFirmware() error: ', () => this.firmware.getFirmwareMetadataForHomeKit());
  }

  /** Several may run at once: the search for one address alone can take half a minute. */
  private async attempt(warning: string, work: () => Promise<unknown>): Promise<void> {
    try {
      await work();
    } catch (error) {
      logger.warn(warning, error);
      await this.alerts.showGenericErrorAlert();
    }
  }
}
