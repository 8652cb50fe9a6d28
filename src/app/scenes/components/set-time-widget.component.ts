/*
 * Edits one end of a schedule as a type and a number whose meaning depends on that type; slotted,
 * it only displays them. The holder shares both values through the two-way models `time` and
 * `timeType`. Choosing a type also replaces the number where the old one would make no sense, and
 * the slider sets offsets. A clock time is not changed here: the button only emits a context
 * through `pickerSelected`.
 */
import {
  booleanAttribute,
  ChangeDetectionStrategy,
  Component,
  computed,
  input,
  model,
  OnInit,
  output,
} from '@angular/core';
import { IonIcon } from '@ionic/angular/ion-icon';
import { IonLabel } from '@ionic/angular/ion-label';
import { IonRange } from '@ionic/angular/ion-range';
import { IonSegment } from '@ionic/angular/ion-segment';
import { IonSegmentButton } from '@ionic/angular/ion-segment-button';
import { TranslatePipe } from '@ngx-translate/core';
import { injectTranslate } from '../../ui/language/inject-translate';
import { AssetPathPipe } from '../../ui/pipes/asset-path.pipe';
import {
  clockPeriod,
  clockTime,
  formatClockTime,
  sanitizeScheduleTimeType,
  scheduleOffset,
  ScheduleTimeType,
} from '../models/schedule-time';
import { TimeDateContext } from '../models/time-date-context';
import { SchedulePeriodTitlePipe, ScheduleTimeTitlePipe } from '../pipes/schedule-title.pipes';

/** No offset is larger; a larger number is a clock time. */
const MAX_OFFSET = 120;

/** Start or end of a schedule: an editor, or in a slot a summary. */
@Component({
  selector: 'app-set-time-widget',
  template: `
    @if (!slotted()) {
      <ion-segment
        [value]="timeType()"
        [attr.aria-label]="period() | schedulePeriodTitle"
        (ionChange)="selectType($event.detail.value)"
      >
        <ion-segment-button value="ABSOLUTE">
          <ion-label>{{ 'SCHEDULE.TIME' | translate }}</ion-label>
        </ion-segment-button>
        <ion-segment-button value="SUNRISE">
          <ion-label>{{ 'SUNRISE' | translate }}</ion-label>
        </ion-segment-button>
        <ion-segment-button value="SUNSET">
          <ion-label>{{ 'SUNSET' | translate }}</ion-label>
        </ion-segment-button>
      </ion-segment>
      @let title = time() | scheduleTimeTitle: timeType();
      <div class="title">{{ title }}</div>
      @if (isClockTime()) {
        <button type="button" class="clock" (click)="openPicker()">
          {{ clock() }}
          <ion-icon name="ios-arrow-down" aria-hidden="true" />
        </button>
      } @else {
        <ion-range
          [min]="minOffset()"
          [max]="maxOffset()"
          [step]="1"
          [value]="time() ?? 0"
          [aria-label]="title"
          (ionInput)="move($event.detail.value)"
        />
        <div class="ends">
          <span>{{ minOffset() }} min</span>
          <span>+ {{ maxOffset() }} min</span>
        </div>
      }
    } @else if (!isUnsetEndTime()) {
      <div class="title">
        <img alt="" [src]="'generic/hourglass-icon.svg' | assetPath: 'icon'" />
        {{ period() | schedulePeriodTitle: true }}
      </div>
      <div class="summary">
        {{ inputTime() | scheduleTimeTitle: timeType() : true }}
        <small>{{ detail() }}</small>
      </div>
    }
  `,
  styles: `
    :host {
      display: block;
    }
    ion-segment-button ion-label {
      margin-block: 0;
      font-size: min(1em, 5.5vw); /* or the longest word would break where text is large */
      line-height: 1.15;
      white-space: normal;
    }
    .title {
      display: flex;
      align-items: center;
      gap: var(--app-space-1);
      margin: var(--app-space-3) 0 6px;
      font: var(--app-type-note);
      color: var(--app-text-soft);
    }
    .clock {
      display: flex;
      align-items: center;
      justify-content: space-between;
      width: 100%;
      min-height: 50px;
      padding: 0 var(--app-space-4) 0 var(--app-space-3);
      font: var(--app-type-readout-sm);
      color: inherit;
      background: var(--app-well);
      border: 1px solid var(--app-edge);
      border-radius: var(--app-radius-control);
      cursor: pointer;
    }
    ion-range {
      min-height: var(--app-touch);
      padding-inline: 13px;
    }
    .ends {
      display: flex;
      justify-content: space-between;
      font: var(--app-type-note);
      color: var(--app-text-soft);
    }
    img {
      width: 18px;
      height: 18px;
    }
    .summary {
      font: var(--app-type-readout);
    }
    small {
      font: 1.0625rem/1.5rem var(--app-font-readout);
      color: var(--app-text-soft);
    }
  `,
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [
    AssetPathPipe,
    IonIcon,
    IonLabel,
    IonRange,
    IonSegment,
    IonSegmentButton,
    SchedulePeriodTitlePipe,
    ScheduleTimeTitlePipe,
    TranslatePipe,
  ],
})
export class SetTimeWidgetComponent implements OnInit {
  private readonly translate = injectTranslate();

  /** A moment whose clock time counts, in ms; for sunrise and sunset the offset in minutes. */
  readonly time = model<number>();
  readonly timeType = model<string>(ScheduleTimeType.sunrise);
  /** "start" or "end" */
  readonly period = input('');
  /** What the summary shows, in the units of `time`. */
  readonly inputTime = input<number>();
  /**
   * Switches from the editor to the summary, which reads `inputTime` instead of `time`. The bare
   * attribute counts as true.
   */
  readonly slotted = input(false, { transform: booleanAttribute });
  /**
   * Matters only together with `slotted`, where it leaves the summary out; the editor ignores it.
   */
  readonly isUnsetEndTime = input(false, { transform: booleanAttribute });
  /**
   * Bounds the slider and its end labels only. `selectType` tells offsets from clock times by
   * MAX_OFFSET, whatever range is given here.
   */
  readonly minOffset = input(-MAX_OFFSET);
  readonly maxOffset = input(MAX_OFFSET);

  readonly pickerSelected = output<TimeDateContext>();

  /**
   * The type is a plain string from outside, so it is sanitized before it decides between clock
   * button and slider.
   */
  protected readonly isClockTime = computed(
    () => sanitizeScheduleTimeType(this.timeType()) === ScheduleTimeType.absolute,
  );
  protected readonly clock = computed(() => {
    const time = new Date(this.time() ?? 0);
    return `${formatClockTime(time)} ${clockPeriod(time)}`;
  });
  /**
   * Reads the number by the current type: as a moment for a clock time, else as minutes. A missing
   * time counts as 0.
   */
  protected readonly detail = computed(() => {
    const time = this.inputTime() ?? 0;
    return this.isClockTime() ? clockPeriod(new Date(time)) : scheduleOffset(time, this.translate, true);
  });
  /**
   * Filled once and not refreshed when the models change later, so it stays what the widget began
   * with.
   */
  private initial: { time?: number; timeType?: string } = {};

  /**
   * Bound values are not there yet while the fields are initialised, so the copy waits for this
   * hook.
   */
  ngOnInit(): void {
    this.initial = { time: this.time(), timeType: this.timeType() };
  }

  /** Back at its first type the widget offers its first time again. An offset also holds for the other event. */
  protected selectType(value: unknown): void {
    const type = sanitizeScheduleTimeType(value);
    // Must come before the test for a clock time, or the present time would replace the first one.
    // Begun at 6:30, a change to SUNRISE and back to ABSOLUTE gives 6:30 again.
    if (type === this.initial.timeType) {
      this.time.set(this.initial.time);
    } else if (type === ScheduleTimeType.absolute) {
      // Only hour and minute are passed on, so at 12:00:40 the result is the clock time 12:00.
      const now = new Date();
      this.time.set(clockTime(now.getHours(), now.getMinutes()).getTime());
    } else if (Math.abs(this.time() ?? 0) > MAX_OFFSET) {
      // 6:30 as a moment in ms is far beyond 120, so it becomes 0, the event itself. With -30 the
      // size is 30, this branch is skipped and the offset stays.
      this.time.set(0);
    }
    // Runs in every case, also when the number stays. When both change, the holder hears of the
    // time before the type.
    this.timeType.set(type);
  }

  /** The slider tells of bound values too; only other ones come from a finger. */
  protected move(value: unknown): void {
    // A range may also report a pair of knob values, which the type test drops. A missing time
    // counts as 0, as in the slider's binding, so an echoed 0 does not turn "no time" into an
    // offset.
    if (typeof value === 'number' && value !== (this.time() ?? 0)) this.time.set(value);
  }

  protected openPicker(): void {
    // ISO text is in UTC: in a zone one hour ahead, 6:30 goes out as 05:30Z. The receiver has to
    // parse it to get the local hour back.
    this.pickerSelected.emit(new TimeDateContext(new Date(this.time() ?? 0).toISOString(), this.period()));
  }
}
