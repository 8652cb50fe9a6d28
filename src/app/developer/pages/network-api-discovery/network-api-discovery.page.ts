import { ChangeDetectionStrategy, Component, inject, signal } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { IonContent } from '@ionic/angular/ion-content';
import { IonItem } from '@ionic/angular/ion-item';
import { IonLabel } from '@ionic/angular/ion-label';
import { IonList } from '@ionic/angular/ion-list';
import { IonNote } from '@ionic/angular/ion-note';
import { takeUntil, timer } from 'rxjs';
import { ZeroconfEvent } from '../../../core/platform/plugins/zeroconf';
import { getLoggerForName } from '../../../core/util/logging';
import { jsonStringifySafe } from '../../../core/util/values';
import { NetworkApiDiscoveryService } from '../../../homekit/services/network-api-discovery.service';
import { ContentOverflowGradientComponent } from '../../../ui/components/content-overflow-gradient.component';
import { PageHeaderComponent } from '../../../ui/components/page-header.component';
import { AlertDialogManagerService } from '../../../ui/dialogs/alert-dialog-manager.service';

const logger = getLoggerForName('NetworkApiDiscoveryPage');

const SCAN_MS = 30_000;

/** Lists what HomeKit accessories announce on the local network. */
@Component({
  selector: 'app-network-api-discovery',
  template: `
    <ion-header heading="Network API Discovery" backRoute="/development/dashboard" />
    <ion-content>
      <div class="page">
        <ion-button
          expand="block"
          color="app-devtool"
          [disabled]="hasActiveScan()"
          (click)="discoverHomeKitAccessoryNetworkServices()"
        >
          Scan For HomeKit Accessories
        </ion-button>
        <ion-list class="app-rows">
          @for (event of discoveryEvents(); track $index) {
            <ion-item>
              <ion-label>
                <div>{{ event.action }}</div>
                <ion-note>{{ toJson(event.service) }}</ion-note>
              </ion-label>
            </ion-item>
          }
        </ion-list>
      </div>
      <app-content-overflow-gradient />
    </ion-content>
  `,
  styleUrl: '../../developer-page.scss',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [
    ContentOverflowGradientComponent,
    IonButton,
    IonContent,
    IonItem,
    IonLabel,
    IonList,
    IonNote,
    PageHeaderComponent,
  ],
})
export class NetworkApiDiscoveryPage {
  private readonly discovery = inject(NetworkApiDiscoveryService);
  private readonly alerts = inject(AlertDialogManagerService);

  protected readonly discoveryEvents = signal<ZeroconfEvent[]>([]);
  protected readonly hasActiveScan = signal(false);
  protected readonly toJson = jsonStringifySafe;

  ionViewWillEnter(): void {
    this.hasActiveScan.set(false);
    this.discoveryEvents.set([]);
  }

  /** The scan runs on when the page is left. */
  protected async discoverHomeKitAccessoryNetworkServices(): Promise<void> {
    this.discoveryEvents.set([]);
    this.hasActiveScan.set(true);
    try {
      await this.discovery
        .scanForHomeKitAccessoryServices()
        .pipe(takeUntil(timer(SCAN_MS)))
        .forEach((event) => this.discoveryEvents.update((events) => [...events, event]));
    } catch (error) {
      logger.warn('discoverHomeKitAccessoryNetworkServices() caught error: ', error);
      await this.alerts.showGenericErrorAlert();
    } finally {
      this.hasActiveScan.set(false);
    }
  }
}
