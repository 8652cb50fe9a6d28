/*
 * Ties property names to HomeKit characteristic types and settles how each raw value is read. The
 * constants hold the type ids, small helpers turn an id into a binding, and a dictionary gathers
 * the bindings by name. `HarlundHomeKitAccessory` makes a property of each entry with
 * `asProperty`. The names double as keys for reading and patching attributes.
 */
import { toAsciiOnly } from '../../core/util/text';
import { jsonParseSafe } from '../../core/util/values';
import type { BridgePeripheral } from '../../enrollment/models/peripheral-scan';
import { HMCharacteristicType } from './hm-characteristic-type';
import { HomeKitCustomPropertyBinding } from './homekit-custom-property';

/**
 * The argument fills the first half of the UUID's first group, so `'02A6'` gives
 * `02A6F2CA-827A-11E5-8BCF-FEFF819CDC9F`. It has to be four hex digits for the result to be a
 * well-formed UUID.
 */
const vendorType = (number: string) => `${number}F2CA-827A-11E5-8BCF-FEFF819CDC9F`;

export const AccessoryCharacteristicType = {
  NAME: HMCharacteristicType.Name,
  MODEL: HMCharacteristicType.Model,
  MIN_LEVEL: vendorType('02A6'),
  MAX_LEVEL: vendorType('02B6'),
  PRESET_LEVEL: vendorType('02C6'),
  FADE_OFF_TIME: vendorType('08D6'),
  FADE_ON_TIME: vendorType('08C6'),
  LOAD_TYPE: vendorType('03A6'),
  DIM_LED_MODE: vendorType('03B6'),
  STATUS_LED_MODE: vendorType('03C6'),
  AUTO_OFF_TIME: vendorType('03D6'),
  POWER_STATE: HMCharacteristicType.PowerState,
  BRIGHTNESS: HMCharacteristicType.Brightness,
  FIRMWARE_VERSION: HMCharacteristicType.FirmwareVersion,
  HARDWARE_VERSION: HMCharacteristicType.HardwareVersion,
  IDENTIFY: HMCharacteristicType.Identify,
} as const;

export const OtaCharacteristicType = {
  OTA_UPDATE_SERVICE_SIGNATURE: vendorType('0126'),
  APPLY_OTA: vendorType('0136'),
  OTA_STATUS: vendorType('0146'),
  DOWNLOADED_VERSION: vendorType('0156'),
  OTA: vendorType('01C6'),
} as const;

export const BridgeNodeCharacteristicType = {
  SERVICE_SIGNATURE: vendorType('0176'),
  NODE_ENROLL_ID: vendorType('0186'),
  NODE_ENROLL_STATE: vendorType('0196'),
  NODE_SCAN_LIST: vendorType('01A6'),
} as const;

/**
 * The numbers matter: `isOn` compares after `Number()`, so a stored `true` counts as `ON` just as
 * 1 does, and `setPowerState` writes one of these values.
 */
export enum AccessoryPowerValue {
  OFF = 0,
  ON = 1,
}

/** A two-wire device as a bridge of a HomeKit home lists it: `bridgeId` is the id of that accessory. */
export type NodeScanEntry = BridgePeripheral<string>;

/** Bridges send JSON text with stray bytes in it. */
function readNodeScanList(raw: unknown): NodeScanEntry[] {
  // Text is reduced to ASCII before parsing, since a single stray byte can make the whole of it
  // invalid JSON. A value that is not a string is taken as already parsed.
  const list: unknown = typeof raw === 'string' ? jsonParseSafe(toAsciiOnly(raw)) : raw;
  // A number, a missing value or the like gives an empty list, so callers can loop without a
  // check. Null needs its own test because its `typeof` is also `'object'`.
  if (typeof list !== 'object' || list === null) return [];
  // Accepts an array and a keyed object alike; the keys are dropped.
  const entries: (NodeScanEntry | null)[] = Object.values(list);
  // Of `[null, {"id": 5}, {"id": "a"}]` only the last entry stays. The shallow copies let a caller
  // set fields on an entry without changing the raw value.
  return entries.filter((entry) => typeof entry?.id === 'string').map((entry) => ({ ...entry! }));
}

/**
 * Converts on reading alone; a write hands the value on as it is.
 */
const readAs = <T>(characteristicType: string, deserialize: (raw: unknown) => T) =>
  new HomeKitCustomPropertyBinding<T>({ characteristicType, serializer: { serialize: (value) => value, deserialize } });
const number = (type: string) => HomeKitCustomPropertyBinding.forType<number | undefined>(type);
/** Not read as JSON, which would make 1.1 of the version "1.10". */
const text = (type: string) => readAs(type, (raw) => (raw === undefined || raw === null ? undefined : String(raw)));

/** The properties of the maker's accessories. Each model has some of them. */
export const AccessoryPropertyBindings = HomeKitCustomPropertyBinding.dictionary({
  name: text(AccessoryCharacteristicType.NAME),
  minLevel: number(AccessoryCharacteristicType.MIN_LEVEL),
  maxLevel: number(AccessoryCharacteristicType.MAX_LEVEL),
  presetLevel: number(AccessoryCharacteristicType.PRESET_LEVEL),
  fadeOffTime: number(AccessoryCharacteristicType.FADE_OFF_TIME),
  fadeOnTime: number(AccessoryCharacteristicType.FADE_ON_TIME),
  loadType: number(AccessoryCharacteristicType.LOAD_TYPE),
  dimLedMode: number(AccessoryCharacteristicType.DIM_LED_MODE),
  statusLedMode: number(AccessoryCharacteristicType.STATUS_LED_MODE),
  autoOffTime: number(AccessoryCharacteristicType.AUTO_OFF_TIME),
  powerState: number(AccessoryCharacteristicType.POWER_STATE),
  brightness: number(AccessoryCharacteristicType.BRIGHTNESS),
  hardwareVersion: text(AccessoryCharacteristicType.HARDWARE_VERSION),
  applyOta: number(OtaCharacteristicType.APPLY_OTA),
  otaStatus: number(OtaCharacteristicType.OTA_STATUS),
  downloaded: text(OtaCharacteristicType.DOWNLOADED_VERSION),
  identify: number(AccessoryCharacteristicType.IDENTIFY),
  ota: number(OtaCharacteristicType.OTA),
  serial: text(HMCharacteristicType.SerialNumber),
  nodeEnrollId: text(BridgeNodeCharacteristicType.NODE_ENROLL_ID),
  nodeEnrollState: number(BridgeNodeCharacteristicType.NODE_ENROLL_STATE),
  nodeScanList: readAs(BridgeNodeCharacteristicType.NODE_SCAN_LIST, readNodeScanList),
});

/**
 * Follows the dictionary's keys, so an entry added there is at once a valid name for `attribute`
 * and `patchAttribute`.
 */
export type AccessoryPropertyName = keyof typeof AccessoryPropertyBindings;
