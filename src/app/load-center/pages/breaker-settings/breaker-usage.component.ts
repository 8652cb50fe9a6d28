/*
 * Draws one breaker's consumption graph for the range chosen in a segment. Two signals drive it:
 * when the host shows it or the range changes, an effect calls reload, which picks the matching
 * loader, sets up the energy service for the panel and puts the answer into points. The template
 * follows load: an overlay with a retry until it is loaded, then the graph.
 */
import { ChangeDetectionStrategy, Component, effect, inject, input, signal, untracked } from '@angular/core';
import { IonLabel } from '@ionic/angular/ion-label';
import { IonSegment } from '@ionic/angular/ion-segment';
import { IonSegmentButton } from '@ionic/angular/ion-segment-button';
import { TranslatePipe } from '@ngx-translate/core';
import { FlexOverlayComponent } from '../../../ui/components/flex-overlay.component';
import { pageLoad } from '../../../ui/pages/page-load';
import { LoadCenterConsumptionGraphComponent } from '../../components/load-center-consumption-graph.component';
import { EnergyGraphPoint } from '../../models/energy-graph';
import { LoadCenterBreakerEnergyConsumptionService } from '../../services/load-center-breaker-energy-consumption.service';
import { BreakerPage } from './breaker-page';

/**
 * The segment's value is an index into this list, so order matters: index 0, the year, is the
 * range at the start. The const assertion keeps each loader a literal method name, which lets
 * reload index the energy service with it.
 */
const ranges = [
  { label: 'YEAR', loader: 'loadBreakerConsumptionGraphDataForYear' },
  { label: 'MONTH', loader: 'loadBreakerConsumptionGraphDataForMonth' },
  { label: 'WEEK', loader: 'loadBreakerConsumptionGraphDataForWeek' },
] as const;

/** What a breaker has used in the last year, billing month or week. It loads only while it shows. */
@Component({
  selector: 'app-breaker-usage',
  template: `
    @if (isShown()) {
      <ion-segment [value]="rangeIndex()" (ionChange)="rangeIndex.set(+$event.detail.value!)">
        @for (range of ranges; track range.label) {
          <ion-segment-button [value]="$index">
            <ion-label>{{ range.label | translate }}</ion-label>
          </ion-segment-button>
        }
      </ion-segment>
      <div class="well">
        @if (!load.isLoaded) {
          <app-flex-overlay [load]="load" text="CONSUMPTION_NOT_LOADED" (retry)="reload()" />
        } @else {
          @defer (on immediate) {
            <app-load-center-consumption-graph [valueAxisLabel]="'KWH' | translate" [dataPoints]="points()" />
          } @error {
            <p>{{ 'GENERIC_ERROR' | translate }}</p>
          }
        }
      </div>
    }
  `,
  styles: `
    :host {
      display: contents;
    }
    .well {
      display: grid;
      box-sizing: content-box;
      min-height: max(45vh, 14rem);
      padding: var(--app-space-4);
      background: var(--app-well);
      border-radius: var(--app-radius-plate);
    }
    p {
      place-self: center;
    }
  `,
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [
    FlexOverlayComponent,
    IonLabel,
    IonSegment,
    IonSegmentButton,
    LoadCenterConsumptionGraphComponent,
    TranslatePipe,
  ],
})
export class BreakerUsageComponent {
  private readonly page = inject(BreakerPage);
  private readonly energy = inject(LoadCenterBreakerEnergyConsumptionService);

  readonly isShown = input(false);

  protected readonly ranges = ranges;
  protected readonly rangeIndex = signal(0);
  protected readonly points = signal<EnergyGraphPoint[]>([]);
  protected readonly load = pageLoad();

  constructor() {
    effect(() => {
      // Read before the condition so that the effect depends on the range. The read inside reload
      // is untracked and would not make a range change load again.
      this.rangeIndex();
      // Untracked, because reload reads further signals, such as the panel id, which would
      // otherwise become triggers too.
      if (this.isShown()) untracked(() => void this.reload());
    });
  }

  protected reload(): Promise<void> {
    // Chosen before anything is awaited, so this request keeps its range even if the segment moves
    // on meanwhile.
    const { loader } = ranges[this.rangeIndex()];
    return this.load.run(
      async () => {
        // Comes first because the service is set up per panel, while the loader is given just the
        // breaker id.
        await this.energy.initialize(this.page.panelId());
        return this.energy[loader](this.page.breakerId());
      },
      (points) => this.points.set(points),
    );
  }
}
