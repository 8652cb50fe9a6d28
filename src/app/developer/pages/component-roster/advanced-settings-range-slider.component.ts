/*
 * Pairs a range slider with a translated title and a readout of its value. Moving the knob writes
 * to brightness, which updates the readout and tells a two-way bound parent.
 */
import { ChangeDetectionStrategy, Component, input, model } from '@angular/core';
import { IonIcon } from '@ionic/angular/ion-icon';
import { IonRange } from '@ionic/angular/ion-range';
import { TranslatePipe } from '@ngx-translate/core';

@Component({
  selector: 'app-advanced-settings-range-slider',
  template: `
    <span>{{ title() | translate }} LEVEL</span>
    <span class="percentage">{{ brightness().toFixed(0) }} %</span>
    <ion-range
      aria-label="Level"
      [min]="min()"
      [max]="max()"
      [disabled]="disabled()"
      [value]="brightness()"
      (ionInput)="brightness.set(+$event.detail.value)"
    >
      <ion-icon slot="start" size="small" name="sunny" aria-hidden="true" />
      <ion-icon slot="end" size="large" name="sunny" aria-hidden="true" />
    </ion-range>
  `,
  styles: `
    :host {
      display: grid;
      grid-template-columns: 1fr 1fr;
      padding: var(--app-space-2) var(--app-gutter);
    }
    .percentage {
      text-align: end;
    }
    ion-range {
      grid-column: 1 / -1;
    }
  `,
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [IonIcon, IonRange, TranslatePipe],
})
export class AdvancedSettingsRangeSliderComponent {
  /**
   * The bounds shape only the slider. The readout is not scaled to them: with max at 50, a value
   * of 50 reads "50 %", not "100 %".
   */
  readonly min = input(0);
  readonly max = input(100);
  readonly disabled = input(false);
  /**
   * Set while the knob is still moving, through ionInput. The readout rounds, so 42.6 shows as "43
   * %", while the model keeps the fraction.
   */
  readonly brightness = model(0);
  /** A text's key. */
  readonly title = input('');
}
