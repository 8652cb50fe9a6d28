/*
 * Changes the start and end of an existing schedule. Entering the page finds the schedule, makes
 * it the one being edited and prepares the date for the time fields; those fields and the save
 * then work on the state in ScheduleService, not on anything held here. Leaving the page clears
 * that date again, whichever way it is left.
 */
import { UpperCasePipe } from '@angular/common';
import { ChangeDetectionStrategy, Component, inject, input } from '@angular/core';
import { NavController } from '@ionic/angular/nav-controller';
import { TranslatePipe } from '@ngx-translate/core';
import { idFromAddress } from '../../../core/util/values';
import { LoadFailureComponent } from '../../../ui/components/load-failure.component';
import { WizardPageComponent } from '../../../ui/components/wizard-page.component';
import { pageAction } from '../../../ui/pages/page-action';
import { pageLoad } from '../../../ui/pages/page-load';
import { ScheduleTimesComponent } from '../../components/schedule-times.component';
import { ScheduleService } from '../../services/schedule.service';

/** Changes when a schedule runs. */
@Component({
  selector: 'app-set-times',
  template: `
    <app-wizard-page
      [confirmText]="'SAVE' | translate | uppercase"
      [backRoute]="'/schedules/schedule-settings/' + scheduleId()"
      [heading]="'EDIT_YOUR_SCHEDULE' | translate"
      [isConfirmDisabled]="isSaving() || !pageLoad.isLoaded"
      (confirm)="save()"
      (cancel)="leave()"
    >
      @if (pageLoad.isLoaded) {
        <app-schedule-times />
      } @else if (pageLoad.didFail) {
        <app-load-failure (retry)="ionViewWillEnter()" />
      }
    </app-wizard-page>
  `,
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [LoadFailureComponent, ScheduleTimesComponent, TranslatePipe, WizardPageComponent, UpperCasePipe],
})
export class SetTimesPage {
  private readonly schedules = inject(ScheduleService);
  private readonly navigation = inject(NavController);
  private readonly action = pageAction();
  protected readonly pageLoad = pageLoad();

  protected readonly isSaving = this.action.isBusy;
  readonly scheduleId = input(0, { transform: idFromAddress });

  ionViewWillEnter(): Promise<void> {
    // The first function fetches and the second one takes over the result. The time fields appear
    // once the load counts as done, so they find the schedule already in the service.
    return this.pageLoad.run(
      () => this.schedules.findSchedule(this.scheduleId()),
      (schedule) => {
        this.schedules.startEditing(schedule);
        // Takes no argument and so depends on the service's state, which is why startEditing() has
        // to come first.
        this.schedules.syncDefaultSetDate();
      },
    );
  }

  ionViewWillLeave(): void {
    // Done here and not in leave(), so that it also happens when the page is left by another way
    // than its own buttons.
    this.schedules.clearDefaultSetDate();
  }

  protected save(): Promise<void> {
    // A falsy result keeps the page open with the times as entered; only a saved schedule leads
    // back to the settings.
    return this.action.run(() => this.schedules.updateSchedule(), { done: (saved) => saved && this.leave() });
  }

  protected leave(): Promise<boolean> {
    return this.navigation.navigateBack(['/schedules/schedule-settings', this.scheduleId()]);
  }
}
