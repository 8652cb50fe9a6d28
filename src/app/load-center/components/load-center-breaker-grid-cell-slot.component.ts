/*
 * Maps one slot of the panel to the inputs of a cell, in a fixed order of cases. A missing slot
 * gives an error text, and a slot that is empty or has no breaker gives a muted free position. A
 * breaker without electronics gets its name, positions and overlap mark but no status or current.
 * Whatever remains is drawn with its live state, and any such type other than SMART is treated as
 * missing a phase.
 */
import { ChangeDetectionStrategy, Component, input } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { BreakerSlotType } from '../models/breaker';
import { BreakerPanelSlot } from '../models/panel-layout';
import { LoadCenterBreakerCellDisplayTypePipe } from '../pipes/load-center-breaker-cell-display-type.pipe';
import { LoadCenterBreakerHardwareVersionDisplayPipe } from '../pipes/load-center-breaker-hardware-version-display.pipe';
import { LoadCenterBreakerHasErrorPipe } from '../pipes/load-center-breaker-has-error.pipe';
import { LoadCenterBreakerIsSmartPipe } from '../pipes/load-center-breaker-is-smart.pipe';
import { LoadCenterBreakerStatusPipe } from '../pipes/load-center-breaker-status.pipe';
import { LoadCenterBreakerGridCellComponent } from './load-center-breaker-grid-cell.component';

/** Decides what the cell of one slot shows. Only this view reads the breaker, so a live change redraws one cell. */
@Component({
  selector: 'app-load-center-breaker-grid-cell-slot',
  template: `
    @let slot = this.slot();
    @let type = slot?.primaryBreakerType;
    @let breaker = slot?.primaryBreaker;
    @if (!slot) {
      ERROR: Invalid Slot Reference
    } @else if (!breaker || type === SlotType.EMPTY) {
      <app-load-center-breaker-grid-cell
        class="free"
        displayType="secondary"
        [name]="'NOT_ENROLLED' | translate"
        [primaryPosition]="slot.position"
      />
    } @else if (type === SlotType.DUMB) {
      <app-load-center-breaker-grid-cell
        displayType="secondary"
        [name]="slot.displayName"
        [primaryPosition]="slot.position"
        [secondaryPosition]="slot.secondaryPosition"
        [branchType]="breaker.branchType"
        [hwVersion]="breaker.hwVersion | loadCenterBreakerHardwareVersionDisplay"
        [hasConfigurationConflict]="slot.hasOverlap"
      />
    } @else {
      @let missesPhase = type !== SlotType.SMART;
      <app-load-center-breaker-grid-cell
        [name]="slot.displayName"
        [primaryPosition]="slot.position"
        [secondaryPosition]="missesPhase ? 0 : slot.secondaryPosition"
        [displayType]="
          missesPhase ? 'primary' : (breaker | loadCenterBreakerIsSmart | loadCenterBreakerCellDisplayType)
        "
        [branchType]="breaker.branchType"
        [hwVersion]="breaker.hwVersion | loadCenterBreakerHardwareVersionDisplay"
        [status]="breaker | loadCenterBreakerStatus"
        [currentOne]="breaker.rmsCurrent"
        [currentTwo]="breaker.rmsCurrent2"
        [hasErrorState]="breaker | loadCenterBreakerHasError"
        [requiresUserCorrection]="missesPhase"
        [hasConfigurationConflict]="slot.hasOverlap"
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
    LoadCenterBreakerCellDisplayTypePipe,
    LoadCenterBreakerGridCellComponent,
    LoadCenterBreakerHardwareVersionDisplayPipe,
    LoadCenterBreakerHasErrorPipe,
    LoadCenterBreakerIsSmartPipe,
    LoadCenterBreakerStatusPipe,
    TranslatePipe,
  ],
})
export class LoadCenterBreakerGridCellSlotComponent {
  /**
   * The template reads the breaker's fields straight from the slot. A slot without a breaker
   * counts as free whatever its type says, so the later cases can rely on a breaker being there.
   */
  readonly slot = input<BreakerPanelSlot>();

  /**
   * A template can reach only members of its class, so the enum is exposed here for the
   * comparisons. A new slot type without a case of its own would fall into the last branch as
   * missing a phase: second position 0, which hides it, display type primary, and a request for
   * correction that the cell shows only along with an error state.
   */
  protected readonly SlotType = BreakerSlotType;
}
