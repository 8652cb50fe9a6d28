/*
 * Shows the activity meant for one button and hands it on to be saved. A pending id in the manager
 * decides what is shown, and without one the button's linked activity does. Loading fetches the
 * linked activity only when neither gives anything, and turns to the wizard when there is still
 * none.
 */
import { ChangeDetectionStrategy, Component, computed, inject } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { IotButton } from '../../../../cloud/models/iot-button';
import { ActivityManagerService } from '../../../../scenes/services/activity-manager.service';
import { CustomBackActionService } from '../../../../ui/back/custom-back-action.service';
import { ButtonConfigurationSummaryComponent } from '../../../components/button-configuration-summary.component';
import { ButtonPage } from '../../../components/button-page';
import { ReviewDeviceListComponent } from '../../../components/review-device-list.component';

/** Makes a button run an activity. */
@Component({
  selector: 'app-activity-configuration-summary',
  template: `
    <app-button-configuration-summary
      asksBeforeBack
      [button]="button()"
      [section]="'ASSIGNED_ACTIVITY' | translate"
      [editRoute]="wizard"
      [isIncomplete]="!activity()"
      [didFail]="pageLoad.didFail"
      [save]="save"
      (retry)="ionViewWillEnter()"
      (back)="onBack()"
    >
      @if (activity(); as activity) {
        <app-review-device-list
          type="activities"
          [model]="activities.getActivityCustomIcon(activity)"
          [name]="activity.name"
        />
      }
    </app-button-configuration-summary>
  `,
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [ButtonConfigurationSummaryComponent, ReviewDeviceListComponent, TranslatePipe],
})
export class ActivityConfigurationSummaryPage extends ButtonPage {
  protected readonly activities = inject(ActivityManagerService);
  private readonly backAction = inject(CustomBackActionService);

  protected readonly wizard = '/new-activity-wizard';
  /** The one just chosen, else the one that the button runs. */
  protected readonly activity = computed(() => {
    // An undefined or zero id counts as no choice. A pending id for which the session holds no
    // activity gives undefined rather than the linked activity, so the summary is then incomplete.
    const id = this.manager.pendingActivityModelId;
    return id ? this.session.residentialActivities.get(id) : this.linkedActivity();
  });

  protected readonly save = async (button: IotButton) => {
    // Set before the call below, which passes the button but not the activity.
    this.activities.targetActivity = this.activity();
    await this.manager.saveActivityButtonConfiguration(button);
  };

  protected override async load(button: IotButton): Promise<void> {
    if (!this.activity()) await this.loadLinkedActivity(button);
    // Asks again because the fetch above may have supplied the linked activity.
    if (!this.activity()) await this.chooseAt(this.wizard);
  }

  protected onBack(): void {
    // Discards the choice before going back; for button 7 the route is then
    // /new-activity-wizard/7.
    this.manager.clearPendingActivityModel();
    this.backAction.executeAsync(`${this.wizard}/${this.buttonId}`);
  }
}
