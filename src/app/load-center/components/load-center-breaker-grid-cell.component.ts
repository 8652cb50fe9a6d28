/*
 * Shows one position of the panel as a card, from plain inputs and with no knowledge of slots or
 * breakers. Computed flags condense the inputs into the decisions the template and the host
 * classes need. The only thing it sends back is the wish to expand.
 */
import { ChangeDetectionStrategy, Component, computed, input, output } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { IonIcon } from '@ionic/angular/ion-icon';
import { TranslatePipe } from '@ngx-translate/core';
import { EnergyGraphValueType, energyValueText } from '../models/energy-graph';

/** Secondary are breakers without electronics and free positions. */
export type BreakerGridCellDisplayType = 'primary' | 'secondary';

/** One breaker, or one free position, as a card of the panel. */
@Component({
  selector: 'app-load-center-breaker-grid-cell',
  templateUrl: './load-center-breaker-grid-cell.component.html',
  styleUrl: './load-center-breaker-grid-cell.component.scss',
  host: { '[class.secondary]': 'isSecondaryType()', '[class.error]': 'hasErrorState()' },
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [IonButton, IonIcon, TranslatePipe],
})
export class LoadCenterBreakerGridCellComponent {
  readonly name = input('');
  readonly primaryPosition = input(0);
  /**
   * Only a number above 0 counts as a second position, so both 0 and -1 mean there is none.
   */
  readonly secondaryPosition = input(0);
  /** amperes */
  readonly currentOne = input<number | undefined>(0);
  readonly currentTwo = input<number | undefined>(0);
  readonly status = input('');
  readonly displayType = input<BreakerGridCellDisplayType>('primary');
  /** These two are not shown. */
  readonly hwVersion = input('');
  readonly branchType = input<string | undefined>('');
  readonly hasErrorState = input(false);
  /**
   * Has no effect on its own: the request for correction also needs the error state.
   */
  readonly requiresUserCorrection = input(false);
  readonly hasConfigurationConflict = input(false);
  readonly expandable = input(false);
  readonly expand = output<void>();

  /**
   * An undefined current is read as 0 by the default, and 12.5 becomes "12.5A".
   */
  protected readonly amperes = (current = 0) => `${energyValueText(current, EnergyGraphValueType.RAW)}A`;
  protected readonly isSecondaryType = computed(() => this.displayType() === 'secondary');
  protected readonly hasSecondaryPosition = computed(() => this.secondaryPosition() > 0);
  protected readonly asksForCorrection = computed(() => this.hasErrorState() && this.requiresUserCorrection());
}
