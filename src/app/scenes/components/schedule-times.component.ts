/*
 * Lays out the editor for the times and weekdays of a schedule and keeps no state of its own: what
 * it shows and changes lives in `ScheduleService`. The time widgets are bound two ways to the
 * service's start and end contexts, so a new time or type lands there directly.
 */
import { ChangeDetectionStrategy, Component, inject } from '@angular/core';
import { IonCheckbox } from '@ionic/angular/ion-checkbox';
import { TranslatePipe } from '@ngx-translate/core';
import { toWeekdays } from '../models/weekdays';
import { IndexToWeekdayPipe } from '../pipes/index-to-weekday.pipe';
import { CustomTimePickerService } from '../services/custom-time-picker.service';
import { ScheduleService } from '../services/schedule.service';
import { SetTimeWidgetComponent } from './set-time-widget.component';

/** When the edited schedule starts and ends, and on which weekdays. */
@Component({
  selector: 'app-schedule-times',
  template: `
    <h2>{{ 'SET_START_TIME' | translate }}</h2>
    <!-- A widget remembers the time that it begins with, so another schedule's times get widgets of their own. -->
    @for (start of [schedules.startTimeContext]; track start) {
      @if (start) {
        <app-set-time-widget
          period="start"
          [(time)]="start.time"
          [(timeType)]="start.timeType"
          (pickerSelected)="picker.openPicker($event)"
        />
      }
    }
    <ion-checkbox
      labelPlacement="end"
      justify="start"
      [checked]="schedules.hasEndTime"
      (ionChange)="schedules.hasEndTime = $event.detail.checked"
    >
      <h2>{{ 'SET_END_TIME' | translate }}</h2>
    </ion-checkbox>
    @for (end of [schedules.endTimeContext]; track end) {
      @if (schedules.hasEndTime && end) {
        <app-set-time-widget
          period="end"
          [(time)]="end.time"
          [(timeType)]="end.timeType"
          (pickerSelected)="picker.openPicker($event)"
        />
      }
    }
    <h2>{{ 'REPEAT' | translate }}</h2>
    <div class="weekday-parent">
      @for (isOn of toWeekdays(schedules.editingSchedule?.dayOfWeek); track $index) {
        <button
          type="button"
          [class.active]="isOn"
          [attr.aria-pressed]="isOn"
          (click)="schedules.selectWeekday($index, isOn, $event)"
        >
          {{ $index | indexToWeekday }}
        </button>
      }
    </div>
  `,
  styles: `
    h2 {
      display: flex;
      align-items: center;
      min-height: var(--app-touch);
      margin: 0;
      font: var(--app-type-title);
    }
    ion-checkbox,
    app-set-time-widget ~ h2 {
      margin-top: var(--app-space-4);
    }
    ion-checkbox {
      width: 100%;
    }
  `,
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [IndexToWeekdayPipe, IonCheckbox, SetTimeWidgetComponent, TranslatePipe],
})
export class ScheduleTimesComponent {
  /**
   * For another schedule the contexts must be replaced, not refilled: the loops track the object,
   * and a refilled one would keep its widget with the old first time. Unticking the end time
   * removes its widget; ticked again, a new one remembers whatever time the context holds then.
   */
  protected readonly schedules = inject(ScheduleService);
  /**
   * Receives the period "start" or "end" along with the time, which tells the two widgets apart.
   */
  protected readonly picker = inject(CustomTimePickerService);
  /**
   * A template reaches only members of its class, so the imported function gets a field. Its order
   * matters, since the loop's index is what `selectWeekday` receives.
   */
  protected readonly toWeekdays = toWeekdays;
}
