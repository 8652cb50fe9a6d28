import { ChangeDetectionStrategy, Component, inject } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { IonContent } from '@ionic/angular/ion-content';
import { IonItem } from '@ionic/angular/ion-item';
import { IonLabel } from '@ionic/angular/ion-label';
import { IonList } from '@ionic/angular/ion-list';
import { IonNote } from '@ionic/angular/ion-note';
import { IotSwitch } from '../../../cloud/models/iot-switch';
import { isDeviceAddress } from '../../../firmware/models/local-ota-transfer';
import { WifiLocalUpdateService } from '../../../firmware/services/wifi-local-update.service';
import { AppSessionService } from '../../../session/app-session.service';
import { PageHeaderComponent } from '../../../ui/components/page-header.component';
import { AlertDialogManagerService } from '../../../ui/dialogs/alert-dialog-manager.service';
import { ModalManagerService } from '../../../ui/modals/modal-manager.service';

/** Offers the update over the home's Wi-Fi for every switch, also for those that the update pages would leave out. */
@Component({
  selector: 'app-local-wifi-ota',
  template: `
    <ion-header heading="Local WiFi OTA" backRoute="/development/dashboard" />
    <ion-content>
      <div class="page">
        <p class="inset">
          DISCLAIMER: this does not perform device filtering. If you see this, it is likely that you are an engineer
          working on this app, and you should know better about which devices you should and should not select for local
          OTA over Wi-Fi.
        </p>
        <p class="inset">Only Gen 1 Vantra Smart devices should be interacted with in this list. You've been warned.</p>
        <ion-list class="app-rows">
          @for (device of session.iotSwitches.values(); track device.id) {
            <ion-item>
              <ion-label>
                <div>{{ device.name }}</div>
                <ion-note>{{ device.localIP }}</ion-note>
                <div class="button-pair">
                  <ion-button size="default" color="app-devtool" (click)="startBrowserOtaServerForDevice(device)"
                    >Browser OTA</ion-button
                  >
                  <ion-button
                    size="default"
                    color="app-devtool"
                    (click)="modals.openIotSwitchManualUpdateModal(device.id)"
                    >Modal OTA</ion-button
                  >
                </div>
              </ion-label>
            </ion-item>
          }
        </ion-list>
      </div>
    </ion-content>
  `,
  styleUrl: '../../developer-page.scss',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [IonButton, IonContent, IonItem, IonLabel, IonList, IonNote, PageHeaderComponent],
})
export class LocalWifiOtaPage {
  private readonly localUpdate = inject(WifiLocalUpdateService);
  private readonly alerts = inject(AlertDialogManagerService);
  protected readonly session = inject(AppSessionService);
  protected readonly modals = inject(ModalManagerService);

  protected async startBrowserOtaServerForDevice(device: IotSwitch): Promise<void> {
    if (isDeviceAddress(device.localIP)) await this.localUpdate.startVanillaWicedOTAServerForDevice(device);
    else await this.alerts.showGenericErrorAlert();
  }
}
