/*
 * Fills an empty store with the records of a demo. `furnish` first adds what does not depend on
 * the seed, then creates the demo person and hands the account's id to the functions that build
 * the homes. These work through HomeBuilder, which adds the residence at once, puts its id on what
 * follows and leaves devices to `addSwitch`. Records point at each other by the ids that the store
 * gives them, so the order counts: a room or device has to exist before a scene, schedule or
 * activity can refer to it.
 */
import { stockFirmware } from './firmware-catalogue.ts';
import { feedItem } from './panel-events.ts';
import type { Persons } from './persons.ts';
import type { Fields, Row, Store } from './store.ts';

/**
 * `large` is the home that the performance figures are measured with. To the demo, `two-panels` adds a muddled panel
 * and `pro` an installers' company with its people, jobs and customer.
 */
export type DemoSeed = 'demo' | 'empty' | 'large' | 'two-panels' | 'pro';

/**
 * Unset or empty, the variable leaves the built-in password in force.
 */
const ownPassword = process.env['DEMO_PASSWORD'];
/**
 * `shownPassword` is the text to display. It names the variable instead of repeating its content,
 * so a password of one's own does not appear wherever this is printed.
 */
export const demoAccount = {
  email: 'demo@harlund.test',
  password: ownPassword || 'Lights0n!',
  shownPassword: ownPassword ? 'as set in DEMO_PASSWORD' : 'Lights0n!',
};

/** Has the demo account's password. */
export const proEmail = 'pro@harlund.test';

/**
 * Tells from the start of the model's name whether it takes a level: `QDM02` and `QFN02` do,
 * `QSW02` and `QPM02` do not. Both the settings of a new device and the form of its actions follow
 * from this.
 */
const dimmable = /^Q(VD|FN|DM|MS|PD)/;
/**
 * The week starts on Sunday, so places 1 to 5 are Monday to Friday.
 */
const weekdays = [false, true, true, true, true, true, false];
const weekend = weekdays.map((day) => !day);
const everyDay = weekdays.map(() => true);

/** What a new device holds. */
// prettier-ignore
const settings = {
  connected: true, power: 'OFF', customType: '', version: '2.1.38', downloaded: '', otaStatus: 0, identify: 0,
  autoOffTime: 0, statusLED: 255, isRandomEnabled: false,
};
// prettier-ignore
const dimmerSettings = {
  brightness: 100, minLevel: 1, maxLevel: 100, presetLevel: 0, dimLED: 5, loadType: 1, fadeOnTime: 10, fadeOffTime: 10,
};
/** The night runs from sunset (hour 26) to sunrise (hour 25); the hour is the high byte. */
// prettier-ignore
const motionSettings = {
  motionMode: 0, motionTimeout: 5, motionDisable: false, motionDisableTime: 0, motionSensitivity: 60, motionAmbient: 35,
  motionAmbientThr: 50, motionNightMode: 0, motionNightLevel: 20, motionNightBegin: 26 * 256, motionNightEnd: 25 * 256,
  motionGuidelight: false, motionOccupied: false, motionTest: false,
};
const voiceSettings = { lang: 'en-US', audio_cue: true, configuredAmazon: false };

/**
 * This one object is handed to the store for each button of a controller, so it has to be treated
 * as a constant.
 */
const unconfigured = {
  triggerType: 0,
  actionType: 0,
  commandType: 0,
  address: 'UNCONFIGURED',
  parameters: [{ parameterValue: 0, parameterType: 0 }],
};

/** The record of a switch with its model's settings; a controller comes with its four buttons. */
export function addSwitch(store: Store, model: string, fields: Fields): Row {
  const canSetLevel = dimmable.test(model);
  // The spreads run from the general to the particular, and a later one wins: a fan's `minLevel:
  // 0` replaces the dimmer's 1, and the caller's fields replace both. A condition that is false
  // spreads nothing.
  const device = store.add('IotSwitch', {
    model,
    canSetLevel,
    ...settings,
    ...(canSetLevel && dimmerSettings),
    ...(model.startsWith('QFN') && { minLevel: 0 }), // so that its four speeds are whole steps
    ...(model === 'QMS01' && motionSettings),
    ...(model === 'QVD01' && voiceSettings),
    ...fields,
  });
  // The buttons point at the device by its id, so they are added after it. For any other model the
  // list is empty and the loop does nothing.
  for (const button of model.startsWith('QBC') ? [1, 2, 3, 4] : []) {
    store.add('IotButton', {
      iotSwitchId: device.id,
      number: button,
      text: `Button ${button}`,
      iotButtonActions: [unconfigured],
    });
  }
  return device;
}

/**
 * What meters and bridges start with in place of a switch's settings. The caller's fields are
 * spread after it and win.
 */
const upkeep = { connected: true, downloaded: '', otaStatus: 0, identify: 0 };

export const addMeter = (store: Store, fields: Fields) => store.add('IotMma', { ...upkeep, ...fields });

/**
 * Joins the kind to the last four characters of the serial: a `QDM04` with the serial
 * `D40E_33B7_0002` becomes `HARDN-Dimmer-0002`. Any model but `QDM04` counts as a switch.
 */
const nodeIdOf = ({ model, serial }: Fields) => `HARDN-${model === 'QDM04' ? 'Dimmer' : 'Switch'}-${serial.slice(-4)}`;

/** The record of a two-wire device that a bridge has taken in. It belongs to no home yet. */
export function addTwoWireDevice(store: Store, { serial, model, name }: Fields, uplink: Fields): Row {
  // `uplink` holds the id and serial of the bridge that took the device in. It is spread last, so
  // it could also replace the empty home and room.
  return addSwitch(store, model, {
    serial,
    name,
    version: '2.0.4',
    residenceId: null,
    residentialRoomId: null,
    ...uplink,
  });
}

/** A bridge hears every two-wire device that another one knows. `heldNodes` are those that it brings along. */
export function addBridge(store: Store, fields: Fields, heldNodes: Fields[] = []): Row {
  const nodeSettings = { nodeScan: false, nodeEnrollState: 0, nodeEnrollId: '' };
  const bridge = store.add('IotBridge', { ...upkeep, rssi: -52, ...nodeSettings, ...fields });
  // Keyed by serial, so a device that several bridges know gives one node here. A later entry
  // replaces an earlier one, which puts the object from `heldNodes` in place of a stored node with
  // the same serial; the check for `enrolled` compares objects and would miss it otherwise. The
  // list is complete before the loop adds nodes of its own.
  const inRange = new Map([...store.all('BridgeNode'), ...heldNodes].map((node) => [node['serial'], node]));
  for (const node of inRange.values()) {
    const { serial, model, name } = node;
    const enrolled = heldNodes.includes(node);
    store.add('BridgeNode', {
      iotBridgeId: bridge.id,
      nodeId: nodeIdOf(node),
      serial,
      model,
      name,
      enrolled,
      rssi: -60,
    });
    // A held device gets a switch record if no switch has its serial yet, so bringing along a
    // known one does not double it.
    if (enrolled && !store.where('IotSwitch', { serial }).length) {
      addTwoWireDevice(store, node, { iotBridgeId: bridge.id, iotBridgeSerial: bridge.serial });
    }
  }
  return bridge;
}

/** Devices with the state that an action gives them: a power, or the level of a light that goes on. */
type States = [device: Row, state: 'ON' | 'OFF' | 'TOGGLE' | number][];

/** Builds one home, record by record. */
class HomeBuilder {
  readonly residence: Row;
  /**
   * Counts the devices of this home alone. Serial, mac and local address are derived from it, so
   * it must go up with each device.
   */
  private devices = 0;

  constructor(
    private readonly store: Store,
    residentialAccountId: unknown,
    fields: Fields,
  ) {
    // Added at once, since whatever else the home gets needs its id. `fields` come last and
    // replace the defaults.
    this.residence = store.add('Residence', {
      residentialAccountId,
      country: 'US',
      timezone: { id: 'America/New_York', name: '(GMT-05:00) Eastern Time' },
      status: 'HOME',
      isRandomEnabled: false,
      isOnHomeActivityEnabled: false,
      isOnAwayActivityEnabled: false,
      ...fields,
    });
  }

  /**
   * Ties a record to this home, unless `fields` name another `residenceId`, as they are spread
   * last.
   */
  add(model: string, fields: Fields): Row {
    return this.store.add(model, { residenceId: this.residence.id, ...fields });
  }

  room(name: string): Row {
    return this.add('ResidentialRoom', { name });
  }

  device(room: Row | null, model: string, name: string, fields: Fields = {}): Row {
    const number = ++this.devices;
    const home = this.residence.id;
    // Four digits, because the mac takes them as two bytes: the 500th device has `01F4`, which
    // ends its mac in `01:F4`.
    const hex = number.toString(16).toUpperCase().padStart(4, '0');
    return addSwitch(this.store, model, {
      name,
      residenceId: home,
      residentialRoomId: room?.id ?? null,
      serial: `${home}A2C_7F10_${hex}`,
      mac: `02:48:4C:0${home}:${hex.slice(0, 2)}:${hex.slice(2)}`,
      localIP: `192.168.${home}.${20 + (number % 200)}`,
      ...fields,
    });
  }

  activity(name: string, customIcon: string, states: States, fields: Fields = {}): void {
    const activity = this.add('ResidentialActivity', {
      name,
      customIcon,
      position: 0,
      isButtonActivity: false,
      isAlexaDiscoverable: false,
      onHomeId: null,
      onAwayId: null,
      nestActivityId: 0,
      ...fields,
    });
    // Runs after the activity is stored, because each action carries its id.
    this.actions({ residentialActivityId: activity.id }, states);
  }

  /**
   * Goes to the store directly, as a scene points at its room and not at the residence. With an
   * empty `states`, as for Wind Down, the scene has no actions.
   */
  scene(room: Row, name: string, customIcon: string, states: States): void {
    const scene = this.store.add('ResidentialScene', { name, customIcon, residentialRoomId: room.id });
    this.actions({ residentialSceneId: scene.id }, states);
  }

  schedule(name: string, position: number, time: Fields, states: States): void {
    // `time` is spread last and replaces the defaults: Porch at Dusk becomes a `SUNSET` schedule
    // with minute -15, and keeps hour 0 and no end.
    const schedule = this.add('ResidentialSchedule', {
      name,
      position,
      disabled: false,
      timeType: 'ABSOLUTE',
      month: 255,
      date: 255,
      hour: 0,
      endTime: null,
      ...time,
    });
    this.actions({ residentialScheduleId: schedule.id }, states);
  }

  /**
   * Adds an action for each device. The three owner ids start as null and `owner` fills in one of
   * them, so an action belongs to an activity, a scene or a schedule, but not to two of these.
   */
  private actions(owner: Fields, states: States): void {
    for (const [device, state] of states) {
      // A number is a level and implies that the light goes on: 15 becomes `{ power: 'ON',
      // brightness: 15 }`.
      const value = typeof state === 'number' ? { power: 'ON', brightness: state } : { power: state };
      // Without levels a plain power is enough: the coffee maker's `ON` is stored as it is, under
      // `power`. A device with levels, or a toggle, gets JSON under `properties`, so the lamp's
      // `OFF` becomes `{"power":"OFF"}`. A number belongs with a device that can set a level, or
      // it would end up as the power.
      const isBare = !device.canSetLevel && state !== 'TOGGLE';
      this.store.add('ResidentialAction', {
        residentialActivityId: null,
        residentialSceneId: null,
        residentialScheduleId: null,
        ...owner,
        targetModelName: 'IotSwitch',
        targetModelId: device.id,
        targetProperty: isBare ? 'power' : 'properties',
        targetValue: isBare ? state : JSON.stringify(value),
      });
    }
  }
}

// prettier-ignore
function mapleStreet(store: Store, accountId: unknown): void {
  // Rooms and devices come first. Those that a later scene, activity or schedule needs are kept in
  // constants, because the actions take the whole record: its id, and whether it can set a level.
  const home = new HomeBuilder(store, accountId, {
    name: 'Maple Street', energyCost: 0.13, street: '12 Maple Street', locality: 'Burlington', region: 'VT', postcode: '05401',
  });

  const livingRoom = home.room('Living Room');
  // Has a serial and an address of its own instead of the derived ones. It still counts as the
  // first device, so the fan after it is number 2.
  const lamp = home.device(livingRoom, 'QDM02', 'Floor Lamp', {
    customType: 'floor-lamp', power: 'ON', brightness: 40, serial: 'QD2-204-71836', localIP: '192.168.1.24', downloaded: '2.1.40',
  });
  const fan = home.device(livingRoom, 'QFN02', 'Ceiling Fan', { power: 'ON', brightness: 50, downloaded: '2.1.40' });
  const reading = home.device(livingRoom, 'QSW02', 'Reading Light', { customType: 'bulb' });
  home.device(livingRoom, 'QRC02', 'Media Outlet', { connected: false });

  const kitchen = home.room('Kitchen');
  const counter = home.device(kitchen, 'QDM05', 'Counter Lights', { customType: 'bulb', version: '1.5.46', brightness: 75 });
  const coffee = home.device(kitchen, 'QPM02', 'Coffee Maker');
  home.device(kitchen, 'QBC01', 'Door Controller', { statusLED: 253 });

  const bedroom = home.room('Bedroom');
  const bedside = home.device(bedroom, 'QPD02', 'Bedside Lamp', { customType: 'table-lamp', power: 'ON', brightness: 25 });
  home.device(bedroom, 'QMS01', 'Wardrobe Light', { customType: 'recessed', brightness: 60 });

  const hallway = home.room('Hallway');
  const hall = home.device(hallway, 'QVD01', 'Hall Light', { version: '2.0.9', brightness: 80 });
  home.device(hallway, 'QFN01', 'Attic Fan', { customType: 'exhaust-fan', version: '1.5.46' });
  // Gets no nodes from `addBridge`, as none are passed and the store holds none yet. They are
  // added by hand below, each with its own signal strength.
  const bridge = addBridge(store, {
    name: 'Hallway Bridge', model: 'QBR01', serial: 'B20F_11C4_0001', mac: '02:48:4C:B0:00:01', localIP: '192.168.1.9',
    version: '1.2.6', downloaded: '1.2.6', residenceId: home.residence.id,
  });
  // Built by the home and not by `addTwoWireDevice`, which would leave it without home and room.
  // The two bridge fields tie it to its bridge.
  const stairs = home.device(hallway, 'QSW04', 'Stair Light', {
    customType: 'sconce-indoor', power: 'ON', version: '2.0.4', iotBridgeId: bridge.id, iotBridgeSerial: bridge.serial,
  });
  addMeter(store, {
    name: 'Workshop Meter', model: 'QMA01', serial: 'E51A_9C02_0001', mac: '02:48:4C:A0:00:01', localIP: '192.168.1.11',
    version: '1.0.3', residenceId: home.residence.id,
  });

  // What the bridge hears: a device of the home, one that only the bridge knows, and one that waits to be taken in.
  const node = (enrolled: boolean, rssi: number, model: string, name: string, serial: string) =>
    store.add('BridgeNode', { iotBridgeId: bridge.id, nodeId: nodeIdOf({ model, serial }), enrolled, rssi, model, name, serial });
  // Takes the serial from the switch's record, so that node and switch are the same device.
  node(true, -48, 'QSW04', 'Stair Light', stairs.serial);
  node(true, -61, 'QDM04', 'Attic Dimmer', 'D40E_33B7_0002');
  node(false, -74, 'QSW04', 'Cellar Switch', 'D40E_33B7_0003');

  const porch = home.device(null, 'QSW01', 'Porch Light', { customType: 'sconce-outdoor', power: 'ON', version: '1.5.46' });
  home.device(null, 'QPS01', 'Garden Lights', { customType: 'string-lights', version: '1.5.46' });

  home.activity('Good Morning', 'good-morning', [[counter, 80], [coffee, 'ON']]);
  home.activity('Goodnight', 'goodnight', [[lamp, 'OFF'], [fan, 25], [counter, 'OFF'], [bedside, 10]]);
  home.activity('Movie Night', 'movie', [[lamp, 15], [reading, 'OFF']]);
  home.activity('Dinner', 'dinner', [[counter, 60], [lamp, 30]]);
  home.activity('Reading Corner', 'reading', [[reading, 'ON']]);
  home.activity('All Lights On', 'all-on', [[lamp, 100], [reading, 'ON'], [counter, 100], [bedside, 100], [hall, 100]]);
  home.activity('Hall Light', '', [[hall, 'TOGGLE']], { isButtonActivity: true });

  home.scene(kitchen, 'Dinner', 'dinner', [[counter, 50], [coffee, 'OFF']]);
  home.scene(bedroom, 'Wind Down', 'sleep', []);

  const at = (hour: number, minute: number) => ({ timeType: 'ABSOLUTE', hour, minute });
  // The odd places of a week that starts on Sunday: 1, 3 and 5.
  const monWedFri = weekdays.map((_, day) => day % 2 === 1);
  home.schedule('Morning Lights', 0, { ...at(6, 30), dayOfWeek: weekdays, endTime: at(8, 0) }, [[counter, 70], [coffee, 'ON']]);
  home.schedule('Porch at Dusk', 1, { timeType: 'SUNSET', minute: -15, dayOfWeek: everyDay }, [[porch, 'ON']]);
  // The schedule and its end each have a `disabled` of their own, and here both are set.
  home.schedule('Reading Hour', 2, { ...at(21, 15), dayOfWeek: monWedFri, disabled: true, endTime: { ...at(22, 30), disabled: true } },
    [[reading, 'ON']]);
  home.schedule('Weekend Brunch', 3, { ...at(10, 0), dayOfWeek: weekend, endTime: at(12, 30) },
    [[counter, 90], [coffee, 'ON'], [lamp, 50], [fan, 50]]);
}

/**
 * Spread over a breaker's own fields, it turns `UP_TO_DATE` into an available update to this
 * version.
 */
const offered = (updateVersion: string) => ({ updateAvailability: 'UPDATE_AVAILABLE', updateVersion });

/** With the amperes that each pole draws; a breaker without them has no electronics. */
// prettier-ignore
const cabinBreakers: [name: string, position: number, poles: number, rating: number, amperes?: number[], fields?: Fields][] = [
  ['Kitchen', 1, 1, 20, [4.2]], ['Living Room', 2, 1, 15, [1.8]],
  ['Heating', 3, 2, 30, [12.5, 12.4]], ['Hallway', 4, 1, 15],
  ['Laundry', 7, 1, 20, [0]], ['Bedrooms', 8, 1, 15, [0.6], offered('KXB7552000107')],
  ['Well Pump', 9, 1, 15, [6.1]], ['Boiler', 10, 2, 30, [18.7, 18.6]],
  ['Boathouse', 11, 1, 20, [0], { currentState: 'ManualOFF' }], ['Range', 13, 2, 40],
  ['Deck', 14, 1, 15, [0.4], offered('KXB7551000112')], ['Smoke Alarms', 16, 1, 15],
  ['Dryer A', 18, 1, 30, [9.8], { model: 'HSBMA' }], ['Dryer B', 20, 1, 30, [9.6], { model: 'HSBMA' }],
];

/** Of a breaker, or without one of the panel. */
// prettier-ignore
const cabinEvents: [hoursAgo: number, breaker: string | undefined, action: string, value: string][] = [
  [120.5, undefined, 'SAVED.status', 'NOT_READY'], [120, undefined, 'SAVED.status', 'READY'],
  [72.5, 'Well Pump', 'TRIPPED', 'GFCIFault'], [72, 'Well Pump', 'RESTORE', 'ManualON'],
  [24.5, 'Laundry', 'NOT_COMMUNICATING', 'NotCommunicating'], [24.25, 'Laundry', 'SAVED.name', 'Laundry'], [24, 'Laundry', 'RESTORE', 'ManualON'],
];

/** The smaller home, with a breaker panel. */
// prettier-ignore
function lakeCabin(store: Store, accountId: unknown): void {
  const home = new HomeBuilder(store, accountId, {
    name: 'Lake Cabin', energyCost: 0.16, street: '3 Shore Road', locality: 'Greensboro', region: 'VT', postcode: '05841',
  });
  const deck = home.device(home.room('Deck'), 'QDM02', 'Deck Lights', { customType: 'string-lights', power: 'ON', brightness: 60 });
  home.device(null, 'QSW02', 'Boathouse');
  home.activity('Arrival', 'home', [[deck, 80]]);

  // Taken once, so that the panel and its breakers share the same moment.
  const online = new Date().toISOString();
  const panel = home.add('ResidentialBreakerPanel', {
    name: 'Cabin Panel', model: 'QHB', panelSize: 20, orientation: 0, breakerCount: cabinBreakers.length, status: 'READY', online, offline: null,
    packageVer: '1.9.2.40', updateVersion: '1.9.2.40', updateAvailability: 'UP_TO_DATE', updateStatus: '', versionBSMRadio: 'KXB7553000121',
    rmsVoltage: 121, rmsVoltage2: 120, wifiMode: 'Client', wifiRSSI: -55, wifiSSID: 'Lake Cabin', customNotifications: [],
  });
  for (const [name, position, poles, currentRating, amperes, fields] of cabinBreakers) {
    const breaker = { residentialBreakerPanelId: panel.id, name, position, poles, currentRating, branchType: '', hsbmaId: '', hsbmaId2: '' };
    // The list of amperes decides the kind of record, and `[0]` counts as a list: Laundry draws
    // nothing but has electronics. Kitchen, with one pole, 20 amperes and a draw of 4.2, becomes a
    // `QBR120` with 504 watts. Hallway has no list and becomes `NONE-1` with `basic1Pole`. The
    // second pole reads 0 where no figure is given.
    store.add('ResidentialBreaker', amperes ? {
      ...breaker, model: `QBR${poles}${currentRating}`, online, offline: null, currentState: 'ManualON', operationalState: 'Normal',
      rmsCurrent: amperes[0], rmsCurrent2: amperes[1] ?? 0, rmsVoltage: 120, power: Math.round(amperes[0] * 120),
      serialNumber: `QB26-${41000 + position}`, firmwareVersionBLE: 'KXB7551000110', firmwareVersionSiLabs: 'KXB7552000105',
      updateAvailability: 'UP_TO_DATE', updateStatus: '', blinkLED: false, remoteTrip: false, energyIntake: false, ...fields,
    } : { ...breaker, model: `NONE-${poles}`, hwVersion: `basic${poles}Pole` });
  }
  // Finds the breakers by name, so it has to run after the loop that adds them.
  for (const [hoursAgo, name, action, value] of cabinEvents) {
    // Counted back from the moment of furnishing, so the events keep their age in a new store.
    // Hours may be fractions: 24.25 lies 15 minutes after 24.5.
    const created = new Date(Date.now() - hoursAgo * 3_600_000).toISOString();
    store.add('ResidentialFeedItem', { created, ...feedItem(panel, store.where('ResidentialBreaker', { name })[0], action, value) });
  }
}

/** A second panel of the cabin, in which positions are shared and missing. */
// prettier-ignore
function workshopPanel(store: Store): void {
  // Copies the first panel in the store, which is why the cabin has to be built before. The id is
  // left out, so that the copy gets one of its own.
  const { id: _, ...cabinPanel } = store.all('ResidentialBreakerPanel')[0];
  const panel = store.add('ResidentialBreakerPanel', { ...cabinPanel, name: 'Workshop Panel', panelSize: 12, breakerCount: 10 });
  const add = (name: string, position: number, fields: Fields = {}) => store.add('ResidentialBreaker', {
    residentialBreakerPanelId: panel.id, name, position, poles: 1, model: 'QBR120', currentRating: 20, branchType: '', hsbmaId: '', hsbmaId2: '',
    online: panel.online, currentState: 'ManualON', operationalState: 'Normal', rmsCurrent: 0, blinkLED: false, ...fields,
  }).id;
  // Bench and Saw share position 1, Drill shares 2 with the two-pole Welder, and nothing has
  // position 3. The ten breakers of this function agree with `breakerCount`.
  add('Bench', 1); add('Saw', 1);
  add('Welder', 2, { poles: 2, model: 'QBR230', currentRating: 30 }); add('Drill', 2); add('Lathe', 4);
  // The two halves are added first, because the record of the whole kiln holds their ids.
  const [hsbmaId, hsbmaId2] = [add('Kiln A', 5, { model: 'HSBMA' }), add('Kiln B', 7, { model: 'HSBMA' })];
  add('Kiln', 5, { poles: 2, model: 'NONE-2', hsbmaId, hsbmaId2 });
  // Positions 0 and 15 lie outside a panel of 12.
  add('Compressor', 0); add('Yard Light', 15);
}

/**
 * Deals models and rooms out in turn, so the same numbers give the same home. With 40 rooms and
 * 500 devices, each of the five models comes 100 times, the first 20 rooms get 13 devices and the
 * others 12.
 */
function largeHome(store: Store, accountId: unknown, rooms: number, devices: number): void {
  const home = new HomeBuilder(store, accountId, { name: 'Large House' });
  const models = ['QDM02', 'QSW02', 'QFN02', 'QPD02', 'QPM02'];
  const built = Array.from({ length: rooms }, (_, index) => home.room(`Room ${index + 1}`));
  for (let index = 0; index < devices; index++) {
    const model = models[index % models.length];
    // False for a model without levels, and then it spreads nothing.
    const level = dimmable.test(model) && { brightness: 50 };
    // `index % 3` is 0 for the first device and every third one after it. These are on: 167 of
    // 500.
    home.device(built[index % rooms], model, `Device ${index + 1}`, { power: index % 3 ? 'OFF' : 'ON', ...level });
  }
}

/** A person with a confirmed address and the demo password. */
function addAccount(store: Store, persons: Persons, email: string, firstName: string, lastName: string) {
  const { id } = persons.create({
    email,
    password: demoAccount.password,
    firstName,
    lastName,
    phone: '',
    emailVerified: true,
  });
  // Relies on `create` having given the person a permission; without one, taking the first row
  // apart would throw.
  const [{ residentialAccountId }] = store.where('ResidentialPermission', { personId: id });
  return { personId: id, accountId: residentialAccountId };
}

/**
 * A negative number lies ahead: `daysAgo(-5)` is five days from now, as the invitations need for
 * their expiration.
 */
const daysAgo = (days: number) => new Date(Date.now() - days * 86_400_000).toISOString();

// prettier-ignore
function installers(store: Store, persons: Persons): void {
  // Returns the id under the name that other records use for it, so that they can spread the
  // result.
  const company = (name: string, status: string) => {
    const { id } = store.add('ResidentialOrganization', { name });
    store.add('InstallerApplication', { residentialOrganizationId: id, status });
    return { residentialOrganizationId: id };
  };
  // Adds a person, the membership and a home of the person's own, and returns the account's id for
  // homes that are still to come.
  const member = (organization: Fields, access: string, email: string, firstName: string, lastName: string) => {
    const { personId, accountId } = addAccount(store, persons, email, firstName, lastName);
    store.add('ResidentialOrganizationPermission', { ...organization, personId, access, status: 'active', created: daysAgo(365) });
    new HomeBuilder(store, accountId, { name: `${lastName} Home` }).device(null, 'QSW02', 'Garage Light');
    return accountId;
  };

  const bright = company('Bright Electric', 'approved');
  // The jobs below are homes of this administrator's account, so its id is the one that is kept.
  const accountId = member(bright, 'admin', proEmail, 'Jordan', 'Lee');
  member(bright, 'installer', 'installer@harlund.test', 'Sam', 'Ortiz');
  // Nobody has this address yet, so the membership has no person. It points at the invitation
  // instead and stays pending.
  const { id: invitationId } = store.add('Invitation', { email: 'apprentice@harlund.test', expiration: daysAgo(-5) });
  store.add('ResidentialOrganizationPermission', { ...bright, personId: null, invitationId, access: 'installer', status: 'pending' });
  member(company('Newcomer Wiring', 'pending'), 'admin', 'applicant@harlund.test', 'Alex', 'Novak');
  addAccount(store, persons, 'customer@harlund.test', 'Casey', 'Birch');

  // A job is an ordinary home that also carries the company's id.
  const job = (fields: Fields) => new HomeBuilder(store, accountId, { ...bright, ...fields });
  const oak = job({ name: 'Oak Avenue' });
  const entry = oak.room('Entry');
  job({ name: 'Pine Court' });
  const harbor = job({ name: 'Harbor Flat', street: '7 Harbor Lane', subpremise: '4B', transferPending: true });
  // Addressed to the customer added above, who has an account but no home; it goes with the home's
  // `transferPending`.
  harbor.add('Invitation', { email: 'customer@harlund.test', expiration: daysAgo(-5), isHandOver: true });

  store.add('ProRewardsTransaction', { ...bright, activityType: 'welcome bonus', points: 1100, created: daysAgo(365) });
  const enrolled: [HomeBuilder, Row | null, model: string, name: string, days: number][] = [
    [harbor, null, 'QDM02', 'Dining Light', 9], [harbor, null, 'QSW02', 'Balcony Light', 9],
    [oak, entry, 'QSW02', 'Entry Light', 2], [oak, entry, 'QFN02', 'Entry Fan', 1],
  ];
  // Each device is added first, because its reward carries the serial. Four times 50 points and
  // the bonus of 1100 make 1300.
  for (const [home, room, deviceModel, name, days] of enrolled) {
    const { serial } = home.device(room, deviceModel, name);
    home.add('ProRewardsTransaction', { ...bright, activityType: 'enrollment', deviceModel, serial, points: 50, created: daysAgo(days) });
  }
}

/** Fills an empty store. */
export function furnish({ store, persons }: { store: Store; persons: Persons }, seed: DemoSeed): void {
  for (const id of ['SMART_BRIDGE', 'VS_2WIRE', 'MOTION_SENSING_DIMMER', 'PARTNER_SCHLAGE'])
    store.add('HcsApp', { releaseRestriction: null }, id);
  for (const name of [
    'VANTRA_SMART_BETA',
    'VANTRA_SMART_ALPHA',
    'VANTRA_SMART_INTERNAL',
    'INTERNAL_USER',
    'HLC_BETA',
    'VANTRA_SMART_SIDELOAD',
  ])
    store.add('HcsRole', { name });
  stockFirmware(store);
  // The apps, roles and firmware above are there for every seed; an empty store lacks the account
  // and the homes.
  if (seed === 'empty') return;
  const { accountId: residentialAccountId } = addAccount(store, persons, demoAccount.email, 'Robin', 'Maple');
  // Leaves with this home alone, so the other homes do not weigh on the measurements.
  if (seed === 'large') return largeHome(store, residentialAccountId, 40, 500);
  mapleStreet(store, residentialAccountId);
  lakeCabin(store, residentialAccountId);
  if (seed === 'two-panels') workshopPanel(store);
  if (seed === 'pro') installers(store, persons);
}
