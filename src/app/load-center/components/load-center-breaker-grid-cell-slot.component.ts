import { ChangeDetectionStrategy, Component, input } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { BreakerSlotType } from '../models/breaker';
import { BreakerPanelSlot } from '../models/panel-layout';
import { LoadCenterBreakerHasErrorPipe } from '../pipes/load-center-breaker-has-error.pipe';
import { LoadCenterBreakerStatusPipe } from '../pipes/load-center-breaker-status.pipe';
import { LoadCenterBreakerGridCellComponent } from './load-center-breaker-grid-cell.component';

/** Decides what the cell of one slot shows. Only this view reads the breaker, so a live change redraws one cell. */
@Component({
  selector: 'app-load-center-breaker-grid-cell-slot',
  template: `
    @let type = slot().primaryBreakerType;
    @let breaker = slot().primaryBreaker;
    @if (!breaker || type === SlotType.EMPTY) {
      <app-load-center-breaker-grid-cell
        class="free"
        displayType="secondary"
        [name]="'NOT_ENROLLED' | translate"
        [primaryPosition]="slot().position"
      />
    } @else if (type === SlotType.DUMB) {
      <app-load-center-breaker-grid-cell
        displayType="secondary"
        [name]="slot().displayName"
        [primaryPosition]="slot().position"
        [secondaryPosition]="slot().secondaryPosition"
        [hasConfigurationConflict]="slot().hasOverlap"
      />
    } @else {
      @let missesPhase = type !== SlotType.SMART;
      <app-load-center-breaker-grid-cell
        [name]="slot().displayName"
        [primaryPosition]="slot().position"
        [secondaryPosition]="missesPhase ? 0 : slot().secondaryPosition"
        [status]="breaker | loadCenterBreakerStatus"
        [currentOne]="breaker.rmsCurrent"
        [currentTwo]="breaker.rmsCurrent2"
        [hasErrorState]="breaker | loadCenterBreakerHasError"
        [requiresUserCorrection]="missesPhase"
        [hasConfigurationConflict]="slot().hasOverlap"
      />
    }
  `,
  styles: `
    :host {
      display: grid;
    }
    app-load-center-breaker-grid-cell.free {
      color: var(--app-text-soft);
    }
  `,
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [
    LoadCenterBreakerGridCellComponent,
    LoadCenterBreakerHasErrorPipe,
    LoadCenterBreakerStatusPipe,
    TranslatePipe,
  ],
})
export class LoadCenterBreakerGridCellSlotComponent {
  readonly slot = input.required<BreakerPanelSlot>();

  protected readonly SlotType = BreakerSlotType;
}
