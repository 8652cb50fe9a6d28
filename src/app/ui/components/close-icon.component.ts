import { ChangeDetectionStrategy, Component, input } from '@angular/core';
import { IonIcon } from '@ionic/angular/ion-icon';

/** The x of a close button. The button around it takes the tap and says what it closes. */
@Component({
  selector: 'app-close-icon',
  template: `<ion-icon name="close" class="app-close-icon" aria-hidden="true" [color]="color()" />`,
  styles: `
    :host {
      display: inline-flex;
      font-size: 26px;
    }
  `,
  host: { '[attr.slot]': 'slot()' },
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [IonIcon],
})
export class CloseIconComponent {
  readonly color = input('app-silver-lighten-80');
  readonly slot = input('icon-only');
}
