import { ChangeDetectionStrategy, Component, inject, input, signal } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { IonContent } from '@ionic/angular/ion-content';
import { IonItem } from '@ionic/angular/ion-item';
import { IonLabel } from '@ionic/angular/ion-label';
import { IonList } from '@ionic/angular/ion-list';
import { TranslatePipe } from '@ngx-translate/core';
import { idFromAddress } from '../../../core/util/values';
import { IotBridgeManagerService } from '../../../devices/services/iot-bridge-manager.service';
import { BridgePeripheral } from '../../../enrollment/models/peripheral-scan';
import { AppSessionService } from '../../../session/app-session.service';
import { ContentOverflowGradientComponent } from '../../../ui/components/content-overflow-gradient.component';
import { LoadFailureComponent } from '../../../ui/components/load-failure.component';
import { PageHeaderComponent } from '../../../ui/components/page-header.component';
import { SectionHeaderComponent } from '../../../ui/components/section-header.component';
import { pageAction } from '../../../ui/pages/page-action';
import { pageLoad } from '../../../ui/pages/page-load';
import { KvpItemComponent } from '../../components/kvp-item.component';

/** Takes nodes off a bridge, also those of which the cloud knows no device. */
@Component({
  selector: 'app-iot-bridge-node-removal',
  template: `
    <ion-header heading="IotBridge Node Remove" backRoute="/landing-tabs" backAsRoot />
    <ion-content>
      <div class="page">
        <ion-button expand="block" color="app-green-base" (click)="onLoadBridgeOrphanPeripherals()"
          >Load Orphans</ion-button
        >
        <app-section-header label="Bridge Details" />
        @let bridge = session.iotBridges.get(bridgeId());
        <app-kvp-item key="Name" [value]="bridge?.name" />
        <app-kvp-item key="ID" [value]="bridge?.id" />
        <app-kvp-item key="Serial" [value]="bridge?.serial" />
        <app-section-header label="Enrolled Nodes" />
        <ion-list class="app-rows">
          @for (node of enrolledNodes(); track $index) {
            <ion-item>
              <ion-label>{{ node.serial }}</ion-label>
              <ion-button
                slot="end"
                size="default"
                fill="outline"
                color="app-red-base"
                (click)="onDeleteEnrolledNode(node)"
              >
                {{ 'DELETE' | translate }}
              </ion-button>
            </ion-item>
          }
        </ion-list>
        @if (load.didFail) {
          <app-load-failure compact (retry)="ionViewWillEnter()" />
        }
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
    KvpItemComponent,
    LoadFailureComponent,
    PageHeaderComponent,
    SectionHeaderComponent,
    TranslatePipe,
  ],
})
export class IotBridgeNodeRemovalPage {
  private readonly bridges = inject(IotBridgeManagerService);
  private readonly action = pageAction();
  protected readonly session = inject(AppSessionService);
  protected readonly load = pageLoad();

  readonly bridgeId = input(-1, { transform: idFromAddress });

  protected readonly enrolledNodes = signal<BridgePeripheral[]>([]);

  ionViewWillEnter(): Promise<void> {
    return this.load.run(() => this.loadBridgeNodes());
  }

  /** The orphans go to the log. */
  protected onLoadBridgeOrphanPeripherals(): Promise<void> {
    return this.performGenericNodeAction(() => this.bridges.getOrphanBridgePeripheralsById(this.bridgeId()));
  }

  /** A bridge's refusal is no error here: the node stays in the list. */
  protected onDeleteEnrolledNode({ serial }: BridgePeripheral): Promise<void> {
    return this.performGenericNodeAction(() =>
      this.bridges.removePeripheralFromBridgeById(this.bridgeId(), serial ?? ''),
    );
  }

  private performGenericNodeAction(action: () => Promise<unknown>): Promise<void> {
    return this.action.runCovered(async () => {
      await action();
      await this.loadBridgeNodes();
    });
  }

  private async loadBridgeNodes(): Promise<void> {
    this.enrolledNodes.set(await this.bridges.loadEnrolledBridgePeripheralsById(this.bridgeId()));
  }
}
