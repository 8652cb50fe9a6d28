/*
 * Draws the home's energy card: a gauge of this month's cost, the kWh rate, the cost of the year
 * so far and a button to manage. The figures, the gauge's maximum and the rate come from shared
 * services, while the state of loading comes in through an input. The card starts no load itself,
 * so a wish to try again goes out to the parent. A click that reaches the host element opens the
 * Load Center; the rate button stops its own click, whereas the manage button has no handler and
 * relies on the click bubbling up.
 */
import { ChangeDetectionStrategy, Component, inject, input, output } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { NavController } from '@ionic/angular/nav-controller';
import { TranslatePipe } from '@ngx-translate/core';
import { LoadCenterCostGaugeComponent } from '../../../load-center/components/load-center-cost-gauge.component';
import { LoadCenterEnergyStatisticCellComponent } from '../../../load-center/components/load-center-energy-statistic-cell.component';
import { LoadCenterCostRangeTextPipe } from '../../../load-center/pipes/load-center-cost-range-text.pipe';
import { LoadCenterManagerService } from '../../../load-center/services/load-center-manager.service';
import { LoadCenterPreferencesService } from '../../../load-center/services/load-center-preferences.service';
import { ResidenceEnergyConsumptionService } from '../../../load-center/services/residence-energy-consumption.service';
import { AppSessionService } from '../../../session/app-session.service';
import { watchRows } from '../../../session/real-time/watch-rows';
import { LoadFailureComponent } from '../../../ui/components/load-failure.component';
import { PageLoad } from '../../../ui/pages/page-load';

/** What the home's energy costs. A tap anywhere but on the rate leads to the Load Center. */
@Component({
  selector: 'app-home-load-center',
  template: `
    <app-load-center-cost-gauge
      size="22vh"
      [headerText]="(load().isLoading ? 'LOADING' : 'THIS_MONTH') | translate"
      [footerText]="energy.figures.currentMonth | loadCenterCostRangeText"
      [connected]="load().isLoading || !!loadCenter.targetPanel?.online"
      [showGauge]="!load().isLoading"
      [value]="energy.figures.currentMonthCost"
      [max]="preferences.maxConsumption"
    />
    <div class="cells">
      <button type="button" (click)="$event.stopPropagation(); loadCenter.setKwhWithPrompt()">
        <app-load-center-energy-statistic-cell
          [statisticValue]="session.targetKwhRate"
          [subscript]="'KW_HOUR' | translate"
        />
      </button>
      <app-load-center-energy-statistic-cell
        [statisticValue]="energy.figures.yearToDateCost"
        [subscript]="'COST_THIS_YEAR' | translate"
      />
      <ion-button fill="outline" color="app-green-base">{{ 'MANAGE' | translate }}</ion-button>
    </div>
    @if (load().didFail) {
      <app-load-failure compact text="ENERGY_NOT_LOADED" (retry)="retry.emit()" />
    }
  `,
  styles: `
    :host {
      display: flex;
      flex-wrap: wrap;
      align-items: center;
      gap: var(--app-space-2) var(--app-space-4);
      margin-bottom: var(--app-space-3);
      padding: var(--app-space-4);
      background: var(--app-well);
      border-radius: var(--app-radius-plate);
      cursor: pointer;
    }
    app-load-center-cost-gauge {
      flex: 1 1 14rem;
    }
    .cells {
      display: flex;
      flex: 2 1 20rem;
      flex-wrap: wrap;
      align-items: center;
      justify-content: space-around;
      gap: var(--app-space-3);
    }
    button {
      padding: 0;
      color: inherit;
      background: none;
    }
    app-load-failure {
      width: 100%;
    }
  `,
  host: { '(click)': "navigation.navigateForward('/load-center')" },
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [
    LoadFailureComponent,
    IonButton,
    LoadCenterCostGaugeComponent,
    LoadCenterCostRangeTextPipe,
    LoadCenterEnergyStatisticCellComponent,
    TranslatePipe,
  ],
})
export class HomeLoadCenterComponent {
  protected readonly session = inject(AppSessionService);
  protected readonly navigation = inject(NavController);
  /**
   * Its targetPanel may be absent, and the gauge then counts as disconnected just as with a panel
   * that is offline. During a load it counts as connected whatever the panel says.
   */
  protected readonly loadCenter = inject(LoadCenterManagerService);
  protected readonly preferences = inject(LoadCenterPreferencesService);
  protected readonly energy = inject(ResidenceEnergyConsumptionService);

  /**
   * Has to be bound by the parent, since reading a required input before that throws. While it is
   * loading the gauge is hidden and the header says so; after a failure a row is added below and
   * the cells stay.
   */
  readonly load = input.required<PageLoad>();
  /**
   * Fires when the person asks for another try in the failure row; the parent owns the load and
   * has to run it.
   */
  readonly retry = output<void>();

  constructor() {
    // The panel is passed as a function, not as a value, because targetPanel may still be unset
    // now and may become another panel later.
    watchRows('ResidentialBreakerPanel', () => [this.loadCenter.targetPanel]);
  }
}
