/*
 * Shows activities as radio buttons and reports the picked one to the parent. The class stores no
 * choice: the marked row is bound to the `choice` input, and a pick leaves through `choose`, so
 * the parent has to take it up and save it.
 */
import { ChangeDetectionStrategy, Component, input, output } from '@angular/core';
import { IonItem } from '@ionic/angular/ion-item';
import { IonRadio } from '@ionic/angular/ion-radio';
import { IonRadioGroup } from '@ionic/angular/ion-radio-group';
import { ResidentialActivity } from '../../cloud/models/residential-activity';
import { ActivityLabelComponent } from '../../residences/components/activity-label.component';

/** Which activity a lock runs. */
@Component({
  selector: 'app-activity-radio-list',
  template: `
    <ion-radio-group [attr.aria-label]="label()" [value]="choice()" (ionChange)="choose.emit($event.detail.value)">
      @for (activity of activities(); track activity.id) {
        <ion-item>
          <ion-radio mode="md" [value]="activity.id" [disabled]="isDisabled()"
            ><app-activity-label [activity]="activity"
          /></ion-radio>
        </ion-item>
      }
    </ion-radio-group>
  `,
  styles: `
    :host {
      display: block;
    }
    ion-radio {
      --color: var(--app-text);
      --color-checked: var(--app-led);
    }
    ion-radio::part(label) {
      margin-block: 0;
    }
  `,
  host: { class: 'app-rows' },
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [ActivityLabelComponent, IonItem, IonRadio, IonRadioGroup],
})
export class ActivityRadioListComponent {
  readonly activities = input.required<readonly ResidentialActivity[]>();
  readonly label = input.required<string>();
  /**
   * Compared with the activity ids; null, undefined or an id outside the list leaves no row
   * marked.
   */
  readonly choice = input<number | null>();
  /**
   * Applies to all rows together, not to a single activity.
   */
  readonly isDisabled = input(false);
  /**
   * Carries the activity's id, as that is each radio's value: picking the row of activity 7 emits
   * 7.
   */
  readonly choose = output<number>();
}
