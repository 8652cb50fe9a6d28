/*
 * Draws a controller's buttons with two lines of engraving in the colours of the chosen kit, and
 * emits the engraving that is tapped. Nothing is edited here: the pencil is only a sign, and the
 * holder acts on the output.
 */
import { booleanAttribute, ChangeDetectionStrategy, Component, input, output } from '@angular/core';
import { IonIcon } from '@ionic/angular/ion-icon';
import { TranslatePipe } from '@ngx-translate/core';
import { IotButtonEngravingText } from '../models/button-engraving';
import { ColorChangeKitType } from '../models/color-change-kit';

/** A controller's buttons with their engraving, in the colours of a kit. */
@Component({
  selector: 'app-four-button-controller-engraving',
  template: `
    @for (button of engravingButtons(); track button.id) {
      <button
        type="button"
        [class]="colorChangeKitType()"
        [disabled]="disabled()"
        [attr.aria-label]="
          (('BUTTON' | translate) + ' ' + button.number + ' ' + button.lineOneText + ' ' + button.lineTwoText).trim()
        "
        (click)="selected.emit(button)"
      >
        <span>{{ button.lineOneText }}</span>
        <span>{{ button.lineTwoText }}</span>
        @if (showIcon()) {
          <ion-icon name="md-create" aria-hidden="true" />
        }
      </button>
    }
  `,
  styleUrl: './controller-face.scss',
  styles: `
    button {
      color: var(--app-color-black-darken-60);
      background: var(--app-color-silver-lighten-60);
    }
    span {
      min-height: 1.25rem;
    }
    .light-almond {
      background: var(--app-color-ivory-darken-10);
    }
    .ivory {
      background: var(--app-color-ivory-base);
    }
    .gray {
      background: var(--app-color-silver-darken-20);
    }
    .black,
    .brown {
      color: var(--app-color-white-base);
      background: var(--app-color-black-base);
    }
    .brown {
      background: var(--app-color-orange-darken-60);
    }
  `,
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [IonIcon, TranslatePipe],
})
export class FourButtonControllerEngravingComponent {
  /**
   * The spoken label is made of the translated word, the number and both lines. Empty lines leave
   * only spaces at the end, which are trimmed. On screen an empty line keeps its height, so the
   * engravings stay level.
   */
  readonly engravingButtons = input<readonly IotButtonEngravingText[]>([]);
  readonly disabled = input(false, { transform: booleanAttribute });
  readonly showIcon = input(false, { transform: booleanAttribute });
  /**
   * The value is used directly as the button's CSS class, so a new kit needs a rule of the same
   * name in the styles. Without one the button keeps the default silver background. Brown shares
   * the light text of black and replaces its background, so its own rule must stay after the
   * shared one.
   */
  readonly colorChangeKitType = input<ColorChangeKitType>(ColorChangeKitType.white);

  readonly selected = output<IotButtonEngravingText>();
}
