/*
 * Puts a word over an Ionic toggle and ties the toggle to a two-way `isOn`. A person's switching
 * arrives as `ionChange`, is written to the model and so reaches the holder; a value bound by the
 * holder only moves the toggle. The surrounding element stops clicks, which keeps a clickable row
 * from opening.
 */
import { ChangeDetectionStrategy, Component, input, model } from '@angular/core';
import { IonToggle } from '@ionic/angular/ion-toggle';
import { TranslatePipe } from '@ngx-translate/core';

/** A small switch at the end of a row. A tap on it never reaches the row. */
@Component({
  selector: 'app-on-off-toggle',
  template: `
    <div
      class="text-jammer"
      [class]="toggleColor() + ' ' + addClass()"
      [class.checked]="isOn()"
      (click)="$event.stopPropagation()"
    >
      <ion-toggle
        mode="ios"
        [checked]="isOn()"
        [disabled]="disabled()"
        [aria-label]="label() || ('SPOKEN.POWER' | translate)"
        (ionChange)="isOn.set($event.detail.checked)"
      />
      @if (showText()) {
        <span class="text" aria-hidden="true">{{ (isOn() ? 'TOGGLE_IS_ON' : 'TOGGLE_IS_OFF') | translate }}</span>
      }
    </div>
  `,
  styles: `
    :host {
      display: inline-block;
      margin-inline-start: auto;
    }
    .text-jammer {
      position: relative;
      display: flex;
      align-items: center;
    }
    ion-toggle {
      height: var(--app-touch);
    }
    .text {
      position: absolute;
      z-index: 3; /* the toggle lifts itself */
      inset-inline-end: 6px;
      font: var(--app-type-micro);
      font-size: clamp(12px, 0.75rem, 18px); /* the toggle grows no further */
      color: #fff;
      text-transform: uppercase;
      pointer-events: none;
    }
    .checked .text {
      inset-inline: 10px auto;
    }
    .zoomed-toggle .text {
      font-size: clamp(10px, 0.625rem, 15px);
    }
    .ocean-lighten-40-handle,
    .app-ocean-darken-20 {
      --handle-background-checked: var(--app-color-ocean-lighten-40);
    }
    .ocean-darken-10-handle {
      --handle-background-checked: var(--app-color-ocean-lighten-20);
    }
  `,
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [IonToggle, TranslatePipe],
})
export class OnOffToggleComponent {
  /**
   * Writing to the model from the template emits `isOnChange`. Left unbound, the toggle starts as
   * on.
   */
  readonly isOn = model(true);
  /**
   * Has no transform, unlike the flags of other widgets here, so it has to be bound to a real
   * boolean.
   */
  readonly disabled = input(false);
  /**
   * Joined with `toggleColor` into one class string; `zoomed-toggle`, for one, makes the word
   * smaller.
   */
  readonly addClass = input('');
  readonly toggleColor = input('green-handle');
  readonly showText = input(true);
  /** What it switches, for those who don't see the row around it. */
  readonly label = input('');
}
