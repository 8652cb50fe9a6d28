/*
 * Sets the times of the new schedule between choosing its devices and naming it. The time fields
 * work on ScheduleService, so nothing has to be handed on when the next step opens.
 */
import { UpperCasePipe } from '@angular/common';
import { ChangeDetectionStrategy, Component, inject } from '@angular/core';
import { NavController } from '@ionic/angular/nav-controller';
import { TranslatePipe } from '@ngx-translate/core';
import { WizardEndService } from '../../../../ui/back/wizard-end.service';
import { WizardPageComponent } from '../../../../ui/components/wizard-page.component';
import { ScheduleTimesComponent } from '../../../components/schedule-times.component';
import { ScheduleService } from '../../../services/schedule.service';
import { ScheduleCreationWizardUtilityService } from '../../../services/schedule-creation-wizard-utility.service';

/** Second step to a new schedule: when it runs. */
@Component({
  selector: 'app-set-times',
  template: `
    <app-wizard-page
      backRoute="/schedule-wizard/add-devices"
      [confirmText]="'NEXT' | translate | uppercase"
      [heading]="'SET_YOUR_SCHEDULE' | translate"
      (confirm)="navigation.navigateForward('/schedule-wizard/set-name')"
      (cancel)="wizardEnd.endAt('/landing-tabs/schedules')"
    >
      <app-schedule-times />
    </app-wizard-page>
  `,
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [ScheduleTimesComponent, TranslatePipe, WizardPageComponent, UpperCasePipe],
})
export class SetTimesPage {
  protected readonly navigation = inject(NavController);
  protected readonly wizardEnd = inject(WizardEndService);
  private readonly schedules = inject(ScheduleService);
  private readonly wizard = inject(ScheduleCreationWizardUtilityService);

  ionViewWillEnter(): void {
    // Prepares the times only when no schedule is being edited yet. Whoever comes back from the
    // naming step therefore finds the times as they were entered, while coming through the first
    // step, which resets the service, begins anew.
    if (!this.schedules.editingSchedule) this.schedules.setTimeContexts();
    // The times are of no use without devices, so this step makes the same check as the naming
    // step.
    this.wizard.returnToStartWithoutDevices();
  }
}
