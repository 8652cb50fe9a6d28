/*
 * Holds the values that device settings can take and turns them into the choices offered for them.
 * Enums give the numbers, and two helpers derive lists from them: one labels values by member
 * name, the other collects the numbers for labels with an amount. Lists whose order or wording
 * differs are written by hand. At the end, a model selects its load types and status LED modes.
 * The lists are built once on import and handed out as they are, so a caller must copy one before
 * changing it.
 */
import { createEnumSanitizer } from '../../core/util/values';
import { IotSwitchModelType } from './device-models';
import { SpecialHourType } from './hour-minute-time-context';
import { MotionMode, MotionNightMode } from './motion';

export enum StatusLedMode {
  LED_OFF = 0,
  STATUS_MODE = 254,
  LOCATOR_MODE = 255,
}

/** The status LEDs of a four-button controller without load. */
export enum FourButtonControllerStatusLed {
  /**
   * Kept apart from StatusLedMode because the controller's "on" is 253, a number that enum doesn't
   * have.
   */
  ALWAYS_OFF = 0,
  ALWAYS_ON = 253,
}

/** Seconds the LED bar stays lit after a change. */
export enum DimLedMode {
  ALWAYS_OFF = 0,
  ONE_SECOND = 1,
  TWO_SECONDS = 2,
  THREE_SECONDS = 3,
  FIVE_SECONDS = 5,
  TEN_SECONDS = 10,
  FIFTEEN_SECONDS = 15,
  TWENTY_FIVE_SECONDS = 25,
  ALWAYS_ON = 255,
}

/** In tenths of a second. */
export enum FadeTime {
  INSTANT = 0,
  ONE_SECOND = 10,
  TWO_SECONDS = 20,
  THREE_SECONDS = 30,
  FIVE_SECONDS = 50,
  TEN_SECONDS = 100,
  FIFTEEN_SECONDS = 150,
  TWENTY_FIVE_SECONDS = 250,
}

/** In seconds. */
export enum AutoShutOffTime {
  DISABLED = 0,
  ONE_MINUTE = 60,
  FIVE_MINUTES = 300,
  TEN_MINUTES = 600,
  FIFTEEN_MINUTES = 900,
  THIRTY_MINUTES = 1800,
  ONE_HOUR = 3600,
  TWO_HOURS = 7200,
  THREE_HOURS = 10800,
  FOUR_HOURS = 14400,
  FIVE_HOURS = 18000,
  SIX_HOURS = 21600,
  SEVEN_HOURS = 25200,
  EIGHT_HOURS = 28800,
  NINE_HOURS = 32400,
  TEN_HOURS = 36000,
  ELEVEN_HOURS = 39600,
  TWELVE_HOURS = 43200,
}

/** In minutes. */
export enum MotionDisabledDuration {
  /**
   * Zero is the longest duration here and not the shortest, so values can't be compared by size
   * without treating it first.
   */
  INFINITE = 0,
  ONE_MINUTE = 1,
  FIVE_MINUTES = 5,
  TEN_MINUTES = 10,
  FIFTEEN_MINUTES = 15,
  THIRTY_MINUTES = 30,
  ONE_HOUR = 60,
  TWO_HOURS = 120,
  THREE_HOURS = 180,
  FOUR_HOURS = 240,
  FIVE_HOURS = 300,
  SIX_HOURS = 360,
  SEVEN_HOURS = 420,
  EIGHT_HOURS = 480,
  NINE_HOURS = 540,
  TEN_HOURS = 600,
  ELEVEN_HOURS = 660,
  TWELVE_HOURS = 720,
  TWENTY_FOUR_HOURS = 1440,
}

/** In minutes. */
export enum MotionOccupancyTimeout {
  ONE_MINUTE = 1,
  FIVE_MINUTES = 5,
  TEN_MINUTES = 10,
  FIFTEEN_MINUTES = 15,
  THIRTY_MINUTES = 30,
  ONE_HOUR = 60,
}

/** Bulb types of the first-generation dimmers. */
export enum LoadType {
  /**
   * Numbers 0 to 3 also occur in DimmerLoadType, where 0 covers dimmable loads in general. A
   * stored number therefore means something only together with the device's model.
   */
  INCANDESCENT = 0,
  LED = 1,
  CFL = 2,
  MK_X = 3,
}

/** Bulb types of the voice dimmer and the second generation. */
export enum DimmerLoadType {
  DIMMABLE = 0,
  DIMMABLE_LED = 1,
  DIMMABLE_CFL = 2,
  MK_X = 3,
  MLV = 4,
  NON_DIMMABLE = 5,
}

/**
 * Each of these names the value to fall back on after the enum; for all five it is the member with
 * the number 0.
 */
export const sanitizeStatusLedMode = createEnumSanitizer(StatusLedMode, StatusLedMode.LED_OFF);
export const sanitizeDimLedMode = createEnumSanitizer(DimLedMode, DimLedMode.ALWAYS_OFF);
export const sanitizeAutoShutOffTime = createEnumSanitizer(AutoShutOffTime, AutoShutOffTime.DISABLED);
export const sanitizeLoadType = createEnumSanitizer(LoadType, LoadType.INCANDESCENT);
export const sanitizeFadeTime = createEnumSanitizer(FadeTime, FadeTime.INSTANT);

/** One value of a setting with its translation keys. */
export interface SettingChoice {
  /**
   * The number that the setting takes; label and descriptions serve only for display.
   */
  value: number;
  label: string;
  /** A number shown before the label: 5 seconds. */
  amount?: number;
  description?: string;
  /**
   * Values for the placeholders in the description's text.
   */
  descriptionParams?: Record<string, number>;
}

/** Every member of a numeric enum in rising order; its name is its translation key. */
const byName = (members: Record<string, string | number>): SettingChoice[] =>
  Object.values(members)
    .filter((name) => typeof name === 'string')
    .map((name) => ({ value: members[name] as number, label: name }));

/**
 * Labels are singular for exactly 1 and plural otherwise, so 0 gives "SECONDS".
 */
const seconds = (value: number, amount: number): SettingChoice => ({
  value,
  amount,
  label: amount === 1 ? 'SECOND' : 'SECONDS',
});

/**
 * A numeric enum also holds its names as values, which the filter drops. What remains follows the
 * order in which the members are declared, so an enum used here has to be declared in rising
 * order.
 */
const numbersOf = (members: object) => Object.values(members).filter((value) => typeof value === 'number');

export const statusLedChoices: SettingChoice[] = [
  { value: StatusLedMode.LED_OFF, label: 'LED_OFF', description: 'STATUS_LED_ALWAYS_OFF' },
  { value: StatusLedMode.STATUS_MODE, label: 'STATUS_MODE', description: 'STATUS_LED_ON_WHEN_LOAD_ON' },
  { value: StatusLedMode.LOCATOR_MODE, label: 'LOCATOR_MODE', description: 'STATUS_LED_OFF_WHEN_LOAD_OFF' },
];

export const controllerStatusLedChoices: SettingChoice[] = [
  { value: FourButtonControllerStatusLed.ALWAYS_OFF, label: 'LED_ALWAYS_OFF', description: 'STATUS_LED_ALWAYS_OFF' },
  { value: FourButtonControllerStatusLed.ALWAYS_ON, label: 'ALL_ALWAYS_ON', description: 'ALL_ON_DESCRIPTION' },
];

/**
 * The two ends of the range have wording of their own and must be taken out first, or 255 would be
 * offered as 255 seconds.
 */
export const dimLedChoices: SettingChoice[] = numbersOf(DimLedMode).map((value) => {
  if (value === DimLedMode.ALWAYS_OFF) return { value, label: 'ALWAYS_OFF', description: 'LED_BAR_ALWAYS_OFF' };
  if (value === DimLedMode.ALWAYS_ON) return { value, label: 'ALWAYS_ON', description: 'LED_BAR_ALWAYS_ON' };
  // Serves both as the end of the text key and as the name of its placeholder: 1 gives
  // LED_STAYS_ON_FOR_SECOND with { second: 1 }, and 5 gives LED_STAYS_ON_FOR_SECONDS with {
  // seconds: 5 }.
  const unit = value === 1 ? 'second' : 'seconds';
  return {
    ...seconds(value, value),
    description: `LED_STAYS_ON_FOR_${unit.toUpperCase()}`,
    descriptionParams: { [unit]: value },
  };
});

/**
 * Tenths become whole seconds for display while the value stays as it is: 150 is shown as 15.
 * INSTANT appears as 0 seconds.
 */
export const fadeTimeChoices = numbersOf(FadeTime).map((value) => seconds(value, value / 10));
/**
 * The label is the member's name, so 3600 here and 60 in the motion lists both read ONE_HOUR
 * despite their different units.
 */
export const autoShutOffChoices = byName(AutoShutOffTime);
export const motionOccupancyTimeoutChoices = byName(MotionOccupancyTimeout);

/**
 * Replaces the label for 0 alone. The copy leaves the other fields as they were.
 */
export const motionDisabledDurationChoices = byName(MotionDisabledDuration).map((choice) =>
  choice.value === MotionDisabledDuration.INFINITE ? { ...choice, label: 'PERMANENTLY_DISABLED' } : choice,
);

export const motionModeChoices: SettingChoice[] = [
  { value: MotionMode.OCCUPANCY_MODE, label: 'OCCUPANCY' },
  { value: MotionMode.VACANCY_MODE, label: 'VACANCY' },
];

export const motionNightModeChoices: SettingChoice[] = [
  { value: MotionNightMode.DISABLED, label: 'OFF' },
  { value: MotionNightMode.LIGHT_ON, label: 'ON' },
  { value: MotionNightMode.LIGHT_ON_WITH_MOTION, label: 'ON_WITH_MOTION_SENSING' },
  { value: MotionNightMode.LIGHT_ON_AT_NIGHT_LEVEL, label: 'ON_AT_MOTION_NIGHT_LEVEL' },
];

/**
 * The members are picked by hand, and each label is the member's name, read back from its number.
 */
export const motionScheduleChoices = [SpecialHourType.SUNRISE, SpecialHourType.SUNSET, SpecialHourType.CUSTOM].map(
  (value) => ({ value, label: SpecialHourType[value] }),
);

/** First-generation lists put CFL before LED, the newer ones LED before CFL. */
export const legacyLoadTypeChoices: SettingChoice[] = [
  { value: LoadType.INCANDESCENT, label: 'INCANDESCENT' },
  { value: LoadType.CFL, label: 'CFL' },
  { value: LoadType.LED, label: 'LED' },
];
/**
 * The older list with one more entry at its end; spreading makes a new array, so the shared list
 * stays unchanged.
 */
export const dimmer1000WLoadTypeChoices = [...legacyLoadTypeChoices, { value: LoadType.MK_X, label: 'MARK_10' }];
export const voiceDimmerLoadTypeChoices: SettingChoice[] = [
  { value: DimmerLoadType.DIMMABLE, label: 'INCANDESCENT' },
  { value: DimmerLoadType.DIMMABLE_LED, label: 'LED' },
  { value: DimmerLoadType.DIMMABLE_CFL, label: 'CFL' },
  { value: DimmerLoadType.NON_DIMMABLE, label: 'NON_DIMMABLE' },
];
/**
 * Differs from the voice dimmer's list only by MLV at the end.
 */
export const gen2LoadTypeChoices = [...voiceDimmerLoadTypeChoices, { value: DimmerLoadType.MLV, label: 'MLV' }];

/**
 * Only models that depart from the first-generation list need an entry. The second-generation plug
 * dimmer uses the voice dimmer's list and so isn't offered MLV.
 */
const loadTypesByModel = new Map<unknown, SettingChoice[]>([
  [IotSwitchModelType.PLUG_DIMMER_GEN2, voiceDimmerLoadTypeChoices],
  [IotSwitchModelType.VOICE_DIMMER, voiceDimmerLoadTypeChoices],
  [IotSwitchModelType.DIMMER_1000W, dimmer1000WLoadTypeChoices],
  [IotSwitchModelType.DIMMER_600W_GEN2, gen2LoadTypeChoices],
  [IotSwitchModelType.DIMMER_MOTION_SENSOR, gen2LoadTypeChoices],
]);

/**
 * A model without an entry, undefined included, gets the legacy list, so the result is never
 * empty.
 */
export function loadTypeChoicesFor(model: unknown): SettingChoice[] {
  return loadTypesByModel.get(model) ?? legacyLoadTypeChoices;
}

/**
 * Applies to QBC01 alone. QBC02, the controller with a load, gets the ordinary modes, two of which
 * are described by the state of the load.
 */
export function statusLedChoicesFor(model: unknown): SettingChoice[] {
  return model === IotSwitchModelType.FOUR_BUTTON_CONTROLLER_WITHOUT_LOAD
    ? controllerStatusLedChoices
    : statusLedChoices;
}
