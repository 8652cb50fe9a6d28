/*
 * Edits the devices of an activity and sends the whole selection back on saving. Entry opens the
 * activity, loads the rooms with its actions, and keeps a text describing the selections as they
 * were loaded. Comparing that text with the present one tells whether there is anything to save,
 * and whether cancelling may have to ask first.
 */
import { ChangeDetectionStrategy, Component, computed, inject, input, signal } from '@angular/core';
import { NavController } from '@ionic/angular/nav-controller';
import { TranslatePipe } from '@ngx-translate/core';
import { idFromAddress } from '../../../core/util/values';
import { DeviceChoiceComponent } from '../../../devices/components/device-choice.component';
import { describeSelections } from '../../../devices/models/pending-device-selection';
import { RoomStructureContext } from '../../../residences/models/rooms';
import { WizardPageComponent } from '../../../ui/components/wizard-page.component';
import { pageAction } from '../../../ui/pages/page-action';
import { pageLoad } from '../../../ui/pages/page-load';
import { ActivityManagerService } from '../../services/activity-manager.service';
import { AutomationDialogsService } from '../../services/automation-dialogs.service';
import { DeviceChoiceService } from '../../services/device-choice.service';

/** Changes what an activity does with which device. */
@Component({
  selector: 'app-edit-activity-wizard',
  template: `
    <app-wizard-page
      asksBeforeBack
      [backRoute]="'/activities/activity-details/' + activityId()"
      [heading]="'MANAGE_DEVICES.TITLE' | translate"
      [instruction]="'MANAGE_DEVICES.MESSAGE' | translate"
      [confirmText]="'SAVE' | translate"
      [isConfirmDisabled]="isSaving() || !isChanged()"
      (confirm)="save()"
      (cancel)="cancel()"
      (back)="cancel()"
    >
      <app-device-choice [rooms]="rooms()" [didFail]="pageLoad.didFail" (retry)="ionViewWillEnter()" />
    </app-wizard-page>
  `,
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [DeviceChoiceComponent, TranslatePipe, WizardPageComponent],
})
export class EditActivityWizardPage {
  private readonly activities = inject(ActivityManagerService);
  private readonly choice = inject(DeviceChoiceService);
  private readonly notices = inject(AutomationDialogsService);
  private readonly navigation = inject(NavController);
  private readonly action = pageAction();
  protected readonly pageLoad = pageLoad();

  readonly activityId = input(0, { transform: idFromAddress });

  protected readonly rooms = signal<RoomStructureContext[] | undefined>(undefined);
  protected readonly isSaving = this.action.isBusy;
  /**
   * The devices of all rooms in one list, selected or not; empty before the rooms are there.
   */
  private readonly selections = computed(() => (this.rooms() ?? []).flatMap((room) => room.deviceContexts));
  private readonly selected = computed(() => this.selections().filter(({ isSelected }) => isSelected));
  /**
   * The description taken at the last load, not a list of edits. A choice that is changed and then
   * put back therefore counts as unchanged.
   */
  private readonly saved = signal('');
  /**
   * The test for rooms keeps this false before the first load, whatever the description of an
   * empty list may be.
   */
  protected readonly isChanged = computed(
    () => !!this.rooms() && describeSelections(this.selections()) !== this.saved(),
  );

  async ionViewWillEnter(): Promise<void> {
    await this.pageLoad.run(
      async () => {
        const activity = await this.activities.openActivity(this.activityId());
        return this.choice.loadRooms(activity.residentialActions);
      },
      (rooms) => {
        this.rooms.set(rooms);
        // Must follow the line above: `selections` is computed from `rooms`, so described any
        // earlier it would still give the rooms from before this load.
        this.saved.set(describeSelections(this.selections()));
      },
    );
  }

  protected save(): Promise<void> {
    // Sends everything that is selected now, not the difference from before. Deselecting every
    // device is a change too, so an empty list can be saved.
    return this.action.run(() => this.activities.updateManyDevicesForActivity(this.selected(), this.activityId()), {
      done: () => this.leave(),
      failed: (error) => this.notices.tellSaveFailed(error),
    });
  }

  /** Asks only when nothing is selected any more. */
  protected async cancel(): Promise<void> {
    // Read from left to right, the first true condition leaves without the dialog. With three
    // devices loaded and two deselected, one remains and the changes are dropped unasked. With all
    // three deselected the length is 0, so the dialog decides, and a refusal stays on the page.
    if (!this.isChanged() || this.selected().length || (await this.notices.confirmDiscard())) await this.leave();
  }

  private leave(): Promise<boolean> {
    return this.navigation.navigateBack(['/activities/activity-details', this.activityId()]);
  }
}
