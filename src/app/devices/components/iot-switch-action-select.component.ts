/*
 * Shows a device with a checkbox and, once it is ticked, a power toggle and a level control. The
 * three choices live in the two-way models `isChecked`, `power` and `brightness`; the controls
 * only write to these, and the parent that binds them keeps the result. The computed values turn
 * the device's model and the chosen power into what the template shows. Unticking hides the
 * controls but leaves power and level as they were, so ticking again brings them back.
 */
import { ChangeDetectionStrategy, Component, computed, input, model } from '@angular/core';
import { IonCheckbox } from '@ionic/angular/ion-checkbox';
import { TranslatePipe } from '@ngx-translate/core';
import { ExpandableComponent } from '../../ui/components/expandable.component';
import { OnOffToggleComponent } from '../../ui/components/on-off-toggle.component';
import { isFanSpeedControllerModel } from '../models/device-models';
import { fromBoolean, isOn, OnOffState } from '../models/on-off-state';
import { DeviceDynamicIconStatePipe } from '../pipes/device-dynamic-icon-state.pipe';
import { DeviceIconComponent } from './device-icon.component';
import { FanSpeedControlsComponent } from './fan-speed-controls.component';
import { IotSwitchBrightnessSliderComponent } from './iot-switch-brightness-slider.component';

/** Takes a device into an automation and chooses its state there. The device itself stays as it is. */
@Component({
  selector: 'app-iot-switch-action-select',
  template: `
    <div class="row">
      <ion-checkbox
        labelPlacement="end"
        justify="start"
        [checked]="isChecked()"
        (ionChange)="isChecked.set($event.detail.checked)"
      >
        <div class="device" [class.unselected]="!isChecked()">
          <app-device-icon
            [state]="isPowerOn() | deviceDynamicIconState"
            [model]="model()"
            [customType]="customType()"
          />
          <span class="name">{{ name() }}</span>
        </div>
      </ion-checkbox>
      @if (isChecked()) {
        <app-on-off-toggle
          [isOn]="isPowerOn()"
          [label]="'SPOKEN.POWER_OF' | translate: { name: name() }"
          (isOnChange)="power.set(toState($event))"
        />
      }
    </div>
    <app-expandable [expanded]="shouldExpand()">
      @if (isFanController()) {
        <app-fan-speed-controls class="level" [fanLevel]="brightness()" (fanLevelSelect)="brightness.set($event)" />
      } @else if (canSetLevel()) {
        <app-iot-switch-brightness-slider
          class="level"
          [brightnessMinLevel]="minLevel()"
          [brightnessMaxLevel]="maxLevel()"
          [(brightness)]="brightness"
        />
      }
    </app-expandable>
  `,
  styles: `
    :host {
      display: block;
      border-bottom: 1px solid var(--app-line);
    }
    .row {
      display: flex;
      align-items: center;
      gap: var(--app-space-3);
      min-height: 68px;
    }
    ion-checkbox {
      flex: 1;
      min-width: 0;
    }
    .device {
      display: flex;
      align-items: center;
      gap: var(--app-space-3);
      min-height: 68px;
    }
    .unselected {
      opacity: 0.72;
    }
    .name {
      overflow: hidden;
      font: var(--app-type-row);
      text-overflow: ellipsis;
      white-space: nowrap;
    }
    .level {
      padding: 0 0 var(--app-space-3) 40px;
    }
  `,
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [
    DeviceDynamicIconStatePipe,
    DeviceIconComponent,
    ExpandableComponent,
    FanSpeedControlsComponent,
    IonCheckbox,
    IotSwitchBrightnessSliderComponent,
    OnOffToggleComponent,
    TranslatePipe,
  ],
})
export class IotSwitchActionSelectComponent {
  readonly name = input<string | null>();
  readonly model = input<string | null>();
  readonly customType = input<string | null | undefined>('');
  /**
   * Asked only after the fan test: a fan gets its speed buttons even where this is false, and any
   * other device gets the slider only where it is true.
   */
  readonly canSetLevel = input<boolean | null | undefined>(false);
  /**
   * Both bounds reach only the slider, which takes null or undefined as 0 for the lower and 100
   * for the upper. The fan's buttons know no bounds.
   */
  readonly minLevel = input<number | null | undefined>(0);
  readonly maxLevel = input<number | null | undefined>(100);
  readonly isChecked = model(false);
  readonly power = model<string | undefined>(OnOffState.OFF);
  /**
   * Has no default: it stays undefined until the parent binds a level or the user picks one. The
   * slider then stands at 0 without writing that 0 back.
   */
  readonly brightness = model<number | null | undefined>();

  protected readonly isFanController = computed(() => isFanSpeedControllerModel(this.model()));
  protected readonly isPowerOn = computed(() => isOn(this.power()));
  /**
   * The level shows only for a device that is both ticked and to be turned on. Ticked with power
   * off, the area stays closed; switching the toggle on opens it.
   */
  protected readonly shouldExpand = computed(() => this.isPowerOn() && this.isChecked());
  /**
   * A template reaches only members of its class, so the imported function needs this field. It
   * turns the toggle's boolean into the state that `power` holds.
   */
  protected readonly toState = fromBoolean;
}
