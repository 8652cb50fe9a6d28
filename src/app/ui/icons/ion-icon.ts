import { ChangeDetectionStrategy, Component, input } from '@angular/core';
import { defineCustomElement } from '@ionic/core/components/ion-icon.js';

/** The icon element that Ionic's own parts use. Ionic's `IonIcon` would bring a second one, with a second runtime. */
@Component({
  selector: 'ion-icon',
  template: '',
  host: { '[attr.name]': 'name()', '[attr.icon]': 'icon()', '[attr.color]': 'color()' },
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class IonIcon {
  /** One of the stock icons. */
  readonly name = input<string>();
  /** The drawing itself, from `ionicons/icons`. */
  readonly icon = input<string>();
  readonly color = input<string>();

  constructor() {
    defineCustomElement();
  }
}
