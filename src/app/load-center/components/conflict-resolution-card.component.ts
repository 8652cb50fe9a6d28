/*
 * Draws one wide button with a warning icon, a title and an underlined call to resolve. It has no
 * output of its own: a click on the inner button bubbles to the host element, where the parent
 * picks it up. The inputs only set text, colours and outer spacing.
 */
import { ChangeDetectionStrategy, Component, input } from '@angular/core';
import { IonIcon } from '@ionic/angular/ion-icon';
import { TranslatePipe } from '@ngx-translate/core';

/** A notice that leads to the mending of what it names: yellow asks, red warns. Its holder listens for `click`. */
@Component({
  selector: 'app-conflict-resolution-card',
  template: `
    <button type="button" [class]="color()">
      <ion-icon name="warning" aria-hidden="true" />
      <span class="title">{{ title() }}</span>
      <u>{{ 'RESOLVE' | translate }}</u>
    </button>
  `,
  styles: `
    :host {
      display: block;
    }
    :host(.margins) {
      margin-block: var(--app-space-3);
    }
    button {
      display: flex;
      align-items: center;
      gap: var(--app-space-3);
      width: 100%;
      min-height: var(--app-space-7);
      padding: var(--app-space-2) var(--app-space-4);
      font: var(--app-type-name);
      color: var(--app-ink);
      text-align: start;
      background: var(--app-color-red-lighten-80);
      border: 1px solid var(--app-color-red-darken-20);
      border-radius: var(--app-radius-plate);
    }
    ion-icon {
      flex: none;
      font-size: 1.25rem;
      color: var(--app-color-red-base);
    }
    .yellow {
      background: var(--app-color-yellow-lighten-80);
      border-color: var(--app-color-yellow-darken-20);

      ion-icon {
        color: var(--app-color-yellow-base);
      }
    }
    .title {
      flex: 1;
    }
    u {
      text-underline-offset: 3px;
    }
  `,
  host: { '[class.margins]': 'useDefaultMargins()' },
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [IonIcon, TranslatePipe],
})
export class ConflictResolutionCardComponent {
  /**
   * Shown as given, unlike the RESOLVE text, which goes through the translate pipe; a translated
   * title has to be passed in translated.
   */
  readonly title = input('Conflict Resolution');
  /**
   * Becomes the button's class. Red needs no rule because the base style is already red; yellow
   * overrides background, border and icon.
   */
  readonly color = input<'red' | 'yellow'>('red');
  /**
   * Sets a class on the host; pass false where the parent does the spacing.
   */
  readonly useDefaultMargins = input(true);
}
