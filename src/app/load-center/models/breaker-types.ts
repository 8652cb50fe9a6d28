/*
 * Defines the hardware types and circuit types of a breaker and turns them into choices and
 * translated labels. A hardware value is sanitized before its text key is looked up, whereas a
 * circuit type is matched as it stands, so a free text survives. Two limits for the entry of a
 * breaker complete it.
 */
import type { Translate } from '../../core/util/language';
import { createEnumSanitizer } from '../../core/util/values';

/** A record's `hwVersion`, which the person chooses for a breaker without electronics. */
export enum BreakerHardwareType {
  BASIC_1_POLE = 'basic1Pole',
  BASIC_2_POLE = 'basic2Pole',
  AFCI = 'AFCI',
  AFCI_GFCI = 'AFCI_GFCI',
  GFCI_1_POLE = 'GFCI1Pole',
  GFCI_2_POLE = 'GFCI2Pole',
  GFPE_1_POLE = 'GFPE1Pole',
  GFPE_2_POLE = 'GFPE2Pole',
}

/**
 * The key type covers the enum's values, so a new member without a text key here does not compile.
 */
const hardwareTypeKeys: Record<`${BreakerHardwareType}`, string> = {
  basic1Pole: 'HARDWARE_TYPE.BASIC_1_POLE',
  basic2Pole: 'HARDWARE_TYPE.BASIC_2_POLE',
  AFCI: 'HARDWARE_TYPE.AFCI',
  AFCI_GFCI: 'HARDWARE_TYPE.AFCI_GFCI',
  GFCI1Pole: 'HARDWARE_TYPE.GFCI_1_POLE',
  GFCI2Pole: 'HARDWARE_TYPE.GFCI_2_POLE',
  GFPE1Pole: 'HARDWARE_TYPE.GFPE_1_POLE',
  GFPE2Pole: 'HARDWARE_TYPE.GFPE_2_POLE',
};

export const sanitizeBreakerHardwareType = createEnumSanitizer(BreakerHardwareType, BreakerHardwareType.BASIC_1_POLE);
/**
 * Object.values follows the order of declaration, so moving a member also moves its choice.
 */
export const getBreakerHardwareTypeOptions = () => Object.values(BreakerHardwareType);
export const getBreakerHardwareTypeLabel = (value: unknown, translate: Translate) =>
  translate(hardwareTypeKeys[sanitizeBreakerHardwareType(value)]);

/** What a circuit feeds. */
export enum BreakerBranchType {
  /**
   * The values are compared letter for letter, while the member names become part of the text
   * keys. Renaming a member therefore asks for a different translation.
   */
  NONE = 'None',
  AIR_CONDITIONER = 'Air Conditioner',
  BATHROOM = 'Bathroom',
  BEDROOM = 'Bedroom',
  DISHWASHER = 'Dishwasher',
  DRYER = 'Dryer',
  EV_CHARGER = 'EV Charger',
  FURNACE = 'Furnace',
  GARAGE = 'Garage',
  KITCHEN = 'Kitchen',
  LAUNDRY = 'Laundry',
  LIGHTS = 'Lights',
  LIVING_ROOM = 'Living Room',
  MICROWAVE = 'Microwave',
  OUTDOOR = 'Outdoor',
  OUTLETS = 'Outlets',
  OVEN = 'Oven',
  POOL_PUMP = 'Pool Pump',
  REFRIGERATOR = 'Refrigerator',
  WATER_HEATER = 'Water Heater',
  WELL_PUMP = 'Well Pump',
  OTHER = 'Other',
}

export const sanitizeBreakerBranchType = createEnumSanitizer(BreakerBranchType, BreakerBranchType.NONE);
export const getBreakerBranchTypeOptions = (): string[] => Object.values(BreakerBranchType);

/** A type that the list lacks is shown as it stands. */
export function getBreakerBranchTypeLabel(type: string, translate: Translate): string {
  // "EV Charger" finds the member EV_CHARGER and so the key BRANCH_TYPES.EV_CHARGER. Without a
  // match, the empty array keeps the destructuring from throwing.
  const [member] = Object.entries(BreakerBranchType).find(([, value]) => value === type) ?? [];
  return member ? translate(`BRANCH_TYPES.${member}`) : type;
}

export const BREAKER_POLE_OPTIONS = [1, 2];
export const MAX_BREAKER_NAME_LENGTH = 32;
