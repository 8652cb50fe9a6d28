/*
 * Prints two inputs as plain text, one above the other, and keeps no state of its own.
 */
import { ChangeDetectionStrategy, Component, input } from '@angular/core';

/** A read-only fact: a small label over its value. */
@Component({
  selector: 'app-iot-switch-settings-info-cell',
  template: `
    <div class="label">{{ label() }}</div>
    <div class="value">{{ value() }}</div>
  `,
  styles: `
    :host {
      display: block;
    }
    .label {
      font: var(--app-type-note);
      color: var(--ion-text-color-step-200);
    }
    .value {
      font: var(--app-type-row);
      overflow-wrap: anywhere;
    }
  `,
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class IotSwitchSettingsInfoCellComponent {
  readonly label = input<string | null | undefined>('');
  /**
   * The number 0 is printed as 0; null and undefined leave the line empty.
   */
  readonly value = input<string | number | null | undefined>('');
}
