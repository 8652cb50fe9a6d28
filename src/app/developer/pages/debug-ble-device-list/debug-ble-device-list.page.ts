/*
 * Starts Bluetooth scans on request and shows the name and id of what they find. The header's
 * button calls scan(), which takes a stream of devices from the manager and puts the ones not yet
 * known into the page's own map, from which the template draws its rows. The map is not emptied
 * between scans, so finds add up for as long as the page lives. The button is disabled while the
 * manager's driver reports a scan under way.
 */
import { ChangeDetectionStrategy, Component, DestroyRef, inject } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { IonButton } from '@ionic/angular/ion-button';
import { IonButtons } from '@ionic/angular/ion-buttons';
import { IonContent } from '@ionic/angular/ion-content';
import { IonIcon } from '@ionic/angular/ion-icon';
import { IonItem } from '@ionic/angular/ion-item';
import { IonLabel } from '@ionic/angular/ion-label';
import { IonList } from '@ionic/angular/ion-list';
import { IonListHeader } from '@ionic/angular/ion-list-header';
import { IonNote } from '@ionic/angular/ion-note';
import { bluetoothOutline } from 'ionicons/icons';
import { filter } from 'rxjs';
import { getLoggerForName } from '../../../core/util/logging';
import { StringPivotMap } from '../../../core/util/pivot-map';
import { VantraBleDeviceManagerService } from '../../../device-link/ble/vantra-ble-device-manager.service';
import { VantraSmartBleDevice } from '../../../device-link/ble/vantra-smart-ble-device';
import { PageHeaderComponent } from '../../../ui/components/page-header.component';

const logger = getLoggerForName('DebugBleDeviceListPage');

/** Lists every peripheral that the page's scans have found. */
@Component({
  selector: 'app-debug-ble-device-list',
  template: `
    <ion-header heading="BLE Device List" backRoute="/development/dashboard">
      <ion-buttons slot="end">
        <ion-button aria-label="Scan" [disabled]="manager.driver.scanning" (click)="scan()">
          <ion-icon slot="icon-only" aria-hidden="true" [icon]="bluetoothIcon" />
        </ion-button>
      </ion-buttons>
    </ion-header>
    <ion-content>
      <div class="page">
        <ion-list-header>Devices</ion-list-header>
        <ion-list class="app-rows">
          @for (device of devices.values(); track device.id) {
            <ion-item>
              <ion-label>
                <div>{{ device.safeName }}</div>
                <ion-note>{{ device.id }}</ion-note>
              </ion-label>
            </ion-item>
          }
        </ion-list>
      </div>
    </ion-content>
  `,
  styleUrl: '../../developer-page.scss',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [
    IonButton,
    IonButtons,
    IonContent,
    IonIcon,
    IonItem,
    IonLabel,
    IonList,
    IonListHeader,
    IonNote,
    PageHeaderComponent,
  ],
})
export class DebugBleDeviceListPage {
  /**
   * Kept in a field because scan() needs it after an await, where there is no injection context
   * for takeUntilDestroyed() to find it by itself.
   */
  private readonly destroyRef = inject(DestroyRef);

  /**
   * Open to the template, which reads the driver's scanning state from it.
   */
  protected readonly manager = inject(VantraBleDeviceManagerService);
  /** By id: in a crowded place the manager forgets strangers and makes them anew. */
  protected readonly devices = new StringPivotMap<VantraSmartBleDevice>();
  /**
   * Bound as the icon's data and not by name, so it need not be registered with Ionicons first.
   */
  protected readonly bluetoothIcon = bluetoothOutline;

  /** The scan runs on when the page is left. */
  protected async scan(): Promise<void> {
    logger.debug('scan()');
    // The manager returns a promise of a stream, so the promise is awaited before the stream is
    // piped. The filter asks the map afresh for each device: sightings of A, B and A again give
    // two rows, and the first object for A is the one kept. Leaving for good ends only this
    // subscription.
    (await this.manager.startCustomScan())
      .pipe(
        filter((device) => !this.devices.has(device.id)),
        takeUntilDestroyed(this.destroyRef),
      )
      .subscribe((device) => this.devices.insert(device));
  }
}
