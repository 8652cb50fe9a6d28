/*
 * Draws a dollar amount in the middle of a plate, with a count such as "2 ×" at the top left when
 * there is one to show.
 */
import { ChangeDetectionStrategy, Component, input } from '@angular/core';

/** A gift card; where a quantity is given, it stands in the corner. */
@Component({
  selector: 'app-gift-card',
  template: `
    @if (quantity()) {
      <span class="quantity">{{ quantity() }} ×</span>
    }
    <span>{{ '$' + value() }}</span>
  `,
  styles: `
    :host {
      position: relative;
      display: grid;
      place-items: center;
      min-height: 6rem;
      border-radius: var(--app-radius-plate);
      background: var(--app-plate);
      box-shadow: var(--app-shadow-plate);
      font: var(--app-type-readout-xl);
      color: var(--app-ink);
    }
    .quantity {
      position: absolute;
      inset: var(--app-space-2) auto auto var(--app-space-3);
      font: var(--app-type-readout-sm);
    }
  `,
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class GiftCardComponent {
  /** Dollars. */
  readonly value = input.required<number>();
  /**
   * The template tests this for truth, so 0 hides the count just as a missing quantity does.
   */
  readonly quantity = input<number>();
}
