/*
 * Offers fan speeds as a segment and reports the one a person picks. The bound level goes down
 * into the segment, and its change event comes back through pick(), which updates the model and
 * then emits the choice. Clicks are stopped here, so an enclosing element with its own click
 * handler doesn't react to them.
 */
import { ChangeDetectionStrategy, Component, input, model, output } from '@angular/core';
import { IonLabel } from '@ionic/angular/ion-label';
import { IonSegment } from '@ionic/angular/ion-segment';
import { IonSegmentButton } from '@ionic/angular/ion-segment-button';
import { TranslatePipe } from '@ngx-translate/core';
import { getFanSpeedLevels } from '../models/fan-speed';
import { FanSpeedLevelDisplayPipe } from '../pipes/fan-speed-level-display.pipe';

/**
 * The speeds of a fan side by side. Both outputs tell of a person's choice only, never of a bound level. With the swipe
 * gesture a scroll that begins here would choose a speed.
 */
@Component({
  selector: 'app-fan-speed-controls',
  template: `
    <ion-segment
      mode="ios"
      [swipeGesture]="false"
      [value]="fanLevel() ?? -1"
      [attr.aria-label]="'SPOKEN.FAN_SPEED' | translate"
      (click)="$event.stopPropagation()"
      (ionChange)="pick($event.detail.value)"
    >
      @for (level of speedValues(); track level) {
        <ion-segment-button [value]="level">
          <ion-label>{{ level | fanSpeedLevelDisplay: true }}</ion-label>
        </ion-segment-button>
      }
    </ion-segment>
  `,
  styles: `
    :host {
      display: block;
      container-type: inline-size;
    }
    /* Larger letters would leave four speeds of one letter each. */
    ion-segment-button {
      font-size: min(0.9375rem, 7cqi);
    }
  `,
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [FanSpeedLevelDisplayPipe, IonLabel, IonSegment, IonSegmentButton, TranslatePipe],
})
export class FanSpeedControlsComponent {
  readonly speedValues = input<readonly number[]>(getFanSpeedLevels());
  /**
   * May be null or undefined while no level is known; the template then gives the segment -1. A
   * level of 0 is kept, because only null and undefined are replaced.
   */
  readonly fanLevel = model<number | null | undefined>();
  readonly fanLevelSelect = output<number>();

  protected pick(value: unknown): void {
    // A segment's value may be a string or a number, so it is converted before it goes out: '2'
    // becomes 2.
    const level = Number(value);
    // The model is set first, so a listener of fanLevelSelect finds a two-way bound level already
    // up to date.
    this.fanLevel.set(level);
    this.fanLevelSelect.emit(level);
  }
}
