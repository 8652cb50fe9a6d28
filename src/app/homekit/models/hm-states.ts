// The records that the phone's HomeKit plugin sends, and what each holds when nothing else is said.

export enum HMCharacteristicValueType {
  string = 'string',
  float = 'float',
  integer = 'integer',
  buffer = 'buffer',
  unknown = 'unknown',
}

/**
 * A characteristic holds a list of these, so several can apply at once.
 */
export enum HMCharacteristicPropertyType {
  readable = 'readable',
  writable = 'writable',
  supportsEventNotification = 'supportsEventNotification',
  hidden = 'hidden',
}

export enum HMDataPermissionStatus {
  authorized = 'authorized',
  restricted = 'restricted',
  determined = 'determined',
  unauthorized = 'unauthorized',
}

export enum HMHomeHubState {
  notAvailable = 'notAvailable',
  connected = 'connected',
  disconnected = 'disconnected',
}

/**
 * The cast widens the type: from a bare undefined the inferred field would accept no string.
 */
const noId = undefined as string | undefined;
/**
 * A function and not a shared constant, so that each state gets an array of its own and a change
 * to one list does not show in another.
 */
const noIds = (): string[] => [];

/** The default id comes from the clock: two states of one millisecond share it. */
function stateFactory<Fields extends object>(idPrefix: string, defaults: () => Fields) {
  type State = Fields & { id: string };
  // The later spread wins: for a room, { id: 'r1', name: 'Hall' } gives that id and name with
  // homeId undefined. A key that is given as undefined also wins over its default. The defaults
  // are made anew at each call.
  return (state?: Partial<State>): State => ({ id: `${idPrefix}-${Date.now()}`, ...defaults(), ...state });
}

export const createHMHomeState = stateFactory('home', () => ({
  name: 'Home',
  isPrimary: false,
  isNotificationEnabled: false,
  rootRoomId: '',
  homeHubState: HMHomeHubState.notAvailable as HMHomeHubState,
  currentUserId: noId,
}));

/**
 * Links run both ways: homeId and roomId point up to the owners, and the lists of ids point down
 * to the parts. Rooms and homes find their accessories by the upward ids.
 */
export const createHMAccessoryState = stateFactory('accessory', () => ({
  name: 'Accessory',
  homeId: noId,
  roomId: noId,
  manufacturer: '',
  model: '',
  firmwareVersion: '',
  category: { categoryType: '', localizedDescription: '' },
  supportsIdentify: true,
  isNotificationEnabled: false,
  isBlocked: false,
  isReachable: false,
  isBridged: false,
  uniqueIdentifiersForBridgedAccessories: noIds(),
  profileIds: noIds(),
  serviceIds: noIds(),
  characteristicIds: noIds(),
}));

export const createHMServiceState = stateFactory('service', () => ({
  name: 'Service',
  accessoryId: noId,
  serviceType: '',
  localizedDescription: '',
  associatedServiceType: '',
  isUserInteractive: false,
  isPrimaryService: false,
  characteristicIds: noIds(),
  linkedServiceIds: noIds(),
}));

/**
 * A custom property finds its characteristic by characteristicType and decodes `value`, so both
 * matter beyond this record.
 */
export const createHMCharacteristicState = stateFactory('characteristic', () => ({
  characteristicType: '',
  localizedDescription: '',
  serviceId: '',
  properties: [] as HMCharacteristicPropertyType[],
  isNotificationEnabled: false,
  metadata: undefined as Record<string, unknown> | undefined,
  /** Missing until the phone has read it from the accessory or heard of it. */
  value: undefined as unknown,
  valueType: HMCharacteristicValueType.unknown as HMCharacteristicValueType,
}));

/**
 * Owned by an accessory and not by a home, hence no homeId and no place among the home's part
 * kinds.
 */
export const createHMAccessoryProfileState = stateFactory('accessory-profile', () => ({
  accessoryId: noId,
  serviceIds: noIds(),
}));

export const createHMRoomState = stateFactory('room', () => ({ name: 'Room', homeId: noId }));

/**
 * Only the zone records which rooms are in it; a room's state names no zone.
 */
export const createHMZoneState = stateFactory('zone', () => ({ name: 'Zone', homeId: noId, roomIds: noIds() }));

/**
 * Without a given date lastFireDate is the moment at which the state was made, so it does not
 * prove that the trigger ever fired.
 */
export const createHMTriggerState = stateFactory('trigger', () => ({
  name: 'Trigger',
  homeId: noId,
  isEnabled: false,
  lastFireDate: new Date(),
  actionSetIds: noIds(),
}));

/**
 * Triggers refer to an action set through their actionSetIds; nothing here points back to them.
 */
export const createHMActionSetState = stateFactory('action-set', () => ({
  name: 'Action Set',
  homeId: noId,
  actionSetType: '',
}));

export const createHMServiceGroupState = stateFactory('service-group', () => ({
  name: 'Service Group',
  homeId: noId,
  serviceIds: noIds(),
}));

export const createHMUserState = stateFactory('user', () => ({ name: 'User' }));

/**
 * The state types are inferred from the factories, so a field added to the defaults is in its type
 * at once, and a default's type decides what the field accepts.
 */
export type HMHomeState = ReturnType<typeof createHMHomeState>;
export type HMAccessoryState = ReturnType<typeof createHMAccessoryState>;
export type HMServiceState = ReturnType<typeof createHMServiceState>;
export type HMCharacteristicState = ReturnType<typeof createHMCharacteristicState>;
export type HMAccessoryProfileState = ReturnType<typeof createHMAccessoryProfileState>;
export type HMRoomState = ReturnType<typeof createHMRoomState>;
export type HMZoneState = ReturnType<typeof createHMZoneState>;
export type HMTriggerState = ReturnType<typeof createHMTriggerState>;
export type HMActionSetState = ReturnType<typeof createHMActionSetState>;
export type HMServiceGroupState = ReturnType<typeof createHMServiceGroupState>;
export type HMUserState = ReturnType<typeof createHMUserState>;
