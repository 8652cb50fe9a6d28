import { ChangeDetectionStrategy, Component, signal } from '@angular/core';
import { IonContent } from '@ionic/angular/ion-content';
import { ResidentialBreaker } from '../../../cloud/models/residential-breaker';
import { ResidentialBreakerPanel } from '../../../cloud/models/residential-breaker-panel';
import { getLoggerForName } from '../../../core/util/logging';
import { LoadCenterPanelViewComponent } from '../../../load-center/components/load-center-panel-view.component';
import { BreakerSlotType } from '../../../load-center/models/breaker';
import { BreakerPanelSlot } from '../../../load-center/models/panel-layout';
import { PageHeaderComponent } from '../../../ui/components/page-header.component';
import { samplePanelRecord } from '../../models/sample-panel-record';

const logger = getLoggerForName('PanelViewTesterPage');

/** The panel's grid without an account or a panel. Taps go to the log. */
@Component({
  selector: 'app-panel-view-tester',
  template: `
    <ion-header heading="Panel View Tester" backRoute="/development/dashboard" />
    <ion-content>
      <div class="page">
        <app-load-center-panel-view
          class="inset"
          [breakerPanel]="panel()"
          [breakers]="breakers()"
          (select)="onGenericSlotSelect($event)"
        />
      </div>
    </ion-content>
  `,
  styleUrl: '../../developer-page.scss',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [IonContent, LoadCenterPanelViewComponent, PageHeaderComponent],
})
export class PanelViewTesterPage {
  protected readonly panel = signal<ResidentialBreakerPanel | undefined>(undefined);
  protected readonly breakers = signal<ResidentialBreaker[] | undefined>(undefined);

  ionViewWillEnter(): void {
    const { residentialBreakers, ...panel } = structuredClone(samplePanelRecord);
    logger.debug('using panel: ', panel);
    logger.debug('using breakers: ', residentialBreakers);
    this.panel.set(panel);
    this.breakers.set(residentialBreakers);
  }

  protected onGenericSlotSelect(slot: BreakerPanelSlot): void {
    if (slot.primaryBreakerType === BreakerSlotType.EMPTY) logger.debug('emptySlotSelect(): ', slot);
    else if (slot.primaryBreakerType === BreakerSlotType.SMART) logger.debug('onBreakerSlotSelect(): ', slot);
    else logger.debug('dumbSlotSelect(): ', slot);
  }
}
