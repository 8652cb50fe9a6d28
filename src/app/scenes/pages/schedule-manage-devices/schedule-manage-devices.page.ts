/*
 * Lets somebody change the devices of an existing schedule and what each should do. Entering the
 * page chooses the residence that the schedule belongs to, loads that home, makes the schedule the
 * one being edited and offers its rooms. The chosen devices live in ScheduleService, and the page
 * keeps just a description of them as they were at the start, to tell whether there is anything to
 * save. Saving and cancelling both go back to the settings of the schedule.
 */
import { ChangeDetectionStrategy, Component, computed, inject, input, signal } from '@angular/core';
import { NavController } from '@ionic/angular/nav-controller';
import { TranslatePipe } from '@ngx-translate/core';
import { idFromAddress } from '../../../core/util/values';
import { DeviceChoiceComponent } from '../../../devices/components/device-choice.component';
import { describeSelections } from '../../../devices/models/pending-device-selection';
import { RoomStructureContext } from '../../../residences/models/rooms';
import { AppSessionService } from '../../../session/app-session.service';
import { WizardPageComponent } from '../../../ui/components/wizard-page.component';
import { pageAction } from '../../../ui/pages/page-action';
import { pageLoad } from '../../../ui/pages/page-load';
import { AutomationDialogsService } from '../../services/automation-dialogs.service';
import { DeviceChoiceService } from '../../services/device-choice.service';
import { ScheduleService } from '../../services/schedule.service';

/** Changes what a schedule does with which device. */
@Component({
  selector: 'app-manage-devices',
  template: `
    <app-wizard-page
      [backRoute]="'/schedules/schedule-settings/' + scheduleId()"
      [heading]="'MANAGE_DEVICES.TITLE' | translate"
      [instruction]="'SELECT_DEVICES_SETTINGS' | translate"
      [confirmText]="'SAVE' | translate"
      [isConfirmDisabled]="isSaving() || !areActionsSaveable()"
      (confirm)="confirmDone()"
      (cancel)="leave()"
    >
      <app-device-choice [rooms]="rooms()" [didFail]="pageLoad.didFail" (retry)="ionViewWillEnter()" />
    </app-wizard-page>
  `,
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [DeviceChoiceComponent, TranslatePipe, WizardPageComponent],
})
export class ManageDevicesPage {
  private readonly schedules = inject(ScheduleService);
  private readonly session = inject(AppSessionService);
  private readonly choice = inject(DeviceChoiceService);
  private readonly notices = inject(AutomationDialogsService);
  private readonly navigation = inject(NavController);
  private readonly action = pageAction();
  protected readonly pageLoad = pageLoad();

  readonly scheduleId = input(0, { transform: idFromAddress });

  protected readonly rooms = signal<RoomStructureContext[] | undefined>(undefined);
  protected readonly isSaving = this.action.isBusy;
  /**
   * The selection as text, taken when the page was filled. The comparison needs a text because the
   * device contexts themselves change while somebody chooses.
   */
  private readonly saved = signal('');
  /**
   * Right after loading both descriptions are equal, so there is nothing to save. A changed
   * setting makes them differ, and setting it back makes them equal again. Without rooms the
   * answer is no, whatever the service still holds from before.
   */
  protected readonly areActionsSaveable = computed(
    () => !!this.rooms() && describeSelections(this.schedules.getFlattenedDeviceContexts()) !== this.saved(),
  );

  async ionViewWillEnter(): Promise<void> {
    // Takes the rooms of an earlier visit away, which also keeps the save button disabled until
    // the new ones are there.
    this.rooms.set(undefined);
    await this.pageLoad.run(
      async () => {
        // Finding the schedule settles the residence, so it has to come before loadHome(). When no
        // schedule is found, the home is not loaded.
        const schedule = await this.session.chooseResidenceOf(() => this.schedules.findSchedule(this.scheduleId()));
        if (schedule) await this.choice.loadHome();
        return schedule;
      },
      (schedule) => {
        // Called with undefined too, so the service is told even when nothing was found. In that
        // case the rooms stay undefined and saving stays impossible.
        this.schedules.startEditing(schedule);
        if (!schedule) return;
        this.rooms.set(this.choice.offerForSchedule());
        // Taken after offerForSchedule(), so that it describes the devices as they are offered.
        // Taken earlier, it could differ from the list before anybody has touched it.
        this.saved.set(describeSelections(this.schedules.getFlattenedDeviceContexts()));
      },
    );
  }

  protected confirmDone(): Promise<void> {
    // Collected before the action starts, with the same argument that the wizard uses to test
    // whether anything is chosen.
    const selected = this.schedules.getFlattenedDeviceContexts(true);
    return this.action.run(() => this.schedules.updateManyDevicesForSchedule(selected, this.scheduleId()), {
      done: () => this.leave(),
      failed: (error) => this.notices.tellSaveFailed(error),
    });
  }

  protected leave(): Promise<boolean> {
    return this.navigation.navigateBack(['/schedules/schedule-settings', this.scheduleId()]);
  }
}
