/*
 * Draws one radio in a group of its own and passes the group's change event on through select.
 */
import { ChangeDetectionStrategy, Component, input, output } from '@angular/core';
import { IonItem } from '@ionic/angular/ion-item';
import { IonRadio } from '@ionic/angular/ion-radio';
import { IonRadioGroup } from '@ionic/angular/ion-radio-group';

@Component({
  selector: 'app-activity-radio-select-list',
  template: `
    <ion-radio-group (ionChange)="select.emit($event)">
      <ion-item lines="none">
        <ion-radio labelPlacement="end" justify="start">{{ name() }}</ion-radio>
      </ion-item>
    </ion-radio-group>
  `,
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [IonItem, IonRadio, IonRadioGroup],
})
export class ActivityRadioSelectListComponent {
  /**
   * Left unset, the radio is drawn with an empty label.
   */
  readonly name = input<string>();
  /**
   * Typed as a plain DOM event, so a listener must narrow it to reach Ionic's detail.
   */
  readonly select = output<Event>();
}
