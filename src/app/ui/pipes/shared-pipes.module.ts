import { NgModule } from '@angular/core';
import { AssetPathPipe } from './asset-path.pipe';
import { BiometricDisplayNamePipe } from './biometric-display-name.pipe';
import { ButtonHeaderTextPipe } from './button-header-text.pipe';
import { DeviceDynamicIconAssetPathPipe } from './device-dynamic-icon-asset-path.pipe';
import { DeviceDynamicIconNamePipe } from './device-dynamic-icon-name.pipe';
import { DeviceDynamicIconStatePipe } from './device-dynamic-icon-state.pipe';
import { DeviceDynamicReactiveIconAssetPathPipe } from './device-dynamic-reactive-icon-asset-path.pipe';
import { DeviceFriendlyNamePipe } from './device-friendly-name.pipe';
import { DimLevelLedDescriptionPipe } from './dim-level-led-description.pipe';
import { FanSpeedLevelDisplayPipe } from './fan-speed-level-display.pipe';
import { FourButtonControllerColorChangeKitNamePipe } from './four-button-controller-color-change-kit-name.pipe';
import { IndexToWeekdayPipe } from './index-to-weekday.pipe';
import { IotBridgeStatusPipe } from './iot-bridge-status.pipe';
import { IotBridgeViewModelContextPipe } from './iot-bridge-view-model-context.pipe';
import { IotMmaStatusPipe } from './iot-mma-status.pipe';
import { IotMmaViewModelContextPipe } from './iot-mma-view-model-context.pipe';
import { IotSwitchStatusPipe } from './iot-switch-status.pipe';
import { IotSwitchViewModelContextPipe } from './iot-switch-view-model-context.pipe';
import { MatchesFooterActiveStatePipe } from './matches-footer-active-state.pipe';
import { OwaspGateDescriptionPipe } from './owasp-gate-description.pipe';
import { RatioAsPercentagePipe } from './ratio-as-percentage.pipe';
import { ResidentialRoomViewModelContextPipe } from './residential-room-view-model-context.pipe';
import { RssiIconAssetPathPipe } from './rssi-icon-asset-path.pipe';
import { ScheduleDatePeriodPipe } from './schedule-date-period.pipe';
import { ScheduleOffsetPipe } from './schedule-offset.pipe';
import { ScheduleTimePipe } from './schedule-time.pipe';
import { StatusLedDescriptionPipe } from './status-led-description.pipe';

const pipes = [
  AssetPathPipe,
  BiometricDisplayNamePipe,
  ButtonHeaderTextPipe,
  DeviceDynamicIconAssetPathPipe,
  DeviceDynamicIconNamePipe,
  DeviceDynamicIconStatePipe,
  DeviceDynamicReactiveIconAssetPathPipe,
  DeviceFriendlyNamePipe,
  DimLevelLedDescriptionPipe,
  FanSpeedLevelDisplayPipe,
  FourButtonControllerColorChangeKitNamePipe,
  IndexToWeekdayPipe,
  IotBridgeStatusPipe,
  IotBridgeViewModelContextPipe,
  IotMmaStatusPipe,
  IotMmaViewModelContextPipe,
  IotSwitchStatusPipe,
  IotSwitchViewModelContextPipe,
  MatchesFooterActiveStatePipe,
  OwaspGateDescriptionPipe,
  RatioAsPercentagePipe,
  ResidentialRoomViewModelContextPipe,
  RssiIconAssetPathPipe,
  ScheduleDatePeriodPipe,
  ScheduleOffsetPipe,
  ScheduleTimePipe,
  StatusLedDescriptionPipe,
];

/** All formatters that several features share, for pages that need more than one or two of them. */
@NgModule({ imports: pipes, exports: pipes })
export class SharedPipesModule {}
