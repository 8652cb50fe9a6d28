import { ChangeDetectionStrategy, Component, signal } from '@angular/core';
import { IonContent } from '@ionic/angular/ion-content';
import { TranslatePipe } from '@ngx-translate/core';
import { addDays } from '../../../core/util/dates';
import { getLoggerForName } from '../../../core/util/logging';
import { AdvancedSettingsDeviceOptionsSelectComponent } from '../../../devices/components/advanced-settings-device-options-select.component';
import { LoadCenterBreakerConsumptionGraphComponent } from '../../../load-center/components/load-center-breaker-consumption-graph.component';
import { LoadCenterConsumptionGraphComponent } from '../../../load-center/components/load-center-consumption-graph.component';
import { EnergyGraphValueType, toMonthLabeledEnergyPoints } from '../../../load-center/models/energy-graph';
import {
  EnergySlot,
  flattenEnergyPointDate,
  slotPointsForLastTwelveMonths,
} from '../../../load-center/models/energy-points';
import { ContentOverflowGradientComponent } from '../../../ui/components/content-overflow-gradient.component';
import { PageHeaderComponent } from '../../../ui/components/page-header.component';
import { SectionHeaderComponent } from '../../../ui/components/section-header.component';

const logger = getLoggerForName('LoadCenterGraphTestingPage');

/** Counted back from today, so that they never fall out of the graph's year. In no order, and one day comes twice. */
// prettier-ignore
const readings: [daysAgo: number, kwh: number][] = [
  [141, 3.8172], [12, 1.2946], [263, 4.6031], [88, 0.7458], [322, 2.1187], [197, 3.0524], [45, 4.2763], [230, 1.8809],
  [0, 2.9341], [170, 0.3915], [301, 4.9026], [63, 2.4478], [119, 1.0652], [284, 3.5290], [27, 4.0837], [212, 2.6714],
  [156, 4.4105], [88, 3.2569], [247, 0.9183], [5, 1.6427], [183, 2.2058], [310, 1.4396], [102, 4.7642], [36, 0.5871],
  [275, 2.8013], [74, 3.6935], [133, 1.9760], [221, 3.3548], [54, 0.1294], [292, 4.1482],
];

/** The Load Center's two graphs without a panel. */
@Component({
  selector: 'app-load-center-graph-testing',
  template: `
    <ion-header heading="HLC Graphs" backRoute="/development/dashboard" />
    <ion-content>
      <div class="page">
        <app-section-header label="Panel Consumption Test Graph" />
        <app-load-center-consumption-graph
          class="inset"
          [title]="'ENERGY_CONSUMPTION_BY_MONTH' | translate"
          [valueAxisLabel]="'KWH' | translate"
          [dataPoints]="panelPoints"
        />
        <app-section-header label="Breaker Consumption Test Graph" />
        <app-advanced-settings-device-options-select label="Value Type" [options]="valueTypes" [(value)]="valueType" />
        <app-load-center-breaker-consumption-graph
          class="inset"
          barColor="green-base"
          [valueType]="valueType()"
          [dataPoints]="breakerPoints"
        />
      </div>
      <app-content-overflow-gradient />
    </ion-content>
  `,
  styles: 'app-load-center-consumption-graph { height: 16rem; }',
  styleUrl: '../../developer-page.scss',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [
    AdvancedSettingsDeviceOptionsSelectComponent,
    ContentOverflowGradientComponent,
    IonContent,
    LoadCenterBreakerConsumptionGraphComponent,
    LoadCenterConsumptionGraphComponent,
    PageHeaderComponent,
    SectionHeaderComponent,
    TranslatePipe,
  ],
})
export class LoadCenterGraphTestingPage {
  protected readonly panelPoints = toMonthLabeledEnergyPoints(this.slotReadings());
  protected readonly breakerPoints = Array.from({ length: 6 }, () => ({ label: 'a', value: 42 }));
  protected readonly valueType = signal(EnergyGraphValueType.CURRENCY);
  protected readonly valueTypes = [
    { label: 'Raw', value: EnergyGraphValueType.RAW },
    { label: 'Currency', value: EnergyGraphValueType.CURRENCY },
  ];

  ionViewWillEnter(): void {
    logger.debug('panel points: ', this.panelPoints);
    logger.debug('breaker points: ', this.breakerPoints);
  }

  private slotReadings(): EnergySlot[] {
    const points = readings.map(([daysAgo, energyConsumption]) =>
      flattenEnergyPointDate({ timestamp: addDays(new Date(), -daysAgo).getTime(), energyConsumption }),
    );
    const slots = slotPointsForLastTwelveMonths(points);
    logger.debug('readings: ', points);
    logger.debug('slots: ', slots);
    return slots;
  }
}
