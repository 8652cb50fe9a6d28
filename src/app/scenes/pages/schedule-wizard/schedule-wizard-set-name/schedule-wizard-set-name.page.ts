/*
 * Ends the wizard by naming the new schedule and saving it with the devices chosen in the first
 * step. The name, times and devices all live in ScheduleService, so this page holds no data of its
 * own. Finishing is possible only with a name, with at least one chosen device and while no save
 * is running.
 */
import { ChangeDetectionStrategy, Component, inject } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { WizardEndService } from '../../../../ui/back/wizard-end.service';
import { WizardPageComponent } from '../../../../ui/components/wizard-page.component';
import { pageAction } from '../../../../ui/pages/page-action';
import { ScheduleNameComponent } from '../../../components/schedule-name.component';
import { ScheduleService } from '../../../services/schedule.service';
import { ScheduleCreationWizardUtilityService } from '../../../services/schedule-creation-wizard-utility.service';

/** Last step to a new schedule: its name. */
@Component({
  selector: 'app-set-name',
  template: `
    <app-wizard-page
      backRoute="/schedule-wizard/set-times"
      [heading]="'SCHEDULE_SETUP.NAME_SCHEDULE.TITLE' | translate"
      [confirmText]="'FINISH' | translate"
      [isConfirmDisabled]="
        isSaving() || !schedules.editingSchedule?.name || !schedules.getFlattenedDeviceContexts(true).length
      "
      (confirm)="save()"
      (cancel)="leave()"
    >
      <app-schedule-name />
    </app-wizard-page>
  `,
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [ScheduleNameComponent, TranslatePipe, WizardPageComponent],
})
export class SetNamePage {
  protected readonly schedules = inject(ScheduleService);
  private readonly wizardEnd = inject(WizardEndService);
  private readonly wizard = inject(ScheduleCreationWizardUtilityService);
  private readonly action = pageAction();

  protected readonly isSaving = this.action.isBusy;

  ionViewWillEnter(): void {
    // Checked on each entry, as the page depends on a choice made two steps earlier and could be
    // opened without it.
    this.wizard.returnToStartWithoutDevices();
  }

  /** After a failure everything stays as it is for another try. */
  protected save(): Promise<void> {
    const save = () => {
      // saveNewSchedule() takes no arguments, so the devices must be put into the service before
      // the call. Doing it inside the function ties it to the action: the devices are handed over
      // when the save really starts.
      this.schedules.addingDeviceContexts = this.schedules.getFlattenedDeviceContexts(true);
      return this.schedules.saveNewSchedule();
    };
    return this.action.run(save, {
      // A falsy result is no success, so the wizard stays open then.
      done: (isSaved) => isSaved && this.leave(),
    });
  }

  protected leave(): Promise<boolean> {
    return this.wizardEnd.endAt('/landing-tabs/schedules');
  }
}
