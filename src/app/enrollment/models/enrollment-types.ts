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
  /** Links a voice dimmer of the residence to an Amazon account. */
  AMAZON_LOGIN = 'DEVICE_ENROLLMENT_FLOW_TYPE_AMAZON_LOGIN',
  /** Brings firmware to a second-generation device over Bluetooth. */
  BLE_OTA = 'DEVICE_ENROLLMENT_FLOW_TYPE_BLE_OTA',
}

/** The kind of cloud record that a device has, and so the calls that claim it. */
export enum DeviceRegistrationApiType {
  IOT_SWITCH = 'IOT_SWITCH',
  IOT_BRIDGE = 'IOT_BRIDGE',
  IOT_MMA = 'IOT_MMA',
}

/** What a device's Bluetooth advertisement tells of it. */
type Advertiser = Readonly<
  Record<'isVantraSmartGen2' | 'isVantraSmartBridge' | 'isVantraVoice' | 'isLoadCenterMma' | 'isEnrollable', boolean>
>;

/** All that differs between the ways through the wizard. */
export interface EnrollmentApiTypeConfig {
  transport: 'accessPoint' | 'bluetooth' | 'twoWire';
  registrationApiType: DeviceRegistrationApiType;
  canConfigureName: boolean;
  canConfigureIcon: boolean;
  canBeAssignedToRoom: boolean;
  /** Which devices of a Bluetooth scan are listed, and how the names of the made-up ones begin. */
  scan?: { offers: (device: Advertiser) => boolean; mockNamePrefix: string };
  /** A device that is on a network already may keep it. */
  canKeepNetwork?: boolean;
  /** Leaving the network list ends the polling of the device's scan. */
  stopsNetworkScan?: boolean;
  /** The device stays in set-up mode until it is told that its configuration is finished. */
  finishesConfiguration?: boolean;
}

const Api = VantraSmartEnrollmentApiType;

const load = {
  registrationApiType: DeviceRegistrationApiType.IOT_SWITCH,
  canConfigureName: true,
  canConfigureIcon: true,
  canBeAssignedToRoom: true,
};
const accessory = { canConfigureName: true, canConfigureIcon: false, canBeAssignedToRoom: false };
const secondGeneration = { canKeepNetwork: true, stopsNetworkScan: true, finishesConfiguration: true };

export const enrollmentApiTypeConfigs: Record<VantraSmartEnrollmentApiType, EnrollmentApiTypeConfig> = {
  [Api.VANTRA_SMART_WIFI]: { ...load, transport: 'accessPoint' },
  [Api.VANTRA_SMART_TWO_WIRE]: { ...load, transport: 'twoWire' },
  [Api.VANTRA_SMART_BLE_GEN_2]: {
    ...load,
    ...secondGeneration,
    transport: 'bluetooth',
    scan: { offers: (device) => device.isVantraSmartGen2 && device.isEnrollable, mockNamePrefix: 'HARDS-Plug ' },
  },
  [Api.VANTRA_VOICE]: {
    ...load,
    canConfigureIcon: false,
    finishesConfiguration: true,
    transport: 'bluetooth',
    scan: { offers: (device) => device.isVantraVoice, mockNamePrefix: 'HDV_' },
  },
  [Api.VANTRA_SMART_BRIDGE]: {
    ...accessory,
    ...secondGeneration,
    registrationApiType: DeviceRegistrationApiType.IOT_BRIDGE,
    transport: 'bluetooth',
    scan: { offers: (device) => device.isVantraSmartBridge, mockNamePrefix: 'HARDS-Bridge-' },
  },
  [Api.VANTRA_SMART_HSMMA]: {
    ...accessory,
    registrationApiType: DeviceRegistrationApiType.IOT_MMA,
    transport: 'bluetooth',
    scan: { offers: (device) => device.isLoadCenterMma, mockNamePrefix: 'HARLC-Meter-' },
  },
  [Api.NONE]: { ...load, transport: 'bluetooth' },
};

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
