/*
 * Gives pages one object through which to read and change a switch-type device. The interface
 * declares the typed properties, the class adds values derived from them, and the call at the end
 * of the file connects each property to its record attribute, with a fallback and a cleaning
 * function where needed. Capabilities come from the model name through the model helpers, not from
 * stored flags. The guidelight schedule is edited apart from the record, in two time contexts:
 * read it in with `syncMotionScheduleContexts` first, and write it out with
 * `applyMotionScheduleContexts` after.
 */
import type { IotSwitch } from '../../cloud/models/iot-switch';
import { defineViewProperties, ModelViewContext } from '../../core/util/model-view-context';
import { parseSemanticVersion } from '../../core/util/semver';
import { parseIntSafe } from '../../core/util/values';
import { DeviceIconName, getDeviceIconName } from './device-icons';
import * as models from './device-models';
import { HourMinuteTimeContext } from './hour-minute-time-context';
import { MotionMode, MotionNightMode, sanitizeMotionMode, sanitizeMotionNightMode } from './motion';
import { fromBoolean, isOn, isPositiveInteger, OnOffState, sanitizeOnOffState } from './on-off-state';

/** The record's attributes under the names and with the defaults that pages use. Read-only ones belong to the cloud. */
export interface IotSwitchViewModelContext {
  readonly id: number;
  readonly model: string;
  readonly version?: string;
  readonly serial?: string;
  readonly localIP?: string;
  readonly macAddress?: string;
  name: string;
  power: OnOffState;
  readonly canSetLevel: boolean;
  customType: string;
  readonly connected?: boolean;
  minLevel?: number;
  maxLevel?: number;
  brightness: number;
  residentialRoomId: number | null;
  autoOffTime?: number;
  readonly statusLED?: number;
  readonly dimLED?: number;
  readonly loadType?: number;
  readonly fadeOffTime?: number;
  readonly fadeOnTime?: number;
  presetLevel?: number;
  readonly motionAmbient: number;
  motionAmbientThreshold: number;
  isMotionControlDisabled: boolean;
  motionDisabledDuration: number;
  readonly motionGuideLight: boolean;
  motionMode: MotionMode;
  /**
   * Hours and minutes packed into one number, hours * 256 + minutes, where hour 25 means sunrise
   * and 26 sunset.
   */
  motionNightBegin?: number;
  motionNightEnd?: number;
  motionNightLevel?: number;
  motionNightMode?: MotionNightMode;
  readonly isMotionOccupied: boolean;
  motionSensitivity: number;
  motionTest: boolean;
  motionOccupancyTimeout: number;
}

/**
 * A switch-type device as pages show it: a table row, a record that a wizard is filling, or any record like one.
 * Writing changes that record and nothing else; saving is the page's business.
 */
export class IotSwitchViewModelContext extends ModelViewContext<IotSwitch> {
  /** The guidelight's schedule, once `syncMotionScheduleContexts` has read it. */
  readonly motionNightBeginContext = new HourMinuteTimeContext();
  readonly motionNightEndContext = new HourMinuteTimeContext();

  /**
   * The source may be partial or absent; the cast only satisfies the base class's type, and a
   * property without a fallback can still read as undefined.
   */
  constructor(getSource: () => Partial<IotSwitch> | null | undefined) {
    super(getSource as () => IotSwitch);
  }

  get isOn(): boolean {
    return isOn(this.power);
  }

  /**
   * Goes through the `power` property, so the record receives the text ON or OFF and not a
   * boolean.
   */
  set isOn(flag: boolean) {
    this.power = fromBoolean(flag);
  }

  get isFourButtonController(): boolean {
    return models.isFourButtonControllerModel(this.model);
  }

  get isFanSpeedController(): boolean {
    return models.isFanSpeedControllerModel(this.model);
  }

  get isGen2(): boolean {
    return models.isGen2Model(this.model);
  }

  get isVantraVoice(): boolean {
    return models.isVoiceDimmerModel(this.model);
  }

  get isPluginDimmer(): boolean {
    return models.isPlugDimmerModel(this.model);
  }

  get isDimmable(): boolean {
    return models.isDimmableModel(this.model);
  }

  /**
   * Fan controllers can count as dimmable too, so they are excluded here by name of model.
   */
  get isDimmableLight(): boolean {
    return this.isDimmable && !this.isFanSpeedController;
  }

  get isMotionSensor(): boolean {
    return models.isMotionSensorModel(this.model);
  }

  get dynamicIconName(): DeviceIconName {
    return getDeviceIconName(this.customType, this.model);
  }

  /**
   * The model check keeps a device without a known model from being offered the timer merely
   * because it is not a four-button controller.
   */
  get supportsAutoOff(): boolean {
    return !!this.model && !this.isFourButtonController;
  }

  /**
   * Only a whole number above 0 is a room: null, 0, -1 and the text "5" all count as unassigned.
   */
  get isAssignedToRoom(): boolean {
    return isPositiveInteger(this.residentialRoomId);
  }

  get canShowVersionCP(): boolean {
    return models.showsRawFirmwareVersion(this.model);
  }

  /**
   * Models that show the raw version get it unchanged; for others it is normalised, so "v1.4-b7"
   * becomes "1.4.0".
   */
  get displayedVersion(): string | undefined {
    return this.canShowVersionCP ? this.version : parseSemanticVersion(this.version);
  }

  get canForceFirmwareCheck(): boolean {
    return this.isVantraVoice || this.isGen2;
  }

  /**
   * The record stores the opposite flag, `motionDisable`. When that is missing it falls back to
   * false, so motion control reads as active.
   */
  get isMotionControlActive(): boolean {
    return !this.isMotionControlDisabled;
  }

  set isMotionControlActive(flag: boolean) {
    this.isMotionControlDisabled = !flag;
  }

  /** Keeps the level within the device's own bounds, and gives the level kept. */
  setClampedBrightness(level: number): number {
    // The upper bound is applied last and wins if the two ever conflict. With bounds 10 and 90, a
    // level of 5 gives 10 and 140 gives 90.
    const clamped = Math.min(Math.max(level, this.minLevel ?? -Infinity), this.maxLevel ?? Infinity);
    this.brightness = clamped;
    return clamped;
  }

  /**
   * Call this before showing or applying the schedule: fresh contexts stand at 0:00, so applying
   * them unread would overwrite both stored times with 0. A missing time is read as 0 as well.
   */
  syncMotionScheduleContexts(): void {
    this.motionNightBeginContext.setRawValue(this.motionNightBegin ?? 0);
    this.motionNightEndContext.setRawValue(this.motionNightEnd ?? 0);
  }

  /**
   * Writes both ends even if just one was edited, so an end that was missing from the record
   * becomes 0.
   */
  applyMotionScheduleContexts(): void {
    this.motionNightBegin = this.motionNightBeginContext.getRawValue();
    this.motionNightEnd = this.motionNightEndContext.getRawValue();
  }
}

/**
 * Turns input such as the text "42" into the number 42 before it is stored; the cast leaves one
 * parameter and a loose result type to suit the table below.
 */
const store = parseIntSafe as (value: unknown) => unknown;

// `attribute` is given where the record's name differs from the property's, as with `mac` for
// `macAddress`. A new property needs an entry here as well as its declaration in the interface,
// which by itself produces no code.
defineViewProperties(IotSwitchViewModelContext, {
  id: {},
  model: {},
  version: {},
  serial: {},
  localIP: {},
  macAddress: { attribute: 'mac' },
  name: { fallback: '' },
  power: { store: sanitizeOnOffState },
  canSetLevel: { fallback: false },
  customType: { fallback: '' },
  connected: {},
  minLevel: {},
  maxLevel: {},
  brightness: { fallback: 0, store },
  residentialRoomId: { fallback: null },
  autoOffTime: { store },
  statusLED: {},
  dimLED: {},
  loadType: {},
  fadeOffTime: {},
  fadeOnTime: {},
  presetLevel: { store },
  motionAmbient: { fallback: 0 },
  motionAmbientThreshold: { attribute: 'motionAmbientThr', fallback: 0, store },
  isMotionControlDisabled: { attribute: 'motionDisable', fallback: false },
  motionDisabledDuration: { attribute: 'motionDisableTime', fallback: 0 },
  motionGuideLight: { attribute: 'motionGuidelight', fallback: false },
  motionMode: { fallback: MotionMode.OCCUPANCY_MODE, store: sanitizeMotionMode },
  motionNightBegin: {},
  motionNightEnd: {},
  motionNightLevel: {},
  motionNightMode: { store: sanitizeMotionNightMode },
  isMotionOccupied: { attribute: 'motionOccupied', fallback: false },
  motionSensitivity: { fallback: 0 },
  motionTest: { fallback: false },
  motionOccupancyTimeout: { attribute: 'motionTimeout', fallback: 0 },
});
