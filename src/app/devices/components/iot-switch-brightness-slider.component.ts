/*
 * Shows a level as text and on a slider, and writes what the user drags to into the two-way
 * `brightness`. The value makes a loop, from the model to the slider and back through `move`,
 * which drops what the model already holds.
 */
import { ChangeDetectionStrategy, Component, input, model } from '@angular/core';
import { IonRange } from '@ionic/angular/ion-range';
import { TranslatePipe } from '@ngx-translate/core';

@Component({
  selector: 'app-iot-switch-brightness-slider',
  template: `
    <div class="texts">
      <span>{{ 'BRIGHTNESS' | translate }}</span>
      <span class="value">{{ brightness() }}%</span>
    </div>
    <ion-range
      [min]="brightnessMinLevel() ?? 0"
      [max]="brightnessMaxLevel() ?? 100"
      [step]="1"
      [value]="brightness() ?? 0"
      [aria-label]="'BRIGHTNESS' | translate"
      (ionInput)="move($event.detail.value)"
    />
  `,
  styles: `
    :host {
      display: block;
    }
    .texts {
      display: flex;
      justify-content: space-between;
      align-items: baseline;
      font: var(--app-type-note);
      color: var(--ion-text-color-step-200);
    }
    .value {
      font: 1.0625rem/1.5rem var(--app-font-readout);
      color: var(--ion-text-color);
    }
    ion-range {
      min-height: var(--app-touch);
      padding-inline: 13px;
    }
  `,
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [IonRange, TranslatePipe],
})
export class IotSwitchBrightnessSliderComponent {
  readonly brightness = model<number | null | undefined>();
  /**
   * Without bounds, or with null ones, the slider runs from 0 to 100.
   */
  readonly brightnessMinLevel = input<number | null | undefined>();
  readonly brightnessMaxLevel = input<number | null | undefined>();

  /** The slider tells of bound values too; only other ones come from a finger. */
  protected move(value: unknown): void {
    // At 40, an event with 40 is dropped and one with 45 is stored. An unset level counts as 0, as
    // in the template, so the slider's own 0 doesn't turn undefined into a real choice. The type
    // test leaves out the pair of values that a range with two knobs sends.
    if (typeof value === 'number' && value !== (this.brightness() ?? 0)) this.brightness.set(value);
  }
}
