/*
 * Lets a person pick one activity of a home, or none, and reports the pick without storing it.
 * Activities that belong to buttons are left out; if nothing remains, the radio buttons give way
 * to an entry that starts the wizard and a checkbox for none. Three states run through it: an id
 * is a chosen activity, null is the decision to run none, and undefined means that nothing is
 * chosen.
 */
import { ChangeDetectionStrategy, Component, computed, inject, input, output } from '@angular/core';
import { IonCheckbox } from '@ionic/angular/ion-checkbox';
import { IonIcon } from '@ionic/angular/ion-icon';
import { IonItem } from '@ionic/angular/ion-item';
import { IonLabel } from '@ionic/angular/ion-label';
import { IonRadio } from '@ionic/angular/ion-radio';
import { IonRadioGroup } from '@ionic/angular/ion-radio-group';
import { TranslatePipe } from '@ngx-translate/core';
import type { ResidentialActivity } from '../../cloud/models/residential-activity';
import {
  ActivityCreationWizardSourceContext,
  ActivityCreationWizardUtilityService,
} from '../../scenes/services/activity-creation-wizard-utility.service';
import { AppSessionService } from '../../session/app-session.service';
import type { ActivityChoice } from '../models/home-away';
import { ActivityLabelComponent } from './activity-label.component';

/** Offers a home's activities, and to run none. Where there are none yet, one can be made. */
@Component({
  selector: 'app-activity-choice',
  template: `
    @if (!selectable().length) {
      <h2>{{ 'ACTIVITIES' | translate }}</h2>
      <ion-item button [detail]="false" (click)="createActivity()">
        <ion-icon slot="start" name="ios-add" aria-hidden="true" />
        <ion-label>{{ 'CREATE_ACTIVITY' | translate }}</ion-label>
      </ion-item>
      <ion-item>
        <ion-checkbox
          class="none"
          [checked]="choice() === null"
          (ionChange)="choose.emit($event.detail.checked ? null : undefined)"
          >{{ noneText() }}</ion-checkbox
        >
      </ion-item>
    } @else {
      <ion-radio-group [value]="choice() === null ? none : choice()" (ionChange)="select($event.detail.value)">
        @for (activity of selectable(); track activity.id) {
          <ion-item>
            <ion-radio [value]="activity.id"><app-activity-label [activity]="activity" /></ion-radio>
          </ion-item>
        }
        <ion-item>
          <ion-radio class="none" [value]="none">{{ noneText() }}</ion-radio>
        </ion-item>
      </ion-radio-group>
    }
  `,
  styles: `
    ion-item {
      --padding-start: 0;
      --inner-padding-end: 0;
    }
    h2 {
      margin: 0;
      font: var(--app-type-title);
    }
    .none {
      font: var(--app-type-row);
    }
  `,
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [ActivityLabelComponent, IonCheckbox, IonIcon, IonItem, IonLabel, IonRadio, IonRadioGroup, TranslatePipe],
})
export class ActivityChoiceComponent {
  private readonly session = inject(AppSessionService);
  private readonly wizard = inject(ActivityCreationWizardUtilityService);

  /**
   * Needed only to focus this home before the wizard starts; the activities are handed in
   * separately.
   */
  readonly residenceId = input.required<number>();
  readonly activities = input.required<readonly ResidentialActivity[]>();
  /**
   * The holder has to pass an emitted pick back in here, since the component doesn't change it.
   */
  readonly choice = input<ActivityChoice>();
  readonly noneText = input('');
  /**
   * Undefined comes only from clearing the checkbox; the radio buttons give an id or null.
   */
  readonly choose = output<ActivityChoice>();

  /**
   * Stands in for null inside the radio group, so that choosing none marks the last button while
   * an undefined choice marks no button.
   */
  protected readonly none = 'none';
  /** Those made for a button of a controller belong to that button. */
  protected readonly selectable = computed(() => this.activities().filter(({ isButtonActivity }) => !isButtonActivity));

  /**
   * Turns the value of a radio button back into a choice: 'none' becomes null, and 12 or '12'
   * becomes the id 12.
   */
  protected select(value: number | string): void {
    this.choose.emit(value === this.none ? null : Number(value));
  }

  /** The wizard makes activities for the chosen home and comes back to its set-up. */
  protected async createActivity(): Promise<void> {
    // Awaited because another home may be in focus; a wizard started sooner could work on that
    // one. If the focus can't be set, the wizard doesn't start.
    await this.session.setResidenceFocus(this.residenceId());
    await this.wizard.startActivityCreationWizard(ActivityCreationWizardSourceContext.HOME_AWAY);
  }
}
