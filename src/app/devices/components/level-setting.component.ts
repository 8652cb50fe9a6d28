import { ChangeDetectionStrategy, Component, input, output } from '@angular/core';
import { IonRange } from '@ionic/angular/ion-range';
import { TranslatePipe } from '@ngx-translate/core';
import { FanSpeedControlsComponent } from './fan-speed-controls.component';
import { HeldValue } from './held-value';
import { InputSettingHeaderComponent } from './input-setting-header.component';

/** A level in percent on a slider, or the speed of a fan. It tells the level once the finger lets go. */
@Component({
  selector: 'app-level-setting',
  template: `
    @let text = label() | translate: { value: level.value, minMaxTerm: level.value };
    @if (text) {
      <app-input-setting-header
        [startText]="text"
        [startSubText]="description()"
        [endText]="storedLevel() === undefined ? '' : (level.isHeld ? level.value : storedLevel()) + '%'"
        (click)="labelTap.emit()"
      />
    }
    @if (isFanSpeed()) {
      <app-fan-speed-controls [fanLevel]="value()" (fanLevelSelect)="valueChange.emit($event)" />
    } @else {
      <ion-range
        [aria-label]="text"
        [min]="min()"
        [max]="max()"
        [disabled]="disabled()"
        [value]="level.value"
        (ionInput)="move(+$event.detail.value)"
        (ionKnobMoveEnd)="level.letGo()"
      />
    }
  `,
  styles: `
    :host {
      display: block;
      padding-bottom: var(--app-space-3);
    }
    ion-range {
      min-height: var(--app-touch);
      margin-top: calc(-1 * var(--app-space-3));
      padding-inline: calc(var(--app-gutter) + 13px);
    }
    app-fan-speed-controls {
      margin-inline: var(--app-gutter);
    }
  `,
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [FanSpeedControlsComponent, InputSettingHeaderComponent, IonRange, TranslatePipe],
})
export class LevelSettingComponent {
  /** A translation key; its text may name the level. */
  readonly label = input.required<string>();
  readonly description = input('');
  /** Shown beside the label while nobody drags; it may lie outside the slider's range. */
  readonly storedLevel = input<number>();
  readonly isFanSpeed = input(false);
  readonly disabled = input(false);
  readonly min = input<number>(0);
  readonly max = input<number>(100);
  readonly value = input<number>(0);
  readonly valueChange = output<number>();
  readonly labelTap = output<void>();

  protected readonly level = new HeldValue(this.value, (level) => this.valueChange.emit(level));

  /** The slider tells of bound values too; only other ones come from a finger. */
  protected move(level: number): void {
    if (level !== this.level.value) this.level.hold(level);
  }
}
