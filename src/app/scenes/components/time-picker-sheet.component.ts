/*
 * Lets the person set a clock time on wheels in a modal and hands it back through a promise.
 * `pickTime` presents the sheet with a time to begin from; the sheet splits that into signals for
 * the wheels, and saving joins them into a new time. Whether hours run from 1 to 12 or from 0 to
 * 23 is settled once, when the sheet is created.
 */
import { ChangeDetectionStrategy, Component, inject, input, linkedSignal } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { IonPicker } from '@ionic/angular/ion-picker';
import { IonPickerColumn } from '@ionic/angular/ion-picker-column';
import { IonPickerColumnOption } from '@ionic/angular/ion-picker-column-option';
import { TranslatePipe } from '@ngx-translate/core';
import { claimAnswer } from '../../core/overlays/alerts';
import type { Translate } from '../../core/util/language';
import { CustomBackListenerDirective } from '../../ui/back/custom-back-listener.directive';
import { ModalController } from '../../ui/modals/modal-controller';
import { clockPeriod, clockTime, scheduleDatePeriod, toHourOfDay } from '../models/schedule-time';

/**
 * The second argument is a count, not the last number: (1, 12) gives 1 to 12, but (0, 24) gives 0
 * to 23.
 */
const numbers = (from: number, count: number) => Array.from({ length: count }, (_, index) => from + index);

/** Wheels for hour, minute and, unless hours count to 24, half of the day. Closes with the role "save" and the time. */
@Component({
  selector: 'app-time-picker-sheet',
  template: `
    <div class="sheet app-plate" appCustomBackListener (back)="cancel()">
      <div class="buttons">
        <ion-button fill="clear" (click)="cancel()">{{ 'CANCEL' | translate }}</ion-button>
        <ion-button fill="clear" (click)="save()">{{ 'SET' | translate }}</ion-button>
      </div>
      <ion-picker>
        <ion-picker-column
          [attr.aria-label]="'HOUR' | translate"
          [value]="hour()"
          (ionChange)="hour.set($any($event.detail.value))"
        >
          @for (hour of hours; track hour) {
            <ion-picker-column-option [value]="hour">{{ hour }}</ion-picker-column-option>
          }
        </ion-picker-column>
        <ion-picker-column
          [attr.aria-label]="'MINUTE' | translate"
          [value]="minute()"
          (ionChange)="minute.set($any($event.detail.value))"
        >
          @for (minute of minutes; track minute) {
            <ion-picker-column-option [value]="minute"
              >{{ minute < 10 ? '0' : '' }}{{ minute }}</ion-picker-column-option
            >
          }
        </ion-picker-column>
        @if (hasPeriods) {
          <ion-picker-column
            [attr.aria-label]="'PERIOD' | translate"
            [value]="period()"
            (ionChange)="period.set($any($event.detail.value))"
          >
            <ion-picker-column-option value="AM">{{ periodOf(0) }}</ion-picker-column-option>
            <ion-picker-column-option value="PM">{{ periodOf(12) }}</ion-picker-column-option>
          </ion-picker-column>
        }
      </ion-picker>
    </div>
  `,
  styles: `
    .sheet {
      padding: var(--app-space-2) var(--app-space-2) calc(var(--app-space-4) + env(safe-area-inset-bottom));
      border-radius: 0;
      box-shadow: none;
    }
    .buttons {
      display: flex;
      justify-content: space-between;
    }
    ion-button {
      min-height: var(--app-touch);
    }
  `,
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [CustomBackListenerDirective, IonButton, IonPicker, IonPickerColumn, IonPickerColumnOption, TranslatePipe],
})
export class TimePickerSheetComponent {
  private readonly modals = inject(ModalController);

  readonly time = input(new Date());

  /**
   * Gives only the visible text of the options. Their values stay "AM" and "PM", which is what
   * `save` passes on.
   */
  protected readonly periodOf = (hour: number) => clockPeriod(clockTime(hour, 0));
  /**
   * No text for midnight's half of the day means a 24-hour clock. Fields are initialised from top
   * to bottom, so this has to stand after `periodOf` and before `hours`.
   */
  protected readonly hasPeriods = !!this.periodOf(0);
  protected readonly hours = this.hasPeriods ? numbers(1, 12) : numbers(0, 24);
  protected readonly minutes = numbers(0, 60);
  /**
   * Keeps what the wheel sets until the `time` input changes, then starts from that again. With
   * halves of the day 15 becomes 3, while 0 and 12 both leave the remainder 0 and become 12.
   */
  protected readonly hour = linkedSignal(() =>
    this.hasPeriods ? this.time().getHours() % 12 || 12 : this.time().getHours(),
  );
  protected readonly minute = linkedSignal(() => this.time().getMinutes());
  /**
   * Taken from the full hour, since `hour` may have lost the half of the day. On a 24-hour clock
   * no wheel shows it and `save` ignores it.
   */
  protected readonly period = linkedSignal(() => scheduleDatePeriod(this.time().getHours()));

  protected cancel(): void {
    // The promise is not awaited here; the result reaches the caller through the dismissal that
    // `pickTime` waits for.
    void this.modals.dismiss(null, 'cancel');
  }

  protected save(): void {
    // A 3 on the wheel can mean 3 or 15, so the period has to go along. On a 24-hour clock the
    // wheel's number is already the hour of the day.
    const hour = this.hasPeriods ? toHourOfDay(this.hour(), this.period()) : this.hour();
    // Built from hour and minute alone, so the date of the `time` that came in is not carried
    // over.
    void this.modals.dismiss(clockTime(hour, this.minute()), 'save');
  }
}

/** The clock time that the person sets, or nothing when they cancel. */
export async function pickTime(modals: ModalController, time: Date, translate: Translate): Promise<Date | undefined> {
  const modal = await modals.create({
    component: TimePickerSheetComponent,
    componentProps: { time },
    cssClass: 'app-custom-time-picker',
    htmlAttributes: { 'aria-label': translate('SCHEDULE.TIME') },
  });
  await modal.present();
  // Without the claim the caller gets the same undefined as after a cancel, and the sheet's answer
  // is not read.
  if (!claimAnswer(modal)) return undefined;
  const { data, role } = await modal.onWillDismiss<Date>();
  // The role decides, not the data, so a tap on the backdrop also ends as undefined.
  return role === 'save' ? data : undefined;
}
