/*
 * Edits the name of the schedule that `ScheduleService` holds for editing, writing changes
 * straight into that object instead of keeping a copy. That is why `done` carries no name.
 */
import { ChangeDetectionStrategy, Component, inject, output } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { InputStackedLabelComponent } from '../../ui/components/input-stacked-label.component';
import { BlurOnEnterKeyDirective } from '../../ui/directives/blur-on-enter-key.directive';
import { FooterStateChangeTriggerDirective } from '../../ui/directives/footer-state-change-trigger.directive';
import { ScheduleService } from '../services/schedule.service';

/**
 * Serves twice, as the limit of the field and as the cut in `rename`.
 */
const MAX_LENGTH = 32;

/** The field with the name of the edited schedule. */
@Component({
  selector: 'app-schedule-name',
  template: `
    <app-input-stacked-label
      appBlurOnEnterKey
      appFooterStateChangeTrigger
      autocapitalize="words"
      [label]="'SCHEDULE_NAME' | translate"
      [placeHolder]="'SCHEDULE_NAME' | translate"
      [maxlength]="maxLength"
      [value]="schedules.editingSchedule?.name"
      (valueChange)="rename($event)"
      (blur)="done.emit()"
    />
  `,
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [BlurOnEnterKeyDirective, FooterStateChangeTriggerDirective, InputStackedLabelComponent, TranslatePipe],
})
export class ScheduleNameComponent {
  protected readonly schedules = inject(ScheduleService);
  protected readonly maxLength = MAX_LENGTH;

  /** The person left the field. */
  readonly done = output<void>();

  protected rename(name: string): void {
    // Without an edited schedule the input is dropped. The slice keeps the limit whatever the
    // field lets through: of 40 characters the first 32 are stored.
    if (this.schedules.editingSchedule) this.schedules.editingSchedule.name = name.slice(0, MAX_LENGTH);
  }
}
