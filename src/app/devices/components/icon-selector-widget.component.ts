/*
 * Shows a round button with a picture and, unless it is read-only, a pencil in its corner. Picture
 * and pencil lie in the same button, so a tap on either emits the same event. The component
 * neither opens a chooser nor changes the picture: the holder does so and passes a new path.
 */
import { booleanAttribute, ChangeDetectionStrategy, Component, input, output } from '@angular/core';
import { IonIcon } from '@ionic/angular/ion-icon';
import { TranslatePipe } from '@ngx-translate/core';
import { FlexImageComponent } from '../../ui/components/flex-image.component';

/** The large icon of a device, activity or scene with a pencil: a tap on either asks for another icon. */
@Component({
  selector: 'app-icon-selector-widget',
  template: `
    <button
      type="button"
      [attr.aria-label]="'CHOOSE_AN_ICON' | translate"
      [attr.aria-hidden]="readOnly() || null"
      [disabled]="readOnly()"
      (click)="select.emit($event)"
    >
      @if (imageSourcePath()) {
        <app-flex-image height="50%" [class.app-picture-white]="whitened()" [src]="imageSourcePath()" />
      } @else {
        <app-flex-image height="50%" />
      }
      @if (!readOnly()) {
        <span><ion-icon aria-hidden="true" name="md-create" /></span>
      }
    </button>
  `,
  styles: `
    :host {
      display: block;
      padding-block: 30px;
    }
    button {
      position: relative;
      display: grid;
      align-items: center;
      width: min(42vw, 150px);
      aspect-ratio: 1;
      margin-inline: auto;
      padding: 0;
      background: var(--app-well);
      border: 0;
      border-radius: 50%;
    }
    button:enabled {
      cursor: pointer;
    }
    span {
      position: absolute;
      inset: auto -8px 0 auto;
      display: grid;
      place-items: center;
      width: var(--app-touch);
      height: var(--app-touch);
      color: var(--app-ink);
      background: var(--app-plate);
      border-radius: 50%;
      box-shadow: var(--app-shadow-plate);
    }
    ion-icon {
      font-size: 22px;
    }
  `,
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [FlexImageComponent, IonIcon, TranslatePipe],
})
export class IconSelectorWidgetComponent {
  /**
   * With an empty path the image component is drawn without a src binding, so its own default
   * applies, and whitened has no effect.
   */
  readonly imageSourcePath = input('');
  /** For a picture that has no white form of its own. */
  readonly whitened = input(false, { transform: booleanAttribute });
  /**
   * Takes away the pencil, disables the button so that no tap is emitted, and hides it from screen
   * readers, for which it would only be a dead control. When false, aria-hidden is removed
   * altogether and not written as "false".
   */
  readonly readOnly = input(false, { transform: booleanAttribute });
  /**
   * Carries the click event itself, not an icon.
   */
  readonly select = output<Event>();
}
