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

const hardwareTypeLabels: Record<`${BreakerHardwareType}`, string> = {
  basic1Pole: 'Basic 1-Pole',
  basic2Pole: 'Basic 2-Pole',
  AFCI: 'AFCI',
  AFCI_GFCI: 'AFCI/GFCI',
  GFCI1Pole: 'GFCI 1-Pole',
  GFCI2Pole: 'GFCI 2-Pole',
  GFPE1Pole: 'GFPE 1-Pole',
  GFPE2Pole: 'GFPE 2-Pole',
};

export const sanitizeBreakerHardwareType = createEnumSanitizer(BreakerHardwareType, BreakerHardwareType.BASIC_1_POLE);
export const getBreakerHardwareTypeOptions = () => Object.values(BreakerHardwareType);
export const getBreakerHardwareTypeLabel = (value: unknown) => hardwareTypeLabels[sanitizeBreakerHardwareType(value)];

/** What a circuit feeds. The values are shown as they stand. */
export enum BreakerBranchType {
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

export const BREAKER_POLE_OPTIONS = [1, 2];
export const MAX_BREAKER_NAME_LENGTH = 32;
