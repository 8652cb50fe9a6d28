/*
 * Lists the bridges that the session holds and opens the settings of the one tapped. The rows are
 * read straight from the session, which is asked to load them on each entry, so the page keeps no
 * copy. While there are none, an overlay with the state of loading and a retry takes their place.
 */
import { ChangeDetectionStrategy, Component, inject } from '@angular/core';
import { IonContent } from '@ionic/angular/ion-content';
import { IonIcon } from '@ionic/angular/ion-icon';
import { IonItem } from '@ionic/angular/ion-item';
import { IonLabel } from '@ionic/angular/ion-label';
import { NavController } from '@ionic/angular/nav-controller';
import { TranslatePipe } from '@ngx-translate/core';
import { AppSessionService } from '../../../session/app-session.service';
import { FlexOverlayComponent } from '../../../ui/components/flex-overlay.component';
import { PageHeaderComponent } from '../../../ui/components/page-header.component';
import { pageLoad } from '../../../ui/pages/page-load';
import { IotBridgeStatusPipe } from '../../pipes/iot-bridge-status.pipe';

/** The Wi-Fi bridges of the residence. */
@Component({
  selector: 'app-iot-bridges',
  template: `
    <ion-header backRoute="/landing-tabs/devices" backAsRoot [heading]="'WIFI_BRIDGES' | translate" />
    <ion-content>
      <div class="app-rows">
        @for (bridge of session.iotBridges.values(); track bridge.id) {
          <ion-item button detail (click)="navigateToBridgeSettings(bridge.id)">
            <ion-icon slot="start" name="help" aria-hidden="true" />
            <ion-label>
              <h2>{{ bridge.serial }}</h2>
              <p>{{ bridge | iotBridgeStatus }}</p>
            </ion-label>
          </ion-item>
        } @empty {
          <app-flex-overlay [load]="pageLoad" (retry)="ionViewWillEnter()">
            {{ 'NO_DEVICES_FOUND' | translate }}
          </app-flex-overlay>
        }
      </div>
    </ion-content>
  `,
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [
    FlexOverlayComponent,
    IonContent,
    IonIcon,
    IonItem,
    IonLabel,
    IotBridgeStatusPipe,
    PageHeaderComponent,
    TranslatePipe,
  ],
})
export class IotBridgesPage {
  protected readonly session = inject(AppSessionService);
  private readonly navigation = inject(NavController);
  /**
   * Handed to the overlay, which appears just while the list is empty. If loading fails with
   * bridges still in the session, their rows remain in view.
   */
  protected readonly pageLoad = pageLoad();

  async ionViewWillEnter(): Promise<void> {
    // Ionic calls this also on the way back from a bridge's settings, so the list is asked for
    // anew after a change there.
    await this.pageLoad.run(() => this.session.loadIotBridges());
  }

  navigateToBridgeSettings(id: number): Promise<boolean> {
    return this.navigation.navigateForward(`/iot-bridge-settings/${id}`);
  }
}
