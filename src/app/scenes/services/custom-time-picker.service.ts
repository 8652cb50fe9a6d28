/*
 * Opens the time sheet at the context's current time and writes the choice to two places: as an
 * ISO string to the given context, and in milliseconds to the start or end context of
 * ScheduleService. If no time comes back, both stay as they were.
 */
import { inject, Injectable } from '@angular/core';
import { injectTranslate } from '../../ui/language/inject-translate';
import { ModalController } from '../../ui/modals/modal-controller';
import { pickTime } from '../components/time-picker-sheet.component';
import { ScheduleTimeBoundary } from '../models/schedule-time-context';
import { TimeDateContext } from '../models/time-date-context';
import { ScheduleService } from './schedule.service';

/** Lets people choose the clock time at which the edited schedule starts or ends. */
@Injectable({ providedIn: 'root' })
export class CustomTimePickerService {
  private readonly modals = inject(ModalController);
  private readonly schedules = inject(ScheduleService);
  private readonly translate = injectTranslate();

  async openPicker(context: TimeDateContext): Promise<void> {
    const time = await pickTime(this.modals, new Date(context.timeDate), this.translate);
    if (!time) return;
    context.timeDate = time.toISOString();
    // Case is ignored, and whatever isn't the start counts as the end.
    const isStart = context.startOrEndPeriod.toUpperCase() === ScheduleTimeBoundary.start;
    const edited = isStart ? this.schedules.startTimeContext : this.schedules.endTimeContext;
    if (edited) edited.time = time.getTime();
  }
}
