/*
 * Renders one row of a summary: a picture, a name and a short text for the planned state. The
 * inputs are fed into a view model context as if they were a device, and the template asks that
 * for on or off and for the kind of device. A toggle activity shows its action; a dimmable light
 * or fan that is on shows its level, and its power text where it is off or has no level. Nothing
 * here can be changed by the user.
 */
import { booleanAttribute, ChangeDetectionStrategy, Component, input } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { AssetType } from '../../ui/icons/asset-path.service';
import { AssetPathPipe } from '../../ui/pipes/asset-path.pipe';
import { TitleCasePipe } from '../../ui/pipes/title-case.pipe';
import { IotSwitchViewModelContext } from '../models/iot-switch-view-model-context';
import { DeviceDynamicIconStatePipe } from '../pipes/device-dynamic-icon-state.pipe';
import { FanSpeedLevelDisplayPipe } from '../pipes/fan-speed-level-display.pipe';
import { DeviceIconComponent } from './device-icon.component';

/** Tells what an automation does with one device, or names the activity that a button runs. */
@Component({
  selector: 'app-review-device-list',
  template: `
    @if (type() === activities) {
      <img alt="" [src]="model() + '.svg' | assetPath: activities" />
    } @else {
      <app-device-icon [state]="device.isOn | deviceDynamicIconState" [model]="model()" [customType]="customType()" />
    }
    <span class="name">{{ name() }}</span>
    @if (isToggleActivity()) {
      <span class="state">{{ activityAction() ?? '' | translate | titlecase }}</span>
    } @else {
      @let powerText = power() ?? '' | translate | titlecase;
      @if (device.isDimmableLight || device.isFanSpeedController) {
        <span class="state">
          @if (!device.isOn || brightness() === undefined) {
            {{ powerText }}
          } @else if (device.isFanSpeedController) {
            {{ brightness() | fanSpeedLevelDisplay }}
          } @else {
            {{ brightness() }} %
          }
        </span>
      }
      @if (!canSetLevel()) {
        <span class="state">{{ powerText }}</span>
      }
    }
  `,
  styles: `
    :host {
      display: flex;
      align-items: center;
      gap: var(--app-space-3);
      min-height: 68px;
      border-bottom: 1px solid var(--app-line);
    }
    img {
      box-sizing: border-box;
      width: 48px;
      height: 48px;
      padding: 8px;
      background: var(--app-plate);
      border-radius: 50%;
    }
    .name {
      flex: 1;
      overflow: hidden;
      font: var(--app-type-row);
      text-overflow: ellipsis;
      white-space: nowrap;
    }
    .state {
      font: 1.0625rem/1.5rem var(--app-font-readout);
    }
  `,
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [
    TranslatePipe,
    AssetPathPipe,
    DeviceDynamicIconStatePipe,
    DeviceIconComponent,
    FanSpeedLevelDisplayPipe,
    TitleCasePipe,
  ],
})
export class ReviewDeviceListComponent {
  readonly name = input<string | null>();
  /**
   * Serves two ends: it is translated for display, and `device` reads on or off from it.
   */
  readonly power = input<string | null>();
  readonly canSetLevel = input<boolean | null>();
  /** The device's model; for a row of the type "activities" the name of the activity's icon. */
  readonly model = input<string | null>();
  readonly customType = input<string | null | undefined>('');
  /**
   * Read straight from the input, as `device` doesn't carry it. A fan's level is shown as a speed,
   * a light's as a percentage.
   */
  readonly brightness = input<number | null>();
  readonly type = input<string>(AssetType.icon);
  /**
   * When true, power and level are left out and `activityAction` is shown in their place.
   */
  readonly isToggleActivity = input(false, { transform: booleanAttribute });
  /**
   * A translation key, read only for a toggle activity.
   */
  readonly activityAction = input<string | null>();

  /**
   * Lets the template compare `type` with it and pass it to the asset pipe.
   */
  protected readonly activities = AssetType.activities;
  /**
   * The function is called when a property is read, so the context follows the inputs. Its `isOn`
   * is thus the state planned in the automation, not the one that the real device is in. Null
   * becomes undefined, which is what the context's optional members take.
   */
  protected readonly device = new IotSwitchViewModelContext(() => ({
    power: this.power() ?? undefined,
    model: this.model() ?? undefined,
  }));
}
