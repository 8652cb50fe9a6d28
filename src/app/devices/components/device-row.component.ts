/*
 * Renders one switch from its `device` input and turns what a person does into outputs. Power goes
 * straight out through `isOnChange`. A brightness passes `tellLevel` directly, while a fan speed
 * is first held in `fanLevel` and let go by the debounce directive; both leave as `levelChange`,
 * limited to the device's range. An offline device shows a word in place of its toggle, and a
 * four-button controller shows neither.
 */
import { NgTemplateOutlet } from '@angular/common';
import { booleanAttribute, ChangeDetectionStrategy, Component, computed, input, output } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import type { IotSwitch } from '../../cloud/models/iot-switch';
import { ExpandableComponent } from '../../ui/components/expandable.component';
import { OnOffToggleComponent } from '../../ui/components/on-off-toggle.component';
import { ModelDebounceDirective } from '../../ui/directives/model-debounce.directive';
import { TitleCasePipe } from '../../ui/pipes/title-case.pipe';
import { IotSwitchViewModelContext } from '../models/iot-switch-view-model-context';
import { DeviceDynamicReactiveIconAssetPathPipe } from '../pipes/device-dynamic-reactive-icon-asset-path.pipe';
import { BrightnessControlsComponent } from './brightness-controls.component';
import { FanSpeedControlsComponent } from './fan-speed-controls.component';
import { HeldValue } from './held-value';
import { IotSwitchModalTriggerDirective } from './iot-switch-modal-trigger.directive';

/**
 * A device in a list on a plate: icon, name and power, and while it is on its brightness or fan speed below. It writes
 * nothing; the outputs tell what a person chose.
 */
@Component({
  selector: 'app-device-row',
  template: `
    <div class="row">
      @if (opensControl()) {
        <button type="button" class="device" [appIotSwitchModalTrigger]="device().id">
          <ng-container [ngTemplateOutlet]="label" />
        </button>
      } @else {
        <div class="device"><ng-container [ngTemplateOutlet]="label" /></div>
      }
      @if (showControls()) {
        @if (!view().connected) {
          <span class="offline">{{ 'OFFLINE' | translate | titlecase }}</span>
        } @else if (!view().isFourButtonController) {
          <app-on-off-toggle
            [isOn]="view().isOn"
            [label]="'SPOKEN.POWER_OF' | translate: { name: view().name }"
            (isOnChange)="isOnChange.emit($event)"
          />
        }
      }
    </div>
    @if (showControls()) {
      <app-expandable [expanded]="view().isOn">
        @if (view().isDimmableLight) {
          <app-brightness-controls
            class="level"
            [brightness]="view().brightness"
            [minLevel]="view().minLevel"
            [maxLevel]="view().maxLevel"
            (brightnessChange)="tellLevel($event)"
          />
        } @else if (view().isFanSpeedController) {
          <app-fan-speed-controls
            class="level"
            [fanLevel]="fanLevel.value"
            (fanLevelSelect)="fanLevel.hold($event)"
            [appModelDebounceTarget]="fanLevel.value"
            [appModelDebounceTargetDelay]="500"
            (appModelDebounceTargetChange)="fanLevel.letGo()"
          />
        }
      </app-expandable>
    }
    <ng-template #label>
      <img alt="" [src]="device() | deviceDynamicReactiveIconAssetPath: true" />
      <span>{{ view().name }}</span>
    </ng-template>
  `,
  styles: `
    :host {
      display: block;
    }
    :host(:not(:first-child)) {
      border-top: 1px solid var(--app-line-plate);
    }
    .row {
      display: flex;
      align-items: center;
      gap: var(--app-space-3);
      min-height: 64px;
      padding-inline: var(--app-space-3);
    }
    .device {
      display: flex;
      flex: 1;
      align-items: center;
      gap: var(--app-space-3);
      min-width: 0;
      min-height: 64px;
      padding: 0;
      font: var(--app-type-name);
      color: inherit;
      text-align: start;
      background: none;
      border: 0;
    }
    button {
      cursor: pointer;
    }
    .device span {
      overflow: hidden;
      text-overflow: ellipsis;
      white-space: nowrap;
    }
    img {
      flex: none;
      width: 35px;
      height: 35px;
    }
    .offline {
      font: var(--app-type-note);
      color: var(--app-ink-soft);
    }
    .level {
      padding: 0 var(--app-space-3) var(--app-space-3) calc(35px + 2 * var(--app-space-3));
    }
  `,
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [
    BrightnessControlsComponent,
    DeviceDynamicReactiveIconAssetPathPipe,
    ExpandableComponent,
    FanSpeedControlsComponent,
    IotSwitchModalTriggerDirective,
    ModelDebounceDirective,
    NgTemplateOutlet,
    OnOffToggleComponent,
    TitleCasePipe,
    TranslatePipe,
  ],
})
export class DeviceRowComponent {
  readonly device = input.required<IotSwitch>();
  /**
   * When false, the toggle, the offline word and the level controls all go, and just the icon and
   * name remain.
   */
  readonly showControls = input(true);
  /** Whether a tap on the icon or the name opens the device's control. */
  readonly opensControl = input(false, { transform: booleanAttribute });

  /**
   * Carries the wanted state. The level controls open by the device's own `isOn`, so they wait
   * until the parent's change shows in `device`.
   */
  readonly isOnChange = output<boolean>();
  /** Within the bounds of the device. Of several fan speeds in quick succession only the last is told. */
  readonly levelChange = output<number>();

  /**
   * Makes a new view when the input receives another device object; setting the same object again
   * keeps the present one.
   */
  protected readonly view = computed(() => {
    // Read here and not inside the function below, so that this computed depends on the input and
    // each view stays with the device it was made for.
    const device = this.device();
    return new IotSwitchViewModelContext(() => device);
  });
  /**
   * Joins the template's fan controls to the device: the first function supplies the device's own
   * level, the second passes a level on to `tellLevel`. The template shows `fanLevel.value`, holds
   * each selected speed, and calls `letGo()` when the debounce directive, with a delay of 500,
   * reports. A level that is null or undefined counts as 0.
   */
  protected readonly fanLevel = new HeldValue(
    () => this.device().brightness,
    (level) => this.tellLevel(level ?? 0),
  );

  /**
   * Brings a level into the device's range before telling it. With bounds of 10 and 90, a level of
   * 5 goes out as 10 and 95 as 90; a fan level of 0 also becomes 10.
   */
  protected tellLevel(level: number): void {
    const { minLevel, maxLevel } = this.view();
    // Missing bounds count as 0 and 100, so 150 then becomes 100. `??` keeps a bound that really
    // is 0. The upper bound is applied last and wins if the two should ever cross.
    const allowed = Math.min(Math.max(level, minLevel ?? 0), maxLevel ?? 100);
    this.levelChange.emit(allowed);
  }
}
