import { ChangeDetectionStrategy, Component, computed, input, output } from '@angular/core';
import { IonIcon } from '@ionic/angular/ion-icon';
import { TranslatePipe } from '@ngx-translate/core';
import { ResidentialActivity } from '../../../cloud/models/residential-activity';
import { OnOffToggleComponent } from '../../../ui/components/on-off-toggle.component';
import { ActivityRadioListComponent } from '../../components/activity-radio-list.component';
import { schlageTriggers } from '../../models/schlage-triggers';
import { SchlageActionContext } from './schlage-action-context';

/** The choices for one trigger: an activity, or only Home or Away. */
@Component({
  selector: 'app-schlage-trigger',
  template: `
    <div class="app-web">
      <h2>
        <button type="button" (click)="help.emit(trigger().helpRoute)">
          <ion-icon aria-hidden="true" name="help-circle-outline" />
          {{ trigger().title | translate }}
        </button>
      </h2>
      <p>{{ (activities().length ? trigger().instruction : 'SCHLAGE_YOU_MUST_CREATE_ACTIVITIES') | translate }}</p>
    </div>
    <app-activity-radio-list
      [label]="trigger().title | translate"
      [activities]="activities()"
      [choice]="context().activityId"
      [isDisabled]="context().isHomeAwayOnly()"
      (choose)="context().activityId = $event"
    />
    <div class="app-web alternative">
      <p>
        {{ trigger().alternative | translate }} {{ 'SCHLAGE_TO_SET_UP_HOME_AWAY' | translate }}
        <a class="app-link" href (click)="$event.preventDefault(); homeAway.emit()">{{
          'SCHLAGE_HOME_AND_AWAY_SETTINGS_WIZARD' | translate
        }}</a>.
      </p>
      <app-on-off-toggle [label]="trigger().alternative | translate" [(isOn)]="context().isHomeAwayOnly" />
    </div>
  `,
  styleUrl: '../text-on-wall.scss',
  styles: `
    h2 {
      margin-block: var(--app-space-4) 0;
    }
    button {
      display: flex;
      align-items: center;
      gap: var(--app-space-2);
      min-height: var(--app-touch);
      padding: 0;
      font: inherit;
      color: inherit;
      text-transform: uppercase;
      cursor: pointer;
      background: none;
    }
    ion-icon {
      font-size: 24px;
    }
    a {
      color: var(--app-text);
    }
    .alternative {
      display: flex;
      align-items: center;
      gap: var(--app-space-4);
      margin-top: var(--app-space-4);
    }
  `,
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [ActivityRadioListComponent, IonIcon, OnOffToggleComponent, TranslatePipe],
})
export class SchlageTriggerComponent {
  readonly context = input.required<SchlageActionContext>();
  readonly activities = input.required<readonly ResidentialActivity[]>();
  /** Gives the route of this trigger's help page. */
  readonly help = output<string>();
  readonly homeAway = output<void>();

  protected readonly trigger = computed(() => schlageTriggers[this.context().homeAwayStatus]);
}
