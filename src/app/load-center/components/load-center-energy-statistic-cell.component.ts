/*
 * Shows an amount of money above a caption, both in the same colour. The amount is formatted by a
 * computed signal, so it is worked out again only when the value changes.
 */
import { ChangeDetectionStrategy, Component, computed, input } from '@angular/core';
import { TextColorDirective } from '../../ui/directives/text-color.directive';
import { EnergyGraphValueType, energyValueText } from '../models/energy-graph';

/** An amount of money over what it stands for; a dash when it isn't known. */
@Component({
  selector: 'app-load-center-energy-statistic-cell',
  template: `
    <div class="value" [appTextColor]="color()">{{ amount() }}</div>
    <div class="subscript" [appTextColor]="color()">{{ subscript() }}</div>
  `,
  styles: `
    :host {
      display: block;
      text-align: center;
    }
    .value {
      font: var(--app-type-readout);
    }
    .subscript {
      font: var(--app-type-note);
      color: var(--ion-text-color-step-200);
    }
  `,
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [TextColorDirective],
})
export class LoadCenterEnergyStatisticCellComponent {
  /**
   * Left unbound this is 0, which is a known amount; pass null or undefined for an unknown one.
   */
  readonly statisticValue = input<number | null | undefined>(0);
  readonly subscript = input('Energy Usage');
  readonly color = input('app-white-base');

  protected readonly amount = computed(() => {
    const dollars = this.statisticValue();
    // Tests the type and not truthiness, so that 0 is still printed as money and doesn't turn into
    // the dash.
    return typeof dollars === 'number' ? energyValueText(dollars, EnergyGraphValueType.CURRENCY) : '–';
  });
}
