import { DeviceIconName, getDeviceIconNameForModel } from '../../devices/models/device-icons';
import {
  DeviceTypeDisplayName as Name,
  IotBridgeModelType,
  IotMmaModelType,
  IotSwitchModelType as Model,
} from '../../devices/models/device-models';
import { LoadCenterModelType } from '../../load-center/models/load-center-model-type';

export interface EnrollmentDeviceTypeOption {
  displayName: Name;
  iconName: DeviceIconName;
  targetModelType: string;
  /** False when the kind is not released to the person. */
  enabled: boolean;
  /** False skips the question of the generation. */
  allowNextGen: boolean;
}

function option(
  displayName: Name,
  targetModelType: string,
  { enabled = true, allowNextGen = true } = {},
): EnrollmentDeviceTypeOption {
  return { displayName, iconName: getDeviceIconNameForModel(targetModelType), targetModelType, enabled, allowNextGen };
}

/** The kinds of device that can be added, given which unreleased ones the person may use. */
export function getDeviceTypeOptions(access: {
  experimental: boolean;
  motionDimmer: boolean;
  bridge: boolean;
}): EnrollmentDeviceTypeOption[] {
  return [
    option(Name.DIMMER, Model.DIMMER_600W),
    option(Name.SWITCH, Model.SWITCH_15A),
    option(Name.PLUGIN, Model.PLUG_DIMMER),
    option(Name.VOICE_DIMMER, Model.VOICE_DIMMER),
    option(Name.FOUR_BUTTON_CONTROLLER, Model.FOUR_BUTTON_CONTROLLER_WITHOUT_LOAD),
    option(Name.FAN_SPEED_CONTROLLER, Model.FAN_4SPEED, { allowNextGen: access.experimental }),
    option(Name.RECEPTACLE, Model.RECEPTACLE, { allowNextGen: access.experimental }),
    option(Name.DIMMER_MOTION_SENSOR, Model.DIMMER_MOTION_SENSOR, { enabled: access.motionDimmer }),
    option(Name.BRIDGE, IotBridgeModelType.STANDARD, { enabled: access.bridge }),
    option(Name.LOAD_CENTER, LoadCenterModelType.QHB),
    option(Name.LOAD_CENTER_MMA, IotMmaModelType.STANDARD, { enabled: access.experimental }),
  ];
}
