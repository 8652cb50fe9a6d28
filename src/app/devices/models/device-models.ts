/** The model codes that a switch-type device's `model` holds. */
export enum IotSwitchModelType {
  VOICE_DIMMER = 'QVD01',
  FAN_4SPEED = 'QFN01',
  FAN_4SPEED_GEN2 = 'QFN02',
  DIMMER_600W = 'QDM01',
  DIMMER_600W_GEN2 = 'QDM02',
  DIMMER_600W_HOMEKIT = 'QDM03',
  DIMMER_600W_2WIRE = 'QDM04',
  DIMMER_1000W = 'QDM05',
  DIMMER_1000W_HOMEKIT = 'QDM06',
  DIMMER_MOTION_SENSOR = 'QMS01',
  SWITCH_15A = 'QSW01',
  SWITCH_15A_GEN2 = 'QSW02',
  SWITCH_15A_HOMEKIT = 'QSW03',
  SWITCH_15A_2WIRE = 'QSW04',
  PLUG_MINI = 'QPM01',
  PLUG_MINI_GEN2 = 'QPM02',
  PLUG_DIMMER = 'QPD01',
  PLUG_DIMMER_GEN2 = 'QPD02',
  PLUG_SWITCH = 'QPS01',
  FOUR_BUTTON_CONTROLLER_WITHOUT_LOAD = 'QBC01',
  FOUR_BUTTON_CONTROLLER_WITH_LOAD = 'QBC02',
  RECEPTACLE = 'QRC01',
  RECEPTACLE_GEN2 = 'QRC02',
  /**
   * Stands for any code that isn't listed above, and is also the answer when a model has no
   * successor. It has no entry in the table below.
   */
  UNKNOWN = 'UNKNOWN',
}

export enum IotBridgeModelType {
  STANDARD = 'QBR01',
  UNKNOWN = 'UNKNOWN',
}

/** The metering accessory of the Load Center. */
export enum IotMmaModelType {
  STANDARD = 'QMA01',
}

/** Text keys of the names in lists and wizard headings. */
export enum DeviceTypeDisplayName {
  /**
   * These are keys and not texts, so they have to be translated before they are shown.
   */
  DIMMER = 'DEVICE_TYPE.DIMMER',
  SWITCH = 'DEVICE_TYPE.SWITCH',
  PLUGIN = 'DEVICE_TYPE.PLUGIN',
  SWITCH_OR_DIMMER = 'DEVICE_TYPE.SWITCH_OR_DIMMER',
  PLUGIN_DIMMER = 'DEVICE_TYPE.PLUGIN_DIMMER',
  PLUGIN_MINI = 'DEVICE_TYPE.PLUGIN_MINI',
  PLUGIN_SWITCH = 'DEVICE_TYPE.PLUGIN_SWITCH',
  VOICE_DIMMER = 'DEVICE_TYPE.VOICE_DIMMER',
  RECEPTACLE = 'DEVICE_TYPE.RECEPTACLE',
  FAN = 'DEVICE_TYPE.FAN',
  FAN_SPEED_CONTROLLER = 'DEVICE_TYPE.FAN_SPEED_CONTROLLER',
  SCENE_CONTROLLER = 'DEVICE_TYPE.SCENE_CONTROLLER',
  FOUR_BUTTON_CONTROLLER_WITH_LOAD = 'DEVICE_TYPE.FOUR_BUTTON_CONTROLLER_WITH_LOAD',
  FOUR_BUTTON_CONTROLLER = 'DEVICE_TYPE.FOUR_BUTTON_CONTROLLER',
  LOAD_CENTER = 'DEVICE_TYPE.LOAD_CENTER',
  LOAD_CENTER_MMA = 'DEVICE_TYPE.LOAD_CENTER_MMA',
  GEN_2_PRODUCT = 'DEVICE_TYPE.GEN_2_PRODUCT',
  BRIDGE = 'DEVICE_TYPE.BRIDGE',
  DIMMER_MOTION_SENSOR = 'DEVICE_TYPE.DIMMER_MOTION_SENSOR',
  GENERIC = 'DEVICE_TYPE.GENERIC',
}

type Family =
  | 'dimmable'
  | 'fan'
  | 'plug'
  | 'plugDimmer'
  | 'fourButtonController'
  | 'gen2'
  | 'twoWire'
  | 'voiceDimmer'
  | 'motionSensor'
  /** Joins the home's Wi-Fi through the device's own access point. */
  | 'wifi'
  /** Shows its firmware version exactly as the device reports it. */
  | 'rawVersion'
  /** The HomeKit flow asks which generation the device is of. */
  | 'homeKitGenerations';

/**
 * What is known of one model. A field left out has a fallback in the function that reads it:
 * UNKNOWN for the two successors, GENERIC for the name.
 */
interface DeviceModel {
  families: Family[];
  /** The newer models that replace this one. */
  gen2?: IotSwitchModelType;
  /**
   * Only QDM01 and QSW01 have one.
   */
  twoWire?: IotSwitchModelType;
  name?: DeviceTypeDisplayName;
}

const Model = IotSwitchModelType;
const Name = DeviceTypeDisplayName;

/**
 * The single source for the functions below; a new model needs an entry here besides its enum
 * member. Keys are of type unknown so that any field of a record can be looked up without a check.
 * A Map compares codes exactly and, unlike a plain object, finds nothing under inherited names
 * such as "constructor".
 */
const deviceModels = new Map<unknown, DeviceModel>([
  [Model.VOICE_DIMMER, { families: ['dimmable', 'voiceDimmer'] }],
  [
    Model.FAN_4SPEED,
    { families: ['dimmable', 'fan', 'wifi', 'rawVersion'], gen2: Model.FAN_4SPEED_GEN2, name: Name.FAN },
  ],
  [Model.FAN_4SPEED_GEN2, { families: ['dimmable', 'fan', 'gen2'] }],
  [
    Model.DIMMER_600W,
    {
      families: ['dimmable', 'wifi', 'rawVersion', 'homeKitGenerations'],
      gen2: Model.DIMMER_600W_GEN2,
      twoWire: Model.DIMMER_600W_2WIRE,
      name: Name.DIMMER,
    },
  ],
  [Model.DIMMER_600W_GEN2, { families: ['dimmable', 'gen2'] }],
  [Model.DIMMER_600W_HOMEKIT, { families: ['dimmable'] }],
  [Model.DIMMER_600W_2WIRE, { families: ['dimmable', 'twoWire'] }],
  [
    Model.DIMMER_1000W,
    {
      families: ['dimmable', 'wifi', 'rawVersion', 'homeKitGenerations'],
      gen2: Model.DIMMER_600W_GEN2,
      name: Name.DIMMER,
    },
  ],
  [Model.DIMMER_1000W_HOMEKIT, { families: ['dimmable'] }],
  [Model.DIMMER_MOTION_SENSOR, { families: ['dimmable', 'gen2', 'motionSensor'], name: Name.DIMMER_MOTION_SENSOR }],
  [
    Model.SWITCH_15A,
    {
      families: ['wifi', 'rawVersion', 'homeKitGenerations'],
      gen2: Model.SWITCH_15A_GEN2,
      twoWire: Model.SWITCH_15A_2WIRE,
      name: Name.SWITCH,
    },
  ],
  [Model.SWITCH_15A_GEN2, { families: ['gen2'] }],
  [Model.SWITCH_15A_HOMEKIT, { families: [] }],
  [Model.SWITCH_15A_2WIRE, { families: ['twoWire'] }],
  [Model.PLUG_MINI, { families: ['plug', 'wifi'], gen2: Model.PLUG_MINI_GEN2, name: Name.PLUGIN_MINI }],
  [Model.PLUG_MINI_GEN2, { families: ['plug', 'gen2'] }],
  [
    Model.PLUG_DIMMER,
    {
      families: ['dimmable', 'plug', 'plugDimmer', 'wifi', 'rawVersion'],
      gen2: Model.PLUG_DIMMER_GEN2,
      name: Name.PLUGIN,
    },
  ],
  [Model.PLUG_DIMMER_GEN2, { families: ['dimmable', 'plug', 'plugDimmer', 'gen2'] }],
  [Model.PLUG_SWITCH, { families: ['plug', 'wifi', 'rawVersion'] }],
  [
    Model.FOUR_BUTTON_CONTROLLER_WITHOUT_LOAD,
    { families: ['fourButtonController', 'wifi'], name: Name.FOUR_BUTTON_CONTROLLER },
  ],
  [
    Model.FOUR_BUTTON_CONTROLLER_WITH_LOAD,
    { families: ['fourButtonController', 'wifi'], name: Name.FOUR_BUTTON_CONTROLLER },
  ],
  [Model.RECEPTACLE, { families: ['wifi'], gen2: Model.RECEPTACLE_GEN2 }],
  [Model.RECEPTACLE_GEN2, { families: ['gen2'] }],
  [IotBridgeModelType.STANDARD, { families: [], name: Name.BRIDGE }],
  [IotMmaModelType.STANDARD, { families: [], name: Name.LOAD_CENTER_MMA }],
]);

/**
 * Makes one test per family. A model without an entry, undefined and null included, gives
 * undefined from the lookup, which the double negation turns into false.
 */
const isOfFamily = (family: Family) => (model: unknown) => !!deviceModels.get(model)?.families.includes(family);

/** Fan speed controllers count as dimmable: their speed is the record's brightness. */
export const isDimmableModel = isOfFamily('dimmable');
/**
 * Both fan models are dimmable too, so code that treats fans and lights differently can't rely on
 * isDimmableModel alone.
 */
export const isFanSpeedControllerModel = isOfFamily('fan');
export const isPlugModel = isOfFamily('plug');
/**
 * A narrower group within isPlugModel: QPD01 and QPD02, which are dimmable as well.
 */
export const isPlugDimmerModel = isOfFamily('plugDimmer');
export const isFourButtonControllerModel = isOfFamily('fourButtonController');
/**
 * Includes the motion sensing dimmer QMS01, which replaces no older model, but neither the voice
 * dimmer nor the two-wire models.
 */
export const isGen2Model = isOfFamily('gen2');
export const isTwoWireModel = isOfFamily('twoWire');
export const isVoiceDimmerModel = isOfFamily('voiceDimmer');
export const isMotionSensorModel = isOfFamily('motionSensor');
export const isWifiModel = isOfFamily('wifi');
/**
 * Narrower than isWifiModel: QPM01, QRC01 and the two four-button controllers join by Wi-Fi but
 * aren't in this family.
 */
export const showsRawFirmwareVersion = isOfFamily('rawVersion');
/**
 * Not the same as hasGenerationVariant. That one holds for seven models, this one for QDM01, QDM05
 * and QSW01.
 */
export const hasHomeKitGenerationVariant = isOfFamily('homeKitGenerations');

/**
 * Compares with the enum's values, so "QSW01" passes and "SWITCH_15A" doesn't. UNKNOWN is a member
 * as well and has to be ruled out first, or a record holding that word would count as a known
 * device.
 */
export function isKnownIotSwitchModelType(model: unknown): model is IotSwitchModelType {
  return model !== Model.UNKNOWN && Object.values<unknown>(Model).includes(model);
}

/**
 * Codes of a bridge or of a metering accessory become UNKNOWN too, since they belong to other
 * enums.
 */
export function sanitizeIotSwitchModelType(model: unknown): IotSwitchModelType {
  return isKnownIotSwitchModelType(model) ? model : Model.UNKNOWN;
}

export function isIotBridgeModelType(model: unknown): boolean {
  return model === IotBridgeModelType.STANDARD;
}

export function isIotMmaModelType(model: unknown): boolean {
  return model === IotMmaModelType.STANDARD;
}

/** Gets its firmware through the cloud, whatever version it runs. */
export function isCloudOtaModel(model: unknown): boolean {
  // No model here is also a Wi-Fi model. The HomeKit models QDM03, QDM06 and QSW03 are in neither
  // group.
  return isGen2Model(model) || isTwoWireModel(model) || isVoiceDimmerModel(model);
}

/**
 * QDM05 gives QDM02, the same as QDM01. UNKNOWN means no newer model, so compare with it instead
 * of testing for a missing value.
 */
export function getGen2ModelType(model: unknown): IotSwitchModelType {
  return deviceModels.get(model)?.gen2 ?? Model.UNKNOWN;
}

export function getTwoWireModelType(model: unknown): IotSwitchModelType {
  return deviceModels.get(model)?.twoWire ?? Model.UNKNOWN;
}

/**
 * Follows from the gen2 field, so giving a model a successor in the table is enough to change the
 * answer.
 */
export function hasGenerationVariant(model: unknown): boolean {
  return getGen2ModelType(model) !== Model.UNKNOWN;
}

/**
 * GENERIC also covers listed models without a name, such as QSW02 or QRC01, and not just unknown
 * codes.
 */
export function getDeviceTypeDisplayName(model: unknown): DeviceTypeDisplayName {
  return deviceModels.get(model)?.name ?? Name.GENERIC;
}
