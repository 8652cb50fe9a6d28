import { ChangeDetectionStrategy, Component, inject, input, signal } from '@angular/core';
import { NavController } from '@ionic/angular/nav-controller';
import type { ViewWillEnter, ViewWillLeave } from '@ionic/angular';
import { TranslatePipe } from '@ngx-translate/core';
import { ResidentialSchedule } from '../../../cloud/models/residential-schedule';
import { getLoggerForName } from '../../../core/util/logging';
import { idFromAddress } from '../../../core/util/values';
import { WizardPageComponent } from '../../../ui/components/wizard-page.component';
import { pageAction } from '../../../ui/pages/page-action';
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
  private readonly action = pageAction();

  readonly scheduleId = input(0, { transform: idFromAddress });

  protected readonly isReady = signal(false);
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
    if (!this.action.isBusy()) this.undo?.();
  }

  protected save(): Promise<void> {
    return this.action.run(() => this.schedules.updateSchedule(), {
      done: (saved) => {
        if (!saved) return undefined;
        this.undo = undefined;
        return this.leave();
      },
    });
  }

  protected leave(): Promise<boolean> {
    return this.navigation.navigateBack(['/schedules/schedule-settings', this.scheduleId()]);
  }
}
