/*
 * Chooses the picture and the proposed name of a device. A record's own customType comes first;
 * without one, its model is looked up in a map built once from the table by icon. The resulting
 * icon name also leads to the text key of its label, so enum value, stored record and translation
 * hang together.
 */
import type { Translate } from '../../core/util/language';
import { startCase } from '../../core/util/start-case';
import { createEnumSanitizer } from '../../core/util/values';
import { LoadCenterModelType } from '../../load-center/models/load-center-model-type';
import { IotBridgeModelType, IotMmaModelType, IotSwitchModelType as Model } from './device-models';

/** What a device drives, as its user sees it; kept as the record's `customType`. */
export enum DeviceIconName {
  /**
   * Records hold these values, so changing one makes the devices that were saved with it fall back
   * to the default icon.
   */
  ARCHITECT_LAMP = 'architect-lamp',
  BULB = 'bulb',
  CABINET = 'cabinet',
  CEILING_FAN = 'ceiling-fan',
  CHANDELIER = 'chandelier',
  CHRISTMAS_LIGHTS = 'christmas-lights',
  COFFEE = 'coffee',
  DIMMER = 'dimmer',
  ENTRYWAY_LIGHT = 'entryway-light',
  EYEBALL_LIGHT = 'eyeball-light',
  EXHAUST_FAN = 'exhaust-fan',
  FIREPLACE = 'fireplace',
  FLOOD_DOUBLE = 'flood-double',
  FLOOD_SINGLE = 'flood-single',
  FLOOR_LAMP = 'floor-lamp',
  FLUSH_MOUNT = 'flush-mount',
  FOUNTAIN = 'fountain',
  FOUR_BUTTON_CONTROLLER = 'four-button-controller',
  GARAGE = 'garage',
  GATE = 'gate',
  LED_BULB = 'led-bulb',
  LOAD_CENTER = 'load-center',
  OUTDOOR_LAMP = 'outdoor-lamp',
  PENDANT = 'pendant',
  PLUGIN = 'plugin',
  POOL = 'pool',
  RECEPTACLE = 'receptacle',
  RECESSED = 'recessed',
  RECESSED_GROUP = 'recessed-group',
  SCONCE_INDOOR = 'sconce-indoor',
  SCONCE_OUTDOOR = 'sconce-outdoor',
  STRAIGHTENER = 'straightener',
  STRING_LIGHTS = 'string-lights',
  SWITCH = 'switch',
  TABLE_LAMP = 'table-lamp',
  TORCHIERE_LAMP = 'torchiere-lamp',
  TRACK_LIGHTS = 'track-lights',
  TREE = 'tree',
  UPLIGHT = 'uplight',
  VANITY = 'vanity',
  VOICE_DIMMER = 'voice-dimmer',
  WALKWAY_LIGHTS = 'walkway-lights',
  BRIDGE = 'bridge',
  DEFAULT = 'default',
}

export enum DeviceIconState {
  ON = 'on',
  OFF = 'off',
  OUTLINE = 'white-outline',
}

/** The fields that choose a device's picture. */
export interface DeviceIconSource {
  customType?: string | null;
  model?: string | null;
}

/**
 * Written by icon for easy reading and turned round below. Models that stand in no row, such as
 * QDM03 or QSW04, get the default icon.
 */
const modelsByIcon: [DeviceIconName, string[]][] = [
  [DeviceIconName.LOAD_CENTER, [LoadCenterModelType.QHB, IotMmaModelType.STANDARD]],
  [DeviceIconName.BRIDGE, [IotBridgeModelType.STANDARD]],
  [DeviceIconName.CEILING_FAN, [Model.FAN_4SPEED, Model.FAN_4SPEED_GEN2]],
  [DeviceIconName.RECEPTACLE, [Model.RECEPTACLE, Model.RECEPTACLE_GEN2]],
  [
    DeviceIconName.PLUGIN,
    [Model.PLUG_DIMMER, Model.PLUG_DIMMER_GEN2, Model.PLUG_SWITCH, Model.PLUG_MINI, Model.PLUG_MINI_GEN2],
  ],
  [DeviceIconName.DIMMER, [Model.DIMMER_600W, Model.DIMMER_600W_GEN2, Model.DIMMER_1000W, Model.DIMMER_MOTION_SENSOR]],
  [DeviceIconName.VOICE_DIMMER, [Model.VOICE_DIMMER]],
  [
    DeviceIconName.FOUR_BUTTON_CONTROLLER,
    [Model.FOUR_BUTTON_CONTROLLER_WITHOUT_LOAD, Model.FOUR_BUTTON_CONTROLLER_WITH_LOAD],
  ],
  [DeviceIconName.SWITCH, [Model.SWITCH_15A, Model.SWITCH_15A_GEN2]],
];
/**
 * One entry for each model, so [SWITCH, [QSW01, QSW02]] becomes QSW01 to SWITCH and QSW02 to
 * SWITCH. If a model stood in two rows, the later row would win.
 */
const iconsByModel = new Map<unknown, DeviceIconName>(
  modelsByIcon.flatMap(([icon, models]) => models.map((model) => [model, icon] as const)),
);

export const sanitizeDeviceIconName = createEnumSanitizer(DeviceIconName, DeviceIconName.DEFAULT);

export function getDeviceIconState(isLit: unknown): DeviceIconState {
  return isLit ? DeviceIconState.ON : DeviceIconState.OFF;
}

export function getDeviceIconNameForModel(model: unknown): DeviceIconName {
  return iconsByModel.get(model) ?? DeviceIconName.DEFAULT;
}

/** A chosen icon is never replaced by the model's, even when its name is unknown. */
export function getDeviceIconName(customType: unknown, model: unknown): DeviceIconName {
  // Tests for any non-empty value, so null, undefined and '' all pass the choice to the model.
  return customType ? sanitizeDeviceIconName(customType) : getDeviceIconNameForModel(model);
}

/**
 * A missing record gives two undefined values and so ends at the default icon.
 */
export function getDeviceIconNameForRecord(record?: DeviceIconSource | null): DeviceIconName {
  return getDeviceIconName(record?.customType, record?.model);
}

/** "Ceiling Fan" for "ceiling-fan". An icon without a text goes by its own name. */
export function getIconLabel(icon: string, translate: Translate): string {
  // "ceiling-fan" asks for ICONS.CEILING_FAN. Every hyphen has to be replaced, as names like
  // "four-button-controller" have several.
  const key = `ICONS.${icon.toUpperCase().replaceAll('-', '_')}`;
  const name = translate(key);
  // Getting the key itself back means that there is no text for it. The name is then made from the
  // icon, as "torchiere-lamp" gives "Torchiere Lamp".
  return name === key ? startCase(icon.toLowerCase()) : name;
}

/** The name proposed for a new device with this icon. */
export function getSuggestedDeviceName(icon: string | null | undefined, translate: Translate): string {
  // Only the pendant has a text of its own here. A missing icon counts as '' and gives an empty
  // name.
  return icon === DeviceIconName.PENDANT ? translate('PENDANT_LIGHT') : getIconLabel(icon ?? '', translate);
}
