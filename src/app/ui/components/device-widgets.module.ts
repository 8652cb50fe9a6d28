import { NgModule } from '@angular/core';
import { DeviceIconComponent } from './device-icon.component';
import { ExpandableComponent } from './expandable.component';
import { FanSpeedControlsComponent } from './fan-speed-controls.component';
import { IotSwitchBrightnessSliderComponent } from './iot-switch-brightness-slider.component';
import { IotSwitchSettingsInfoCellComponent } from './iot-switch-settings-info-cell.component';
import { OnOffToggleComponent } from './on-off-toggle.component';
import { TransparentOutlineButtonComponent } from './transparent-outline-button.component';

const widgets = [
  DeviceIconComponent,
  ExpandableComponent,
  FanSpeedControlsComponent,
  IotSwitchBrightnessSliderComponent,
  IotSwitchSettingsInfoCellComponent,
  OnOffToggleComponent,
  TransparentOutlineButtonComponent,
];

/** What the rows of device lists and settings are put together from. */
@NgModule({ imports: widgets, exports: widgets })
export class DeviceWidgetsModule {}
