/**
 * Builds one fixed panel record with its breakers when the module loads. A short table of kinds is
 * spread out into one entry per circuit, sampleBreaker fills each with readings computed from its
 * position, and the panel takes in the finished list and its length. Nothing depends on chance or
 * the clock, so each load gives the same data. The constants must stay above the list that is
 * built from them, as it is computed at once.
 */
const panelId = 'HDATA-7K2QF-M94XB-31TZC';

const arcFault = { hwVersion: 'AFCI', firmwareVersionSiLabs: 'KXB0310420017' };
const dualFunction = { hwVersion: 'AFCI_GFCI', firmwareVersionSiLabs: 'KXB0310520009' };
const standard = { hwVersion: 'Basic', firmwareVersionSiLabs: '' };

/** Each kind of breaker with its circuits by position. Position 41 is the only one that stays free. */
// prettier-ignore
const kinds = [
  { ...arcFault, model: 'QAF115', poles: 1, currentRating: 15, circuits: {
    7: 'Main Bedroom', 9: 'Guest Room', 14: 'Nursery', 21: 'Study', 23: 'Hallway', 35: 'Attic', 37: 'Stairs',
  } },
  { ...arcFault, model: 'QAF120', poles: 1, currentRating: 20, circuits: {
    12: 'Living Room', 28: 'Refrigerator', 33: 'Den', 42: 'Dining Room',
  } },
  { ...dualFunction, model: 'QDF120', poles: 1, currentRating: 20, circuits: {
    5: 'Kitchen Outlets', 6: 'Kitchen Outlets', 8: 'Dishwasher', 18: 'Washer', 40: 'Bathroom',
  } },
  { ...standard, model: 'QBR115', poles: 1, currentRating: 15, circuits: {
    10: 'Smoke Alarms', 25: 'Porch', 39: 'Doorbell',
  } },
  { ...standard, model: 'QBR120', poles: 1, currentRating: 20, circuits: {
    15: 'Garage', 16: 'Microwave', 17: 'Freezer', 19: 'Furnace', 20: 'Sump Pump', 26: 'Workshop', 31: 'Patio', 38: 'Basement',
  } },
  { ...standard, model: 'QBR230', poles: 2, currentRating: 30, circuits: {
    1: 'Air Conditioner', 2: 'Dryer', 11: 'Water Heater', 22: 'Oven', 27: 'Well Pump', 30: 'Solar', 34: 'EV Charger',
  } },
];

/** The breakers that differ from their kind, by position. */
const exceptions: Record<number, object> = {
  16: { power: 1436, rmsCurrent: 12.7 },
  25: { power: -3, rmsCurrent: 0 },
  28: { branchType: 'Refrigerator', energyConsumption: 177.3 },
  30: { power: -362, rmsCurrent: 3.1 },
  33: { currentState: 'ManualOFF', diagnostics: 1 << 19, power: 0, rmsCurrent: 0, energyConsumption: 0 },
  39: { power: -1, rmsCurrent: 0 },
};

/**
 * Doesn't pad. The bases added below already have six digits, and even position 42 doesn't carry
 * into a seventh: position 7 gives B10DA5.
 */
const hex = (value: number) => value.toString(16).toUpperCase();
/**
 * Position 7 shifts the update time by 7 × 1013 = 7091 ms, from 15:42:03.118 to 15:42:10.209. Even
 * position 42 stays earlier than the panel's own last update.
 */
const after = (time: string, ms: number) => new Date(Date.parse(time) + ms).toISOString();

/**
 * `index` is the place in the flattened list, not the position on the panel; it only decides the
 * previous state, which differs for the first 20 entries. The exceptions are spread in last and so
 * replace computed members: position 33 computes a power of 16 but ends with 0. Members that an
 * exception doesn't name keep their computed value.
 */
function sampleBreaker(kind: (typeof kinds)[number], position: number, name: string, index: number) {
  /** A whole number of the range that looks arbitrary and is the same every time. */
  const within = (min: number, max: number) => min + ((position * 137) % (max - min + 1));
  // Breakers with two poles repeat a reading for the second leg; those with one pole have 0 there.
  const secondLeg = (value: number) => (kind.poles === 2 ? value : 0);
  // The kind's place in the table becomes a digit of the version, so reordering the kinds changes
  // the versions. indexOf finds it by identity, which needs the very object from the table, not a
  // copy.
  const firmware = `KXB02${kinds.indexOf(kind)}`;
  // Position 7 gives 959 % 901 = 58.
  const power = within(0, 900);
  // This is the power divided by 120, rounded to one decimal: 58 / 12 is 4.83, rounded 5, thus
  // 0.5.
  const current = Math.round(power / 12) / 10;
  return {
    id: `02484C${hex(0xb10000 + position * 0x1f3)}`,
    lastUpdated: after('2021-07-07T15:42:03.118Z', position * 1013),
    online: null,
    offline: null,
    bleRSSI: kind.poles === 2 ? within(-55, 74) : within(-79, -41),
    blinkLED: false,
    branchType: '',
    created: after('2021-03-15T18:20:41.052Z', position * 61),
    currentRating: kind.currentRating,
    currentState: 'ManualON',
    currentStatePrev: index < 20 ? 'NotCommunicating' : 'COMMUNICATING',
    currentState2: 'UNDEFINED',
    currentStatePrev2: 'UNDEFINED',
    diagnostics: 0,
    driverData: '',
    energyConsumption: within(0, 1700) / 10,
    energyConsumption2: secondLeg(within(1, 1600) / 10),
    firmwareVersionBLE: `${firmware}0110034`,
    firmwareVersionMeter: `${firmware}0220012`,
    firmwareVersionSiLabs: kind.firmwareVersionSiLabs,
    hwVersion: kind.hwVersion,
    lineFrequency: 60,
    lineFrequency2: secondLeg(60),
    hsbmaId: '',
    hsbmaId2: '',
    manufacturer: 'HARLUND',
    mfgDate: '2B0714',
    mfgPlantCode: 'C4',
    mfgProductionLine: '02',
    mfgTesterVersion: '1.3',
    meterChipOk: true,
    model: kind.model,
    name,
    operationalState: 'Normal',
    operationalState2: null,
    overCurrent: false,
    overCurrentThreshold: 0.9,
    overCurrentThreshold2: 0.9,
    overVoltage: false,
    overVoltageThreshold: 132,
    overVoltageThreshold2: 0,
    pcbNumber: 'B4107-2A',
    poles: kind.poles,
    position,
    power,
    power2: secondLeg(power),
    powerFactor: 0,
    powerFactor2: 0,
    powerQuality: 0,
    powerQuality2: 0,
    reactivePower: 0,
    reactivePower2: 0,
    remoteTrip: false,
    residentialBreakerPanelId: panelId,
    residentialBreakerFirmwareId: null,
    rmsCurrent: current,
    rmsCurrent2: secondLeg(current),
    rmsVoltage: within(115, 123),
    rmsVoltage2: secondLeg(within(116, 122)),
    serialNumber: hex(0x3a0000 + position * 0x2b7),
    series: '',
    status: null,
    thresholdCount: 3,
    underVoltage: kind.poles === 1,
    underVoltageCount: 0,
    underVoltageThreshold: 102,
    underVoltageThreshold2: 102,
    updateAvailability: 'UP_TO_DATE',
    updateStatus: '',
    updateVersion: '',
    ...exceptions[position],
  };
}

/**
 * Yields 34 entries: 27 with one pole and 7 with two. The latter also fill the position two
 * further on, so 27 + 14 = 41 places are taken. The list runs by kind and only within a kind by
 * rising position, as integer keys are enumerated in that order; sort it where panel order
 * matters. Keys come out as text, hence the conversion to a number.
 */
const residentialBreakers = kinds
  .flatMap((kind) => Object.entries(kind.circuits).map(([position, name]) => ({ kind, position, name })))
  .map(({ kind, position, name }, index) => sampleBreaker(kind, Number(position), name, index));

/** A full panel that hangs upside down, as the cloud would send it. Work on copies. */
export const samplePanelRecord = {
  id: panelId,
  averageCurrentCount: 10,
  breakerCount: residentialBreakers.length,
  commissioned: true,
  qhbReplaced: false,
  qhbReplacementData: {},
  diagnosticData: {},
  discoverBreakers: false,
  discoverBreakersMode: 'start',
  discoverBreakersStatus: '{}',
  discoverBreakersTimeout: 20,
  driverData: '0A41F37C9B20D5E8146C0F72A9B3385D01E6C47A92F0',
  errorCode: '',
  factoryReset: false,
  factoryResetBreaker: false,
  factoryResetHSBMA: false,
  installerCompany: '',
  installerEmail: '',
  installerPhoneNumber: '',
  manufacturer: 'Harlund',
  model: 'QHB',
  name: 'Main Panel',
  orientation: 180,
  overVoltage: false,
  packageVer: '1.9.2.40',
  panelSize: 42,
  pollBreakers: false,
  requestVersionHour: 0,
  resetEnergyConsumption: false,
  residenceId: 204817,
  rmsVoltage: 116,
  rmsVoltage2: 122,
  status: 'READY',
  underVoltage: true,
  updateAvailability: 'UP_TO_DATE',
  updateStatus: '',
  updateVersion: '1.9.2.40',
  versionBCM: '1.4.2',
  versionBSM: '1.6.0',
  versionNCM: '1.9.2',
  versionBCMRadio: '',
  versionBSMRadio: 'KXB0100730021',
  created: '2021-03-15T18:02:10.407Z',
  online: '2021-07-06T09:14:55.631Z',
  lastUpdated: '2021-07-07T15:43:01.925Z',
  offline: null,
  wifiMode: 'Client',
  wifiRSSI: -55,
  wifiSSID: 'Maple Street',
  customNotifications: [],
  residentialBreakers,
};
