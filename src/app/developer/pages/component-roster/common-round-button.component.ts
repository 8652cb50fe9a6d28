/*
 * Draws a 64 px button, made a circle by its 50% radius, with an optional 32 px icon in it.
 */
import { ChangeDetectionStrategy, Component, input } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { IonIcon } from '@ionic/angular/ion-icon';

@Component({
  selector: 'app-common-round-button',
  template: `
    <ion-button shape="round" [color]="color()">
      @if (iconName(); as name) {
        <ion-icon slot="icon-only" [name]="name" [attr.aria-label]="name" />
      }
    </ion-button>
  `,
  styles: `
    :host {
      display: block;
    }
    ion-button {
      --border-radius: 50%;
      --padding-start: 0;
      --padding-end: 0;
      width: 64px;
      height: 64px;
    }
    ion-icon {
      min-width: 32px;
      font-size: 32px;
    }
  `,
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [IonButton, IonIcon],
})
export class CommonRoundButtonComponent {
  /**
   * Also serves as the icon's accessible label. Undefined or an empty string leaves the button
   * bare.
   */
  readonly iconName = input<string>();
  /**
   * Left unset, ion-button keeps its default color.
   */
  readonly color = input<string>();
}
