import { ChangeDetectionStrategy, Component, inject, input, signal } from '@angular/core';
import { NavController } from '@ionic/angular/nav-controller';
import type { ViewWillEnter, ViewWillLeave } from '@ionic/angular';
import { TranslatePipe } from '@ngx-translate/core';
import { ResidentialSchedule } from '../../../cloud/models/residential-schedule';
import { getLoggerForName } from '../../../core/util/logging';
import { idFromAddress } from '../../../core/util/values';
import { WizardPageComponent } from '../../../ui/components/wizard-page.component';
import { ScheduleTimesComponent } from '../../components/schedule-times.component';
import { ScheduleService } from '../../services/schedule.service';

const logger = getLoggerForName('SetTimesPage');

/** Changes when a schedule runs. */
@Component({
  selector: 'app-set-times',
  template: `
    <app-wizard-page
      confirmText="SAVE"
      [backRoute]="'/schedules/schedule-settings/' + scheduleId()"
      [heading]="'EDIT_YOUR_SCHEDULE' | translate"
      (confirm)="save()"
      (cancel)="leave()"
    >
      @if (isReady()) {
        <app-schedule-times />
      }
    </app-wizard-page>
  `,
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [ScheduleTimesComponent, TranslatePipe, WizardPageComponent],
})
export class SetTimesPage implements ViewWillEnter, ViewWillLeave {
  private readonly schedules = inject(ScheduleService);
  private readonly navigation = inject(NavController);

  readonly scheduleId = input(0, { transform: idFromAddress });

  protected readonly isReady = signal(false);
  private isSaving = false;
  /** Takes back what was changed in the schedule's row but not saved. */
  private undo?: () => void;

  async ionViewWillEnter(): Promise<void> {
    try {
      const schedule = await this.schedules.openSchedule(this.scheduleId());
      if (!schedule) return;
      const { timeType, hour, minute, endTime, dayOfWeek } = schedule;
      this.undo = () =>
        Object.assign<ResidentialSchedule, object>(schedule, { timeType, hour, minute, endTime, dayOfWeek });
      this.schedules.syncDefaultSetDate();
      this.isReady.set(true);
    } catch (error) {
      logger.fatal('consumeRouteParameters() FATAL: ', error);
    }
  }

  ionViewWillLeave(): void {
    this.schedules.clearDefaultSetDate();
    if (!this.isSaving) this.undo?.();
  }

  protected async save(): Promise<void> {
    if (this.isSaving) return;
    this.isSaving = true;
    if (await this.schedules.updateSchedule()) {
      this.undo = undefined;
      await this.leave();
    }
    this.isSaving = false;
  }

  protected leave(): Promise<boolean> {
    return this.navigation.navigateBack(['/schedules/schedule-settings', this.scheduleId()]);
  }
}
