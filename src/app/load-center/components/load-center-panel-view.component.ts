/*
 * Lays out a breaker panel as a grid of buttons, one for each slot, and reports the slot that was
 * pressed. Incoming breaker lists pass through a short delay into a private signal, and the layout
 * is computed from that signal and the panel's size and orientation. Until both are there, a
 * spinner is shown. Places are tracked by position, so a new layout reuses the buttons of
 * positions that remain.
 */
import { ChangeDetectionStrategy, Component, computed, effect, input, output, signal } from '@angular/core';
import { IonSpinner } from '@ionic/angular/ion-spinner';
import { TranslatePipe } from '@ngx-translate/core';
import type { ResidentialBreakerPanel } from '../../cloud/models/residential-breaker-panel';
import { FlexOverlayComponent } from '../../ui/components/flex-overlay.component';
import { Breaker } from '../models/breaker';
import { sanitizePanelOrientation, sanitizePanelSize } from '../models/panel';
import { BreakerPanelSlot, layOutPanel } from '../models/panel-layout';
import { LoadCenterBreakerGridCellSlotComponent } from './load-center-breaker-grid-cell-slot.component';

/**
 * How long the breaker list must stay unchanged before the panel is laid out from it.
 */
const REBUILD_DELAY_MS = 50;

/** A panel as it hangs on the wall, a cell for each position. */
@Component({
  selector: 'app-load-center-panel-view',
  template: `
    @if (layout(); as layout) {
      <div class="grid">
        @for (place of layout; track place.slot.position) {
          <button
            type="button"
            [style.grid-column]="place.column"
            [style.grid-row]="place.row + ' / span ' + place.rowSpan"
            (click)="select.emit(place.slot)"
          >
            <app-load-center-breaker-grid-cell-slot [slot]="place.slot" />
          </button>
        }
      </div>
    } @else {
      <app-flex-overlay>
        <ion-spinner name="crescent" aria-hidden="true" />
        <p>{{ 'LOADING_PANEL_VIEW' | translate }}</p>
      </app-flex-overlay>
    }
  `,
  styles: `
    :host {
      --unit: 139px;

      display: block;

      @media (min-width: 577px) {
        --unit: 114px;
      }
    }
    .grid {
      display: grid;
      grid-template-columns: repeat(2, minmax(0, 1fr));
      grid-auto-rows: minmax(calc(var(--unit) - var(--app-space-2)), auto);
      gap: var(--app-space-2);
    }
    button {
      display: grid;
      grid-template-columns: minmax(0, 1fr);
      align-items: stretch;
      padding: 0;
      background: none;
      border-radius: var(--app-radius-plate);
    }
  `,
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [FlexOverlayComponent, IonSpinner, LoadCenterBreakerGridCellSlotComponent, TranslatePipe],
})
export class LoadCenterPanelViewComponent {
  /**
   * Only size and orientation matter here, and both are sanitized before the layout uses them.
   */
  readonly breakerPanel = input<Pick<ResidentialBreakerPanel, 'panelSize' | 'orientation'>>();
  /** Nothing while they are not known: an empty list draws a panel of free positions. */
  readonly breakers = input<readonly Breaker[]>();
  readonly select = output<BreakerPanelSlot>();

  /** The last list of a burst. */
  private readonly settledBreakers = signal<readonly Breaker[] | undefined>(undefined);

  /** Follows the positions and poles of the breakers, and not what their cells say. */
  protected readonly layout = computed(() => {
    // Both signals are read before the check, so the layout depends on each even while the other
    // is missing.
    const [panel, breakers] = [this.breakerPanel(), this.settledBreakers()];
    // An empty list passes this check; only undefined keeps the spinner.
    if (!panel || !breakers) return undefined;
    return layOutPanel(sanitizePanelSize(panel.panelSize), sanitizePanelOrientation(panel.orientation), breakers);
  });

  constructor() {
    effect((onCleanup) => {
      // Read here and not in the timer's callback, because a signal read in a callback that runs
      // later isn't tracked and new lists would go unnoticed.
      const breakers = this.breakers();
      // Lists that arrive at 0, 20 and 40 ms lead to one layout at about 90 ms, from the third
      // list. A change back to undefined waits just as long.
      const timer = setTimeout(() => this.settledBreakers.set(breakers), REBUILD_DELAY_MS);
      // Runs before the next list is handled and when the view is destroyed, so a pending timer
      // can't set an outdated list.
      onCleanup(() => clearTimeout(timer));
    });
  }
}
