import {
  isGen2Model,
  isIotBridgeModelType,
  isIotMmaModelType,
  isTwoWireModel,
  isVoiceDimmerModel,
  isWifiModel,
} from '../../devices/models/device-models';

/** How the app reaches the device that it sets up. */
export enum VantraSmartEnrollmentApiType {
  VANTRA_SMART_WIFI = 'VANTRA_SMART_WIFI',
  VANTRA_SMART_BLE_GEN_2 = 'VANTRA_SMART_BLE_GEN_2',
  VANTRA_SMART_BRIDGE = 'VANTRA_SMART_BRIDGE',
  VANTRA_SMART_TWO_WIRE = 'VANTRA_SMART_TWO_WIRE',
  VANTRA_SMART_HSMMA = 'VANTRA_SMART_HSMMA',
  VANTRA_VOICE = 'VANTRA_VOICE',
  NONE = 'NONE',
}

export enum DeviceEnrollmentFlowType {
  STANDARD = 'DEVICE_ENROLLMENT_FLOW_TYPE_STANDARD',
  /** Moves a device of the residence to another network. */
  RECONFIGURATION = 'DEVICE_ENROLLMENT_FLOW_TYPE_RECONFIGURATION',
}

const Api = VantraSmartEnrollmentApiType;

const apiTypes: [(model: unknown) => boolean, VantraSmartEnrollmentApiType][] = [
  [isIotBridgeModelType, Api.VANTRA_SMART_BRIDGE],
  [isIotMmaModelType, Api.VANTRA_SMART_HSMMA],
  [isVoiceDimmerModel, Api.VANTRA_VOICE],
  [isTwoWireModel, Api.VANTRA_SMART_TWO_WIRE],
  [isGen2Model, Api.VANTRA_SMART_BLE_GEN_2],
  [isWifiModel, Api.VANTRA_SMART_WIFI],
];

/** None for a model that the wizard of switches, bridges and meters can't set up. */
export function getEnrollmentApiType(model: unknown): VantraSmartEnrollmentApiType | undefined {
  return apiTypes.find(([isOfKind]) => isOfKind(model))?.[1];
}
