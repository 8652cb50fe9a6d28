/*
 * Shows either a cost gauge or a graph of consumption in one well, and a segment above it switches
 * between the two. The numbers come from the figures input and the state of their loading from the
 * load input, so the component fetches nothing itself. A failed load adds a notice below the well
 * in either view, and its retry is handed up to the parent.
 */
import { ChangeDetectionStrategy, Component, inject, input, output, signal } from '@angular/core';
import { IonLabel } from '@ionic/angular/ion-label';
import { IonSegment } from '@ionic/angular/ion-segment';
import { IonSegmentButton } from '@ionic/angular/ion-segment-button';
import { TranslatePipe } from '@ngx-translate/core';
import { ResidentialBreakerPanel } from '../../cloud/models/residential-breaker-panel';
import { FlexOverlayComponent } from '../../ui/components/flex-overlay.component';
import { LoadFailureComponent } from '../../ui/components/load-failure.component';
import { PageLoad } from '../../ui/pages/page-load';
import { LoadCenterCostRangeTextPipe } from '../pipes/load-center-cost-range-text.pipe';
import { EnergyFigures } from '../services/energy-cost-service-base';
import { LoadCenterPreferencesService } from '../services/load-center-preferences.service';
import { LoadCenterConsumptionGraphComponent } from './load-center-consumption-graph.component';
import { LoadCenterCostGaugeComponent } from './load-center-cost-gauge.component';

/** The head of a dashboard: the cost of the billing cycle, or the consumption of the last twelve months. */
@Component({
  selector: 'app-energy-overview',
  template: `
    <ion-segment
      [value]="showsConsumption() ? 'consumption' : 'cost'"
      (ionChange)="showsConsumption.set($event.detail.value === 'consumption')"
    >
      <ion-segment-button value="cost">
        <ion-label>{{ 'COST' | translate }}</ion-label>
      </ion-segment-button>
      <ion-segment-button value="consumption">
        <ion-label>{{ 'CONSUMPTION' | translate }}</ion-label>
      </ion-segment-button>
    </ion-segment>
    <div class="well">
      @if (!showsConsumption()) {
        <app-load-center-cost-gauge
          [headerText]="(load().isLoading ? 'LOADING' : 'THIS_MONTH') | translate"
          [footerText]="figures().currentMonth | loadCenterCostRangeText"
          [showGauge]="!load().isLoading"
          [value]="figures().currentMonthCost"
          [max]="preferences.maxConsumption"
          [voltage]="supply()?.rmsVoltage"
          [voltage2]="supply()?.rmsVoltage2"
        />
      } @else if (figures().yearGraphPoints(); as points) {
        @defer (on immediate) {
          <app-load-center-consumption-graph
            [title]="'ENERGY_CONSUMPTION_BY_MONTH' | translate"
            [valueAxisLabel]="'KWH' | translate"
            [dataPoints]="points"
          />
        } @error {
          <app-flex-overlay height="auto">{{ 'GENERIC_ERROR' | translate }}</app-flex-overlay>
        }
      } @else {
        <app-flex-overlay height="auto" [isLoading]="load().isLoading">{{
          'NO_DATA_AVAILABLE' | translate
        }}</app-flex-overlay>
      }
    </div>
    @if (load().didFail) {
      <app-load-failure compact text="ENERGY_NOT_LOADED" (retry)="retry.emit()" />
    }
  `,
  styles: `
    :host {
      display: flex;
      flex-direction: column;
      gap: var(--app-space-3);
    }
    /* As high as the gauge with its voltages, so that nothing below moves with the choice. */
    .well {
      display: grid;
      box-sizing: content-box;
      min-height: calc(max(32vh, 11rem) + 1.625rem);
      padding: var(--app-space-4);
      background: var(--app-well);
      border-radius: var(--app-radius-plate);
    }
    app-load-center-cost-gauge {
      align-self: center;
    }
  `,
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [
    LoadFailureComponent,
    FlexOverlayComponent,
    IonLabel,
    IonSegment,
    IonSegmentButton,
    LoadCenterConsumptionGraphComponent,
    LoadCenterCostGaugeComponent,
    LoadCenterCostRangeTextPipe,
    TranslatePipe,
  ],
})
export class EnergyOverviewComponent {
  /**
   * Supplies the gauge's maximum, which the template reads directly.
   */
  protected readonly preferences = inject(LoadCenterPreferencesService);

  /**
   * The yearly points are read only while consumption is chosen, since the cost branch comes first
   * in the template. If they are missing, the overlay takes the graph's place, as a spinner or as
   * a note that there is no data, depending on the load.
   */
  readonly figures = input.required<EnergyFigures>();
  /**
   * While it loads, the gauge's header says so and the ring is left out, but the texts stay. A
   * failure doesn't clear the well: the notice is added beneath whatever the figures still give.
   */
  readonly load = input.required<PageLoad>();
  /** The panel whose voltages stand under the gauge. */
  readonly supply = input<ResidentialBreakerPanel>();
  /**
   * Asks the parent to load again; nothing changes here until the load input does.
   */
  readonly retry = output<void>();

  /**
   * Starts with the cost. The graph sits in a deferred block, so its code is requested when this
   * first becomes true and points exist; if that code can't be fetched, the block's error text is
   * shown instead.
   */
  readonly showsConsumption = signal(false);
}
