/*
 * Draws values as horizontal bars in a list, each scaled against the highest value. The points are
 * normalised as they enter, a computed signal turns them into rows of name, text and width, and
 * the template prints those rows or a note when there are none. Subgrid lets the rows share their
 * columns, so the bars start at one line.
 */
import { ChangeDetectionStrategy, Component, computed, input } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { EnergyGraphValueType, energyValueText, toEnergyGraphPoints } from '../models/energy-graph';

/** One lying bar a breaker, between its name and its value. Screen readers get a list of names and values. */
@Component({
  selector: 'app-load-center-breaker-consumption-graph',
  template: `
    @if (rows().length) {
      <ul [style.--bar-color]="'var(--app-color-' + barColor() + ')'">
        @for (row of rows(); track $index) {
          <li>
            <span class="name" [title]="row.label">{{ row.label }}</span>
            <span class="bar" [style.width.%]="row.percentage"></span>
            <span class="value">{{ row.text }}</span>
          </li>
        }
      </ul>
    } @else {
      <p>{{ 'NO_DATA_AVAILABLE' | translate }}</p>
    }
  `,
  styles: `
    :host {
      display: block;
    }
    ul {
      display: grid;
      grid-template-columns: fit-content(min(40%, 12rem)) 1fr auto;
      column-gap: var(--app-space-3);
      margin: 0;
      padding: 0;
      list-style: none;
    }
    li {
      display: grid;
      grid-column: 1 / -1;
      grid-template-columns: subgrid;
      align-items: center;
      min-height: var(--app-space-6);
    }
    .name {
      overflow: hidden;
      font: var(--app-type-note);
      text-overflow: ellipsis;
      white-space: nowrap;
    }
    .bar {
      height: var(--app-space-3);
      background: var(--bar-color);
    }
    .value {
      font: var(--app-type-row);
      font-family: var(--app-font-readout);
      text-align: end;
    }
    p {
      margin: var(--app-space-5) 0;
      color: var(--app-text-soft);
      text-align: center;
    }
  `,
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [TranslatePipe],
})
export class LoadCenterBreakerConsumptionGraphComponent {
  /** The name of one of the app's colours. */
  readonly barColor = input('orange-base');
  /**
   * Changes the text of the values only; the widths are the same for either type.
   */
  readonly valueType = input(EnergyGraphValueType.CURRENCY);
  /** In the order to show. */
  readonly dataPoints = input([], { transform: toEnergyGraphPoints });

  /**
   * Points of 8, 2 and -1 give widths of 100, 25 and 0 percent. The check for a value above 0
   * keeps negative widths out and also avoids 0 / 0 when all values are 0. Where it passes, the
   * highest value is above 0 as well.
   */
  protected readonly rows = computed(() => {
    // For an empty list this is -Infinity, which is never used because there are no rows to
    // compute.
    const highest = Math.max(...this.dataPoints().map(({ value }) => value));
    return this.dataPoints().map(({ label, value }) => ({
      label,
      text: energyValueText(value, this.valueType()),
      percentage: value > 0 ? (100 * value) / highest : 0,
    }));
  });
}
